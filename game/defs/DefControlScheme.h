/*
 * Describes how the player can steer the hero, with a settings struct for each type of control
 * that needs one. A scheme contains all these structs at once, and its type tells which of them
 * was bound from the file. The list class adds the defaults that choose a scheme.
 */
#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
struct ControlButtons
{
    void Bind(JsonSerializer& json);

    bool hasBoost = false;
    bool hasShoot = false;
    bool hasPowerup = false;
};

struct ControlVirtualStick
{
    void Bind(JsonSerializer& json);

    float speedX = 5;
    float accelerationX = 0.5f;
    Vector2 defaultPosition{145, 400};
    float threshold = 0.3f;
    float maxDistance = 20;
    bool isVisible = true;
    bool appearsAtTouch = true;
    float detectionRadius = 100;
    bool returnsToStartX = false;
    float returnSpeedX = 1;
    float decelerationX = 0.1f;
    bool isHorizontalOnly = false;
};

struct ControlFinger
{
    void Bind(JsonSerializer& json);

    bool hasGravity = false;
    bool hasInertia = false;
    float dragMultiplier = 1;
    float inertiaDeceleration = 0.9f;
    float limitPositionRight = 0;
};

// How the player steers the hero.
class DefControlScheme : public DefRecord
{
public:
    // The names in the source file follow this order, so a new type needs its name at the same
    // place there.
    enum class Type
    {
        Original,
        Buttons,
        VirtualStick,
        Finger
    };

    void Bind(JsonSerializer& json) override;

    // Decides which of the next three members is bound; the other two stay at their defaults when
    // a new scheme is read.
    Type type = Type::Original;
    ControlButtons buttons;
    ControlVirtualStick virtualStick;
    ControlFinger finger;
    bool isViewportAligned = false;
    float rightAlign = 1;
};

class DefControlSchemesList : public DefList<DefControlScheme>
{
public:
    DefRef<DefControlScheme> defaultScheme;
    // Six is also the number of values in WavesType, so the two should change together.
    std::array<DefRef<DefControlScheme>, 6> schemesPerWaveType;

private:
    void BindSettings(JsonSerializer& json) override;
};
// Must be visible wherever the list is made or fetched; otherwise the plain DefList would be used,
// without these settings.
template <>
struct DefListOf<DefControlScheme>
{
    using Type = DefControlSchemesList;
};
}
