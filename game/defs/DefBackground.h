/*
 * Describes scenery as a tree of records: a background has layers, a layer has chunks, a chunk has
 * elements, and an element has variants made of sprites, entities or effects. A parent holds its
 * children in a DefList, while shared things such as sprites, tags and render layers are only
 * referred to. The records hold data and Bind methods; choosing and placing the pieces is left to
 * their users.
 */
#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefList.h"

namespace Tavrel
{
class DefBackgroundVariantElement : public DefRecord
{
public:
    enum class Type
    {
        Sprite,
        Entity,
        Effect
    };

    void Bind(JsonSerializer& json) override;

    // Tells which of the three references below counts. Bind fills them all regardless, so check
    // the type and not which one is set.
    Type type = Type::Sprite;
    DefRef<DefSprite> sprite;
    DefRef<DefEntity> entity;
    DefRef<DefEffect> effect;
    AsciiString animation;
    Vector2 position;
    float scale = 1;
    int rotation = 0; // degrees
    bool isFlipped = false;
    bool usesEffectLayer = false;
    bool isAlwaysUpdated = false;
};

class DefBackgroundElementVariant : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    int weight = 100;
    // Elements, their variants and the parts of a variant have a position each, so an object can
    // be moved as a whole or in part.
    Vector2 position;
    DefList<DefBackgroundVariantElement> elements;
};

// An object that may appear in a piece of scenery. Each time, chance decides.
class DefBackgroundChunkElement : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    Vector2 position;
    int probability = 100; // percent
    bool isHiddenAtSpeed = false;
    // Alternatives for the same object, with a weight each.
    DefList<DefBackgroundElementVariant> variants;
    std::vector<DefRef<DefChunkElementTag>> tags;
};

// A piece of scenery. Runs put them one after another as the hero advances.
class DefBackgroundChunk : public DefRecord
{
public:
    enum class Type
    {
        TransitionIn,
        Default,
        TransitionOut,
        // Has no word in the name table, so files can't ask for it by name. It comes last to keep
        // the others in line with the table.
        None // only when nothing else fits
    };
    enum class VerticalTiling
    {
        None,
        Repeat
    };

    void Bind(JsonSerializer& json) override;

    Type type = Type::None;
    int category = 0;
    int weight = 100;
    // At least 1 after Bind, which raises smaller values.
    float width = 1;
    std::vector<AsciiString> textures;
    AsciiString textureTransition;
    float textureHeight = 545;
    float offsetY = 0;
    VerticalTiling verticalTiling = VerticalTiling::None;
    DefList<DefBackgroundChunkElement> elements;
};

class DefBackgroundLayer : public DefRecord
{
public:
    enum class ScrollAnchor
    {
        None,
        Horizontal,
        Vertical,
        Both
    };

    void Bind(JsonSerializer& json) override;

    float parallax = 0; // 0: moves with the floor
    float parallaxY = 0;
    float startDelay = 0;
    // Emptied at the start of each read.
    DefList<DefBackgroundChunk> chunks;
    DefRef<DefRenderLayer> renderLayer;
    bool isAnchoredToVerticalView = false;
    ScrollAnchor scrollAnchor = ScrollAnchor::None;
};

class DefBackground : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    int wavesDuration = 0; // in waves
    DefList<DefBackgroundLayer> layers;
};
}
