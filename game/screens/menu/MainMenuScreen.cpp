/*
 * Runs the main menu while it is on screen: it fills the layout on entry, keeps it current each
 * frame, and turns button events into screens, messages or a run. OnEnterRunning resets the cached
 * values and refreshes everything; OnUpdateRunning then redoes the slower work only when money or
 * the clock has changed. Events are matched against the tables of doors, locks and animation moves
 * before the individual cases. quietTime and hasSpoken tie the parts together: the frame update
 * maintains them, and they decide when news, advice and the play button may act.
 */
#include "game/screens/menu/MainMenuScreen.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/MetaTables.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/events/EventActions.h"
#include "game/screens/gear/BadgesScreen.h"
#include "game/screens/gear/SkinsScreen.h"
#include "game/screens/menu/LevelSections.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/NewsPopups.h"
#include "game/screens/modes/LobbyRun.h"
#include "game/screens/shop/ShopRequests.h"
#include "game/services/GameCenterServices.h"
#include "game/services/Inbox.h"

#include <utility>

namespace Tavrel
{
namespace
{
// Nothing refers to this object; constructing it at program start is its whole effect.
const RegisterScreen<MainMenuScreen> registration(CanvasMain);

// A script is about to show something, so the player can't leave now.
bool HasToStay() { return GameCommandRunner::GetInstance()->IsAboutToShow(); }

// Buttons that open other screens, or say why they are locked
struct Door
{
    const char* event;
    ScreenId screen;
    // Without this, a press is ignored while the jetpack popup is open or about to open.
    bool opensBesideJetpack = false;
};
constexpr Door Doors[] = {
    {"jetpack_pressed", PopupJetpack, true},
    {"powerup_pressed", CanvasPowerup},
    {"garage_pressed", CanvasGarage},
    {"mission_pressed", CanvasMission},
    {"factory_pressed", CanvasFactory},
    {"stickers_pressed", CanvasStickers},
    {"map_pressed", CanvasMap},
    {"game_modes_pressed", CanvasGameModes},
    {"shop_pressed", CanvasShop, true},
    {"prestige_pressed", PopupPrestigeUnlock, true},
    {"daily_pressed", PopupDailyLogin, true},
};

// The section is a template argument so that each instance fits the plain function pointer in
// Lock.
template <GameSection section>
AsciiString GetLevelOf(const ScreenEvent&)
{
    return Format("{0}", GetOpeningLevel(section));
}

// Slots count from 0, as OnEnterRunning writes them into the buttons. Slot 0, or one that no level
// grants, gives the arcade's opening level. Stored levels count from 0 too: a row with level 6 is
// shown as 7.
AsciiString GetBadgeSlotLevel(const ScreenEvent& event)
{
    const int slot = event.inheritedUserData.ToInt();
    const XpLevelMeta* level = slot > 0 ? GetMetaTables()->FindXpLevelWithBadgeSlot(slot) : nullptr;
    return Format("{0}",
                  level ? level->level + 1 : GetOpeningLevel(GameSection::Arcade)); // badges come with the arcade
}

// Takes the front of the list, so the order of the entries matters. The argument is empty if there
// are no entries or the laboratory isn't found.
AsciiString GetFirstEndlessLab(const ScreenEvent&)
{
    const std::vector<EndlessLabEntry>& labs = GetDefs<DefLab>().endless.labs;
    const DefLab* lab = labs.empty() ? nullptr : GetDefs<DefLab>().GetStoryLab(labs.front().storyLabNeeded);
    return lab ? GetGameText(lab->name) : AsciiString();
}

AsciiString GetFirstAlbumLab(const ScreenEvent&)
{
    const DefAlbum* album = GetDefs<DefAlbum>().GetNearest(0);
    const DefLab* lab = album ? GetDefs<DefLab>().GetStoryLab(album->storyLabIndex) : nullptr;
    return lab ? GetGameText(lab->name) : AsciiString();
}

// Messages for locked doors, and for features that don't exist yet
struct Lock
{
    const char* event;
    const char* text;
    AsciiString (*getArgument)(const ScreenEvent& event);
};
// The arguments are functions because levels and names must be looked up at the press, when
// definitions are loaded and the language is known.
constexpr Lock Locks[] = {
    {"powerup_pressed_locked", "UNLOCKS_AT_XP_LVL", GetLevelOf<GameSection::Powerups>},
    {"mission_pressed_locked", "UNLOCKS_AT_XP_LVL", GetLevelOf<GameSection::Missions>},
    {"daily_pressed_locked", "UNLOCKS_AT_XP_LVL", GetLevelOf<GameSection::Missions>}, // gifts come with them
    {"garage_pressed_locked", "UNLOCKS_AT_XP_LVL", GetLevelOf<GameSection::Garage>},
    {"game_modes_pressed_locked", "CHALLENGE_UNLOCK", GetFirstEndlessLab}, // that mode opens first
    {"factory_pressed_locked", "UNLOCKS_AT_XP_LVL", GetLevelOf<GameSection::Factory>},
    {"badge_pressed_locked", "UNLOCKS_AT_XP_LVL", GetBadgeSlotLevel},
    {"stickers_pressed_locked", "STICKER_ALBUM_LOCKED", GetFirstAlbumLab},
    {"news_pressed", "COMING_SOON", [](const ScreenEvent&) { return AsciiString(); }},
};

// How the layout's animations move the jetpack
constexpr std::pair<const char*, MainMenuScreen::JetpackMove> JetpackEvents[] = {
    {"anim_event_jetpack_main_idle", MainMenuScreen::JetpackMove::Idle},
    {"anim_event_jetpack_upgrade_idle", MainMenuScreen::JetpackMove::UpgradeIdle},
    {"anim_event_jetpack_upgrade_core", MainMenuScreen::JetpackMove::UpgradeIdle},
    {"anim_event_jetpack_upgrade_start", MainMenuScreen::JetpackMove::UpgradeStat},
};

constexpr float FirstOfferTime = 3; // seconds
constexpr float NextOfferTime = 5;
}

// Entering and leaving

void MainMenuScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    // CatchUp may have begun this visit before the screen became active. Its flag is used up here,
    // so the next entry begins a visit again.
    if (!std::exchange(hasCaughtUp, false))
        BeginVisit();
    shownSwitches.clear();
    shownOffers.clear();
    // Impossible values, so that the first update finds a difference and runs its slower part.
    shownEnergy = shownMoney = -1;
    shownSecond = shownEventTime = -1;
    shownEvent = nullptr;
    offerTime = FirstOfferTime;
    isOfferHeld = false;
    GameCenterServices::GetInstance().ShowAccessPoint(true);

