#pragma once

#include "game/screens/run/HudValue.h"

namespace Tavrel
{
class DefControlScheme;
class DefPowerup;
class GameplayWorld;
class JetpackHero;
struct ControlVirtualStick;
struct ScreenEvent;

// The controls on the screen, as the hero's current control scheme wants them. If it has none, a touch anywhere is the
// jetpack. Each finger holds one control.
class HudControls
{
public:
    void Begin();   // at the start of a run
    void Release(); // although fingers may still be down
    void OnTouch(const ScreenEvent& event, const DefControlScheme* scheme);
    void Update(GameplayWorld& world);
    bool isResting = false; // during a question; fingers that stay down count again afterwards

    // Before the power-up's button shows what was drawn, pictures flash by on it. The layout's animation asks for each
    // of them.
    void StartRoulette(const DefControlScheme* scheme);
    void StepRoulette();

private:
    void HoldJetpack() const;
    void PressOrMove(const ScreenEvent& event, const DefControlScheme* scheme);
    void Lift(uint32_t touch);
    bool HoldStick(const ScreenEvent& event, const ControlVirtualStick& stick);
    void MoveStick(Vector2 point, const ControlVirtualStick& stick);

    void UpdateButtons(GameplayWorld& world, const DefControlScheme* scheme);
    void ShowPendingPowerup(GameplayWorld& world);
    void UpdateStick(JetpackHero& hero, const DefControlScheme* scheme);
    void Place(const char* element, Vector2 point) const;

    const Element layout{HudGame};
    int rouletteSteps = 0; // left to show

    struct Held
    {
        bool isBoost = false;
        uint32_t boostTouch = 0;
        Vector2 boostPoint; // from 0 to 1 across the display
        bool isShoot = false;
        uint32_t shootTouch = 0;
        bool isStick = false;
        uint32_t stickTouch = 0;
        Vector2 stickBase; // in pixels
        Vector2 stickHead;
    } held;

    struct Shown
    {
        LastShown<bool> boostButton;
        LastShown<bool> shootButton;
        LastShown<bool> powerupButton;
        LastShown<const DefPowerup*> pendingPowerup;
        LastShown<bool> stick;
        LastShown<bool> boostPressed;
        LastShown<bool> shootPressed;
    } shown;
};
}
