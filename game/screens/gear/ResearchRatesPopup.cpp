#include "game/defs/MetaTables.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <cmath>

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
        int total = 0;
        for (const GachaRarityMeta& rarity : rarities)
            total += rarity.weight;
        for (size_t i = 0; i < rarities.size(); ++i)
        {
            const float percent = 100 * float(rarities[i].weight) / float(std::max(total, 1));
            const bool isWhole = percent == std::floor(percent);
            layout[Format("rate_{0}", i + 1)].SetTextByKey("UNIT_PERCENT", isWhole ? Format("{0}", int(percent))
                                                                                   : FormatTenths(percent));
            layout[Format("sure_{0}", i + 1)].SetTextByKey("RESEARCH_SURE", rarities[i].pityLimit);
        }
    }
};

const RegisterScreen<ResearchRatesPopup> registration(PopupGachaInfo);
}
}
