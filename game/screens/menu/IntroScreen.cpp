#include "engine/core/Log.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/scripts/CommandSequenceStarter.h"
#include "game/services/AnalyticsRecorder.h"
#include "game/services/GameCenterServices.h"
#include "game/services/PatchDownload.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The title screen. While its bar fills, it waits for the player's account and saved game. Then the content's start
// sequence takes over, which alone decides what comes next.
class IntroScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    enum class Step
    {
        Start,
        FetchPatch,
        LoadProfile,
        StartGame,
        Done
    };

    void OnEnterRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void GoTo(Step next);
    void RunStep();
    void PrepareMenu(bool isShown);
    void FetchPatch();
    void LoadProfile();
    void StartGame();
    void EnterGame();
    void SetTarget(float target, bool isAtOnce = false);
    void UpdateBar(float seconds);

    bool isLoading = false; // after the player has seen the title
    Step step = Step::Start;
    float delay = 0; // before the step starts its work
    float totalTime = 0;
    float target = 0; // where the bar is heading, from 0 to 1
    float shown = 0;
    int shownPercent = -1;
    bool isConflictShown = false; // the player knows that the save in the cloud is from a newer version
    bool isConnectionChecked = false;
    bool isOver = false; // people talk in front of it
};

const RegisterScreen<IntroScreen> registration(CanvasIntro);

constexpr float StepDelay = 0.3f;
constexpr float ShortestTime = 2; // seconds for the bar, however fast the machine is
constexpr float BarInertia = 0.2f;
constexpr float NearlyReady = 0.75f; // part of the bar
constexpr int LabOfClip = 14;

AsciiString GetVersion()
{
    const std::string version = DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION_SHORT);
    return Format("v{0}{1}", version, GetRemoteConfigString("is_developer") == "1" ? " [ DEVELOPER ]" : "");
}

// Automatic tests of the whole game have their own sequence. Otherwise the player continues his story.
const DefSeqTrigger* FindStart()
{
    const DefSeqTriggersList& triggers = GetDefs<DefSeqTrigger>();
    const TavrelAppDelegate* program = TavrelAppDelegate::sharedInstance();
    if (program && program->isGameLoopTest() && triggers.testLoop)
        return triggers.testLoop.Get();
    const DefSeqTrigger* checkpoint = GetProfile()->GetCheckpoint();
    return checkpoint ? checkpoint : triggers.appStart.Get();
}

void StartClip()
{
    const bool isThere = LabOfClip < GetDefs<DefLab>().GetStoryLabCount();
    GetProfile()->story.labIndex = isThere ? LabOfClip : 0; // a short story doesn't begin in its last laboratory
    if (RunControl* runs = RunControl::GetInstance())
        runs->StartRun({.kind = RunKind::Endless});
    else
        Log("The clip starts with a run, but nothing in the game plays one");
}

// Workers read the menu's layout and pictures, so that the title moves smoothly.
bool IsMenuLoaded()
{
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const ScreenEntry* menu = interface.FindScreenEntry(CanvasMain.GetLayoutName());
    if (!menu)
        menu = interface.LoadScreen(CanvasMain.GetLayoutName(), false, true);
    return !menu || menu->state != ScreenEntry::State::Loading;
}

void IntroScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    GameSoundManager::GetInstance()->PlayMusic("musMainMenu");
    isLoading = GameRestart::GetInstance().GetCount() > 0; // no need to show the title again after a restart
    layout.FireTrigger("disable_panel_debug");
    layout.FireTrigger(isLoading ? "intro_skip_arcade" : "intro_start");
    GetProfile()->isFirstSession = false;
    SaveCommonProperties(*GetProfile());
    layout["text_version"].SetText(GetVersion());
    layout["text_loading"].SetText({});
}

void IntroScreen::OnEvent(const ScreenEvent& event)
{
    if (event.Is("intro_end"))
        isLoading = true;
    else if (event.Is("skip_pressed") && !isLoading)
    {
        isLoading = true;
        layout.FireTrigger("intro_skip_logo");
    }
}

void IntroScreen::OnUpdateRunning(float seconds, float)
{
    UpdateBar(seconds);
    if (const ScreenBase* popup = Screens().GetTopPopup();
        popup && popup->GetId() == PopupDialogue && !std::exchange(isOver, true))
        layout.FireTrigger("show_night");
    if (!isLoading)
        return;
    if (delay > 0)
        delay -= seconds;
    else
        RunStep();
    totalTime += seconds;
}

