/*
 * Runs two popups. The first pays an event's bonus reward, either for visiting another game or for
 * finishing the event's first missions. It takes the event from the request it was opened with and
 * fills the layout from it; a press on its button claims what is due, opens the link in visit mode
 * and closes the popup. The claim is kept in the profile's seasons, where other screens can look
 * it up afterwards. The second popup shows a button for each game whose page is configured.
 */
#include "game/screens/events/CrossPromotionPopup.h"

#include "engine/platform/ios/OpenUrl.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "game/defs/DefSkin.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Seasons.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/events/EventActions.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr size_t PromotedReward = DefEvent::BonusReward;
constexpr int MissionsNeeded = 3;

// The fourth reward of an event: for visiting another game, or for completing the event's first missions
class CrossPromotionPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { Fill(); }
    void OnEvent(const ScreenEvent& event) override;

    void Fill();
    AsciiString Describe() const;
    bool CanTakeReward() const;
    bool IsRewardOwned() const;
    void TakeReward();

    // Null until OnEnterRunning has read the request. Fill and OnEvent check it; the helpers below
    // them use it unchecked, so call those only after such a check.
    const DefEvent* event = nullptr;
};

const RegisterScreen<CrossPromotionPopup> registration(PopupCrossPromotion);

void CrossPromotionPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    event = GetRequest<CrossPromotionRequest>().event;
    if (event)
        Fill();
    else
        Close();
}

void CrossPromotionPopup::Fill()
{
    if (!event)
        return;
    layout["xpromo_title"].SetTextByKey(event->xpromo.title);
    layout["xpromo_desc"].SetText(Describe());
    const bool isForVisit = event->IsBonusForVisit();
    if (isForVisit)
        layout["icon_app"].SetPicture(event->xpromo.iconApp);
    layout.FireTrigger(isForVisit ? "set_mode_visit_url" : "set_mode_complete_missions");
    layout["text_go"].SetText(isForVisit ? "XPROMO_GO" : "LOGIN_DAILY_CLAIM");
    layout["icon_reward"].SetPicture(event->xpromo.iconReward);
    // For a visit the button stays enabled even after the claim, because it still opens the other
    // game. For missions it is enabled only while there is something to take.
    layout.FireTrigger(CanTakeReward() || isForVisit ? "set_button_go_enable" : "set_button_go_disable");
}

AsciiString CrossPromotionPopup::Describe() const
{
    // A claimed reward has one text for both modes, so this comes before the mode is looked at.
    if (GetProfile()->seasons.IsRewardClaimed(event, PromotedReward))
        return GetGameText("EVENT_MINI_REWARD_TAKEN");
    const DefEventsList& events = GetDefs<DefEvent>();
    const AsciiString coins = FormatThousands(events.defaultCoinsReward);
    if (!event->IsBonusForVisit())
        return IsRewardOwned() ? Format(GetGameText("EVENT_MINI_REWARD_OWNED"), coins)
                               : GetGameText("EVENT_MINI_MISSION_REWARD_ALL");
    const AsciiString game = GetGameText(event->xpromo.description);
    return IsRewardOwned() ? Format(GetGameText("EVENT_MINI_VISIT_OWNED"), game, coins)
                           : Format(GetGameText(events.xpromoDescription), game);
}

// The reward is given once per event.
bool CrossPromotionPopup::CanTakeReward() const
{
    const PlayerProfile& profile = *GetProfile();
    if (profile.seasons.IsRewardClaimed(event, PromotedReward))
        return false;
    // A visit has no condition to meet beforehand: the press itself earns the reward.
    if (event->IsBonusForVisit())
        return true;
    // Completed and Claimed both count as done. With Claimed, Completed and Uncompleted, the third
    // mission still holds the reward back.
    for (int i = 0; i < MissionsNeeded; ++i)
        if (profile.seasons.GetMission(event, i).state == SeasonMissionProgress::State::Uncompleted)
            return false;
    return true;
}

// The player then gets coins instead.
bool CrossPromotionPopup::IsRewardOwned() const
{
    const std::vector<Reward> looks = ListLooks(event->rewards[PromotedReward]);
    // all_of is true for an empty list, so without the first check a reward that has no looks
    // would count as owned.
    return !looks.empty() && std::all_of(looks.begin(), looks.end(), IsOwned);
}

void CrossPromotionPopup::OnEvent(const ScreenEvent& screenEvent)
{
    if (!event || !screenEvent.Is("go_pressed"))
        return;
    // Claiming comes before the link, as opening it can take the player out of the app. On later
    // presses CanTakeReward is false and only the link opens.
    if (CanTakeReward())
        TakeReward();
    if (event->IsBonusForVisit())
        OpenURL(std::string(event->xpromo.url.View()));
    Close();
}

void CrossPromotionPopup::TakeReward()
{
    // The claim is recorded before anything is given, so another press finds CanTakeReward false.
    GetProfile()->seasons.SetRewardClaimed(event, PromotedReward, true);
    GetProfile()->RequestSave();
    GrantEventRewards(*event, {PromotedReward});
}

// Two other games from the same makers
class MoreGamesPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    static bool HasAnyPage() { return std::any_of(std::begin(Games), std::end(Games), HasPage); }

private:
    struct Game
    {
        const char* button;
        const char* page; // the setting with its address
    };
    static constexpr Game Games[] = {{"button_zv", "store_page_classic"}, {"button_pv", "store_page_plumvex"}};
    static bool HasPage(const Game& game) { return !GetRemoteConfigString(game.page).IsEmpty(); }

    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        for (const Game& game : Games)
        {
            // Both buttons send the same event; OnEvent tells the games apart by this name.
            layout[game.button].SetUserData(game.button);
            layout[game.button].SetProperty("visible", HasPage(game));
        }
    }
    void OnEvent(const ScreenEvent& event) override
    {
        for (const Game& game : Games)
            if (event.Is("game_pressed") && event.inheritedUserData == game.button)
                OpenURL(GetRemoteConfigString(game.page).CString());
    }
};

const RegisterScreen<MoreGamesPopup> moreGames(PopupMoreGames);
}

bool HasMoreGames() { return MoreGamesPopup::HasAnyPage(); }
}
