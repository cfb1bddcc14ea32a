#include "game/screens/events/EventActions.h"

#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>

namespace Tavrel
{
void GrantEventReward(const DefEvent& event, size_t index)
{
    if (index >= event.rewards.size())
        return;
    const DefEventReward& reward = event.rewards[index];
    std::vector<Reward> things = ListLooks(reward);
    for (const auto& trophy : reward.trophies)
        if (trophy)
            things.push_back({RewardType::Trophy, trophy->GetId(), 1});
    for (const AsciiString& trouble : reward.factoryEvents)
        things.push_back({RewardType::FactoryEvent, trouble, 1});
    for (const auto& [type, amount] : {std::pair(RewardType::Gold, reward.coins),
                                       {RewardType::HC, reward.hc},
                                       {RewardType::GachaToken, reward.gachaTokens}})
        if (amount > 0)
            things.push_back({type, {}, amount});

    const Reward consolation{RewardType::Gold, {}, GetDefs<DefEvent>().defaultCoinsReward};
    if (!GiveRewards(things, RewardSource::Event) && consolation.amount > 0)
        GiveRewards({&consolation, 1}, RewardSource::Event);
}

void OpenCurrentEvent()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (const DefEvent* event = GetProfile()->seasons.GetCurrent())
        screens.Open(event->type == DefEvent::Type::MiniEvent ? CanvasMiniEvents : CanvasEvents);
    else
        screens.ShowMessage(GetGameText("EVENT_NEXT_NO_AVAILABLE"));
}

AsciiString DescribeAmount(const DefEventReward& reward)
{
    const int amount = std::max({reward.coins, reward.hc, reward.gachaTokens});
    return amount > 0 ? FormatThousands(amount) : AsciiString();
}
}