void IntroScreen::GoTo(Step next)
{
    step = next;
    delay = StepDelay;
}

void IntroScreen::RunStep()
{
    switch (step)
    {
    case Step::Start:
        layout["text_loading"].SetText("TEXT_START");
        SetTarget(0.2f);
        if (IsAppClip())
            return GoTo(Step::StartGame);
        if (!IsMenuLoaded())
            return;
        PrepareMenu(true);
        return GoTo(PatchDownload::GetInstance().GetState() == PatchDownload::State::Idle ? Step::LoadProfile
                                                                                          : Step::FetchPatch);
    case Step::FetchPatch: return FetchPatch();
    case Step::LoadProfile: return LoadProfile();
    case Step::StartGame: return StartGame();
    case Step::Done: return;
    }
}

// Shows the menu's layout behind the title for a moment, so that its pictures are loaded when it opens.
void IntroScreen::PrepareMenu(bool isShown)
{
    Screens().GetOrCreateScreen(CanvasMain);
    flow.Show(CanvasMain, isShown);
    layout.Change([](Component& title) { UserInterfaceManager::GetInstance().BringToFront(title); });
}

// The player has requested this patch in the menu. If it fails, the game continues with the old content.
void IntroScreen::FetchPatch()
{
    PatchDownload& download = PatchDownload::GetInstance();
    download.Update();
    switch (download.TakeOutcome())
    {
    case PatchDownload::State::Running: return SetTarget(0.2f + 0.8f * download.GetProgress());
    case PatchDownload::State::Finished: return GameRestart::GetInstance().Request();
    default: return GoTo(Step::LoadProfile);
    }
}

void IntroScreen::LoadProfile()
{
    layout["text_loading"].SetText("TEXT_LOADING_PROFILE_CLOUD");
    SetTarget(0.6f);
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (!GetProfile()->IsCloudFinished() || screens.IsOpenOrPending(PopupInfo))
        return;
    if (GetProfile()->HasCloudVersionConflict() && !std::exchange(isConflictShown, true))
    {
        return InfoPopup::Ask({.title = GetGameText("ICLOUD_VERSION_CONFLICT_TITLE"),
                               .message = GetGameText("ICLOUD_DATA_VERSION_DESC"),
                               .button1 = {GetGameText("OK_BTN")}});
    }
    PrepareMenu(false);
    GoTo(Step::StartGame);
}

void IntroScreen::StartGame()
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (!std::exchange(isConnectionChecked, true))
    {
        if (ICloudSave::GetInstance().GetAccountName().IsEmpty() && !IsAppClip())
            screens.Open(PopupSaveConnectionWarning);
        return;
    }
    if (screens.IsOpenOrPending(PopupSaveConnectionWarning) ||
        !GameCenterServices::GetInstance().IsAuthenticationFinished())
        return;
    constexpr float TimeUntilFull = ShortestTime - 3 * BarInertia; // so that it is full when the menu opens
    SetTarget(std::clamp(totalTime / TimeUntilFull, target, 1.0f));
    if (target > NearlyReady)
        layout["text_loading"].SetText("TEXT_STARTING_APP");
    if (totalTime < ShortestTime)
        return;
    SetTarget(1, true);
    EnterGame();
    GoTo(Step::Done);
}

void IntroScreen::EnterGame()
{
    GetAnalytics().SendNamedEvent("screen_intro_exit");
    GetProfile()->BeginGameSession();
    if (IsAppClip())
        StartClip();
    else if (const DefSeqTrigger* start = FindStart())
        CommandSequenceStarter::TryStart(*start);
    GameScreenManager& screens = GameScreenManager::GetInstance();
    screens.RecreateHud();
    if (!screens.IsOpenOrPending(BarEffects))
        screens.Open(BarEffects);
}

// The bar follows its target and never jumps back.
void IntroScreen::SetTarget(float newTarget, bool isAtOnce)
{
    target = newTarget;
    shown = isAtOnce ? target : std::min(shown, target);
}

void IntroScreen::UpdateBar(float seconds)
{
    const float part = std::clamp(seconds / BarInertia, 0.0f, 1.0f);
    shown = std::clamp(part * target + (1 - part) * shown, 0.0f, 1.0f);
    const int percent = int(shown * 100 + 0.5f);
    if (percent == std::exchange(shownPercent, percent))
        return;
    layout["text_value"].SetText(Format("{0}%", percent));
    layout["bar"].SetAnimationTime("anim_bar", shown);
}
}
}
