#pragma once

#include "game/defs/JsonSerializer.h"

namespace Tavrel
{
// Groups of fields that several kinds of records have.

enum class Coordinates
{
    World,
    View // relative to the camera
};
template <>
inline constexpr auto NamesOf<Coordinates> = MakeNames("world", "view");

enum class Ease
{
    Linear,
    QuartIn,
    QuartOut,
    QuartInOut,
    ElasticIn,
    ElasticOut,
    ElasticInOut
};
template <>
inline constexpr auto NamesOf<Ease> = MakeNames("linear", "quart_in", "quart_out", "quart_in_out", "elastic_in",
                                                "elastic_out", "elastic_in_out");

float ApplyEase(Ease ease, float progress); // from 0 to 1; elastic ones overshoot on the way

enum class WavesType
{
    Dodge,
    Shoot,
    Coins,
    Cinematic,
    Preboss,
    Miniboss
};
template <>
inline constexpr auto NamesOf<WavesType> = MakeNames("dodge", "shoot", "coins", "cinematic", "preboss", "miniboss");

enum class DamageElement
{
    Basic,
    Electric,
    Fire,
    Ice,
    Poison,
    Toxic
};
template <>
inline constexpr auto NamesOf<DamageElement> = MakeNames("basic", "electric", "fire", "ice", "poison", "toxic");

using CollisionGroups = std::vector<DefRef<DefCollisionGroup>>;

// An effect with a sound, for an entity.
struct EntityEffectAttachment
{
    enum class StopOn
    {
        Die,
        Dying,
        Never
    };
    enum class StopMode
    {
        Stop, // lets the particles finish
        Destroy
    };
    enum class PositionMode
    {
        Bone,
        Logic // the entity's own position
    };
    enum class Rotation
    {
        None,
        Entity
    };

    void Bind(JsonSerializer& json);

    DefRef<DefEffect> effect;
    StopOn stopOn = StopOn::Die;
    StopMode stopMode = StopMode::Stop;
    bool isAttached = false; // follows the entity
    Coordinates coordinates = Coordinates::World;
    PositionMode positionMode = PositionMode::Bone;
    Vector2 offset;
    AsciiString bone;
    Rotation rotation = Rotation::None;
    float rotationOffset = 0;
    float scale = 1;
    DefRef<DefSoundCue> soundCue;
    bool stopsSoundOnFinish = false;
};

template <>
inline constexpr auto NamesOf<EntityEffectAttachment::StopOn> = MakeNames("on_die", "on_dying", "never");
template <>
inline constexpr auto NamesOf<EntityEffectAttachment::StopMode> = MakeNames("stop", "destroy");

struct Footsteps
{
    void Bind(JsonSerializer& json);

    DefRef<DefSoundCue> left;
    DefRef<DefSoundCue> right;
    DefRef<DefSoundCue> landing;
};

// A speed that rises during a run.
struct VelocityRamp
{
    void Bind(JsonSerializer& json);

    float min = 3;
    float max = 10;
    float timeFromMinToMax = 1;
};

// A random whole number in a range, mostly near the centre.
struct RangeRule
{
    void Bind(JsonSerializer& json);
    int Pick() const;

    bool isEnabled = true; // callers check this
    int min = 0;
    int max = 0;
    int center = 0;
    int width = 1;
};

struct Picture
{
    void Bind(JsonSerializer& json); // the icon of a record: "icon_texture" and "icon_atlas"
    const Picture& Or(const Picture& other) const { return texture.IsEmpty() ? other : *this; }

    AsciiString texture;
    AsciiString atlas;
};

// "01:02.34"
AsciiString FormatRaceTime(int hundredths);
}
