/*
 * Turns touches into the hero's jetpack, weapon and stick, and keeps the buttons on the display in
 * step with the control scheme. OnTouch notes in held which finger holds what and passes on the
 * jump; Update hands that state to the hero and then refreshes the panels. shown remembers what
 * the layout was last told, so that triggers fire on changes. The roulette borrows the power-up
 * button's icon until its steps have run out.
 */
#include "game/screens/run/HudControls.h"

#include "engine/core/Random.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/DefControlScheme.h"
#include "game/defs/DefPowerup.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Powerups.h"
#include "game/screens/base/GameScreenManager.h"

#include <cmath>

namespace Tavrel
{
namespace
{
Vector2 ToPixels(Vector2 partOfScreen) { return partOfScreen * UserInterfaceManager::GetInstance().GetScreenSize(); }

ControlButtons GetButtons(const DefControlScheme* scheme)
{
    return scheme && scheme->type == DefControlScheme::Type::Buttons ? scheme->buttons : ControlButtons();
}

const ControlVirtualStick* GetStick(const DefControlScheme* scheme) // null if there is none
{
    return scheme && scheme->type == DefControlScheme::Type::VirtualStick ? &scheme->virtualStick : nullptr;
}
}

void HudControls::Begin()
{
    rouletteSteps = 0;
    isResting = false;
    shown = {};
    Release();
    for (const char* element : {"touch_bg", "button_boost", "button_shoot"})
        layout[element].SubscribeTouches(true);
}

void HudControls::Release()
{
    // A finger that stays down doesn't get its control back by moving, since only a press sets the
    // flags again.
    held = {};
    HoldJetpack();
}

void HudControls::HoldJetpack() const
{
    // held stays as it is during a rest, so the jump returns by itself if the finger is still
    // down.
    GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, held.isBoost && !isResting);
}

void HudControls::Update(GameplayWorld& world)
{
    JetpackHero* hero = world.GetHeroController();
    if (!hero)
        return;
    HoldJetpack();
    // boostPoint is a part of the display; times the view's size it is a place in the view. 0.5
    // across a view 640 wide gives 320.
    const Vector2 finger = held.boostPoint * world.GetView().GetSize();
    hero->steering.finger = held.isBoost && !isResting ? std::optional(finger) : std::nullopt;
    const bool isAttackDown = GameInput::GetInstance()->IsDown(GameInputButton::Attack);
    hero->GetWeapon().isShootHeld = (held.isShoot || isAttackDown) && !isResting;
    UpdateButtons(world, hero->GetControlScheme());
    UpdateStick(*hero, hero->GetControlScheme());
}

// Touches

void HudControls::OnTouch(const ScreenEvent& event, const DefControlScheme* scheme)
{
    if (event.phase == ScreenEvent::Phase::Up)
        Lift(event.touchId);
    else
        PressOrMove(event, scheme);
    HoldJetpack();
}

void HudControls::Lift(uint32_t touch)
{
    if (held.isStick && touch == held.stickTouch)
        held.isStick = false;
    else if (touch == held.boostTouch)
        held.isBoost = false;
    else if (touch == held.shootTouch)
        held.isShoot = false;
}

void HudControls::PressOrMove(const ScreenEvent& event, const DefControlScheme* scheme)
{
    const bool isPress = event.phase == ScreenEvent::Phase::Down;
    // The shoot button comes first, so a touch on it can't become the stick or the boost.
    if (event.name == "button_shoot")
    {
        held.isShoot |= isPress;
        held.shootTouch = event.touchId;
        return;
    }

    const ControlVirtualStick* stick = GetStick(scheme);
    if (isPress && !held.isStick && stick && HoldStick(event, *stick))
        return;
    if (held.isStick && event.touchId == held.stickTouch)
    {
        if (stick)
            MoveStick(ToPixels(event.position), *stick);
        return;
    }

    // A new press takes the boost over from an older finger, whose moves and release then no
    // longer count for it. A press outside a fixed stick's radius lands here too.
    if (isPress || (held.isBoost && event.touchId == held.boostTouch))
    {
        held.isBoost = true;
        held.boostTouch = event.touchId;
        held.boostPoint = event.position;
    }
}

// Buttons

void HudControls::UpdateButtons(GameplayWorld& world, const DefControlScheme* scheme)
{
    const ControlButtons buttons = GetButtons(scheme);
    if (shown.boostButton.Set(buttons.hasBoost))
    {
        layout.FireTrigger(buttons.hasBoost ? "enable_boost" : "disable_boost");
        // With a boost button, the background stops listening; otherwise a touch anywhere would
        // still count as boost.
        layout["touch_bg"].SubscribeTouches(!buttons.hasBoost);
    }
    SwitchPanel(shown.shootButton, buttons.hasShoot, "enable_shoot", "disable_shoot");
    SwitchPanel(shown.powerupButton, buttons.hasPowerup, "enable_powerup", "disable_powerup");
    if (buttons.hasBoost)
        SwitchPanel(shown.boostPressed, held.isBoost, "button_boost.press", "button_boost.release");
    if (buttons.hasShoot)
        SwitchPanel(shown.shootPressed, held.isShoot, "button_shoot.press", "button_shoot.release");
    // While the roulette runs, the icon belongs to it.
    if (buttons.hasPowerup && rouletteSteps == 0)
        ShowPendingPowerup(world);
}

