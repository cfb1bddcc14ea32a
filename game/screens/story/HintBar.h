#pragma once

#include "game/defs/DefUIFX.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// Lies over everything, for hints and for effects that fly from screen to screen. A hint is a pointing hand, a line of
// text and a shadow, each at a place of the screen, on an element, or with something that flies. While a spotlight
// shows one element, nothing else takes touches but the way out.
class HintBar final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void ShowHint(const DefUIFX& newHint, int variant); // the variant says over which layers it lies
    void HideHint();
    bool IsHintShown() const { return hint.IsSet(); }

private:
    struct Part
    {
        const char* name;
        const char* inner;
        const DefUIFX::Place* place;
        bool isEnabled;
    };
    std::array<Part, 3> GetParts() const;

    void OnEnterRunning() override;
    void OnExitRunning() override { HideHint(); }
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void Place(const Part& part);
    void PlaceOnElement(const Part& part);
    void PlaceOnEntity(const Part& part);
    void ShowHand();
    void ShowText();
    void ShowShadow();

    DefRef<DefUIFX> hint;
    float settleTime = 0; // in which the elements that it points to may still move
};
}
