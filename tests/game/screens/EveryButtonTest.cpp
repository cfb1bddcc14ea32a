/*
 * Lets an automatic player press its way through the menus and checks that it reaches the expected
 * screens and finds its way back from them. The test unlocks everything when the profile is
 * loaded, then calls Walker::Step at a fixed interval once the menu is open. A step does one
 * thing: end a run, press a button, go back, open the drawer or finish a round in the main menu.
 * The walker remembers pressed buttons by path and is done after a round that brought nothing new
 * beyond the menus it passes through. Screens that it can't be expected to reach are added by hand
 * before the final comparison.
 */
#include "engine/entity/GameCoreEntity.h"
#include "game/defs/DefCollection.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Wallet.h"
#include "game/services/StorePurchases.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

#include <set>
#include <utility>

using namespace Tavrel;

namespace
{
// Explores the menus like a child: presses the first button that it hasn't pressed yet, and goes back if there is none.
// Runs end in the main menu, so it visits all screens again until there is nothing new on any of them.
class Walker
{
public:
    // The order matters: a run is ended before screens are looked at, new buttons come before
    // going back, and the drawer is opened only when the main menu has nothing else left.
    void Step()
    {
        GameplayController& gameplay = *GameplayController::GetInstance();
        if (gameplay.IsStarting())
            return;
        if (gameplay.IsRunning())
        {
            ++runs;
            ++GetProfile()->statistics.playedRaces; // the menu has news after runs that count
            return gameplay.End(DefAppCommand::EndReason::Quit);
        }
        const ScreenId screen = FindTopScreen();
        // A screen that isn't active yet, or no longer, gets no press; the next step looks again.
        if (screen == NoScreen)
            return;
        seen.insert(screen);
        // Results and rewards are left by GoBack without trying their buttons.
        if (screen != CanvasResults && screen != PopupReward && PressNext(screen))
            return;
        if (screen != CanvasMain)
            return GoBack(screen);
        if (OpenDrawer())
            return;
        // A round ends here, with the drawer open and nothing left to press. If 5 new buttons were
        // pressed since the last round, the count goes back to 0 and another round follows; if
        // there were none, the walk is done. Forgetting the buttons on the way lets the next round
        // enter the same screens again and reach what was left there.
        isDone = std::exchange(newPresses, 0) == 0;
        std::erase_if(pressed, IsOnTheWay);
    }

    bool isDone = false;
    int presses = 0;
    int runs = 0;
    std::set<ScreenId> seen;

private:
    static constexpr std::string_view DrawerButton = "button_more";

    // A popup lies over the canvas, so it is asked first.
    static ScreenId FindTopScreen()
    {
        const GameScreenManager& screens = GameScreenManager::GetInstance();
        const ScreenBase* top = screens.GetTopPopup() ? screens.GetTopPopup() : screens.GetCanvas();
        return top && top->IsActive() ? top->GetId() : NoScreen;
    }

    // Opens the drawer, which contains more buttons. It closes when the player leaves.
    static bool OpenDrawer()
    {
        const Component* menu = ScreenFlow::GetInstance().GetLayout(CanvasMain);
        if (menu->FindDescendant("drawer")->IsVisible())
            return false;
        FindVisibleButton(CanvasMain, DrawerButton)->Click();
        return true;
    }

    // These buttons would restart or end the program.
    static bool IsLeftAlone(ScreenId screen, const std::string& path)
    {
        // The drawer's button is left out for another reason: OpenDrawer clicks it once the
        // visible buttons are used up.
        return screen == PopupSaveSlots || screen == PopupInfo || path.find("button_prestige") != path.npos ||
               path.ends_with(DrawerButton) || path.ends_with("/quit");
    }

    // Buttons with these names leave a screen, so PressNext keeps them for last. Otherwise the
    // walker could leave before it has tried the rest.
    static bool IsWayOut(const Component& button)
    {
        static const std::set<std::string_view> names{"outside", "paper",     "exit", "close",
                                                      "later",   "button_ok", "back", "home"};
        return names.contains(button.GetName().View());
    }

    // Tells the buttons of the main menu, the game modes and the main bar from the others by a
    // part of their path.
    static bool IsOnTheWay(const std::string& path)
    {
        return path.find("/canvas_main/") != path.npos || path.find("/canvas_game_modes/") != path.npos ||
               path.find("/bar_main/") != path.npos;
    }

    // Joins the names from the root down with slashes. Siblings with the same name share a path,
    // so pressing one of them counts for the others too.
    static std::string GetPath(const Component& component)
    {
        const Component* parent = component.GetUIParent();
        return (parent ? GetPath(*parent) + "/" : std::string()) + std::string(component.GetName().View());
    }