void HudControls::ShowPendingPowerup(GameplayWorld& world)
{
    const WaveDirector& waves = world.GetWaves();
    const DefPowerup* pending = waves.GetWowMoment() || waves.IsBossFight() || waves.IsPreBossWave()
                                    ? nullptr
                                    : world.GetPowerups().GetPending();
    if (!shown.pendingPowerup.Set(pending))
        return;
    if (pending)
        ShowPicture(layout["button_powerup_icon"], pending->icon);
    layout.FireTrigger(pending ? "show_button_powerup" : "hide_button_powerup");
}

void HudControls::StartRoulette(const DefControlScheme* scheme)
{
    constexpr int Steps = 7;
    if (!GetButtons(scheme).hasPowerup || GameProperties::Get().powerupSelectionMode != PowerupSelectionMode::None)
        return;
    rouletteSteps = Steps;
    layout.FireTrigger("play_roulette");
    // Makes the first step at once. From 7, six calls show a picture and the seventh stops, so the
    // layout has to ask six more times.
    StepRoulette();
}

void HudControls::StepRoulette()
{
    if (rouletteSteps <= 0)
        return;
    if (--rouletteSteps == 0)
    {
        // Forgets the last pending power-up, so that the next UpdateButtons puts the real icon
        // over the last picture that flashed by, even if it is the same one as before.
        shown.pendingPowerup = {};
        GameSoundManager::GetInstance()->PlaySound("wheel_stop");
        return layout.FireTrigger("stop_roulette");
    }
    GameSoundManager::GetInstance()->PlaySound("wheel_tick");
    std::vector<const DefPowerup*> owned;
    for (const PowerupMeta& row : GetMetaTables()->powerups)
        if (row.powerup && GetProfile()->powerups.GetLevel(row.powerup.Get()) >= 0)
            owned.push_back(row.powerup.Get());
    if (!owned.empty())
        ShowPicture(layout["button_powerup_icon"], owned[Random::GetGlobal().NextBelow(uint32_t(owned.size()))]->icon);
}

// The stick

bool HudControls::HoldStick(const ScreenEvent& event, const ControlVirtualStick& stick)
{
    const Vector2 point = ToPixels(event.position);
    // A fixed stick refuses presses beyond its radius, and the false lets PressOrMove use them for
    // the boost.
    if (!stick.appearsAtTouch && (point - stick.defaultPosition).Length() > stick.detectionRadius)
        return false;
    held.isStick = true;
    held.stickTouch = event.touchId;
    held.stickBase = stick.appearsAtTouch ? point : stick.defaultPosition;
    MoveStick(point, stick);
    return true;
}

void HudControls::MoveStick(Vector2 point, const ControlVirtualStick& stick)
{
    const Vector2 offset = point - held.stickBase;
    const float distance = offset.Length();
    // The head stays within maxDistance of the base, in the finger's direction. With 100 and an
    // offset of (300, 400), the length is 500 and the head ends at (60, 80) from the base.
    held.stickHead = distance > stick.maxDistance ? held.stickBase + offset * (stick.maxDistance / distance) : point;
}

void HudControls::UpdateStick(JetpackHero& hero, const DefControlScheme* scheme)
{
    const ControlVirtualStick* stick = GetStick(scheme);
    // Cleared first, so that no old direction remains when the scheme has no stick.
    hero.steering.stick = {};
    SwitchPanel(shown.stick, stick && stick->isVisible, "enable_stick", "disable_stick");
    if (!stick)
        return;
    if (!held.isStick)
        held.stickBase = held.stickHead = stick->defaultPosition;

    const Vector2 offset = held.stickHead - held.stickBase;
    if (const float distance = offset.Length(); distance > 0)
    {
        // Each axis has its own dead zone, and what is left is a direction whose strength doesn't
        // grow with the distance. With a maxDistance of 100 and a threshold of 0.2, an offset of
        // (60, 10) gives about (0.99, 0).
        const float dead = stick->maxDistance * stick->threshold;
        hero.steering.stick = {std::abs(offset.x) < dead ? 0 : offset.x / distance,
                               std::abs(offset.y) < dead ? 0 : offset.y / distance};
    }
    Place("stick_base", held.stickBase);
    Place("stick_head", held.stickHead);
}

void HudControls::Place(const char* element, Vector2 point) const
{
    // The callback has its own copy of point, and turns pixels into the parent's coordinates,
    // since position counts from there.
    layout[element].Change(
        [point](Component& found)
        {
            const Vector2 place = found.GetUIParent()->ScreenToLocal(point);
            static_cast<ComponentVisual&>(found).position = Vector3{place.x, place.y, 0};
        });
}
}
