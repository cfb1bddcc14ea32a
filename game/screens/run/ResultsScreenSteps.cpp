/*
 * Takes the results from step to step, frame by frame. OnUpdateRunning runs stepTime down, and
 * GoOn then moves from arriving to the score, the earnings and the rewards, where UpdateRewards
 * takes over until Finish ends it all. The score and the earnings count with timers of their own,
 * so a step's length and its count are separate. A script can take over the pace through
 * isAutomatic and isContinued.
 */
#include "game/defs/DefCollection.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/MainBarScreen.h"
#include "game/screens/run/ResultsScreen.h"

#include <algorithm>
#include <cmath>
#include <utility>

// The steps of the results, from the first point to the last reward
namespace Tavrel
{
namespace
{
constexpr int SmallScore = 25; // small scores count up faster
constexpr float EarningsTime = 0.6f;
constexpr float RewardDelay = 0.5f;
// The index is that of the medal scores, lowest first. The names become part of triggers and
// textures.
constexpr const char* Medals[] = {"bronze", "silver", "gold", "platinum"};
}

void ResultsScreen::OnUpdateRunning(float seconds, float)
{
    if (step == Step::Done)
        return;
    // Scaled once here, so that waits and counts speed up together when the player hurries.
    seconds *= GetUiSpeedFactor();
    // Looks at the time before the subtraction. With 0.1 left and a frame of 0.3, stepTime becomes
    // 0 and this is true; in the next frame it is false. That marks the one frame in which the
    // wait ends.
    const bool wasWaiting = std::exchange(stepTime, std::max(stepTime - seconds, 0.0f)) > 0;
    if (step == Step::Score)
        UpdateScore(seconds);
    UpdateEarnings(seconds);
    // Rewards end when the bar and the queue are done, not after a fixed time, and scripts don't
    // hold them up.
    if (step == Step::Rewards)
        return UpdateRewards();
    if (stepTime > 0)
        return;
    isStepFinished |= wasWaiting; // once, also if a script decides when the next step begins
    // A Continue that comes during the wait is kept until the wait is over, and then used up by
    // one step.
    if (isAutomatic || std::exchange(isContinued, false))
        GoOn();
}

void ResultsScreen::GoOn()
{
    constexpr float PauseTime = 1;

    if (step == Step::Arriving)
        ShowScore();
    else if (step == Step::Score)
    {
        // Completes a count that is still running, or that never began because the layout sent no
        // start event.
        FinishScore();
        ShowEarnings();
        step = Step::Earnings;
        stepTime = PauseTime;
    }
    else
    {
        step = Step::Rewards;
        stepTime = RewardDelay;
        // Without a bar there is nothing to animate, and UpdateRewards treats it as done.
        if (auto* bar = Screens().Find<MainBarScreen>())
            bar->StartXpAnimation();
    }
}

// Points

void ResultsScreen::ShowScore()
{
    constexpr const char* Triggers[] = {"results_step_kudos", "results_step_score_endless", "results_step_score_arcade",
                                        "results_step_score_challenges", "results_step_score_boss_rush"};
    step = Step::Score;
    // Usually longer than the count, to leave a moment to read: 400 points take 2 of the 3
    // seconds, 12 points half a second of 2.
    stepTime = kind == Kind::BossRush ? 0.5f : kind == Kind::Challenge ? 1.5f : score > SmallScore ? 3.0f : 2.0f;
    layout.FireTrigger(Triggers[size_t(kind)]);
    if (kind == Kind::Challenge)
        layout.FireTrigger(score >= goal ? "set_success" : "set_fail");
}

void ResultsScreen::UpdateScore(float seconds)
{
    if (!isCounting || isCounted || kind == Kind::BossRush)
        return;
    const float duration = score > SmallScore ? 2.0f : 0.5f;
    countTime = std::min(countTime + seconds, duration);
    // Fast at first, then ever slower. After half the time, 1 - 0.5^4 = 0.9375 of the score is
    // there, so 400 points already show 375.
    const float part = 1 - std::pow(countTime / duration - 1, 4.0f);
    const float value = float(score) * part;
    // The last value is taken from the score itself, as rounding down could leave it one short.
    const int shown = countTime >= duration ? score : int(value);
    if (shown != std::exchange(shownScore, shown))
    {
        GetPanel()["results_kudos"].SetText(FormatScore(shown));
        if (kind == Kind::Story && goal > 0)
            layout["points_fill"].SetAnimationTime("points_fill", std::clamp(value / float(goal), 0.0f, 1.0f));
    }
    if (kind == Kind::Arcade)
        ShowMedal(value);
    if (kind == Kind::Challenge)
        ShowChallengeTime(part);
    // The last points come so slowly that the sound would drag on. With 400 points it stops after
    // about 1.5 of the 2 seconds.
    if (float(score) - value < 2 && countSound)
        GameSoundManager::GetInstance()->StopSound(std::exchange(countSound, 0));
    if (countTime >= duration)
        FinishScore();
}

void ResultsScreen::FinishScore()
{
    // Both UpdateScore and GoOn end up here. The second call must not repeat the sounds and
    // triggers.
    if (std::exchange(isCounted, true))
        return;
    const RunResults& results = RunResults::GetInstance();
    GameSoundManager& sound = *GameSoundManager::GetInstance();
    if (kind != Kind::BossRush)
        GetPanel()["results_kudos"].SetText(FormatScore(score));
    if (kind == Kind::Challenge)
        ShowChallengeTime(1);
    if (kind == Kind::Arcade)
    {
        ShowMedal(float(score));
        // Without a medal the index would be -1.
        if (medal >= 0)
        {
            layout.FireTrigger(Format("set_{0}", Medals[medal]));
            sound.PlaySoundDef(GetDefs<DefLab>().arcadeResultsSparkle.Get());
        }
    }
    if (kind == Kind::Story && results.isLabCompleted)
        layout.FireTrigger("play_anim_dead");
    if (IsRecord())
    {
        GetPanel().FireTrigger("play_best_score");
        recordSound = sound.PlaySoundDef(GetDefs<DefLab>().resultsScoreBarStop.Get());
    }
}

// A challenge can only be won or lost. Once all bosses are beaten, the boss rush is about time.
bool ResultsScreen::IsRecord() const
{
    const int raceTime = kind == Kind::BossRush ? RunResults::GetInstance().bossRushTime : 0;
    // Any run whose time equals the stored best counts, whether it set that time or matched it. A
    // time of 0 means none and never does.
    return kind != Kind::Challenge &&
           (best > previousBest || (raceTime > 0 && raceTime == GetProfile()->bossRush.bestTime));
}

void ResultsScreen::ShowChallengeTime(float part)
{
    const RunResults& results = RunResults::GetInstance();
    const float whole = results.gameMode->score.duration;
    // A won challenge fills the whole duration, however long the run took. Otherwise, with 42 of
    // 60 seconds and a part of 0.5, the text shows 21 and the bar stands at 0.35.
    const float heldOut = part * (score >= goal ? whole : std::min(float(results.seconds), whole));
    layout["challenge_time"].SetTextByKey("CHALLENGE_TIME", int(heldOut), int(whole));
    layout["challenge_way"].SetAnimationTime("challenge_fill", whole > 0 ? heldOut / whole : 0);
}

void ResultsScreen::ShowMedal(float value)
{
    const auto& awarded = RunResults::GetInstance().medalScores;
    int reached = -1;
    // Goes through to the end, so the highest score reached wins. Entries of 0 award nothing: with
    // 100, 300, 0 and 900, a value of 350 gives index 1.
    for (int i = 0; i < int(awarded.size()); ++i)
        if (awarded[size_t(i)] > 0 && value >= float(awarded[size_t(i)]))
            reached = i;
    // Called on each frame of the count, so the animation and sound must start only when the medal
    // changes.
    if (reached == medal)
        return;
    if (medal < 0)
        layout.FireTrigger("set_show");
    medal = reached;
    ShowNextMedal();
    if (medal < 0)
        return;
    layout.FireTrigger(medal == 0 ? AsciiString("start_bronze") : Format("play_jump_{0}", Medals[medal]));
    GameSoundManager::GetInstance()->PlaySound("uiArcadeMedal");
}

void ResultsScreen::ShowNextMedal()
{
    const auto& scores = RunResults::GetInstance().gameMode->medalScores;
    const auto next = size_t(medal + 1);
    // After the last medal, next lies past the end, and the hint disappears. This test also guards
    // the index into Medals below.
    const bool isThere = GameProperties::Get().hasMedals && next < scores.size() && scores[next] > 0;
    layout["next_medal"].SetProperty("visible", isThere);
    if (!isThere)
        return;
    layout["next_medal_icon"].SetTexture(Format("medal_{0}.tex", Medals[next]));
    layout["next_medal_points"].SetTextByKey("RESULTS_NEXT_MEDAL", FormatThousands(scores[next]));
}

// Earnings

void ResultsScreen::ShowEarnings()
{
    constexpr const char* Triggers[] = {"results_step_rewards", "results_step_rewards_endless",
                                        "results_step_rewards_materials", "results_step_rewards_challenges",
                                        "results_step_rewards_materials"};
    // From 0 on, UpdateEarnings counts; before, the negative value held it back.
    earningsTime = 0;
    layout.FireTrigger(Triggers[size_t(kind)]);
    if (ShowsEvent())
        layout.FireTrigger(kind == Kind::Story ? "results_step_rewards_event_story"
                                               : "results_step_rewards_event_endless");
}

void ResultsScreen::UpdateEarnings(float seconds)
{
    if (earningsTime < 0 || earningsTime >= EarningsTime)
        return;
    // Capped so that the last frame has the full part and shows the exact amounts. Halfway, at 0.3
    // seconds, 50 coins show as 25.
    earningsTime = std::min(earningsTime + seconds, EarningsTime);
    const RunResults& results = RunResults::GetInstance();
    const std::pair<const char*, int> earned[] = {{"results_coins", results.coins},
                                                  {"results_gems", results.gems},
                                                  {"results_experience", results.xp},
                                                  {"results_stickies", results.stickies}};
    for (size_t i = 0; i < std::size(earned); ++i)
        if (const int shown = int(std::round(float(earned[i].second) * earningsTime / EarningsTime));
            shown != std::exchange(shownEarnings[i], shown))
            layout[earned[i].first].SetText(FormatThousands(shown));
}

// Experience runs into the bar, which stops at each new level until the wheel has shown it, and the popup its reward.
void ResultsScreen::UpdateRewards()
{
    const GameScreenManager& screens = GameScreenManager::GetInstance();
    // The popups run at normal speed, even if the player hurried the count, and the rewards wait
    // until they are closed.
    if (screens.IsOpenOrPending(PopupReward) || screens.IsOpenOrPending(PopupWheel))
        return SetHurried(false);
    auto* bar = Screens().Find<MainBarScreen>();
    const bool isBarDone = !bar || bar->IsXpAnimationDone();
    const RewardBundle* reward = RewardQueue::GetInstance()->FindFirst(RewardSource::LevelUp);
    if (isBarDone && !reward)
        return Finish();
    // The bar is still moving and has reached no new level, so there is nothing to show yet.
    if (!isBarDone && bar->GetGainedLevels() == 0)
        return;
    areRewardsStarted = true;
    if (stepTime > 0)
        return;
    stepTime = RewardDelay;
    // While the bar moves, a reward for a higher level has to wait for it. Once the bar is done,
    // the next reward is due whatever its level.
    if (reward && (isBarDone || reward->level <= GetProfile()->experience.GetLevel(true)))
        return Screens().Open(PopupWheel); // it also opens the reward
    // No reward is due for the level reached, perhaps because the popup has just given it. The bar
    // may run on.
    if (bar)
        bar->AcknowledgeLevels();
}

void ResultsScreen::Finish()
{
    step = Step::Done;
    // UpdateRewards bypasses the usual place where this is set, so scripts learn of the last step
    // from here.
    isStepFinished = true;
    SetHurried(false);
    layout.FireTrigger("results_end");
    // Taken out of the profile as it is read, so the message appears once.
    if (const DefTrophy* trophy = std::exchange(GetProfile()->identity.newTrophy, nullptr))
        Screens().ShowMessage(Format(GetGameText("TROPHY_NEW", "{0}"), GetGameText(trophy->name)), trophy->icon);
    SetFocusTarget(layout["button_ok"]); // players who hurry the count must not pay for another run
}

void ResultsScreen::StopSounds()
{
    // The handles become 0, so another call, as when the screen closes after hurrying, does
    // nothing.
    for (int* sound : {&countSound, &recordSound})
        if (*sound)
            GameSoundManager::GetInstance()->StopSound(std::exchange(*sound, 0));
}
}
