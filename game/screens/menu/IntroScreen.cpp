#include "engine/core/Log.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/platform/ios/OpenedUrl.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/platform/ios/TavrelAppDelegate.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/world/RunControl.h"
#include "game/profile/GameRestart.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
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
// The title. While its bar fills, the player's account and saved game are waited for; then the content's start sequence
// takes over. What comes after the title is told there alone.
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

    bool isLoading = false; // once the title was seen
    Step step = Step::Start;
    float delay = 0; // until the step's work begins
    float totalTime = 0;
    float target = 0; // of the bar, from 0 to 1
    float shown = 0;
    int shownPercent = -1;
    bool isConflictTold = false; // that the cloud's game is of a newer version
    bool isConnectionChecked = false;
};

const RegisterScreen<IntroScreen> registration(CanvasIntro);

constexpr float StepDelay = 0.3f;
constexpr float ShortestTime = 2; // that the bar takes, however fast the machine is
constexpr float BarInertia = 0.2f;
constexpr int LabOfClip = 14;

AsciiString GetVersion()
{
    const std::string version = DeviceProperties::GetInstance().Get(DeviceProperties::PACKAGE_VERSION_SHORT);
    return Format("v{0}{1}", version, GetRemoteConfigString("is_developer") == "1" ? " [ DEVELOPER ]" : "");
}

// An automatic test of the whole game has a sequence of its own; a player goes on where the story has brought him.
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
    GetProfile()->story.labIndex = isThere ? LabOfClip : 0; // a short story's last one is no place to begin
    if (RunControl* runs = RunControl::GetInstance())
        runs->StartRun({});
    else
        Log("The clip starts with a run, but nothing in the game plays one");
}

void IntroScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    isLoading = GameRestart::GetInstance().GetCount() > 0; // who has just chosen another game knows the title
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
        layout["text_loading"].SetTextByKey("TEXT_START");
        SetTarget(0.2f);
        if (IsAppClip())
            return GoTo(Step::StartGame);
        PrepareMenu(true);
        return GoTo(PatchDownload::GetInstance().GetState() == PatchDownload::State::Idle ? Step::LoadProfile
                                                                                          : Step::FetchPatch);
    case Step::FetchPatch: return FetchPatch();
    case Step::LoadProfile: return LoadProfile();
    case Step::StartGame: return StartGame();
    case Step::Done: return;
    }
}

// The menu's layout is shown behind the title for a moment, so that its pictures are there when it opens.
void IntroScreen::PrepareMenu(bool isShown)
{
    Screens().GetOrCreateScreen(CanvasMain);
    flow.Show(CanvasMain, isShown);
}

// The player has asked for it in the menu. Without it, or when it doesn't come, he goes on with what he has.
void IntroScreen::FetchPatch()
{
    PatchDownload& download = PatchDownload::GetInstance();
    download.Update();
    switch (download.TakeOutcome())
    {
    case PatchDownload::State::Running:
        layout["text_loading"].SetTextByKey("TEXT_LOADING_PATCH");
        return SetTarget(0.2f + 0.8f * download.GetProgress());
    case PatchDownload::State::Finished: return GameRestart::GetInstance().Request();
    default: return GoTo(Step::LoadProfile);
    }
}

void IntroScreen::LoadProfile()
{
    layout["text_loading"].SetTextByKey("TEXT_LOADING_PROFILE_CLOUD");
    SetTarget(0.6f);
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (!GetProfile()->IsCloudFinished() || screens.IsOpenOrPending(PopupInfo))
        return;
    if (GetProfile()->HasCloudVersionConflict() && !std::exchange(isConflictTold, true))
    {
        return InfoPopup::Ask({.title = GetGameText("ICLOUD_SLOT_NEW_VERSION_TITLE"),
                               .message = GetGameText("ICLOUD_SLOT_NEW_VERSION_DESC"),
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
    layout["text_loading"].SetTextByKey("TEXT_STARTING_APP");
    SetTarget(1, true);
    if (totalTime < ShortestTime)
        return;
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

// The bar runs after its target; a step that comes early doesn't let it jump back.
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