    BringBackMenu();

    // The number comes back as inherited user data when a badge button is pressed: button_badge_1
    // sends 0, button_badge_3 sends 2.
    for (int slot = 0; slot < 3; ++slot)
        layout[Format("button_badge_{0}", slot + 1)].SetUserData(Format("{0}", slot));
    // The same cost that StartRun passes on.
    layout["play_energy_value"].SetText(Format("{0}", GetMetaTables()->energy.runCost));
    for (const char* hidden : {"disable_panel_debug", "swipie_offers_disable", "event_disable"})
        layout.FireTrigger(hidden);
    RefreshCore();
    RefreshJetpackStats();
    RefreshBadges();
    RefreshSkins();
    RefreshJetpackAnimation(JetpackMove::Idle);
    RefreshDoors();
    RefreshEvent();
}

void MainMenuScreen::OnExitRunning() { GameCenterServices::GetInstance().ShowAccessPoint(false); }

void MainMenuScreen::OnLanguageChanged()
{
    RefreshNextRun();
    // Forget the cached time first, or text in the old language could stay until the time changes.
    shownEventTime = -1;
    RefreshEvent();
}

// Every frame

void MainMenuScreen::OnUpdateRunning(float seconds, float)
{
    PlayerProfile& profile = *GetProfile();
    RefreshPlay();
    // The first cast makes the whole sum 64 bits wide. It only serves to notice changes: if 10
    // coins go and 10 XP come, the sum is equal, and the next second brings the refresh.
    const int64_t money = int64_t(profile.wallet.Get(Currency::Coins)) + profile.wallet.Get(Currency::HC) +
                          profile.wallet.Get(Currency::XP);
    if (money != shownMoney || profile.Now() != shownSecond)
    {
        shownMoney = money;
        shownSecond = profile.Now();
        // Clocks, shop and sections come first, so the doors and the event are drawn from this
        // frame's state.
        profile.factory.FixClocks();
        profile.shop.Update();
        UnlockSections();
        RefreshDoors();
        RefreshEvent();
    }
    TurnOffers(seconds);

    const bool isAlone = !Screens().HasOpen(ScreenKind::Popup) && Screens().IsOpenOrPending(GetId());
    GameCenterServices::GetInstance().ShowAccessPoint(isAlone);
    quietTime = isAlone ? quietTime + seconds : 0;
    // A popup that the player opened counts too. Advice and the upgrade reminder then wait until
    // BeginVisit sees another run.
    hasSpoken |= !isAlone;
    if (!isAlone)
        return;
    // Don't interrupt a script that shows the player around, nor a link that leads somewhere else.
    if (!GameCommandRunner::GetInstance()->IsRunning() && !Screens().HasPendingLink())
        OpenNextNotice() || LeadOn();
    ShowNewExperience();
}

