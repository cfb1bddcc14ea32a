#include "engine/entity/GameCoreEntity.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefWowMoment.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/MenuScript.h"

#include <set>

using namespace Tavrel;

namespace
{
// Walks through the menus like a child: presses the first button that it hasn't pressed yet, and goes back when there
// is none.
class Walker
{
public:
    void Step()
    {
        GameplayController& gameplay = *GameplayController::GetInstance();
        if (gameplay.IsStarting())
            return;
        if (gameplay.IsRunning())
        {
            ++runs;
            return gameplay.End(DefAppCommand::EndReason::Quit);
        }
        const ScreenId screen = FindTopScreen();
        if (screen == NoScreen)
            return;
        seen.insert(screen);
        if (screen != CanvasResults && screen != PopupReward && PressNext(screen))
            return;
        if (screen == CanvasMain)
            isDone = true;
        else
            GoBack(screen);
    }

    bool isDone = false;
    int presses = 0;
    int runs = 0;
    std::set<ScreenId> seen;

private:
    static ScreenId FindTopScreen()
    {
        const GameScreenManager& screens = GameScreenManager::GetInstance();
        ScreenId top = NoScreen;
        for (int i = 0; i < ScreenCount; ++i)
            if (const ScreenBase* screen = screens.GetScreen(ScreenId(i));
                screen && screen->IsActive() && GetScreenKind(ScreenId(i)) != ScreenKind::Bar &&
                (top == NoScreen || IsAbove(ScreenId(i), top)))
                top = ScreenId(i);
        return top;
    }

    static bool IsAbove(ScreenId a, ScreenId b)
    {
        const auto rank = [](ScreenId id)
        {
            const auto* layout = ScreenFlow::GetInstance().GetLayout(id);
            const int priority = layout ? layout->GetPropertyMap().Find<int32_t>("screenPriority")->GetValue() : 0;
            return std::tuple(GetScreenKind(id) == ScreenKind::Popup, id == PopupInfo || id == PopupReward, priority);
        };
        return rank(a) > rank(b);
    }

    // These would start the program anew, or end it.
    static bool IsLeftAlone(ScreenId screen, const std::string& path)
    {
        return screen == PopupSaveSlots || screen == PopupInfo || path.find("button_prestige") != path.npos;
    }

    bool PressNext(ScreenId screen)
    {
        ComponentButton* button = nullptr;
        const auto look = [&](const auto& self, Component& component, const std::string& path) -> void
        {
            if (button || !component.enabled || !component.IsVisible())
                return;
            const std::string own = path + "/" + std::string(component.GetName().View());
            if (auto* found = GameCore::Cast<ComponentButton>(&component);
                found && found->inputEnabled && !IsLeftAlone(screen, own) && pressed.insert({screen, own}).second)
                button = found;
            for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
                self(self, *child, own);
        };
        if (Component* layout = ScreenFlow::GetInstance().GetLayout(screen))
            look(look, *layout, {});
        if (!button)
            return false;
        button->Click();
        ++presses;
        return true;
    }

    static void GoBack(ScreenId screen)
    {
        if (screen == PopupReward)
            return GameScreenManager::GetInstance().Close(screen);
        GameScreenManager::GetInstance().HandleBackKey();
    }

    std::set<std::pair<ScreenId, std::string>> pressed;
};

// Everything is open, and there is plenty of everything.
void ComeFar()
{
    PlayerProfile& profile = *GetProfile();
    profile.isOnboardingFinished = true;
    profile.facts.storyLabIndex = GetDefs<DefLab>().GetStoryLabCount();
    for (size_t i = 0; i < GameSectionCount; ++i)
        profile.SetSectionUnlocked(GameSection(i), true);
    for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
        profile.SetWowMomentLevel(&ride, 0);
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
        profile.SetFactoryBuildingUnlocked(&building, true);
    for (const Currency currency : {Currency::Coins, Currency::HC})
        profile.AddCurrency(currency, 100000, EarnReason::LevelRewards);
    profile.AddStickies(500);
    profile.AddBlueprints(500);
}
}

TEST(Menu, LeadsEverywhereAndBack)
{
    constexpr int FramesForStep = 26;
    constexpr int MostFrames = 30000;
    const FailForMissingNames check;
    Walker walker;
    GameRun().Play(FrameOfOpenMenu + MostFrames,
                   [&walker](int frame)
                   {
                       if (frame == FrameOfLoadedProfile)
                           ComeFar();
                       if (frame >= FrameOfOpenMenu && frame % FramesForStep == 0 && !walker.isDone)
                           walker.Step();
                       if (walker.isDone)
                           GetProfile()->AddEnergy(0, EarnReason::LevelRewards);
                   });
    EXPECT_TRUE(walker.isDone) << "somewhere there is no way back; " << walker.presses << " buttons were pressed";
    EXPECT_GE(walker.runs, 4);
    for (const ScreenId screen :
         {CanvasArcade, CanvasEndless, CanvasBossRush, CanvasChallenges, CanvasEvents, CanvasGarage, CanvasStickers,
          CanvasFactory, PopupGarageUpgrade, PopupFactoryQuest, PopupFactoryUpgrade, PopupRecordMedals, PopupTrophies,
          PopupTips, PopupLeaderboards})
        EXPECT_TRUE(walker.seen.contains(screen)) << GetLayoutName(screen);
}
