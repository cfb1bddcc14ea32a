/*
 * Binds the ways of steering and the choice between them. A scheme binds its type first and then
 * just the block of settings that belongs to it, so the type must be known before any block is
 * looked at. The list adds a default scheme and the schemes for the wave types.
 */
#include "game/defs/DefControlScheme.h"

namespace Tavrel
{
// The order must match the enum, which counts from 0: "finger" is the fourth name and stands for
// Finger = 3.
template <>
inline constexpr auto NamesOf<DefControlScheme::Type> = MakeNames("original", "buttons", "virtual_stick", "finger");

void ControlButtons::Bind(JsonSerializer& json)
{
    json.Field("boost_button", hasBoost);
    json.Field("shoot_button", hasShoot);
    json.Field("powerup_button", hasPowerup);
}

void ControlVirtualStick::Bind(JsonSerializer& json)
{
    json.Field("speed_x", speedX);
    json.Field("accel_x", accelerationX);
    json.Field("stick_default_pos", defaultPosition);
    json.Field("stick_threshold", threshold);
    json.Field("stick_max_distance", maxDistance);
    json.Field("stick_visible", isVisible);
    json.Field("stick_dynamic_pos", appearsAtTouch);
    json.Field("stick_detection_radius", detectionRadius);
    json.Field("return_to_init_pos_x", returnsToStartX);
    json.Field("return_speed_x", returnSpeedX);
    json.Field("deccel_x", decelerationX);
    json.Field("x_axis_only", isHorizontalOnly);
}

void ControlFinger::Bind(JsonSerializer& json)
{
    json.Field("gravity", hasGravity);
    json.Field("inertia", hasInertia);
    json.Field("drag_multiplier", dragMultiplier);
    json.Field("inertia_decc", inertiaDeceleration);
    json.Field("limit_pos_right", limitPositionRight);
}

void DefControlScheme::Bind(JsonSerializer& json)
{
    json.Field("control_type", type);
    // Blocks of other types are neither read nor written, so their members keep the values they
    // had. The original type has no block.
    if (type == Type::Buttons)
        json.Field("control_buttons", buttons);
    if (type == Type::VirtualStick)
        json.Field("control_virtual_stick", virtualStick);
    if (type == Type::Finger)
        json.Field("control_finger", finger);
    json.Unused({"control_buttons", "control_virtual_stick", "control_finger"}); // files may keep those of other types
    // "enabled" and "right_align" sit in an object of their own in the file, but directly in the
    // scheme here.
    json.Object("viewport_align",
                [this](JsonSerializer& align)
                {
                    align.Field("enabled", isViewportAligned);
                    align.Field("right_align", rightAlign);
                });
}

void DefControlSchemesList::BindSettings(JsonSerializer& json)
{
    json.Field("default", defaultScheme);
    // Has a fixed number of entries, set by the array in the header.
    json.List("schemes_per_wave_type", schemesPerWaveType, "value");
}
}
