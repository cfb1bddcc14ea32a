/*
 * The first run is frozen behind a start page until StartClipRun releases it; later runs skip that
 * wait. UpdateClip counts down to the flying lesson and, once ShowClipEnd has set isOver, turns
 * the pages of the results. ShowClipEnd also stores and reports the kudos.
 */
#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/screens/run/HudScreen.h"
#include "game/services/GameCenterServices.h"

// The clip is a small edition that starts with a run and has no menu. It waits for the first touch, shows how to fly,
// and ends with a separate page for the points.
namespace Tavrel
{
namespace
{
constexpr float PageTime = 4; // seconds
}

void HudScreen::BeginClip()
{
    static bool wasStarted = false; // by an earlier run

    clip = {.isOn = true};
    // The static outlives the screen, so just the first call in the process gets true here.
    panels.isStartAwaited = !std::exchange(wasStarted, true);
    ShowPauseButton(false);
    ShowSoundSwitches();
    if (!panels.isStartAwaited)
        return;
    layout.FireTrigger("start_in");
    EnablePause(false);
    GetWorld()->SetPaused(true);
}

void HudScreen::StartClipRun()
{
    constexpr float LessonDelay = 1.5f;

    // Clearing the flag in the test makes repeated calls harmless to a run that is already going.
    if (!std::exchange(panels.isStartAwaited, false))
        return;
    layout.FireTrigger("start_out");
    layout.FireTrigger("enable_player_info");
    EnablePause(true);
    GetWorld()->SetPaused(false);
    clip.lessonDelay = LessonDelay;
}

void HudScreen::UpdateClip(float seconds)
{
    // The countdown starts only from a positive value, so the lesson appears once and later calls
    // stop at the first test.
    if (clip.lessonDelay > 0 && (clip.lessonDelay -= seconds) <= 0)
        layout.FireTrigger("message_tutorial_in");
    if (!clip.isOver)
        return;
    if (arePagesHeld)
        pageDelay = PageTime;
    else if ((pageDelay -= seconds) <= 0)
    {
        pageDelay = PageTime;
        layout["message_game_over.swipie_endgame"].LeafThrough();
    }
}

void HudScreen::ShowClipEnd()
{
    clip.isOver = true;
    layout.FireTrigger("message_gameover_in");
    layout.FireTrigger("disable_points_endless");
    EnablePause(false);
    layout["message_game_over.swipie_endgame"].GoToPage(0, false);
    pageDelay = PageTime;

    PlayerProfile& profile = *GetProfile();
    // The cast drops the fraction: 25 points at a factor of 0.5 make 12 kudos.
    const int kudos = int(GetMetaTables()->endlessKudosFactor * float(GetWorld()->GetScore().GetPoints()));
    profile.jetpacks.RaiseKudos(kudos);
    profile.RequestSave();
    layout["gameover_results_kudos"].SetText(Format("{0}", kudos));
    // Read after RaiseKudos, so that this run is already taken into account.
    layout["gameover_results_kudos_best"].SetText(Format("{0}", profile.jetpacks.GetKudos()));
    GameSoundManager::GetInstance()->StopAllSounds();
    GameCenterServices::GetInstance().ReportClipScore(profile.jetpacks.GetKudos());
}

// Starts another run at once.
void HudScreen::RetryClip()
{
    layout.FireTrigger("message_gameover_out");
    EndRun(DefAppCommand::EndReason::Quit);
}
}
