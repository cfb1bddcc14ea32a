#include "game/screens/base/GameScreenManager.h"

#include "engine/core/Log.h"
#include "engine/ui/core/ScreenEntry.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/MissionPanel.h"
#include "game/screens/base/ScreenStatistics.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/menu/MainMenuScreen.h"
#include "game/screens/menu/SoundSettings.h"
#include "game/screens/modes/LobbyRun.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
using Creator = std::unique_ptr<ScreenBase> (*)(ScreenId id);

std::map<ScreenId, Creator>& GetCreators()
{
    static std::map<ScreenId, Creator> creators;
    return creators;
}

constexpr uint32_t UsualBar = BarTitle | BarBack | BarCoins | BarGems | BarPlus; // for canvases, by default
}

void AddScreenClass(ScreenId id, Creator create) { GetCreators()[id] = create; }

GameScreenManager::GameScreenManager()
{
    for (const auto& [id, create] : GetCreators())
        if (!FindScreenRow(id))
            Log("\"{0}\" has a class, but no row in ScreenTable.cpp", id.GetLayoutName());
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
    KeepHeroLoaded();
}

// Most screens show him. Without this, they would begin with the one in their layout, or with an empty place.
void GameScreenManager::KeepHeroLoaded()
{
    const SmartPtr<BundleFigure> worn = GetProfile() ? BundleFigure::Get(ScreenBase::GetHeroFigure()) : nullptr;
    if (worn)
        hero = Bundle::AssetUse(worn);
}

bool GameScreenManager::IsLinkAllowed() const { return GetProfile() && GetProfile()->isOnboardingFinished; }

void GameScreenManager::ShowRewards()
{
    if (!IsOpenOrPending(PopupReward))
        Open(PopupReward);
}

void GameScreenManager::ShowLoading() { Open(CanvasLoading); }

void GameScreenManager::ShowRun()
{
    CloseAll();
    Open(HudGame);
}

void GameScreenManager::LeaveRun(DefAppCommand::EndReason reason)
{
    CloseAll();
    for (const ScreenId bar : {BarEffects, BarMessage})
        Open(bar); // coins still fly, the focus has its frame, and a mission's strip leaves by itself
    if (reason != DefAppCommand::EndReason::Quit)
        Open(CanvasResults);
    else
        OpenLobby(GameplayController::GetInstance()->GetRequest());
    ClearBackStack(); // there is no way back into a run that is over
}

void GameScreenManager::PauseMissionRecap(bool isPaused)
{
    if (auto* panel = Find<MissionPanel>())
        panel->SetPaused(isPaused);
}

bool GameScreenManager::HasScreen(ScreenId id) const { return GetCreators().contains(id) && FindScreenRow(id); }

std::unique_ptr<ScreenBase> GameScreenManager::CreateScreen(ScreenId id)
{
    return HasScreen(id) ? GetCreators()[id](id) : nullptr;
}

bool GameScreenManager::IsIdleAtHome() const
{
    return IsOpenOrPending(CanvasMain) && !HasOpen(ScreenKind::Popup) && !commands.IsRunning();
}

// While the player is in a run, scripts that want to show something in the menu wait.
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
        GameplayController::GetInstance()->KeepAssets(); // many players fly again
    if (nextToPrepare < GetScreenTable().size() && IsIdleAtHome())
        PrepareNextScreen();
}

// The player never sees the menu for a moment only: what covers it next, opens together with it, or takes the place of
// the last popup.
bool GameScreenManager::CompleteRequests()
{
    if (!IsAboutToAppear(CanvasMain))
        return true;
    auto& menu = static_cast<MainMenuScreen&>(*GetOrCreateScreen(CanvasMain));
    menu.CatchUp();
    if (commands.IsRunning())
        return isScriptHeld || !commands.IsBetweenCommands();
    if (!HasPendingLink()) // it would close the notice
        menu.OpenNextNotice();
    return true;
}

// Loading pictures takes long. So while the player looks at the main menu, the screens around a run and the other menus
// are loaded one by one.
void GameScreenManager::PrepareNextScreen()
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const ScreenRow& row = GetScreenTable()[nextToPrepare];
    const AsciiString layout = row.id.GetLayoutName();
    const bool isNeeded = row.kind == ScreenKind::Canvas && row.id != CanvasIntro && HasScreen(row.id);
    if (!isNeeded || interface.FindScreen(layout))
        ++nextToPrepare;
    else if (const ScreenEntry* entry = interface.LoadScreen(layout, false, true);
             !entry || entry->state == ScreenEntry::State::Failed)
        ++nextToPrepare;
}

// The bar on top

bool GameScreenManager::HandlesBackKeyOnBar()
{
    if (const RunControl* run = RunControl::GetInstance(); run && run->IsStarting())
        return true; // a run that is loading begins, whatever the player presses
    MainBarScreen* bar = Find<MainBarScreen>();
    if (!bar || !IsOpenOrPending(BarMain) || !bar->HandlesBack())
        return false;
    bar->OnBack();
    return true;
}

void GameScreenManager::ConfigureMainBar(ScreenId id)
{
    MainBarScreen* bar = Find<MainBarScreen>();
    if (!bar)
        return;
    if (id == NoScreen)
    {
        if (const ScreenBase* screen = GetCanvas() ? GetCanvas() : GetPopup())
            ConfigureMainBar(screen->GetId());
        return;
    }
    if (GetScreenKind(id) == ScreenKind::Popup)
        bar->SetOverPopups(true);
    const ScreenBase* screen = GetScreen(id);
    const ScreenBase* popup = GetScreenKind(id) == ScreenKind::Canvas ? GetPopup() : nullptr;
    const ScreenRow* popupRow = popup ? FindScreenRow(popup->GetId()) : nullptr;
    if (const ScreenRow* row = FindScreenRow(id); row && (row->bar || row->kind == ScreenKind::Canvas))
    {
        const bool isPopupOwner = popupRow && popupRow->bar;
        if (!isPopupOwner && std::exchange(barOwner, id) != id)
            ScreenFlow::GetInstance().ChangeBar(BarMain);
        const uint32_t partsInTheWay = screen ? screen->GetBarPartsInTheWay() : 0;
        bar->ShowParts(row->bar.value_or(UsualBar) & ~partsInTheWay);
        bar->SetTips(row->tips);
        bar->SetTitle(row->title);
    }
    if (GetScreenKind(id) == ScreenKind::Canvas)
        bar->SetOverPopups(false); // after ChangeBar, so that the former bar slides out over its popup
    if (popup)
        ConfigureMainBar(popup->GetId()); // popups lie over the canvas, even if it opens after them
}

void GameScreenManager::GoTo(ScreenId canvas, std::any request)
{
    for (const ScreenRow& row : GetScreenTable())
        if (ScreenBase* screen = row.kind == ScreenKind::Popup ? GetScreen(row.id) : nullptr;
            screen && IsOpenOrPending(row.id))
            screen->Close();
    Open(canvas, std::move(request));
}

void GameScreenManager::RecreateHud()
{
    DestroyScreen(HudGame);
    GetOrCreateScreen(HudGame);
}

void GameScreenManager::ShowMessage(const AsciiString& text, const Picture& picture)
{
    if (auto* panel = static_cast<MissionPanel*>(GetOrCreateScreen(BarMessage)))
        panel->PlayMessage(text, picture);
}
}
