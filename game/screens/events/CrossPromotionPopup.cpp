#include "engine/platform/ios/OpenUrl.h"
#include "engine/platform/ios/SettingDefaults.h"
#include "game/defs/DefSkin.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"
#include "game/screens/events/EventActions.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr size_t PromotedReward = 3;
constexpr int MissionsNeeded = 3;

// The fourth reward of an event: for a look at another game, or for the event's first missions.
class CrossPromotionPopup final : public ScreenBase
{
public:
    CrossPromotionPopup() : ScreenBase(PopupCrossPromotion) {}

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { Fill(); }
    void OnEvent(const ScreenEvent& event) override;

    void Fill();
    bool CanTakeReward() const;
    void TakeReward();

    const DefEvent* event = nullptr;
};

const RegisterScreen<CrossPromotionPopup> registration(PopupCrossPromotion);

bool IsForVisit(const DefEvent& event)
{
    return event.rewards[PromotedReward].unlockMethod == DefEventReward::UnlockMethod::VisitUrl;
}

void CrossPromotionPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    event = MenuRequest::GetInstance().promotion;
    if (event)
        Fill();
    else
        Close();
}

void CrossPromotionPopup::Fill()
{
    if (!event)
        return;
    SetTextByKey("xpromo_title", event->xpromo.title);
    if (IsForVisit(*event))
    {
        SetTextByKey("xpromo_desc", GetDefs<DefEvent>().xpromoDescription, GetGameText(event->xpromo.description));
        SetTexture("icon_app", event->xpromo.iconApp.texture, event->xpromo.iconApp.atlas);
        FireTrigger("set_mode_visit_url");
    }
    else
    {
        SetTextByKey("xpromo_desc", "EVENT_MINI_MISSION_REWARD_ALL");
        FireTrigger("set_mode_complete_missions");
    }
    SetTexture("icon_reward", event->xpromo.iconReward.texture, event->xpromo.iconReward.atlas);
    FireTrigger(CanTakeReward() || IsForVisit(*event) ? "set_button_go_enable" : "set_button_go_disable");
}

// Once for each event
bool CrossPromotionPopup::CanTakeReward() const
{
    const PlayerProfile& profile = *GetProfile();
    if (profile.seasons.IsRewardClaimed(event, PromotedReward))
        return false;
    if (IsForVisit(*event))
        return true;
    for (int i = 0; i < MissionsNeeded; ++i)
        if (profile.seasons.GetMission(event, i).state == SeasonMissionProgress::State::Uncompleted)
            return false;
    return true;
}

void CrossPromotionPopup::OnEvent(const ScreenEvent& screenEvent)
{
    if (!event || !screenEvent.Is("go_pressed"))
        return;
    if (CanTakeReward())
        TakeReward();
    if (IsForVisit(*event))
        OpenURL(std::string(event->xpromo.url.View()));
    Close();
}

void CrossPromotionPopup::TakeReward()
{
    GetProfile()->seasons.SetRewardClaimed(event, PromotedReward, true);
    GetProfile()->RequestSave();
    GrantEventReward(*event, PromotedReward);
}

// Two other games by the same makers
class MoreGamesPopup final : public ScreenBase
{
public:
    MoreGamesPopup() : ScreenBase(PopupMoreGames) {}

private:
    struct Game
    {
        const char* button;
        const char* page; // a setting
    };
    static constexpr Game Games[] = {{"button_zv", "store_page_classic"}, {"button_pv", "store_page_plumvex"}};

    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        for (const Game& game : Games)
            SetUserData(game.button, game.button);
    }
    void OnEvent(const ScreenEvent& event) override
    {
        for (const Game& game : Games)
            if (event.Is("game_pressed") && event.inheritedUserData == game.button)
                OpenURL(std::string(GetSettingDefault(game.page)));
    }
};

const RegisterScreen<MoreGamesPopup> moreGames(PopupMoreGames);
}
}