// After the rewards are closed, new experience runs into the bar.
void MainMenuScreen::ShowNewExperience()
{
    auto* bar = Screens().Find<MainBarScreen>();
    if (!bar)
        return;
    // One step per frame: gained levels are acknowledged first, and a later frame starts the next
    // animation.
    if (bar->GetGainedLevels() > 0)
        bar->AcknowledgeLevels();
    else if (bar->IsXpAnimationDone())
        bar->StartXpAnimation();
}

// Shows one offer after the other, unless the player is touching them.
void MainMenuScreen::TurnOffers(float seconds)
{
    if (isOfferHeld || shownOffers.size() < 2)
        return;
    offerTime -= seconds;
    if (offerTime > 0)
        return;
    // Set anew rather than added to, so a very long frame still turns only one offer.
    offerTime = NextOfferTime;
    layout["swipie_offers"].LeafThrough();
}

// What the player does

void MainMenuScreen::OnEvent(const ScreenEvent& event)
{
    if (event.kind != ScreenEvent::Kind::Trigger)
        return;
    // The first match ends the handling. GoTo makes the check for running scripts.
    for (const Door& door : Doors)
        if (event.Is(door.event) && (door.opensBesideJetpack || !Screens().IsOpenOrPending(PopupJetpack)))
            return GoTo(door.screen);
    // Without a slot the popup gets -1; the data "2" gives slot 2.
    if (const AsciiString& slot = event.inheritedUserData; event.Is("badge_pressed") && !HasToStay())
        return Screens().Open(PopupBadges, BadgesRequest{slot.IsEmpty() ? -1 : slot.ToInt()});
    // Must precede the locks, which hold the same event and would promise a level for a mode that
    // is disabled.
    if (event.Is("badge_pressed_locked") && !GetDefs<DefGameMode>().isArcadeEnabled)
        return Screens().ShowMessage(GetGameText("COMING_SOON"));
    for (const Lock& lock : Locks)
        if (event.Is(lock.event))
            return Screens().ShowMessage(Format(GetGameText(lock.text), lock.getArgument(event)));
    for (const auto& [name, move] : JetpackEvents)
        if (event.Is(name))
            return RefreshJetpackAnimation(move);

    if (event.Is("play_pressed"))
    {
        if (!WasMeantForPopup())
            StartRun();
    }
    else if (event.Is("leaderboard_pressed"))
        ShowLeaderboard(Leaderboard::Story);
    else if (event.Is("more_pressed"))
        OpenDrawer(!isDrawerOpen);
    else if (event.Is("skins_hero_pressed") || event.Is("skins_jetpack_pressed"))
        OpenSkins(event.Is("skins_jetpack_pressed"));
    else if (event.Is("events_pressed"))
        OpenCurrentEvent();
    else if (event.Is("event_pressed"))
        Screens().Open(PopupDevNotes, NoteRequest{"note_endless_event.tex", "TIP_EVENTS_1"});
    else if (event.Is("offer_pressed"))
        OpenOffer(event.inheritedUserData);
    else if (event.Is("swipie_offers_pressed") || event.Is("swipie_offers_released"))
    {
        // Pressing and releasing both restart the full wait, so an offer doesn't turn right after
        // the finger lifts.
        isOfferHeld = event.Is("swipie_offers_pressed");
        offerTime = NextOfferTime;
    }
    else if (event.Is("reload_jetpack_spine"))
        RefreshSkins();
}

