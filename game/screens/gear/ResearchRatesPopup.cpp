/*
 * Fills the popup with the research chances from the tables, on opening and again when the
 * language changes.
 */
#include "game/defs/MetaTables.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// The chance for each rarity in research, and after how many cards one is guaranteed
class ResearchRatesPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        OnLanguageChanged();
    }

    void OnLanguageChanged() override
    {
        const auto& rarities = GetMetaTables()->gachaRarities;
        // The layout counts rarities from 1, so row 0 of the table goes to rarity_1.
        for (size_t i = 0; i < rarities.size(); ++i)
            layout[Format("rarity_{0}.rate_value", i + 1)].SetText(Format("{0}%", rarities[i].weight));
        // Needs at least four rows. The first has no place in the text, which names the limits of
        // the other three.
        layout["gacha_desc"].SetTextByKey("POWERUP_RATES_DESC_2", rarities[1].pityLimit, rarities[2].pityLimit,
                                          rarities[3].pityLimit);
    }
};

const RegisterScreen<ResearchRatesPopup> registration(PopupGachaInfo);
}
}
