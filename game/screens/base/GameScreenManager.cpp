#include "game/screens/base/GameScreenManager.h"

#include "engine/ui/core/ScreenEntry.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/MissionPanel.h"
#include "game/screens/base/ScreenStatistics.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/SoundSettings.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
using Creator = std::unique_ptr<ScreenBase> (*)();

std::array<Creator, ScreenCount>& GetCreators()
{
    static std::array<Creator, ScreenCount> creators{};
    return creators;
}

// How the bar on top looks for a screen
struct BarLook
{
    ScreenId id;
    uint32_t parts;
    std::optional<HelpTopic> topic{};
    uint32_t untouched = 0;
};

constexpr uint32_t BarPurses = BarCoins | BarGems;
constexpr uint32_t BarMoney = BarPurses | BarPlus;
constexpr uint32_t BarWay = BarTitle | BarBack;
constexpr uint32_t BarWayWithTips = BarWay | BarInfo;
constexpr uint32_t BarCurrencies = BarEnergy | BarMoney | BarXp | BarTubes | BarBlueprints | BarStickies | BarKudos;

constexpr BarLook BarLooks[] = {
    {CanvasMain, BarProfile | BarProgress | BarProgressInput | BarSettings | BarGameCenter | BarEnergy | BarMoney},
    {CanvasResults, BarProgress | BarPurses},
    {CanvasAdResults, BarProgress | BarPurses},
    {CanvasJetpack, BarWayWithTips | BarMoney | BarKudos, HelpTopic::Jetpacks},
    {PopupJetpack, BarWayWithTips | BarMoney | BarKudos, HelpTopic::Jetpacks},
    {PopupBadges, BarWayWithTips | BarCoins | BarMaterials, HelpTopic::Gadgets},
    {CanvasMission, BarProgress | BarWayWithTips | BarMoney | BarBlueprints, HelpTopic::Missions},
    {CanvasFactory, BarWayWithTips | BarPurses | BarTubes | BarBlueprints | BarXp, HelpTopic::Factory},
    {CanvasArcade, BarWayWithTips | BarMoney, HelpTopic::Arcade},
    {CanvasMap, BarWay | BarKudos},
    {CanvasXpRoad, BarWay},
    {CanvasPowerup, BarWayWithTips | BarMoney | BarTubes, HelpTopic::Powerups},
    {CanvasGarage, BarWayWithTips | BarMoney | BarBlueprints, HelpTopic::Garage},
    {CanvasEndless, BarWayWithTips | BarMoney | BarStickies, HelpTopic::Endless},
    {CanvasBossRush, BarWayWithTips | BarMoney, HelpTopic::BossRush},
    {CanvasEvents, BarWayWithTips, HelpTopic::Events},
    {CanvasMiniEvents, BarWayWithTips, HelpTopic::MiniEvents},
    {CanvasStickers, BarWayWithTips | BarStickies, HelpTopic::Stickers},
    {CanvasShop, BarWay | BarPurses | BarTubes},
    {CanvasConsent, 0},
    {PopupInfoTutorial, 0},
    {CanvasChallenges, BarWayWithTips, HelpTopic::Challenges, BarGameCenter | BarCurrencies | BarMaterials},
    {CanvasGameModes, BarWay, {}, BarEnergy | BarMoney | BarTubes | BarXp | BarKudos},
    {PopupSkins, BarWayWithTips | BarMoney, HelpTopic::Skins},
    {PopupDailyLogin, BarWay | BarPurses},
};
constexpr BarLook OtherCanvases = {NoScreen, BarWay | BarMoney, {}, BarInfo};

const BarLook* FindBarLook(ScreenId id)
{
    const auto* own =
        std::find_if(std::begin(BarLooks), std::end(BarLooks), [id](const BarLook& look) { return look.id == id; });
    if (own != std::end(BarLooks))
        return own;
    return GetScreenKind(id) == ScreenKind::Canvas ? &OtherCanvases : nullptr;
}
}

void AddScreenClass(ScreenId id, Creator create) { GetCreators()[size_t(id)] = create; }

GameScreenManager::GameScreenManager()
{
    ApplySoundSettings();
    if (MissionsService* missions = MissionsService::GetInstance())
    {
        missions->onRewarded.Add({this, &GameScreenManager::ShowRewards});
        missions->onRecapPaused.Add({this, &GameScreenManager::PauseMissionRecap});
    }
    if (GameplayController* gameplay = GameplayController::GetInstance())
    {
        gameplay->onLoading.Add({this, &GameScreenManager::ShowLoading});
        gameplay->onStarted.Add({this, &GameScreenManager::ShowRun});
        gameplay->onEnded.Add({this, &GameScreenManager::LeaveRun});
    }
}

GameScreenManager::~GameScreenManager()
{
    if (MissionsService* missions = MissionsService::GetInstance())
    {
        missions->onRewarded.Remove({this, &GameScreenManager::ShowRewards});
        missions->onRecapPaused.Remove({this, &GameScreenManager::PauseMissionRecap});
    }
    if (GameplayController* gameplay = GameplayController::GetInstance())
    {
        gameplay->onLoading.Remove({this, &GameScreenManager::ShowLoading});
        gameplay->onStarted.Remove({this, &GameScreenManager::ShowRun});
        gameplay->onEnded.Remove({this, &GameScreenManager::LeaveRun});
    }
}

void GameScreenManager::OnScreenOpened(ScreenId id)
{
    ConfigureMainBar(id);
    CountVisit(id);
}

bool GameScreenManager::IsLinkAllowed() const { return GetProfile() && GetProfile()->isOnboardingFinished; }

void GameScreenManager::ShowRewards()
{
    if (!IsOpenOrPending(PopupReward))
        Open(PopupReward);
}

