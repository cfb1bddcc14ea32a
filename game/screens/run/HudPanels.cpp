/*
 * Carries the run's figures from the world to the layout. Update reads health, points, coins and
 * the boss into targets, lets the HudValues run towards them, and only then calls the Show
 * methods, so that they draw this frame's counts. What was last sent is kept in shown, and the
 * layout hears about changes to it. UpdateInFlight handles the mode and the delayed announcements,
 * and Begin clears the values that the last run left behind.
 */
#include "game/screens/run/HudPanels.h"

#include "engine/render/IRenderer.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MissionPanel.h"
#include "game/screens/base/NumberFormat.h"

#include <algorithm>
#include <cmath>

// The numbers of every run: health, points, coins, the ride, the boss
namespace Tavrel
{
namespace
{
constexpr float LowHealth = 0.3f;
constexpr float SmallestBar = 0.04f; // anyone alive still sees a bit of his bar

// A whole of 0 or less gives 0 instead of a division; 30 of 120 gives 0.25, and 150 of 120 gives
// 1.
float GetPart(float value, float whole) { return whole > 0 ? std::clamp(value / whole, 0.0f, 1.0f) : 0; }

// Ignores changes that are too small to see. Only an empty bar is 0.
float Rounded(float part) { return std::ceil(part * 500) / 500; }
}

void HudPanels::Begin(GameplayWorld* world)
{
    values = {};
    // With this cleared, the first Update sends its values even if they equal the last run's.
    shown = {};
    middle = 1;
    startDelay = endDelay = shownExtraTime = 0;
    isTimeAdded = false;
    if (world)
        ShowHeads(*world);
}

void HudPanels::Update(GameplayWorld& world, float seconds)
{
    const GameEntity* hero = world.GetHero();
    const JetpackHero* controller = world.GetHeroController();
    const RunScore& score = world.GetScore();
    const WaveDirector& waves = world.GetWaves();
    const bool hasBoss = waves.IsBossFight() || world.GetKind() == RunKind::BossRush;
    GameEntity* bossEntity = hasBoss ? waves.GetBoss() : nullptr;

    HudValue* const ofTheHero[] = {&values.health, &values.timePoints, &values.killPoints, &values.coins,
                                   &values.stickers};
    if (hero && controller)
    {
        // Within a game mode, the vehicle's health counts in place of the hero's. ShowHealth picks
        // the owner of the maximum by the same rule, and the two have to agree.
        const GameEntity* vehicle = world.GetGameMode() ? controller->GetVehicle() : nullptr;
        values.health.SetTarget((vehicle ? vehicle : hero)->GetHealth());
        values.timePoints.SetTarget(std::floor(score.GetPoints(RunScore::Points::Time))); // as the results do
        values.killPoints.SetTarget(std::floor(score.GetPoints(RunScore::Points::Kills)));
        values.coins.SetTarget(score.GetCoins());
        values.stickers.SetTarget(score.GetPickups(RunScore::Pickup::Sticker));
        const bool isDown = controller->IsDead() || controller->GetState() == JetpackHero::State::Reviving;
        // True once, when he is neither dead nor reviving any more. The numbers then jump to their
        // targets instead of counting up to them.
        if (std::exchange(values.wasHeroDown, isDown) && !isDown)
            for (HudValue* value : ofTheHero)
                value->JumpToTarget();
    }
    values.boss.SetTarget(bossEntity ? bossEntity->GetHealth() : 0);
    values.message.SetTarget(messageValue);
    // A pause or a freeze only holds the counting; the panels below are still refreshed.
    if (!world.IsPaused() && !world.IsFrozen())
    {
        // Unlike the isDown above, this one includes dying and leaves out reviving.
        const bool isDown = controller && (controller->IsDying() || controller->IsDead());
        for (HudValue* value : ofTheHero)
            value->Update(seconds, isDown);
        values.boss.Update(seconds, isDown);
        values.message.Update(seconds, isDown);
    }

    ShowHealth(world, seconds);
    ShowPoints(world);
    ShowRide(world);
    ShowPowerup(world);
    ShowBoss(world, seconds);
    ShowMiddle(world, seconds);
    if (const int value = int(values.message.Get()); shown.message.Set(value))
        layout["message_sequence_value"].SetText(Format("{0}/{1}", value, messageEnd));
}

// The delays of the announcements run down in these calls, so they wait as long as nobody makes
// any.
void HudPanels::UpdateInFlight(GameplayWorld& world, float seconds)
{
    ShowMode(world);
    ShowAnnouncements(world, seconds);
}

void HudPanels::OnLanguageChanged()
{
    // With these forgotten, the next refresh writes the texts again in the new language, though no
    // number has changed.
    shown.points = {};
    shown.score = {};
    shown.mode = {};
}

void HudPanels::ShowHealth(GameplayWorld& world, float seconds)
{
    const GameEntity* owner = world.GetHero();
    const DefGameMode* mode = world.GetGameMode();
    if (const JetpackHero* hero = world.GetHeroController(); hero && mode && hero->GetVehicle())
        owner = hero->GetVehicle();
    const float health = std::floor(float(values.health.Get()));
    // Health below 1 is an empty bar. Otherwise the bar shows at least 0.04, so 2 of 100 gives
    // 0.04 and not 0.02.
    const float part = health < 1 || !owner ? 0 : std::max(GetPart(health, owner->GetMaxHealth()), SmallestBar);
    constexpr float SecondsToRefill = 0.2f; // the value itself jumps
    // Losses show at once, while gains climb at a full bar per 0.2 seconds: in a frame of 0.05
    // seconds by 0.25 at most.
    values.healthBar = std::min(part, values.healthBar + seconds / SecondsToRefill);
    values.healthTrail.Update(values.healthBar, seconds);

    const char* bar = mode ? "health_fill_challenges" : "health_fill";
    // Rounding only decides whether to send; the layout gets the exact value.
    if (shown.health.Set(Rounded(values.healthBar)))
        layout[bar].SetAnimationTime("health_fill", values.healthBar);
    if (shown.healthTrail.Set(Rounded(values.healthTrail.Get())))
        layout[bar].SetAnimationTime("health_pale", values.healthTrail.Get());
    // Takes part and not healthBar, so the blinking stops at once when he is healed and doesn't
    // wait for the bar.
    SwitchPanel(shown.isHealthLow, part <= LowHealth, "play_health_blink", "stop_health_blink");
}

void HudPanels::ShowPoints(GameplayWorld& world)
{
    if (const int coins = int(values.coins.Get()); shown.coins.Set(coins))
    {
        layout["coins_value"].SetText(FormatThousands(coins));
        layout.FireTrigger("play_coin");
    }
    if (const int stickers = int(values.stickers.Get()); shown.stickers.Set(stickers))
        layout["marble_value"].SetText(Format("{0}", stickers));

    const DefLab* lab = world.GetLab();
    const bool isStory = world.IsStoryRun();
    const bool isNumeric = GetDefs<DefLab>().kudosUiMode == KudosUiMode::Numeric;
    SwitchPanel(shown.pointsInfo, isStory && !world.GetWaves().IsBossFight() && !isStartAwaited,
                isNumeric ? "points_info_score.enable_points_info" : "points_info_bar.enable_points_info",
                isNumeric ? "points_info_score.disable_points_info" : "points_info_bar.disable_points_info");
    if (!lab || !isStory)
        return;
    const int goal = lab->bossKudos;
    const double counted = values.timePoints.Get() + values.killPoints.Get();
    // Points over the goal aren't shown: 1200 of 1000 reads as 1000.
    if (const int points = std::clamp(int(counted), 0, goal); shown.points.Set(points))
    {
        layout[isNumeric ? "points_info_score.kudos_value" : "points_info_bar.kudos_value"].SetTextByKey(
            "KUDOS_HUD", FormatShortNumber(points), FormatShortNumber(goal), points);
        layout["points_fill"].SetAnimationTime("points_fill", GetPart(float(points), float(goal)));
    }
    // Uses the uncut sum, so the minimap can also move between whole points.
    const float progress = GetPart(float(counted), float(goal));
    if (shown.progress.Set(Rounded(progress)))
    {
        layout["minimap_fill"].SetAnimationTime("minimap_fill", progress);
        layout["minimap_mark_telmo"].SetAnimationTime("minimap_move", progress);
    }
    SwitchPanel(shown.isBossNear, progress >= 0.8f, "play_boss_near", "stop_boss_near");
    if (const float miniboss = GetPart(float(world.GetWaves().GetMinibossPercent()), 100); shown.miniboss.Set(miniboss))
        layout["minimap_mark_miniboss"].SetAnimationTime("minimap_move", miniboss);
}

// On a ride, its strength replaces the hero's health.
void HudPanels::ShowRide(GameplayWorld& world)
{
    const DefWowMoment* ride = world.GetWaves().GetWowMoment();
    const bool hasBar = world.IsInLab() && !isStartAwaited;
    if (shown.ride.Set(ride != nullptr))
    {
        // A ride without a skin leaves the icon as it was; a skin without iconHealth shows its
        // usual icon.
        if (const DefWowSkin* skin = ride ? GetProfile()->wardrobe.GetWowSkin(ride) : nullptr)
            ShowPicture(layout["vehicle_health_icon"], skin->iconHealth.Or(skin->icon));
        layout.FireTrigger(ride ? "enable_vehicle_info" : "disable_vehicle_info");
    }
    SwitchPanel(shown.healthBar, hasBar && !ride, "enable_player_health", "disable_player_health");
    if (!ride)
        return;
    if (const float left = world.GetWaves().GetRide().GetTimeLeft(); shown.rideTime.Set(Rounded(left)))
        layout["vehicle_health_fill"].SetAnimationTime("health_fill", left);
}

void HudPanels::ShowTaken(const AsciiString& name, const Picture& icon)
{
    layout["taken_name"].SetText(name);
    ShowPicture(layout["taken_icon"], icon);
    // Comes last, so that the animation starts with the new name and picture.
    layout.FireTrigger("play_taken");
}

void HudPanels::ShowPowerup(GameplayWorld& world)
{
    const RunPowerups& powerups = world.GetPowerups();
    const DefPowerup* powerup = powerups.GetActive();
    // Compares the power-up itself, so taking the same one again while it is active doesn't
    // announce it again.
    if (shown.powerup.Set(powerup))
    {
        layout.FireTrigger(powerup ? "enable_power" : "disable_power");
        if (powerup)
        {
            ShowPicture(layout["power_icon"], powerup->icon);
            ShowTaken(GetGameText(powerup->name), powerup->icon);
        }
    }
    if (!powerup)
        return;
    const float duration = powerups.GetDuration();
    // This is what remains: 2 of 8 seconds gone gives 0.75. A duration of 0 or less shows a full
    // bar.
    if (const float left = duration > 0 ? 1 - GetPart(powerups.GetTime(), duration) : 1;
        shown.powerupTime.Set(Rounded(left)))
        layout["power_fill"].SetAnimationTime("power_fill", left);
    SwitchPanel(shown.isPowerupEnding, powerups.IsEnding(), "set_power_ending", "set_power_full");
}

// The world draws the band, so that it is behind everybody.
void HudPanels::WarnOfBoss(GameplayWorld& world, const DefLab& lab)
{
    const bool isTablet = GetRenderer().IsTablet();
    const float height = isTablet ? 0.285f : 0.375f; // of the screen, as in the layout
    const float drawnFor = isTablet ? 360 : 320;     // the height of a view in which the band needs no scaling
    ShowPicture(layout["boss_warning_face"], lab.bossIcon);
    layout["boss_warning_name"].SetText(GetGameText(lab.bossName));
    layout["boss_warning_rumour"].SetText(GetGameText(lab.bossName + "_RUMOUR"));
    layout.FireTrigger("message_boss_play");

    const WorldView& view = world.GetView();
    // height counts from one edge of the display, the place from the middle of the view. For 0.375
    // and a view 320 high, the offset is -40.
    const Vector2 place = view.GetMiddle() + Vector2{0, (height - 0.5f) * view.GetSize().y};
    // The scale makes up for other views: one 400 high, where the band is drawn for 320, gives
    // 1.25.
    world.GetEffects().Play(GetDefs<DefEffect>().FindById("boss_band"), place, Coordinates::View,
                            view.GetSize().y / drawnFor);
}

namespace
{
// A laboratory's boss has a face of his own, everybody else the one from the boss rush.
const Picture* FindBossFace(const WaveDirector& waves)
{
    const DefWave* wave = waves.GetCurrent() ? waves.GetCurrent()->wave.Get() : nullptr;
    if (!wave)
        return waves.GetLab() ? &waves.GetLab()->bossIcon : nullptr;
    // Laboratories come before the boss rush, so a wave found in both gets the laboratory's face.
    for (const DefLab& lab : GetDefs<DefLab>())
        if (lab.bossWave == wave)
            return &lab.bossIcon;
    for (const DefBossRushBoss& each : GetDefs<DefBossRushBoss>())
        if (each.wave == wave)
            return &each.face;
    // ShowBoss then leaves the face as it is.
    return nullptr;
}
}

void HudPanels::ShowBoss(GameplayWorld& world, float seconds)
{
    const WaveDirector& waves = world.GetWaves();
    const bool hasBar = waves.HasBossBar();
    if (const Picture* face = hasBar ? FindBossFace(waves) : nullptr; face && shown.bossFace.Set(face->texture))
        ShowPicture(layout["boss_face"], *face);
    SwitchPanel(shown.boss, hasBar, "enable_boss_info", "disable_boss_info");
    GameEntity* boss = waves.IsBossFight() || world.GetKind() == RunKind::BossRush ? waves.GetBoss() : nullptr;
    if (!boss)
    {
        shown.bossWarning.Set(false); // endless runs have several
        return;
    }
    const DefLab* lab = world.GetKind() == RunKind::BossRush ? nullptr : waves.GetLab();
    // Set(true) must come last, because it marks the warning as given, and that may happen only
    // once the boss's own wave is on. It then holds the warning back in later frames until the
    // boss is gone.
    if (lab && waves.GetCurrent() && lab->bossWave == waves.GetCurrent()->wave && shown.bossWarning.Set(true))
        WarnOfBoss(world, *lab);
    const float part = GetPart(float(values.boss.Get()), std::max(boss->GetMaxHealth(), 1.0f));
    values.bossTrail.Update(part, seconds);
    if (shown.bossHealth.Set(Rounded(part)))
        layout["boss_health_fill"].SetAnimationTime("health_fill", part);
    if (shown.bossTrail.Set(Rounded(values.bossTrail.Get())))
        layout["boss_health_fill"].SetAnimationTime("health_pale", values.bossTrail.Get());
}

void HudPanels::ShowMiddle(GameplayWorld& world, float seconds)
{
    constexpr float Height = WorldView::Ceiling + 73; // above it, the hero's head is behind the display
    constexpr float Margin = 10;                      // so that it doesn't flicker
    constexpr float Narrow = 0.2f; // from the middle of the display to a hero beside the clock or the boss's health
    constexpr float Pale = 0.35f;
    constexpr float FadeTime = 0.15f;

    auto* strip = Screens().Find<MissionPanel>();
    const bool hasStrip = strip && strip->IsInUpperRow();
    const bool isWide = hasStrip || (world.IsStoryRun() && !world.GetWaves().IsBossFight());
    const GameEntity* hero = world.GetHero();
    // Once he is behind, he has to get 10 further down before he counts as away. If the middle
    // isn't wide, only a hero between 0.3 and 0.7 of the display's width is behind it.
    isHeroBehind = hero && hero->GetPosition().y < Height + (isHeroBehind ? Margin : 0) &&
                   (isWide || std::abs(world.GetView().ToScreen(hero->GetPosition()).x - 0.5f) < Narrow);

    // A strip outside the upper row is never made pale, but it is still told when the hero isn't
    // behind, so that an earlier paleness goes away.
    if (strip && (hasStrip || !isHeroBehind))
        strip->SetPale(isHeroBehind);
    // A strip in the upper row or an open choice wins over the hero: the middle disappears
    // entirely instead of turning pale.
    const float wanted = hasStrip || isChoiceOpen ? 0 : isHeroBehind ? Pale : 1;
    const float step = seconds / FadeTime;
    // Moves at a steady pace and stops at the target. A frame of 0.015 seconds allows 0.1, so
    // going from 1 to 0.35 takes seven frames.
    middle += std::clamp(wanted - middle, -step, step);
    if (shown.middle.Set(middle))
        layout["middle"].SetAnimationTime("shown", middle);
}

// Announcements: the place and the act at the start, then the missions; a word of praise at the end

void HudPanels::AnnounceStart(const DefLab* lab)
{
    // Without a name or an act no delay is set, and then the missions' recap doesn't start from
    // here either.
    if (!lab || lab->name.IsEmpty() || lab->actNumber.IsEmpty())
        return;
    layout["text_level"].SetText(lab->name);
    layout["text_act"].SetTextByKey("ALERT_ACT", lab->actNumber);
    startDelay = 1;
}

void HudPanels::AnnounceEnd() { endDelay = 0.4f; }

void HudPanels::ShowAnnouncements(GameplayWorld& world, float seconds)
{
    const auto isDue = [seconds](float& delay)
    {
        // Due just once, in the frame that uses up the delay. With frames of 0.25, 0.4 goes to
        // 0.15 and then to 0, and a delay that is already 0 is never due.
        const bool wasAwaited = delay > 0;
        delay = std::max(delay - seconds, 0.0f);
        return wasAwaited && delay == 0;
    };
    if (isDue(startDelay))
    {
        layout.FireTrigger(world.GetKind() == RunKind::Endless ? "message_endless_start_play" : "message_act_play");
        if (auto* panel = Screens().Find<MissionPanel>())
            panel->StartRecap();
    }
    if (isDue(endDelay))
        layout.FireTrigger("message_act_out_play");
}

// Messages

void HudPanels::ShowMessage(const AsciiString& text, bool hasCounter, int counterEnd)
{
    layout["message_sequence_label"].SetText(text);
    layout.FireTrigger(hasCounter ? "message_sequence_enable_counter" : "message_sequence_disable_counter");
    values.message = HudValue::WithRate(200);
    // Forgotten, so that the counter's text is written even if its number equals the last
    // message's.
    shown.message = {};
    messageValue = 0;
    messageEnd = counterEnd;
    layout.FireTrigger("message_sequence_in");
}

// Only moves the target; Update counts up to it. Progress past messageEnd is cut off: 8 and 5 more
// of 10 make 10.
void HudPanels::AddMessageProgress(int amount) { messageValue = std::min(messageValue + amount, messageEnd); }

// Leaves the counter alone; ShowMessage starts it anew.
void HudPanels::HideMessage() { layout.FireTrigger("message_sequence_out"); }
}
