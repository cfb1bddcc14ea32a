#pragma once

#include "engine/assets/AssetUse.h"
#include "game/defs/DefDialogue.h"
#include "game/screens/base/ScreenBase.h"

#include <array>
#include <vector>

namespace Tavrel
{
struct DialogueRequest
{
    const DefDialogue* dialogue = nullptr;
};

// A dialogue between two figures. Letters appear one by one; a tap first completes the sentence, then continues. A run
// pauses in the meantime.
class DialoguePopup final : public ScreenBase
{
public:
    static void Play(const DefDialogue& dialogue);

    using ScreenBase::ScreenBase;

    void OnBack() override { GoOn(); } // like a tap; nothing is skipped
    void OnLanguageChanged() override;

private:
    enum Side
    {
        Left, // speaks first
        Right
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void LoadFigures();
    void GoOn();
    void ShowLine(size_t newLine);
    void ShowSpeaker(Side side);
    void ShowFigure(Side side, const DefDialogue::Line& said);
    void ShowLetters(size_t count);

    const DefDialogue* dialogue = nullptr;
    size_t line = 0;
    std::u32string words;
    float letters = 0; // number of letters shown
    size_t shownLetters = 0;
    std::array<const DefHeroSkin*, 2> speakers{}; // by Side
    Side speaking = Left;
    std::vector<Bundle::AssetUse> figures; // of all speakers
    bool holdsRun = false;
};
}
