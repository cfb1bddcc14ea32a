/*
 * Touch events only change the state in controls: which finger holds the stick, the boost or the
 * shooting, and where. UpdateControls then passes that state to the input, the hero and his
 * weapon, and brings the buttons and the stick on the display up to date. HearTouch passes on the
 * jump without waiting for that update. Positions arrive as parts of the screen and are turned
 * into the units of control schemes before they are compared with a scheme's distances.
 */
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/DefControlScheme.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameInput.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/run/HudScreen.h"

#include <cmath>

// The controls on the screen, as the hero's current control scheme wants them. If it has none, a touch anywhere is the
// jetpack. Each finger holds one control.
namespace Tavrel
{
namespace
{
constexpr float ScreenHeight = 320; // in the units of control schemes

Vector2 ToUnits(Vector2 partOfScreen)
{
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    // The height becomes 320 units and the width follows the shape of the screen: on 1280 by 640
    // pixels, (0.5, 0.5) becomes (320, 160).
    return partOfScreen * size * (ScreenHeight / size.y);
}

const DefControlScheme* GetScheme(const JetpackHero* hero) { return hero ? hero->GetControlScheme() : nullptr; }

bool IsStick(const DefControlScheme* scheme) { return scheme && scheme->type == DefControlScheme::Type::VirtualStick; }
}

void HudScreen::ReleaseControls()
{
    controls = {};
    // The input keeps its own state of the button, so clearing controls alone would leave the jump
    // pressed.
    GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, false);
}

void HudScreen::HearTouch(const ScreenEvent& event)
{
    OnTouch(event);
    GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, controls.isBoostHeld);
}

void HudScreen::OnTouch(const ScreenEvent& event)
{
    using TouchPhase = ScreenEvent::Phase;
    const GameplayWorld* world = GetWorld();
    if (!world || world->IsPaused() || IsAsking())
        return;

    if (event.phase == TouchPhase::Up)
    {
        // stickTouch keeps its old number after the stick is let go, hence the test of isStickHeld
        // beside it.
        if (controls.isStickHeld && event.touchId == controls.stickTouch)
            controls.isStickHeld = false;
        else if (event.touchId == controls.boostTouch)
            controls.isBoostHeld = false;
        else if (event.touchId == controls.shootTouch)
            controls.isShootHeld = false;
        return;
    }
    if (event.name == "button_shoot")
    {
        // Only a touch that begins on the button starts the shooting; other events there leave it
        // as it was.
        controls.isShootHeld |= event.phase == TouchPhase::Down;
        controls.shootTouch = event.touchId;
        return;
    }
    // Only a new touch can take the stick, so a finger sliding into its area doesn't. If HoldStick
    // declines, the touch goes on to the boost below.
    if (event.phase == TouchPhase::Down && !controls.isStickHeld && HoldStick(event))
        return;
    if (controls.isStickHeld && event.touchId == controls.stickTouch)
        return MoveStick(ToUnits(event.position));
    // A second finger takes the boost over from the first, whose release then no longer ends it.
    if (event.phase == TouchPhase::Down || (controls.isBoostHeld && event.touchId == controls.boostTouch))
    {
        controls.isBoostHeld = true;
        controls.boostTouch = event.touchId;
        controls.boostPoint = event.position;
    }
}

void HudScreen::UpdateControls()
{
    JetpackHero* hero = GetHero();
    if (!hero)
        return;
    if (Screens().IsOpenOrPending(PopupDialogue))
        controls.isBoostHeld = false; // although the finger may still be down
    GameInput::GetInstance()->SetVirtualDown(GameInputButton::Jump, controls.isBoostHeld);
    hero->drag.isHeld = controls.isBoostHeld;
    if (controls.isBoostHeld)
        hero->drag.point = ToUnits(controls.boostPoint);
    hero->GetWeapon().isShootHeld = controls.isShootHeld;
    UpdateButtons(*hero);
    UpdateStick(*hero);
}

void HudScreen::UpdateButtons(const JetpackHero& hero)
{
    const DefControlScheme* scheme = hero.GetControlScheme();
    const bool hasButtons = scheme && scheme->type == DefControlScheme::Type::Buttons;
    // Other schemes, or none, get a default ControlButtons, so nothing below has to ask for the
    // scheme again.
    const ControlButtons buttons = hasButtons ? scheme->buttons : ControlButtons();
    if (shown.boostButton.Set(buttons.hasBoost))
    {
        // With a boost button the background stops listening, so that a touch beside the button
        // isn't taken for a boost.
        layout.FireTrigger(buttons.hasBoost ? "enable_boost" : "disable_boost");
        layout["touch_bg"].SubscribeTouches(!buttons.hasBoost);
    }
    SetPanel(shown.shootButton, buttons.hasShoot, "enable_shoot", "disable_shoot");
    SetPanel(shown.powerupButton, buttons.hasPowerup, "enable_powerup", "disable_powerup");
    if (buttons.hasBoost)
        SetPanel(shown.boostPressed, controls.isBoostHeld, "button_boost.press", "button_boost.release");
    if (buttons.hasShoot)
        SetPanel(shown.shootPressed, controls.isShootHeld, "button_shoot.press", "button_shoot.release");
    if (buttons.hasPowerup && rouletteSteps == 0)
        ShowPendingPowerup(*GetWorld());
}

