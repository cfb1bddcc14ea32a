#pragma once

#include "game/defs/DefUIFX.h"
#include "game/screens/base/ScreenBase.h"

namespace Tavrel
{
// Lies over everything, for hints and for things that fly from screen to screen. A hint has a hand, a line of text and
// a shadow, each at a fixed place, on an element, or attached to something that flies. With a spotlight on an element,
// only this element and the way out can be pressed. Other hints in the menus disappear when the player does something.
class HintBar final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void ShowHint(const DefUIFX& newHint, int variant); // the variant decides which layers it covers
    void HideHint();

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

    void Skip();
    bool IsAnswered() const;
    bool PointsAtNothing() const;
    void Place(const Part& part);
    void PlaceOnElement(const Part& part);
    void PlaceOnEntity(const Part& part);
    void PlaceInner(const Part& part, Vector2 position);
    void SetPartsShown(bool areShown);
    void ShowHand();
    void ShowText();
    void ShowShadow();

    DefRef<DefUIFX> hint;
    float shownTime = 0; // seconds
    bool arePartsShown = false;
    bool isInRun = false;
    bool isRunPaused = false;
};
}