// Players who close several popups with a key easily press it once too often. That must not cost them energy.
bool MainMenuScreen::WasMeantForPopup() const
{
    constexpr float Surprise = 1; // second
    // quietTime is 0 while a popup is open. With a focused component, a press after 0.4 seconds is
    // dropped and one after 1.2 seconds starts the run; without focus, none is dropped.
    return quietTime < Surprise && UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
}

void MainMenuScreen::OpenDrawer(bool isOpen)
{
    // Stores the new state and stops if nothing changes, so OnBack may call this with the drawer
    // already closed.
    if (std::exchange(isDrawerOpen, isOpen) == isOpen)
        return;
    const Component* drawer = flow.GetLayout(GetId())->FindDescendant("drawer");
    // Move the focus out before closing, or it would stay on a button inside the closed drawer.
    if (!isOpen && drawer && UserInterfaceManager::GetInstance().GetDpadFocus().IsFocusedWithin(*drawer))
        SetFocusTarget(layout["button_more"]);
    layout.FireTrigger(isOpen ? "drawer_open" : "drawer_close");
    // Comes after isDrawerOpen has changed, because GetBarPartsInTheWay depends on it.
    Screens().ConfigureMainBar();
}

void MainMenuScreen::OnBack() { OpenDrawer(false); }

// On tablets, the bar's leaderboard button would cover the drawer.
uint32_t MainMenuScreen::GetBarPartsInTheWay() const
{
    return isDrawerOpen && GetRenderer().IsTablet() ? uint32_t(BarGameCenter) : 0;
}

void MainMenuScreen::GoTo(ScreenId screen)
{
    if (HasToStay())
        return;
    PlayerProfile& profile = *GetProfile();
    if (screen == CanvasStickers)
    {
        // DetectAlbums sets this when a new album opens; visiting the album settles it.
        profile.album.isNotificationPending = false;
        profile.sections.SetDiscovered(GameSection::Stickers, true);
    }
    if (screen == PopupDailyLogin)
    {
        // Counts only openings by button; OpenNotice opens the same popup without passing through
        // here.
        profile.calendar.CountRewardShown();
        profile.RequestSave();
    }
    Screens().Open(screen);
}

void MainMenuScreen::OpenSkins(bool areForJetpacks) { Screens().Open(PopupSkins, SkinsRequest{areForJetpacks}); }

void MainMenuScreen::OpenOffer(const AsciiString& offer) { Screens().Open(PopupShopOffer, ShopOfferRequest{offer}); }

void MainMenuScreen::StartRun()
{
    if (HasToStay())
        return;
    // Only a run that really starts requests the update, which LeadOn then polls once the menu is
    // quiet.
    if (StartLobbyRun({}, GetMetaTables()->energy.runCost))
        updates.RequestAfterRun();
}
}