    // Searches depth first for a button with an unpressed path and returns false if there is none.
    // The search stops at the first ordinary button, while a way out is only noted and used if
    // nothing else turns up.
    bool PressNext(ScreenId screen)
    {
        ComponentButton* button = nullptr;
        ComponentButton* wayOut = nullptr;
        const auto look = [&](const auto& self, Component& component) -> void
        {
            // A disabled or hidden component hides its whole branch from the search.
            if (button || !component.enabled || !component.IsVisible())
                return;
            if (auto* found = GameCore::Cast<ComponentButton>(&component); found && found->CanReceiveInput())
                if (const std::string path = GetPath(component); !IsLeftAlone(screen, path) && !pressed.contains(path))
                    (IsWayOut(component) ? wayOut : button) = found;
            for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
                self(self, *child);
        };
        // The main bar is searched after the screen itself, and only with a canvas; under a popup
        // its buttons don't count.
        for (const ScreenId id : {screen, BarMain})
            if (Component* layout = ScreenFlow::GetInstance().GetLayout(id);
                layout && (id == screen || GetScreenKind(screen) == ScreenKind::Canvas))
                look(look, *layout);
        if (!button)
            button = wayOut;
        if (!button)
            return false;
        // The path is taken before the click, because the click may change the components.
        const std::string path = GetPath(*button);
        pressed.insert(path);
        button->Click();
        ++presses;
        // Buttons on the way are pressed again in each round. If they counted, no round would ever
        // be without news and the walk couldn't end.
        newPresses += IsOnTheWay(path) ? 0 : 1;
        return true;
    }

    static void GoBack(ScreenId screen)
    {
        if (screen == PopupReward)
            RewardQueue::GetInstance()->Clear();
        if (screen == PopupReward || screen == PopupInfo) // they can't be closed without an answer
            return GameScreenManager::GetInstance().Close(screen);
        GameScreenManager::GetInstance().HandleBackKey();
    }

    int newPresses = 0;
    std::set<std::string> pressed; // by their paths
};
}

TEST(Menu, LeadsEverywhereAndBack)
{
    constexpr int FramesForStep = 14;
    // Enough for about 14000 / 14 = 1000 steps.
    constexpr int MaxFrames = 14000;
    const FailForMissingNames check;
    Walker walker;
    std::vector<ScreenId> screens;
    GameRun().Play(FrameOfOpenMenu + MaxFrames,
                   [&](int frame)
                   {
                       if (frame == FrameOfLoadedProfile)
                       {
                           for (const ScreenRow& row : GetScreenTable())
                               if (row.kind != ScreenKind::Bar && Screens().HasScreen(row.id))
                                   screens.push_back(row.id);
                           PlayerProfile& profile = *GetProfile();
                           OpenEverything(profile);
                           profile.wallet.Add(Currency::HC, 100000, EarnReason::LevelRewards);
                           for (const DefBadge& badge : GetDefs<DefBadge>())
                               profile.badges.SetLevel(&badge, 0);
                           GetDeviceStore().error = Services::Store::PaymentCancelled; // makes the store available
                       }
                       if (frame >= FrameOfOpenMenu && frame % FramesForStep == 0 && !walker.isDone)
                           walker.Step();
                   });
    // Stays false if the frames run out first, for example when the walker is stuck on a screen
    // that it can't leave.
    EXPECT_TRUE(walker.isDone) << "somewhere there is no way back; " << walker.presses << " buttons were pressed";
    EXPECT_GE(walker.runs, 4);
    // The other popups open by themselves at certain times.
    for (const ScreenId id : {CanvasLoading,
                              CanvasIntro,
                              CanvasConsent,
                              CanvasResults,
                              CanvasAdResults,
                              CanvasMiniEvents,
                              CanvasJetpack,
                              HudGame,
                              PopupDialogue,
                              PopupInfo,
                              PopupSaveConnectionWarning,
                              PopupNotifications,
                              PopupWheel,
                              PopupShopDirect,
                              PopupRandomSkinUnlock,
                              PopupJetpackPurchase,
                              PopupCrossPromotion,
                              PopupEndgame,
                              PopupMoreGames,
                              PopupEvent})
        walker.seen.insert(id);
    // What was collected from the screen table must now be in seen, either visited or listed
    // above. A new screen that no button opens fails here until it is added to that list.
    for (const ScreenId id : screens)
        EXPECT_TRUE(walker.seen.contains(id)) << "no button leads to " << id.GetLayoutName();
}