void GameScreenManager::ShowLoading()
{
    if (HasScreen(CanvasLoading))
        Open(CanvasLoading);
}

void GameScreenManager::ShowRun()
{
    CloseAll();
    Open(HudGame);
}

void GameScreenManager::LeaveRun(DefAppCommand::EndReason reason)
{
    CloseAll();
    if (reason != DefAppCommand::EndReason::Quit && HasScreen(CanvasResults))
        Open(CanvasResults);
    else
        OpenLobby(GameplayController::GetInstance()->GetRequest());
    ClearBackStack(); // nobody comes back to a run that is over
}

void GameScreenManager::PauseMissionRecap(bool isPaused)
{
    if (auto* panel = static_cast<MissionPanel*>(GetScreen(BarMessage)))
        panel->SetPaused(isPaused);
}

bool GameScreenManager::HasScreen(ScreenId id) const
{
    return id >= 0 && id < ScreenCount && GetCreators()[size_t(id)];
}

std::unique_ptr<ScreenBase> GameScreenManager::CreateScreen(ScreenId id)
{
    return HasScreen(id) ? GetCreators()[size_t(id)]() : nullptr;
}

bool GameScreenManager::IsKeptInHistory(ScreenId id) const
{
    return CanvasManager::IsKeptInHistory(id) && id != CanvasResults && id != CanvasAdResults && id != CanvasConsent;
}

bool GameScreenManager::IsIdleAtHome() const
{
    return IsOpenOrPending(CanvasMain) && !HasOpen(ScreenKind::Popup) && !commands.IsRunning();
}

// What a script has to show in the menu waits while the player is in a run, until he is back.
bool GameScreenManager::HoldsScript()
{
    const RunControl* run = RunControl::GetInstance();
    const bool isInRun = run && (run->IsStarting() || run->IsRunning());
    isScriptHeld = commands.IsAboutToShow() && !commands.BelongsToRun() &&
                   (isInRun || (isScriptHeld && !IsOpenOrPending(CanvasMain)));
    return isScriptHeld;
}

void GameScreenManager::Update(float seconds)
{
    if (!HoldsScript())
        commands.Update(seconds);
    CanvasManager::Update(seconds);
    if (IsOpenOrPending(CanvasResults))
        GameplayController::GetInstance()->KeepAssets(); // many fly again
    if (nextToPrepare < ScreenCount && IsIdleAtHome())
        PrepareNextScreen();
}

// Reading pictures takes long. Those of the menus come while the player looks at the first one, a menu after another.
void GameScreenManager::PrepareNextScreen()
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const auto id = ScreenId(nextToPrepare);
    const bool isMenu = GetScreenKind(id) == ScreenKind::Canvas && HasScreen(id) && id > CanvasAdResults;
    if (!isMenu || interface.FindScreen(GetLayoutName(id)))
        ++nextToPrepare;
    else if (const ScreenEntry* entry = interface.LoadScreen(GetLayoutName(id), false, true);
             !entry || entry->state == ScreenEntry::State::Failed)
        ++nextToPrepare;
}

// The bar on top

MainBarScreen* GameScreenManager::GetMainBar() const { return static_cast<MainBarScreen*>(GetScreen(BarMain)); }

bool GameScreenManager::HandlesBackKeyOnBar()
{
    MainBarScreen* bar = GetMainBar();
    if (!bar || !IsOpenOrPending(BarMain) || !bar->HandlesBack())
        return false;
    bar->OnBack();
    return true;
}

void GameScreenManager::ConfigureMainBar(ScreenId id)
{
    MainBarScreen* bar = GetMainBar();
    if (!bar)
        return;
    if (id == NoScreen)
    {
        if (const ScreenBase* screen = GetCanvas() ? GetCanvas() : GetPopup())
            ConfigureMainBar(screen->GetId());
        return;
    }
    if (GetScreenKind(id) != ScreenKind::Bar)
        bar->SetOverPopups(GetScreenKind(id) == ScreenKind::Popup);
    const ScreenBase* screen = GetScreen(id);
    if (const BarLook* look = FindBarLook(id))
    {
        if (std::exchange(barOwner, id) != id)
            ScreenFlow::GetInstance().ChangeBar(BarMain);
        bar->ShowParts(look->parts & ~(screen ? screen->GetBarPartsInTheWay() : 0), BarEverything & ~look->untouched);
        helpTopic = look->topic.value_or(helpTopic);
    }
    if (screen)
        bar->SetTitle(screen->GetTitleKey());
    if (const ScreenBase* popup = GetPopup(); popup && GetScreenKind(id) == ScreenKind::Canvas)
        ConfigureMainBar(popup->GetId()); // it lies over the canvas, even one that opens after it
}

void GameScreenManager::GoTo(ScreenId canvas)
{
    for (int id = 0; id < ScreenCount; ++id)
        if (ScreenBase* screen = GetScreen(ScreenId(id));
            screen && GetScreenKind(ScreenId(id)) == ScreenKind::Popup && IsOpenOrPending(ScreenId(id)))
            screen->Close();
    if (!IsOpenOrPending(canvas))
        Open(canvas);
}

void GameScreenManager::RecreateHud()
{
    DestroyScreen(HudGame);
    if (HasScreen(HudGame))
        GetOrCreateScreen(HudGame);
}

void GameScreenManager::OpenOrTell(ScreenId id)
{
    if (!HasScreen(id))
        ShowMessage(ScreenBase::GetGameText("COMING_SOON"));
    Open(id);
}

void GameScreenManager::ShowMessage(const AsciiString& text)
{
    if (auto* panel = static_cast<MissionPanel*>(GetOrCreateScreen(BarMessage)))
        panel->PlayMessage(text);
}
}
