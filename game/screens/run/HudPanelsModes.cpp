/*
 * Draws the parts of the run's display that depend on the kind of run: lives, counters, timers,
 * the boss rush round, endless points and the event's pickups. ShowMode leads the way: its first
 * pass switches the panels and writes the names, and later passes just bring the values up to
 * date. Most values go through a field of `shown`, whose Set tells whether the layout must change,
 * so texts, sounds and animations follow changes and not frames. Game modes and the boss rush
 * share the lives and the time field, which works because ShowMode takes one branch or the other.
 */
#include "game/defs/DefBossRush.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefSkin.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/run/HudPanels.h"

#include <algorithm>

// What only some kinds of runs show
namespace Tavrel
{
namespace
{
constexpr int BossesInRound = 12;
constexpr int ShortTime = 5; // the last seconds are counted aloud
// In seconds: 99 * 60 + 59 = 5999, which reads 99:59, the most that two digits of minutes can
// show.
constexpr int LongestTime = 99 * 60 + 59;
}

void HudPanels::ShowHeads(GameplayWorld& world)
{
    const DefGameMode* mode = world.GetGameMode();
    const JetpackHero* hero = world.GetHeroController();
    // Without a hero in the world, the skin comes from the wardrobe, so the pictures can be filled
    // before he exists.
    const DefHeroSkin* skin = hero ? hero->GetSkin() : GetProfile()->wardrobe.ResolveHeroSkin();
    // A mode's own head goes before that of the skin. With neither, the picture is empty.
    const Picture& head = mode && !mode->ui.hudHead.texture.IsEmpty() ? mode->ui.hudHead
                          : skin                                      ? skin->GetHead()
                                                                      : Picture();
    for (const char* element : {"skin_head", "skin_head_arcade", "skin_head_challenges", "skin_head_revive"})
        ShowPicture(layout[element], head);
    // The minimap keeps the head of the skin, even where the mode has put its own into the
    // elements above.
    if (skin)
        ShowPicture(layout["minimap_hero_face"], skin->GetHead());
    if (const DefLab* lab = world.GetLab())
        ShowPicture(layout["minimap_boss_face"], lab->bossIcon);
}

void HudPanels::ShowMode(GameplayWorld& world)
{
    // The value is the constant true, so this passes once and then not again until the field is
    // reset. BeginMode must come before the values, as it chooses the panels that they appear in.
    if (shown.mode.Set(true))
        BeginMode(world);
    // Called for other kinds of runs too, because it also switches the endless panels off.
    // ShowEvent does the same for its own panel.
    ShowEndless(world);
    ShowEvent(world);
    // A mode decides before the kind of run does: the boss rush is drawn just when there is no
    // mode.
    if (const DefGameMode* mode = world.GetGameMode())
        ShowGameMode(world, *mode);
    else if (world.GetKind() == RunKind::BossRush)
        ShowBossRush(world);
}

// The last run may have been of another kind, with other panels.
void HudPanels::BeginMode(GameplayWorld& world)
{
    const DefGameMode* mode = world.GetGameMode();
    const bool isBossRush = world.GetKind() == RunKind::BossRush;
    const bool hasBar = mode && mode->hero.health.type == GameModeHero::HealthType::Bar;
    // One row of the table below: a condition and the two triggers that it chooses between.
    struct Panel
    {
        bool isShown;
        const char* enable;
        const char* disable;
    };
    // Each row fires one of its two triggers, so a panel that the last run left on is switched off
    // here and not merely left alone. For a mode with a health bar outside the lab, the second row
    // enables the bar and the third disables the lives. The tests of `mode` come first in their
    // conditions because it may be null.
    for (const auto& [isShown, enable, disable] :
         {Panel{world.IsInLab() && !isStartAwaited, "enable_player_info", "disable_player_info"},
          {hasBar, "enable_player_health_challenges", "disable_player_health_challenges"},
          {!world.IsInLab() && !hasBar, "enable_health_lives", "disable_health_lives"},
          {mode && mode->IsArcade(), "enable_points_arcade", "disable_points_arcade"},
          {mode && mode->showsTimer, "enable_timer_arcade", "disable_timer_arcade"},
          {isBossRush, "enable_timer_boss_rush", "disable_timer_boss_rush"},
          {isBossRush, "stat_boss_rush.enable", "stat_boss_rush.disable"},
          {mode && mode->counters[0].isEnabled, "stat_1.enable", "stat_1.disable"},
          {mode && mode->counters[1].isEnabled, "stat_2.enable", "stat_2.disable"},
          {mode && mode->counters[2].isEnabled, "stat_3.enable", "stat_3.disable"}})
        layout.FireTrigger(isShown ? enable : disable);
    // The names and triggers below belong to runs outside the lab.
    if (world.IsInLab())
        return;
    layout.FireTrigger("enable_player_arcade");
    layout.FireTrigger("disable_points_endless");
    // Outside the lab, a missing mode is taken to mean a boss rush.
    mode ? NameGameMode(*mode) : NameBossRush();
}

void HudPanels::ShowLives(int lives, int most)
{
    // The exchange stores the new number and gives back the old one, so the sound plays just when
    // lives drop, say from 3 to 2. A gain or an unchanged number is silent.
    if (lives < std::exchange(shownLives, lives))
        GameSoundManager::GetInstance()->PlaySound("heart_lost");
    // The animation serves as a scale for the width of the row: with 3 lives at most and 5 hearts,
    // it stands at 0.6.
    if (shown.mostLives.Set(most))
        layout["health_lives"].SetAnimationTime("hearts", float(most) / float(shown.hearts.size()));
    // Hearts count from 1 in the layout and from 0 in the array. When lives fall from 3 to 2, just
    // heart 3 changes its state, so that one alone plays its animation.
    for (int heart = int(shown.hearts.size()); heart >= 1; --heart)
        if (shown.hearts[size_t(heart) - 1].Set(heart <= lives))
        {
            // Hearts beyond the most that the run allows stay hidden: with a maximum of 3, these
            // are 4 and 5.
            layout[Format("heart_{0}", heart)].SetProperty("visible", heart <= most);
            layout.FireTrigger(
                Format(heart <= lives ? "heart_{0}.play_win_heart" : "heart_{0}.play_lose_heart", heart));
        }
}

// Arcade games and challenges

void HudPanels::NameGameMode(const DefGameMode& mode)
{
    // Challenges have a title element of their own. The other one is emptied, or the title of an
    // earlier run would stay in it.
    layout["text_mode"].SetText(mode.IsChallenge() ? AsciiString() : GetGameText(mode.ui.title));
    layout["text_mode_challenge"].SetText(mode.IsChallenge() ? GetGameText(mode.ui.title) : AsciiString());
    // Disabled counters get their icons too, which does no harm, as BeginMode has switched their
    // panels off.
    for (size_t i = 0; i < mode.counters.size(); ++i)
        ShowPicture(layout[Format("icon_stat_{0}", i + 1)], mode.counters[i].icon);
    if (mode.showsTimer && mode.isTimerCountdown)
        layout.FireTrigger("set_timer");
}

void HudPanels::ShowGameMode(GameplayWorld& world, const DefGameMode& mode)
{
    const RunScore& score = world.GetScore();
    // Modes with a health bar have no hearts to draw.
    if (mode.hero.health.type != GameModeHero::HealthType::Bar)
        ShowLives(score.GetLives(), mode.hero.health.maxLives);
    for (size_t i = 0; i < mode.counters.size(); ++i)
    {
        const GameModeCounter& counter = mode.counters[i];
        // A counter with a maximum reads like 3/10, one without like 3. The order of the tests
        // matters: a disabled counter is not recorded as shown.
        if (const int value = score.GetCounter(int(i)); counter.isEnabled && shown.counters[i].Set(value))
            layout[Format("stat_value_{0}", i + 1)].SetText(counter.hasMax ? Format("{0}/{1}", value, counter.maxValue)
                                                                           : Format("{0}", value));
    }
    // The total is computed anew in each call, but the text and its animation wait until it
    // differs from the one shown.
    if (mode.IsArcade())
        if (const int points = score.ComputeChallengeScore().total; shown.score.Set(points))
        {
            layout["score"].SetText(FormatThousands(points));
            layout.FireTrigger("play_points_animation");
        }
    ShowTimer(world, mode);
}

void HudPanels::ShowTimer(GameplayWorld& world, const DefGameMode& mode)
{
    if (!mode.showsTimer)
        return;
    // Extra time is taken off the elapsed time. After 50 seconds with 10 extra, 40 count as
    // elapsed: a countdown from 60 then shows 20, and a timer that counts up shows 40.
    const int elapsed = int(world.GetRunTime() - world.extraTime);
    // The lower limit holds a countdown at 0 once it has run out, also when the run goes on.
    const int seconds =
        std::clamp(mode.isTimerCountdown ? int(mode.score.duration) - elapsed : elapsed, 0, LongestTime);
    // The warning holds back while the animation for added time plays, even if few seconds are
    // left.
    const bool isShort = mode.isTimerCountdown && seconds <= ShortTime && !isTimeAdded;
    // The exchange comes first in the condition, so extra time is noted even while the animation
    // plays. Time gained meanwhile therefore doesn't start a second one after it. OnTimeAdded
    // clears the flag.
    if (world.extraTime > std::exchange(shownExtraTime, world.extraTime) && !isTimeAdded)
    {
        isTimeAdded = true; // until the layout has shown it
        layout.FireTrigger("play_add_time_animation");
    }
    // Stands before the return below because the warning can also change within the same second,
    // when the animation for added time ends.
    SwitchPanel(shown.isTimeShort, isShort, "play_timeless_animation", "stop_timeless_animation");
    if (!shown.time.Set(seconds))
        return;
    // 125 seconds become 02:05.
    layout["timer_arcade"].SetText(Format("{0}:{1}", FormatTwoDigits(seconds / 60), FormatTwoDigits(seconds % 60)));
    // Reached just when the whole second has changed, so the sound comes once for each number from
    // 5 down to 0 and not in every frame.
    if (isShort)
        GameSoundManager::GetInstance()->PlaySound("arcadeUITimeCountDown");
}

// Boss rush

void HudPanels::NameBossRush()
{
    layout.FireTrigger("set_hide_points_endless");
    const AsciiString& title = GetDefs<DefBossRushBoss>().title;
    // Without a title in the definitions, the general key is used.
    layout["text_mode"].SetText(GetGameText(title.IsEmpty() ? "BOSS_RUSH" : title));
    layout["text_mode_challenge"].SetText({});
    // Zero means that there is no record yet. Its panel is disabled then, though the text is still
    // written.
    const int record = GetProfile()->bossRush.bestTime;
    layout.FireTrigger(record > 0 ? "enable_record_boss_rush" : "disable_record_boss_rush");
    layout["record_boss_rush"].SetText(FormatRaceTime(record));
}

void HudPanels::ShowBossRush(GameplayWorld& world)
{
    const DefBossRushList& bosses = GetDefs<DefBossRushBoss>();
    const WaveDirector& waves = world.GetWaves();
    ShowLives(waves.GetBossRush().GetLives(), bosses.maxLives);
    // A negative number counts as none, so the text starts at 0.
    const int defeated = std::max(waves.GetBossRush().GetDefeated(), 0);
    if (shown.defeated.Set(defeated))
    {
        layout["value_boss"].SetText(Format("{0}/{1}", defeated, bosses.GetCount()));
        // The first call sets the text to 0 of all bosses, and no victory may be announced for
        // that.
        if (defeated > 0)
            ShowDefeatedBoss(world, defeated);
    }
    // In hundredths of a second, as the record is formatted too: 12.34 seconds become 1234.
    if (const int time = int(world.GetRunTime() * 100); shown.time.Set(time))
        layout["timer_boss_rush"].SetText(FormatRaceTime(time));
}

// The twelve bosses of the round in a row; some restore a life.
void HudPanels::ShowDefeatedBoss(GameplayWorld& world, int defeated)
{
    const int interval = GetDefs<DefBossRushBoss>().numWavesRecoverLife;
    // From 1 to 12 within the round. The 12th victory gives position 12 in round 1, the 13th gives
    // position 1 in round 2. This needs at least one defeated boss, which the caller ensures.
    const int position = (defeated - 1) % BossesInRound + 1;
    layout["text_round"].SetTextByKey("BR_ROUND", (defeated - 1) / BossesInRound + 1);
    // The row is built anew for each victory; otherwise twelve more pages would be added each
    // time.
    layout["swipie_enemies"].ClearPages();
    for (int boss = 1; boss <= BossesInRound; ++boss)
    {
        const Element page = layout["swipie_enemies"].AddPage();
        // With an interval of 4, hearts stand at 4, 8 and 12. The test for zero must come first,
        // since the remainder would divide by it.
        page.FireTrigger(interval > 0 && boss % interval == 0 ? "set_heart" : "set_dot");
        // Earlier bosses are simply marked, the latest plays its animation, and those still to
        // come keep their plain look.
        if (boss <= position)
            page.FireTrigger(boss == position ? "play_defated_anim" : "set_defeated");
    }
    layout.FireTrigger("message_boss_defeated_play");
    if (!world.GetWaves().GetBossRush().HasLifeBack())
        return;
    // Moves the heart to the boss just defeated, in steps of 0.1: position 1 is at 0, position 12
    // at 1.1.
    layout["heart_place"].SetAnimationTime("boss", 0.1f * float(position - 1));
    layout.FireTrigger("play_anim_heart");
}

// Endless

void HudPanels::ShowEndless(GameplayWorld& world)
{
    const bool isEndless = world.GetKind() == RunKind::Endless;
    const bool hasPoints = isEndless && !isStartAwaited;
    // The waves are asked about a boss bar just in an endless run whose points are visible.
    const bool hasBossBar = hasPoints && world.GetWaves().HasBossBar();
    // The time to choose is shown where the stickers are counted.
    SwitchPanel(shown.endless, isEndless && !isChoiceOpen && !IsAppClip(), "enable_player_endless",
                "disable_player_endless");
    // The points have two places, and at most one is enabled: the plain bar gives way to the one
    // beside the boss's health.
    SwitchPanel(shown.endlessPoints, hasPoints && !hasBossBar, "points_info_bar_endless.enable_points_endless",
                "points_info_bar_endless.disable_points_endless");
    SwitchPanel(shown.endlessBossPoints, hasBossBar,
                GetProfile()->seasons.GetCurrent() ? "points_info_bar_endless_boss.enable_points_endless_events"
                                                   : "points_info_bar_endless_boss.enable_points_endless",
                "points_info_bar_endless_boss.disable_points_endless");
    // The return comes after the switches, so that other kinds of runs still get these panels
    // turned off.
    if (!isEndless)
        return;

    // Taken from the values as the display currently counts them up, not from the world's score,
    // so the number climbs along with them.
    const double points = values.timePoints.Get() + values.killPoints.Get();
    const int score = int(points * GetMetaTables()->endlessKudosFactor);
    if (!shown.score.Set(score))
        return;
    const AsciiString text = FormatThousands(score);
    layout["score_endless"].SetText(text);
    layout["score_endless_boss"].SetText(text);
    const int best = IsAppClip() ? GetProfile()->jetpacks.GetKudos() : GetProfile()->endless.GetHighscore();
    // Reaching the old best is not enough; it must be exceeded. With no best yet, the first point
    // is a record.
    const bool isRecord = score > best;
    // The best itself is written at first and when the run becomes a record, not with each new
    // point.
    if (!shown.record.Set(isRecord))
        return;
    // The argument is itself a placeholder, so the text keeps a gap that Format fills with the
    // number below.
    const AsciiString words = GetGameText(best > 0 ? "HUD_BEST" : "HUD_FIRST_FLIGHT", "{0}");
    for (const char* record : {"hi_score", "hi_score_boss"})
        layout[record].SetText(Format(words, FormatThousands(best)));
    if (isRecord)
    {
        layout.FireTrigger("points_info_bar_endless.play_best_score");
        layout.FireTrigger("points_info_bar_endless_boss.play_best_score");
    }
}

// The current event, and what the player has found for it in this run
void HudPanels::ShowEvent(GameplayWorld& world)
{
    const DefEvent* event = world.IsInLab() ? GetProfile()->seasons.GetCurrent() : nullptr;
    if (shown.event.Set(event))
    {
        // A season of another type is remembered as shown, but has no panel here.
        const bool hasPanel = event && event->type == DefEvent::Type::Event;
        layout.FireTrigger(!hasPanel                             ? "disable_player_event"
                           : world.GetKind() == RunKind::Endless ? "enable_player_event_endless"
                                                                 : "enable_player_event_story");
        if (hasPanel)
            ShowPicture(layout["icon_event"], event->icons.token);
    }
    const int value = world.GetScore().GetPickups(RunScore::Pickup::EventCurrency);
    if (shown.eventValue.Set(value))
        layout["event_value"].SetText(Format("{0}", value));
}
}
