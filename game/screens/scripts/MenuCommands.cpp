/*
 * Functions for the commands that deal with screens, sounds, rewards and the profile. The table at
 * the end registers them when the program starts, and GameCommandRunner then calls them with the
 * current Step. Most act once and return true at once; the waits and GiveReward return false to be
 * called again in the next frame. What a function needs to know about its progress comes from the
 * Step, as none of them keeps state of its own.
 */
#include "engine/core/Log.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefPowerup.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/AgeGate.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/scripts/GameCommandRunner.h"
#include "game/services/AnalyticsEvent.h"

// Commands that open screens and give things to the player
namespace Tavrel
{
namespace
{
using Step = GameCommandRunner::Step;
using Type = DefAppCommand::Type;

// Callers treat NoScreen as nothing to do, so a wrong name in the content is logged but can't stop
// a sequence.
ScreenId FindScreen(const Step& step)
{
    const ScreenId id = FindScreenId(step.command.canvas);
    if (id == NoScreen)
        Log("Command \"{0}\" names a screen \"{1}\", which there isn't", step.command.GetId(), step.command.canvas);
    return id;
}

// A time of 0 is over in the first frame.
bool Wait(const Step& step) { return step.time >= step.command.time; }

bool OpenCanvas(const Step& step)
{
    // A screen that is still pending counts as open, so two commands in a row don't open it twice.
    // The command doesn't wait for the screen; WaitCanvasOpened is there for that.
    if (const ScreenId id = FindScreen(step); id != NoScreen && !Screens().IsOpenOrPending(id))
        Screens().Open(id);
    return true;
}

bool CloseCanvas(const Step& step)
{
    if (const ScreenId id = FindScreen(step); id != NoScreen)
        Screens().Close(id);
    return true;
}

bool WaitCanvasOpened(const Step& step)
{
    const ScreenId id = FindScreen(step);
    // Without the check for NoScreen, a wrong name would make the sequence wait for ever.
    return id == NoScreen || Screens().IsOpenOrPending(id);
}

bool WaitCanvasClosed(const Step& step)
{
    const ScreenId id = FindScreen(step);
    return id == NoScreen || !Screens().IsOpenOrPending(id);
}

bool FireTrigger(const Step& step)
{
    if (const ScreenId id = FindScreen(step); id != NoScreen)
        ScreenFlow::GetInstance().FireTrigger(id, step.command.trigger);
    return true;
}

bool PlaySoundCue(const Step& step)
{
    GameSoundManager::GetInstance()->PlaySoundDef(step.command.soundCue.Get());
    return true;
}

bool FinishOnboarding(const Step&)
{
    GetProfile()->isOnboardingFinished = true;
    return true;
}

bool UnlockSection(const Step& step)
{
    GetProfile()->sections.SetUnlocked(FromName<GameSection>(step.command.section.View()), true);
    return true;
}

bool UnlockMissions(const Step&)
{
    GetProfile()->sections.SetUnlocked(GameSection::Missions, true);
    return true;
}

bool SetJetpack(const Step& step)
{
    GetProfile()->jetpacks.Select(step.command.jetpack.Get());
    return true;
}

// Only from the title screen; later, scripts can't bring the player back here. If statistics are collected, the player
// is asked first.
bool OpenMainMenu(const Step&)
{
    if (!Screens().IsOpenOrPending(CanvasIntro))
        return true;
    // The consent screen comes first only if something listens to onEvent and ReadAgeGate still
    // returns 0.
    const bool asksFirst = AnalyticsSink::Get().onEvent && ReadAgeGate() == 0;
    Screens().Open(asksFirst ? CanvasConsent : CanvasMain);
    return true;
}

// The menu updates itself in every frame.
bool RefreshMainMenu(const Step&) { return true; }

// Queues the reward once and then holds the sequence until the popup is gone. When the player
// skips, the runner makes only the first call: the reward is queued and the popup opened, but
// nothing waits for it.
bool GiveReward(const Step& step)
{
    if (step.isFirstFrame)
    {
        RewardQueue& queue = *RewardQueue::GetInstance();
        const AsciiString& value = step.command.rewardValue;
        // The same text serves as id and as amount, whichever the type of reward needs: "250" is
        // passed as the id "250" and the amount 250.
        queue.AddReward(queue.AddBundle(RewardSource::Script), {step.command.rewardType, value, value.ToInt()});
        if (!Screens().IsOpenOrPending(PopupReward))
            Screens().Open(PopupReward);
    }
    return !Screens().IsOpenOrPending(PopupReward);
}

// Coins and cards go into one bundle, coins first. Unlike GiveReward, it neither opens the popup
// nor waits, so showing the bundle is left to others.
bool GiveGacha(const Step& step)
{
    RewardQueue& queue = *RewardQueue::GetInstance();
    RewardBundle& bundle = queue.AddBundle(RewardSource::Research);
    queue.AddReward(bundle, {RewardType::Gold, {}, step.command.gachaCoins});
    for (const DefAppCommand::GachaCard& card : step.command.gachaCards)
        if (card.powerup)
            queue.AddReward(bundle, {RewardType::Powerup, card.powerup->GetId(), card.amount});
    return true;
}

bool StartFactoryEvent(const Step& step)
{
    GetProfile()->factory.events.Start(step.command.factoryEvent);
    return true;
}

bool ClaimMission(const Step& step)
{
    MissionsService::GetInstance()->ClaimMission(step.command.missionSlot);
    return true;
}

bool SendAnalytics(const Step& step)
{
    // The runner is calling this function, so its instance exists.
    GameCommandRunner::GetInstance()->onAnalytics(step.command.analyticName);
    return true;
}

constexpr auto Lasting = RegisterCommand::Kind::Lasting;
// Constructing the array is what registers the functions. Whatever changes the profile or gives
// something must be Lasting, or a player who skips would lose it; the waits stay Shown, since a
// skip has nothing to wait for.
const RegisterCommand commands[] = {
    {Type::Wait, Wait},
    {Type::OpenCanvas, OpenCanvas},
    {Type::CloseCanvas, CloseCanvas},
    {Type::WaitCanvasOpened, WaitCanvasOpened},
    {Type::WaitCanvasClosed, WaitCanvasClosed},
    {Type::FireTrigger, FireTrigger},
    {Type::PlaySoundCue, PlaySoundCue},
    {Type::OnboardingFinished, FinishOnboarding, Lasting},
    {Type::UnlockSection, UnlockSection, Lasting},
    {Type::UnlockMissions, UnlockMissions, Lasting},
    {Type::SetJetpack, SetJetpack, Lasting},
    {Type::OpenMainMenu, OpenMainMenu, Lasting},
    {Type::RefreshMainMenu, RefreshMainMenu},
    {Type::GiveReward, GiveReward, Lasting},
    {Type::GiveGacha, GiveGacha, Lasting},
    {Type::StartFactoryEvent, StartFactoryEvent, Lasting},
    {Type::ClaimMission, ClaimMission, Lasting},
    {Type::SendAnalytics, SendAnalytics, Lasting},
};
}
}
