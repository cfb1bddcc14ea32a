/*
 * Puts the jetpack screen and an embedded badges screen on one canvas and switches between them
 * with two tabs. The class inherits the jetpack half and passes each screen callback on to the
 * badges member by hand, so a callback that isn't forwarded never reaches the badges. Both halves
 * run all the time, whichever panel is in front; ShowPanel changes only the layout, the main bar
 * and what counts as discovered. ShowNews keeps the marks on the tabs up to date.
 */
#include "game/screens/gear/GearScreen.h"

#include "engine/render/IRenderer.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSprite.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/WornJetpack.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/ScreenFlow.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
const RegisterScreen<GearScreen> registration(CanvasJetpack);

bool HasBadgeNews(const PlayerProfile& profile)
{
    // A locked section has no news. Once it is unlocked, an affordable upgrade, an unseen badge or
    // a tab that was never opened is enough.
    return profile.sections.IsUnlocked(GameSection::Badges) &&
           (profile.badges.CanUpgradeAny() || profile.badges.HasUndiscovered() ||
            !profile.sections.IsDiscovered(GameSection::Badges));
}
}

void GearScreen::OnEnterRunning()
{
    JetpackScreen::OnEnterRunning();
    // Read beforehand, because the badges' own OnEnterRunning marks the section as discovered,
    // even when the jetpack tab is in front.
    const bool wereBadgesSeen = GetProfile()->sections.IsDiscovered(GameSection::Badges);
    badges.OnEnterRunning();
    GetProfile()->sections.SetDiscovered(GameSection::Badges,
                                         wereBadgesSeen); // not before their tab is open
    // After the flag is restored: if the badges are the open panel, this marks them as discovered,
    // and restoring later would undo that.
    ShowPanel(panel);
    ShowSkin();
    // Empty values differ from both true and false, so the first ShowNews fires a trigger for each
    // tab.
    shownNews = {};
}

void GearScreen::OnExitRunning()
{
    badges.OnExitRunning();
    JetpackScreen::OnExitRunning();
}

void GearScreen::OnUpdateRunning(float seconds, float stateTime)
{
    JetpackScreen::OnUpdateRunning(seconds, stateTime);
    badges.OnUpdateRunning(seconds, stateTime);
    ShowNews();
}

void GearScreen::OnLanguageChanged()
{
    JetpackScreen::OnLanguageChanged();
    badges.OnLanguageChanged();
    ShowSkin();
}

void GearScreen::OnBack()
{
    // Without this test, the badges would hand the call on to ScreenBase::OnBack when no slot is
    // selected.
    if (badges.IsSelecting())
        badges.OnBack();
}

void GearScreen::ShowPanel(Panel shown)
{
    // Set first, because GetBarPartsInTheWay reads it further down.
    panel = shown;
    if (panel == Panel::Badges)
        GetProfile()->sections.SetDiscovered(GameSection::Badges, true);
    GetAnalytics().SendDiscovery(panel == Panel::Badges ? "badges" : "jetpack");
    layout.FireTrigger(panel == Panel::Badges ? "set_panel_badges" : "set_panel_stats");
    if (auto* bar = Screens().Find<MainBarScreen>())
    {
        ScreenFlow::GetInstance().ChangeBar(BarMain);
        bar->SetTips(panel == Panel::Badges ? "info_gadgets" : "info_jetpacks");
        bar->SetTitle(panel == Panel::Badges ? "SCREEN_TITLE_BADGES" : "SCREEN_TITLE_GEAR");
        const uint32_t parts = panel == Panel::Badges ? BarMaterials : BarKudos | BarGems | BarPlus;
        // The title is added for both panels and then taken away where the tabs cover it: on a
        // phone, the stats panel keeps kudos, gems and plus, while the badges panel keeps
        // materials and title.
        bar->ShowParts((parts | BarTitle) & ~GetBarPartsInTheWay(),
                       BarTitle | BarMaterials | BarKudos | BarGems); // badges cost no gems
    }
}

// On phones, the tabs are where the title would be.
uint32_t GearScreen::GetBarPartsInTheWay() const
{
    const bool isPhone = !GetRenderer().IsTablet();
    return isPhone && panel == Panel::Stats ? uint32_t(BarTitle) : 0;
}

void GearScreen::ShowSkin()
{
    const DefJetpackSkin* skin = GetProfile()->wardrobe.GetJetpackSkin();
    // Without a skin, the empty text clears the name of the former one.
    layout["skin_equipped_name"].SetText(skin ? skin->name : AsciiString());
    if (const DefSprite* sprite = GetWornJetpack(skin))
    {
        // The skeleton comes first, as the skin and the animation are looked up in it.
        layout["jetpack_skin"].SetSkeleton(sprite->filename, sprite->filenameSkel);
        layout["jetpack_skin"].SetSkeletonSkin(sprite->skin);
        layout["jetpack_skin"].SetSkeletonAnimation("idle");
    }
}

void GearScreen::ShowNews()
{
    const PlayerProfile& profile = *GetProfile();
    // The order must match shownNews, which is compared by index.
    const std::pair<const char*, bool> tabs[] = {{"notification_jetpack", profile.jetpacks.HasAffordableAction()},
                                                 {"notification_badges", HasBadgeNews(profile)}};
    // Runs on every update, but fires a trigger only when a state has changed.
    for (size_t i = 0; i < std::size(tabs); ++i)
        if (const auto& [tab, hasNews] = tabs[i]; shownNews[i] != hasNews)
        {
            shownNews[i] = hasNews;
            layout[tab].FireTrigger(hasNews ? "notification_enable" : "notification_disable");
        }
}

void GearScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("tab_stats_pressed"))
        ShowPanel(Panel::Stats);
    else if (event.Is("tab_badges_pressed") || event.Is("tab_badges_pressed_locked"))
    {
        // The profile decides, not the button's state, so both events lead to the same check.
        if (GetProfile()->sections.IsUnlocked(GameSection::Badges))
            ShowPanel(Panel::Badges);
        else
            ExplainBadgesLock();
    }
    else
    {
        // Both halves get the event; the badges react only to the names they know.
        JetpackScreen::OnEvent(event);
        badges.OnEvent(event);
    }
}

// The level that opens the arcade also opens the badges.
void GearScreen::ExplainBadgesLock() const
{
    if (!GetDefs<DefGameMode>().isArcadeEnabled)
        return Screens().ShowMessage(GetGameText("COMING_SOON"));
    // The opening level is shown as it is, unlike the levels in XpLevelMeta, to which the badges
    // screen adds 1.
    Screens().ShowMessage(Format(GetGameText("UNLOCKS_AT_XP_LVL"), GetOpeningLevel(GameSection::Arcade)));
}
}
