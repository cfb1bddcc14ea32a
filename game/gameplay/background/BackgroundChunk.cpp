/*
 * Builds a piece of scenery from its definition and looks after the sprites, effects and entities
 * on it. The constructor only gathers pictures and the width; PlaceElements comes later, when the
 * position is set, and rolls which elements appear and in which variant. Everything placed goes
 * into one list, which moving, showing and the destructor work through. Parts of holes wait in
 * that list until OpenHoles activates them.
 */
#include "game/gameplay/background/BackgroundChunk.h"

#include "engine/core/MathHelpers.h"
#include "engine/core/Random.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefEntity.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefTag.h"
#include "game/gameplay/background/BackgroundPicture.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/WorldSprite.h"

#include <numeric>

namespace Tavrel
{
BackgroundChunk::BackgroundChunk(GameplayWorld& world, BackgroundPictures& cache, const DefBackgroundChunk& definition,
                                 int layer)
    : world(world), definition(&definition), layer(layer)
{
    // The cache owns the pictures and keeps them at the same address even when one is reloaded, so
    // plain pointers are enough.
    for (const AsciiString& name : definition.textures)
        if (!name.IsEmpty())
            pictures.push_back(&cache.Get(name));
    if (definition.type != DefBackgroundChunk::Type::Default && !definition.textureTransition.IsEmpty())
        transition = &cache.Get(definition.textureTransition);
    // Pictures are scaled to the common height and their widths added: at a height of 320, two
    // pictures of 512 x 256 are 640 wide each, 1280 together. The definition's own width counts
    // only without pictures.
    width = pictures.empty() ? definition.width
                             : std::accumulate(pictures.begin(), pictures.end(), 0.0f,
                                               [&](float sum, const BackgroundPicture* picture)
                                               { return sum + picture->GetWidth(definition.textureHeight); });
}

BackgroundChunk::~BackgroundChunk()
{
    for (Element& element : elements)
    {
        world.RemoveSprite(element.sprite);
        // Looked up by serial because the entity may have left the world before the chunk does.
        if (GameEntity* entity = element.entity ? world.Find(element.entity) : nullptr)
            entity->Remove();
        world.GetEffects().Stop(element.effect);
    }
}

void BackgroundChunk::PlaceElements(float height)
{
    if (!definition)
        return;
    for (const DefBackgroundChunkElement& element : definition->elements)
    {
        const DefBackgroundElementVariant* variant = IsThere(element) ? ChooseVariant(element) : nullptr;
        if (!variant)
            continue;
        // The tag applies to the element as a whole, so all parts of its variant wait for the
        // holes to open.
        const bool isHole = std::any_of(element.tags.begin(), element.tags.end(),
                                        [](const auto& tag) { return tag && tag->GetId() == "hole"; });
        // Offsets add up from chunk to part, and the height only affects y. A chunk at x 1000 with
        // offsets of 200, 0 and 30 puts the part at 1230.
        for (const DefBackgroundVariantElement& part : variant->elements)
            AddElement(part, position + Vector2{0, height} + element.position + variant->position + part.position,
                       isHole);
    }
}

bool BackgroundChunk::IsThere(const DefBackgroundChunkElement& element) const
{
    const JetpackHero* hero = world.GetHeroController();
    // The speed matters only at the moment of placing; elements left out here don't appear when
    // the hero slows down.
    if (element.probability == 0 || (element.isHiddenAtSpeed && hero && hero->IsAboveMotionSicknessSpeed()))
        return false;
    // From 100 on there is no roll. With 25, a roll of 25 still lets the element in and 26
    // doesn't.
    return element.probability >= 100 || Random::GetGlobal().NextBetween(1, 100) <= element.probability;
}

// Picks by weight, with negative weights counting as 0. With weights 1 and 3, a roll of 0 takes
// the first variant and 1 to 3 the second. If all weights are 0 the first variant is taken, and
// without variants the result is null, which makes PlaceElements skip the element.
const DefBackgroundElementVariant* BackgroundChunk::ChooseVariant(const DefBackgroundChunkElement& element)
{
    int total = 0;
    for (const DefBackgroundElementVariant& variant : element.variants)
        total += std::max(variant.weight, 0);
    int left = int(Random::GetGlobal().NextBelow(uint32_t(total)));
    for (const DefBackgroundElementVariant& variant : element.variants)
        if ((left -= std::max(variant.weight, 0)) < 0 || total == 0)
            return &variant;
    return nullptr;
}

void BackgroundChunk::AddElement(const DefBackgroundVariantElement& part, Vector2 place, bool isHole)
{
    Element element;
    element.definition = &part;
    element.position = place;
    element.isHole = isHole;
    // A sprite is created at once but stays invisible until Activate; effects and entities don't
    // exist before that.
    if (part.type == DefBackgroundVariantElement::Type::Sprite && part.sprite)
    {
        element.sprite = world.AddSprite(*part.sprite);
        element.sprite->layer = layer;
        SpineInstance& figure = element.sprite->figure;
        figure.SetAnimation({part.animation});
        figure.position = place;
        figure.scale = {part.scale, part.scale};
        figure.rotation = float(part.rotation) * RadiansPerDegree;
        figure.flipX = part.isFlipped;
        figure.alwaysUpdate = part.isAlwaysUpdated;
        figure.visible = false;
    }
    // Stored before it is activated, because Activate writes the effect and the entity's serial
    // into the element it is given, and the destructor needs them there.
    elements.push_back(std::move(element));
    if (!isHole)
        Activate(elements.back());
}

void BackgroundChunk::Activate(Element& element)
{
    // The flag is set first, so opening the holes again neither spawns a second entity nor
    // restarts an effect.
    if (std::exchange(element.isActive, true) || !element.definition)
        return;
    const DefBackgroundVariantElement& part = *element.definition;
    if (element.sprite)
        element.sprite->figure.visible = true;
    else if (part.type == DefBackgroundVariantElement::Type::Effect)
    {
        element.effect = world.GetEffects().Play(part.effect.Get(), element.position);
        if (!part.usesEffectLayer)
            world.GetEffects().SetRenderLayer(element.effect, layer);
    }
    else if (part.type == DefBackgroundVariantElement::Type::Entity)
        if (const GameEntity* entity = world.Spawn(part.entity.Get(), EntityKind::Run, element.position))
            element.entity = entity->GetSerial();
}

void BackgroundChunk::OpenHoles()
{
    for (Element& element : elements)
        if (element.isHole)
            Activate(element);
}

void BackgroundChunk::ShowFiguresBetween(float left, float right)
{
    // The left border is included and the right one isn't, so a figure on the border of two
    // adjoining ranges belongs to just one. Only the element's position counts, not the figure's
    // size, and closed holes stay hidden.
    for (Element& element : elements)
        if (element.sprite)
            element.sprite->figure.visible =
                element.isActive && element.position.x >= left && element.position.x < right;
}

void BackgroundChunk::Move(Vector2 offset)
{
    position += offset;
    for (Element& element : elements)
    {
        // Has to change for parts without a sprite too, since a hole that opens later puts its
        // effect or entity here.
        element.position += offset;
        if (element.sprite)
            element.sprite->figure.position = element.position;
    }
}

// Moves by the difference, so everything on the chunk comes along: from y 40 to 100 all is shifted
// by 60, and a repeated call changes nothing.
void BackgroundChunk::MoveTo(float y) { Move({0, y - position.y}); }
}