void HudScreen::ShowPendingPowerup(GameplayWorld& world)
{
    const WaveDirector& waves = world.GetWaves();
    // In these moments the button counts as empty, but the pending power-up itself stays untouched
    // and shows again afterwards.
    const DefPowerup* pending = waves.GetWowMoment() || waves.IsBossFight() || waves.IsPreBossWave()
                                    ? nullptr
                                    : world.GetPowerups().GetPending();
    if (!shown.pendingPowerup.Set(pending))
        return;
    if (pending)
        ShowPicture(layout["button_powerup_icon"], pending->icon);
    layout.FireTrigger(pending ? "show_button_powerup" : "hide_button_powerup");
}

// The stick

bool HudScreen::HoldStick(const ScreenEvent& event)
{
    const DefControlScheme* scheme = GetScheme(GetHero());
    if (!IsStick(scheme))
        return false;
    const ControlVirtualStick& stick = scheme->virtualStick;
    const Vector2 point = ToUnits(event.position);
    // A fixed stick takes only touches near its place: with a radius of 50, one that is 60 units
    // away is left for the boost.
    if (!stick.appearsAtTouch && (point - stick.defaultPosition).Length() > stick.detectionRadius)
        return false;
    controls.isStickHeld = true;
    controls.stickTouch = event.touchId;
    controls.stickBase = stick.appearsAtTouch ? point : stick.defaultPosition;
    // Needs stickBase, since the way is measured from there.
    MoveStick(point);
    return true;
}

void HudScreen::MoveStick(Vector2 point)
{
    const DefControlScheme* scheme = GetScheme(GetHero());
    if (!IsStick(scheme))
        return;
    const Vector2 way = point - controls.stickBase;
    const float distance = way.Length();
    const float farthest = scheme->virtualStick.maxDistance;
    // Beyond the limit the head keeps its direction and stops at the edge: from a base of (0, 0)
    // with a limit of 50, a touch at (60, 80) puts it at (30, 40).
    controls.stickHead = distance > farthest ? controls.stickBase + way * (farthest / distance) : point;
}

void HudScreen::UpdateStick(JetpackHero& hero)
{
    const DefControlScheme* scheme = hero.GetControlScheme();
    const bool isStick = IsStick(scheme);
    // Cleared before any return, so that no old direction survives a change of scheme or a
    // release.
    hero.stick = {};
    SetPanel(shown.stick, isStick && scheme->virtualStick.isVisible, "enable_stick", "disable_stick");
    if (!isStick)
        return;
    const ControlVirtualStick& stick = scheme->virtualStick;
    // With base and head at the same place the way is zero, and the hero gets no direction.
    if (!controls.isStickHeld)
        controls.stickBase = controls.stickHead = stick.defaultPosition;

    const Vector2 way = controls.stickHead - controls.stickBase;
    if (const float distance = way.Length(); distance > 0)
    {
        const float dead = stick.maxDistance * stick.threshold;
        // Each axis has its own dead zone, but both are divided by the full length. With a limit
        // of 50 and a threshold of 0.2, the way (40, 9) gives (40/41, 0). How far the head is out
        // doesn't change the strength.
        hero.stick = {std::abs(way.x) < dead ? 0 : way.x / distance, std::abs(way.y) < dead ? 0 : way.y / distance};
    }
    const auto place = [this](const char* element, Vector2 point)
    {
        flow.Change(GetId(), element,
                    [point](Component& found)
                    {
                        // Undoes the scaling of ToUnits, as ScreenToLocal is given pixels here.
                        const float scale = UserInterfaceManager::GetInstance().GetScreenSize().y / ScreenHeight;
                        const Vector2 place = found.GetUIParent()->ScreenToLocal(point * scale);
                        static_cast<ComponentVisual&>(found).position = Vector3{place.x, place.y, 0};
                    });
    };
    if (shown.stickBase.Set(controls.stickBase))
        place("stick_base", controls.stickBase);
    if (shown.stickHead.Set(controls.stickHead))
        place("stick_head", controls.stickHead);
}
}
