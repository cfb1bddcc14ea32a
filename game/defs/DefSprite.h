#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
class DefSpriteAnimation : public DefRecord // the id is the animation's name
{
public:
    void Bind(JsonSerializer& json) override;
};

// How long one animation blends into another.
struct SpriteMix
{
    void Bind(JsonSerializer& json);

    AsciiString source;
    AsciiString destination;
    float duration = 0;
};

// What to do when a skeleton's animation fires an event.
struct DefSpriteSpineEvent
{
    void Bind(JsonSerializer& json);

    AsciiString eventName;
    DefRef<DefSoundCue> soundCue;
    bool soundContinuesNextAnim = false;
    DefRef<DefEffect> effect;
    AsciiString bone;
    bool isAttached = false; // the effect follows the bone
    bool isEffectScaled = false;
    bool usesSpriteRotation = false;
    bool isOncePerAnim = false;
    Coordinates coordinates = Coordinates::World;
};

// The look of an entity or of a figure on a screen: a skeleton with pictures, a skin and animations.
class DefSprite : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString filename;     // the atlas file, without ".atlas"
    AsciiString filenameSkel; // the skeleton file, without ".skel"
    AsciiString skin;
    DefList<DefSpriteAnimation> animations;
    std::vector<SpriteMix> mixes;
    std::vector<DefSpriteSpineEvent> spineEvents;
    float defaultMix = 0;
};
}
