#include "game/defs/DefBlink.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/WorldSprite.h"

#include <cmath>

// How an entity looks: its figure, the animations on it, its shadow and its health bar.
namespace Tavrel
{
void GameEntity::MakeSprites()
{
    world.RemoveSprite(sprite);
    const DefSprite* look = spriteOverride.Get();
    if (!look && controller)
        look = controller->GetSprite();
    if (!look && definition)
        look = definition->sprite.sprite.Get();
    if (!look)
        return;
    sprite = world.AddSprite(*look);
    sprite->updatesFirst = definition->sprite.updatesBeforeLogic;
    sprite->layer =
        GetDefs<DefRenderLayer>().IndexOf(layerOverride ? layerOverride.Get() : definition->sprite.renderLayer.Get());
    sprite->depth = depthOverride.value_or(definition->sprite.renderLayerDepth);
    sprite->figure.flipX = definition->sprite.isFlipped;
    for (int i = 0; i < TrackCount; ++i)
    {
        tracks[size_t(i)].player.Bind(&sprite->figure, look, i, this);
        tracks[size_t(i)].isRequested = !tracks[size_t(i)].name.IsEmpty();
    }
    if (tracks[0].name.IsEmpty() && !definition->sprite.defaultAnim.IsEmpty())
        PlayAnimation(definition->sprite.defaultAnim, true);
    UpdateVisual();
}

void GameEntity::PlayAnimation(const AsciiString& name, bool isLooping, int track, float speed)
{
    Track& wanted = tracks[size_t(track)];
    if (wanted.name == name && wanted.isLooping == isLooping && wanted.speed == speed)
        return;
    wanted.name = name;
    wanted.isLooping = isLooping;
    wanted.speed = speed;
    wanted.isRequested = true;
}

void GameEntity::ClearAnimation(int track) { PlayAnimation({}, false, track); }
const AsciiString& GameEntity::GetAnimation(int track) const { return tracks[size_t(track)].name; }

bool GameEntity::IsAnimationComplete(int track) const
{
    const Track& asked = tracks[size_t(track)];
    return asked.name.IsEmpty() || (!asked.isRequested && asked.player.IsComplete());
}

bool GameEntity::HasAnimation(const AsciiString& name) const
{
    const SpineData* data = sprite ? sprite->figure.GetData() : nullptr;
    return data && data->skeletonData && data->skeletonData->FindAnimation(name);
}

void GameEntity::UpdateTracks()
{
    for (Track& track : tracks)
    {
        if (std::exchange(track.isRequested, false))
        {
            if (track.name.IsEmpty())
                track.player.Clear();
            else
                track.player.Start(track.name, track.isLooping, track.speed);
        }
        track.player.Update();
    }
}

void GameEntity::UpdateVisual()
{
    if (!sprite)
        return;
    SpineInstance& figure = sprite->figure;
    figure.position = GetAnchor();
    figure.rotation = figure.flipX ? -rotation : rotation;
    figure.flipY = isFlipped;
    figure.visible = !isHidden && !isNew;
    figure.paused = state == EntityState::Frozen || IsFrozenByAncestor();
    const float scale = GetScale();
    figure.scale = {scale, scale};
    if (controller)
        controller->UpdateVisual();
}

Vector2 GameEntity::GetAnchor() const
{
    const Vector2 pivot = definition ? definition->sprite.offset : Vector2::Zero;
    const float cosine = std::cos(rotation), sine = std::sin(rotation) * (isFlipped ? -1.0f : 1.0f);
    return GetPosition() + Vector2{pivot.x * cosine - pivot.y * std::sin(rotation), pivot.x * sine + pivot.y * cosine};
}

bool GameEntity::GetPoint(const AsciiString& name, Vector2& point) const
{
    if (name.IsEmpty())
        return false;
    if (name == "root")
    {
        point = GetAnchor();
        return true;
    }
    if (controller && controller->GetPoint(name, point))
        return true;
    Vector2 offset;
    if (!sprite || !sprite->figure.GetBonePosition(name, offset))
        return false;
    point = GetAnchor() + offset;
    return true;
}

float GameEntity::GetBoneRotation(const AsciiString& bone) const
{
    return sprite && !bone.IsEmpty() ? sprite->figure.GetBoneRotation(bone) : 0;
}

float GameEntity::GetScale() const { return scaleOverride.value_or(definition ? definition->sprite.scale : 1); }

void GameEntity::SetSpriteDefinition(const DefSprite* other)
{
    spriteOverride = other;
    RequestSprite();
}

void GameEntity::SetRenderLayer(const DefRenderLayer* layer)
{
    layerOverride = layer;
    if (sprite)
        sprite->layer = GetDefs<DefRenderLayer>().IndexOf(layer);
}

void GameEntity::SetRenderDepth(int depth)
{
    depthOverride = depth;
    if (sprite)
        sprite->depth = depth;
}

bool GameEntity::IsFrozenByAncestor() const
{
    if (!definition || !definition->freeze.isFrozenByAncestor)
        return false;
    return std::any_of(ancestors.begin(), ancestors.end(),
                       [this](int ancestor)
                       {
                           const GameEntity* entity = world.Find(ancestor);
                           return entity && entity->GetState() == EntityState::Frozen;
                       });
}

void GameEntity::StartBlink() { blinkTime = 0; }
void GameEntity::UpdateBlink(float) {}

void GameEntity::OnSpineEvent(const AsciiString& text)
{
    if (animationListener)
        animationListener->OnSpineEvent(text);
}

void GameEntity::OnSpriteEvent(const DefSpriteSpineEvent&) {}
}
