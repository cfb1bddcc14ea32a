/*
 * Turns event rewards into lists of things to give and hands them over, and holds what the event
 * screens share. Each reward is first cleared of what the player owns, then merged with the
 * others, so that one list goes to the player. Granting doesn't record a claim: callers mark the
 * reward in the profile's seasons themselves. The rest picks the screen for the current event and
 * fills a mission row.
 */
#include "game/screens/events/EventActions.h"

#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/base/MissionText.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/LevelSections.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Lists what one reward brings this player: looks, trophies and factory events he doesn't own yet,
// then currencies. Coins as a replacement come only if all that leaves nothing.
std::vector<Reward> ListRewards(const DefEventReward& reward)
{
    std::vector<Reward> things = ListLooks(reward);
    for (const auto& trophy : reward.trophies)
        if (trophy)
            things.push_back({RewardType::Trophy, trophy->GetId(), 1});
    for (const AsciiString& trouble : reward.factoryEvents)
        things.push_back({RewardType::FactoryEvent, trouble, 1});
    // Must be worked out before the next line, which removes the owned things it is based on.
    const Reward replacement = GetCoinsInsteadOf(things);
    std::erase_if(things, IsOwned);
    for (const auto& [type, amount] : {std::pair(RewardType::Gold, reward.coins),
                                       {RewardType::HC, reward.hc},
                                       {RewardType::GachaToken, reward.gachaTokens}})
        if (amount > 0)
            things.push_back({type, {}, amount});
    // An owned look with 50 coins beside it gives just the 50 coins; an owned look alone gives the
    // replacement.
    if (things.empty() && replacement.amount > 0)
        things.push_back(replacement);
    return things;
}

// Equal things come together.
void AddRewards(std::vector<Reward>& all, const DefEventReward& added)
{
    for (const Reward& reward : ListRewards(added))
    {
        // Things that differ only in insteadOf stay separate, so the list keeps what each
        // replacement stands for.
        const auto isSame = [&](const Reward& other)
        { return other.type == reward.type && other.id == reward.id && other.insteadOf == reward.insteadOf; };
        // 100 coins from one reward and 50 from another become one entry of 150, at the place of
        // the first.
        if (const auto same = std::find_if(all.begin(), all.end(), isSame); same != all.end())
            same->amount += reward.amount;
        else
            all.push_back(reward);
    }
}
}

void GrantEventRewards(const DefEvent& event, const std::vector<size_t>& indices)
{
    std::vector<Reward> rewards;
    for (const size_t index : indices)
        if (index < event.rewards.size())
            AddRewards(rewards, event.rewards[index]);
    GiveRewards(rewards, RewardSource::Event);
}

bool GiveForgottenEventRewards()
{
    std::vector<Reward> all;
    AsciiString name;
    for (const auto& [event, index] : GetProfile()->seasons.TakeForgottenRewards())
    {
        // If rewards of several events are waiting, the message is titled with the last one's
        // name.
        name = event->name;
        AddRewards(all, event->rewards[index]);
    }
    // Also empty if the forgotten rewards bring nothing, so no message announces an empty gift.
    if (all.empty())
        return false;
    InfoPopup::Ask({.title = GetGameText(name),
                    .message = GetGameText("EVENT_FORGOTTEN_REWARDS"),
                    .button1 = {GetGameText("ARCADE_CLAIM")}});
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(RewardSource::Event);
    for (const Reward& reward : all)
        queue.AddReward(bundle, reward);
    return true; // the reward screen shows them after the message
}

void OpenCurrentEvent()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // The type has to match the canvas: each of the two event screens goes back to the main one if
    // the current event is of the other kind.
    if (const DefEvent* event = GetProfile()->seasons.GetCurrent())
        screens.Open(event->type == DefEvent::Type::MiniEvent ? CanvasMiniEvents : CanvasEvents);
    else if (!GetProfile()->sections.IsUnlocked(GameSection::Factory)) // events come with it
        screens.ShowMessage(Format(GetGameText("UNLOCKS_AT_XP_LVL"), GetOpeningLevel(GameSection::Factory)));
    else
        screens.ShowMessage(GetGameText("EVENT_NEXT_NO_AVAILABLE"));
}

AsciiString DescribeAmount(const DefEventReward& reward)
{
    // Compares bare numbers across currencies: 500 coins and 20 gacha tokens show as 500.
    const int amount = std::max({reward.coins, reward.hc, reward.gachaTokens});
    return amount > 0 ? FormatThousands(amount) : AsciiString();
}

void ShowEventMission(const Element& row, const DefEvent& event, int index)
{
    using State = SeasonMissionProgress::State;
    const SeasonMissionProgress progress = GetProfile()->seasons.GetMission(&event, index);
    row.FireTrigger(progress.state == State::Completed ? "set_mission_claim"
                    : progress.state == State::Claimed ? "set_mission_done"
                                                       : "set_mission_unfinished");
    // An index without a mission still gets its state above, but its texts and bar stay as they
    // are.
    const DefSeasonMission* mission = event.GetDayMission(index);
    if (!mission)
        return;
    const int target = mission->progressRequired;
    // Progress past the goal shows as the goal, so 12 of 10 reads 10/10. The inner max keeps the
    // upper bound from falling below 0, which clamp doesn't allow.
    const int done = std::clamp(progress.progress, 0, std::max(target, 0));
    row["description"].SetText(DescribeMission(*mission));
    row["value_missions"].SetText(Format("{0}/{1}", done, target));
    // The max avoids a division by zero for a mission with no goal; 3 of 10 fills the bar to 0.3.
    row["mission_bar"].SetAnimationTime("bar_fill", float(done) / float(std::max(target, 1)));
}
}
