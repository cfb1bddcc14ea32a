/*
 * Builds the world sprites that show an entity and keeps them in step with its state. MakeSprites
 * creates the figure, health bar and shadow, and UpdateVisual then places them from position,
 * rotation, scale and health. Animation requests are stored per track by PlayAnimation and take
 * effect in the next UpdateTracks, so several requests in between leave just the last one to
 * start. Overrides for sprite, layer and depth are kept on the entity, so they survive a rebuilt
 * figure. Events from a playing animation come back through OnSpineEvent and OnSpriteEvent, which
 * pass them on or start effects and sounds.
 */
#include "engine/core/Log.h"
#include "game/defs/DefAmount.h"
#include "game/defs/DefBlink.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/defs/ScreenSettings.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/WorldSprite.h"

#include <cmath>

// An entity's figure, animations, shadow and health bar.
namespace Tavrel
{
void GameEntity::MakeSprites()
{
    MakeFigure();
    MakeHealthBar();
    MakeShadow();
    UpdateVisual();
}

void GameEntity::MakeFigure()
{
    // This flag lives on the sprite itself, so it has to be read before the old sprite is removed
    // and is then copied to the new one.
    const bool updatesWhileFrozen = sprite && sprite->updatesWhileFrozen;
    world.RemoveSprite(sprite);
    // The first source that has a sprite wins: the override, then the controller, then the
    // definition. With none of them the entity goes without a figure.
    look = spriteOverride.Get();
    if (!look && controller)
        look = controller->GetSprite();
    if (!look && definition)
        look = definition->sprite.sprite.Get();
    if (!look)
        return;
    sprite = world.AddSprite(*look);
    sprite->updatesFirst = definition->sprite.updatesBeforeLogic;
    sprite->updatesWhileFrozen = updatesWhileFrozen;
    sprite->layer =
        GetDefs<DefRenderLayer>().IndexOf(layerOverride ? layerOverride.Get() : definition->sprite.renderLayer.Get());
    sprite->depth = depthOverride.value_or(definition->sprite.renderLayerDepth);
    sprite->figure.flipX = definition->sprite.isFlipped;
    // The players still point at the old figure. Binding them again also marks each named track as
    // requested, so its animation starts on the new figure.
    for (int i = 0; i < usedTracks; ++i)
        BindTrack(i);
    // The default fills in just when nothing is set on track 0, so rebuilding the figure does not
    // replace an animation already chosen.
    if (tracks[0].name.IsEmpty() && !definition->sprite.defaultAnim.IsEmpty())
        PlayAnimation(definition->sprite.defaultAnim, true);
}

void GameEntity::BindTrack(int index)
{
    Track& track = tracks[size_t(index)];
    if (sprite)
        track.player.Bind(&sprite->figure, look.Get(), index, this);
    // A named track has to start again after binding; an empty one has nothing to start.
    track.isRequested = !track.name.IsEmpty();
}

void GameEntity::MakeHealthBar()
{
    world.RemoveSprite(healthBar);
    // No real share of health is negative, so the first PlaceHealthBar that shows the new bar is
    // sure to set its animation.
    shownHealth = -1;
    if (!definition || !definition->showsHealthBar || !definition->health)
        return;
    const auto& labs = GetDefs<DefLab>();
    const bool isElite = definition->healthBarType == DefEntity::HealthBarType::Elite;
    const DefSprite* look = (isElite ? labs.healthBarElite : labs.healthBar).Get();
    if (!look)
        return;
    healthBar = world.AddSprite(*look);
    healthBar->layer = GetDefs<DefRenderLayer>().IndexOf(labs.healthBarLayer.Get());
}

void GameEntity::MakeShadow()
{
    world.RemoveSprite(shadow);
    const ShadowSettings& settings = ShadowSettings::Get();
    if (!definition || definition->sprite.shadowType == EntitySprite::ShadowType::None || !settings.sprite)
        return;
    shadow = world.AddSprite(*settings.sprite);
    shadow->layer = GetDefs<DefRenderLayer>().IndexOf(settings.renderLayer.Get());
    shadow->figure.flipX = definition->sprite.isFlipped;
    shadow->figure.SetAnimation({settings.spriteAnim});
}

void GameEntity::PlayAnimation(const AsciiString& name, bool isLooping, int track, float speed)
{
    if (!IsTrack(track))
        return LogOnce("Entity \"{0}\": there is no track {1} for the animation \"{2}\"",
                       definition ? definition->GetId() : AsciiString(), track, name);
    // Tracks are bound on first use, together with all lower ones: asking for track 2 on an entity
    // with none in use binds 0, 1 and 2. This keeps the tracks below usedTracks free of gaps for
    // the loops over them.
    for (; usedTracks <= track; ++usedTracks)
        BindTrack(usedTracks);
    Track& wanted = tracks[size_t(track)];
    // A new speed reaches the running player at once, even when the animation stays the same and
    // the next check returns.
    if (std::exchange(wanted.speed, speed) != speed)
        wanted.player.SetSpeed(speed);
    // Asking again for the current animation lets it run on, so callers may do so in every update.
    // It also means that a finished animation is not replayed unless the track was given something
    // else, or cleared, in between.
    if (wanted.name == name && wanted.isLooping == isLooping)
        return;
    wanted.name = name;
    wanted.isLooping = isLooping;
    wanted.isRequested = true;
}

// Without that animation, the entity is removed at once.
void GameEntity::PlayLastAnimation(const AsciiString& name)
{
    PlayAnimation(HasAnimation(name) ? name : AsciiString::Empty(), false);
}

void GameEntity::ClearAnimation(int track) { PlayAnimation({}, false, track); }

const AsciiString& GameEntity::GetAnimation(int track) const
{
    return IsTrack(track) ? tracks[size_t(track)].name : AsciiString::Empty();
}

bool GameEntity::IsAnimationComplete(int track) const
{
    // An empty track counts as complete, and so does an invalid one, because GetAnimation returns
    // an empty name for it.
    if (GetAnimation(track).IsEmpty())
        return true;
    const Track& asked = tracks[size_t(track)];
    // Until UpdateTracks has started a request, the player still reports on the animation before
    // it, so a pending request is not complete.
    return !asked.isRequested && asked.player.IsComplete();
}

bool GameEntity::HasAnimationEnded(int track) const
{
    return IsAnimationComplete(track) && (GetAnimation(track).IsEmpty() || tracks[size_t(track)].player.HasEnded());
}

bool GameEntity::HasAnimation(const AsciiString& name) const
{
    // Without a sprite or its skeleton data the answer is false, even for a name that the data may
    // hold once it is there.
    const SpineData* data = sprite ? sprite->figure.GetData() : nullptr;
    return data && data->skeletonData && data->skeletonData->FindAnimation(name);
}

void GameEntity::UpdateTracks()
{
    for (int i = 0; i < usedTracks; ++i)
    {
        Track& track = tracks[size_t(i)];
        // The flag is cleared before the start, so a request made while the animation starts is
        // kept for the next update.
        if (std::exchange(track.isRequested, false))
        {
            // The sounds are shared by the tracks: a change on any track stops those that were
            // tied to the animation before.
            for (const int sound : animationSounds)
                attachments.StopSound(sound);
            animationSounds.clear();
            if (track.name.IsEmpty())
                track.player.Clear();
            else
                StartAnimation(track);
        }
        track.player.Update();
    }
}

void GameEntity::StartAnimation(Track& track)
{
    // HasAnimation is also false when there is no data, so the message waits for a loaded figure.
    // The player is started in either case.
    if (sprite && sprite->figure.IsLoaded() && !HasAnimation(track.name))
        LogOnce("Entity \"{0}\": its figure has no animation \"{1}\"", definition ? definition->GetId() : AsciiString(),
                track.name);
    track.player.Start(track.name, track.isLooping, track.speed);
}

void GameEntity::UpdateVisual()
{
    const bool isPaused = state == EntityState::Frozen || IsFrozenByAncestor();
    if (sprite)
    {
        SpineInstance& figure = sprite->figure;
        figure.position = GetAnchor(upright);
        // The angle changes sign for a mirrored figure.
        figure.rotation = figure.flipX ? -rotation : rotation;
        figure.flipY = upright < 0;
        figure.visible = IsVisible();
        figure.paused = isPaused;
        const float scale = GetScale() * grown;
        // The size of upright squeezes the height and its sign, used above for flipY, turns the
        // figure over. At -0.5 it is upside down at half its height.
        figure.scale = {scale, scale * std::abs(upright)};
        ApplyBlink();
    }
    if (healthBar)
        PlaceHealthBar();
    if (shadow)
        PlaceShadow(isPaused);
    // The controller comes last, so what it writes to the sprites replaces the values set above.
    if (controller)
        controller->UpdateVisual();
}

bool GameEntity::IsVisible() const
{
    // A hidden entity still shows while grown is above zero, and a removed one while it shrinks
    // away.
    const bool isGone = state == EntityState::Removed && !shrinksAway;
    return (!isHidden || grown > 0) && !isNew && !isGone && !(world.isHeroHidden && IsHeroOrVehicle());
}

// The bar's animation is held at the share of health. Hidden at full health.
void GameEntity::PlaceHealthBar()
{
    constexpr float Gap = 10; // above the entity
    SpineInstance& bar = healthBar->figure;
    const WaveDirector& waves = world.GetWaves();
    // The upper limit on health also keeps the division below from meeting a zero maxHealth. A
    // boss that has the boss bar gets no second bar here.
    bar.visible = IsVisible() && showsHealthBar && kind == EntityKind::Run && health > 0 && health < maxHealth &&
                  IsAlive() && !(waves.HasBossBar() && waves.GetBoss() == this);
    if (!bar.visible)
        return;
    const EntitySprite& look = definition->sprite;
    // Up is negative y: a box 80 high gives -(40 + 10) = -50.
    const Vector2 above = {0, -(look.bboxSize.y * 0.5f + Gap)};
    bar.position = GetPosition() + look.offset + definition->healthBarOffset + above;
    bar.scale = Vector2::One * definition->healthBarScale;
    // The animation is set again just when the share has changed, for example from 1 to 0.75.
    if (const float share = health / maxHealth; std::exchange(shownHealth, share) != share)
        bar.SetAnimation({"enemy_bar", false, 0, share, 0});
}

// Smaller and paler the higher the entity is.
void GameEntity::PlaceShadow(bool isPaused)
{
    const ShadowSettings& settings = ShadowSettings::Get();
    const EntitySprite& look = definition->sprite;
    const float floor = world.GetView().GetFloorHeight();
    SpineInstance& figure = shadow->figure;
    Vector2 place = GetPosition();
    // With an empty bone name GetPoint returns before writing, and the place remains the entity's
    // position.
    GetPoint(look.shadowBone, place);
    // A ground shadow takes x from the bone or entity, but its height from the floor.
    if (look.shadowType == EntitySprite::ShadowType::Ground)
        place.y = floor + settings.groundOffset;
    figure.position = place + look.shadowOffset;
    figure.visible = IsVisible();
    figure.paused = isPaused;

    const float viewHeight = WorldView::GetLogicSize().y;
    // This is 1 on the floor and 0 at a full view height above it. A quarter of the view up gives
    // 0.75; with a minSize of 0.5 the scale factor is then 0.75 + 0.5 * 0.25 = 0.875. Opacity runs
    // between its two limits in the same way.
    const float nearness = 1 - std::clamp((floor - GetPosition().y) / viewHeight, 0.0f, 1.0f);
    figure.scale = look.shadowSize * (nearness + settings.minSize * (1 - nearness));
    const float opacity = settings.minOpacity + (settings.maxOpacity - settings.minOpacity) * nearness;
    figure.tint = Colour::FromFloats(255, 255, 255, opacity * 255);
}

Vector2 GameEntity::GetAnchor(float side) const
{
    // The sprite's offset turns with the entity. The side scales its vertical part first, so that
    // an offset of 20 becomes -20 for a side of -1. Without rotation the result is the position
    // plus the recoil and that offset.
    Vector2 pivot = definition ? definition->sprite.offset : Vector2::Zero;
    pivot.y *= side;
    const float cosine = std::cos(rotation), sine = std::sin(rotation) * GetSide();
    return GetPosition() + Vector2{GetRecoilOffset() + pivot.x * cosine - pivot.y * std::sin(rotation),
                                   pivot.x * sine + pivot.y * cosine};
}

bool GameEntity::GetPoint(const AsciiString& name, Vector2& point) const
{
    if (name.IsEmpty())
        return false;
    // Names are resolved in a fixed order: "root" is the anchor, then the controller may answer,
    // and last come the figure's bones. A controller can thus replace a bone of the same name.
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
    // The figure gives bone positions relative to itself, so the anchor is added.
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
    // MakeFigure prefers this override to the other sources; null lets them decide again.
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
    // Kept as well as applied, so that MakeFigure can give it to a later sprite.
    depthOverride = depth;
    if (sprite)
        sprite->depth = depth;
}

bool GameEntity::IsFrozenByAncestor() const
{
    if (!definition || !definition->freeze.isFrozenByAncestor)
        return false;
    // Ancestors are held as ids and looked up each time; one that the world no longer finds does
    // not count as frozen.
    return std::any_of(ancestors.begin(), ancestors.end(),
                       [this](int ancestor)
                       {
                           const GameEntity* entity = world.Find(ancestor);
                           return entity && entity->GetState() == EntityState::Frozen;
                       });
}

// Blinking

void GameEntity::StartBlink()
{
    const DefBlink* blink = definition ? definition->sprite.blink.Get() : nullptr;
    if (!blink)
        return;
    // Zero starts the blink, or restarts one that is running. A negative time means that there is
    // none.
    blinkTime = 0;
    attachments.PlaySound(blink->soundCue.Get());
}

void GameEntity::UpdateBlink(float seconds)
{
    if (blinkTime < 0)
        return;
    blinkTime += seconds;
    if (!definition->sprite.blink || blinkTime > definition->sprite.blink->duration)
        blinkTime = -1;
}

namespace
{
// The blink's strength at a time.
float GetBlinkStrength(const DefBlink& blink, float time)
{
    // The phase is the position within the current cycle, from 0 to 1. At 0.3 of 0.4 seconds with
    // 2 cycles, 0.75 * 2 = 1.5 gives a phase of 0.5. A blink without duration uses phase 1.
    float whole = 0;
    const float phase =
        blink.duration > 0
            ? std::modf(std::clamp(time / blink.duration, 0.0f, 1.0f) * float(std::max(blink.cycles, 1)), &whole)
            : 1;
    // Fades are measured in shares of a cycle: with a fadeIn of 0.2, phase 0.1 is halfway through
    // its ease. Between the fades the strength stays 1. The comparisons also keep a fade of zero
    // length from being divided by.
    float strength = 1;
    if (phase < blink.fadeIn.duration)
        strength = ApplyEase(blink.fadeIn.ease, phase / blink.fadeIn.duration);
    else if (blink.fadeOut.duration > 0 && 1 - phase <= blink.fadeOut.duration)
        strength = ApplyEase(blink.fadeOut.ease, (1 - phase) / blink.fadeOut.duration);
    return std::clamp(strength, 0.0f, 1.0f);
}
}

void GameEntity::ApplyBlink()
{
    SpineInstance& figure = sprite->figure;
    const DefBlink* blink = blinkTime < 0 ? nullptr : definition->sprite.blink.Get();
    // Both tints are reset on each update, so nothing of a blink remains after it ends. During a
    // blink its colours replace the entity's own tint.
    figure.tint = tint;
    figure.darkTint = Colour{0};
    if (!blink)
        return;
    const float strength = GetBlinkStrength(*blink, blinkTime);
    // Mixes white with the blink's colour: at strength 0.5 a channel of 55 becomes 27.5 + 127.5 =
    // 155.
    const Vector4 light = blink->colour.ToFloats() * strength + Vector4{255, 255, 255, 255} * (1 - strength);
    const Vector4 dark = blink->darkColour.ToFloats() * strength;
    constexpr float Full = 128.0f / 255; // full strength for a figure's tint
    figure.tint = Colour::FromFloats(light.x * Full, light.y * Full, light.z * Full, 255);
    figure.darkTint = Colour::FromFloats(dark.x, dark.y, dark.z, 255);
}

// Animation events

void GameEntity::OnSpineEvent(const AsciiString& text)
{
    if (animationListener)
        animationListener->OnSpineEvent(text);
    if (controller)
        controller->OnAnimationEvent(text);
}

void GameEntity::OnSpriteEvent(const DefSpriteSpineEvent& event)
{
    EntityEffectAttachment reaction;
    reaction.effect = event.effect;
    reaction.bone = event.bone;
    reaction.isAttached = event.isAttached;
    reaction.coordinates = event.coordinates;
    reaction.scale = event.isEffectScaled ? GetScale() : 1;
    reaction.rotation =
        event.usesSpriteRotation ? EntityEffectAttachment::Rotation::Entity : EntityEffectAttachment::Rotation::None;
    attachments.Play(reaction);
    // A sound that should end with its animation is remembered here, and UpdateTracks stops it
    // when the next one starts. Zero means there is no sound to remember.
    if (const int sound = attachments.PlaySound(event.soundCue.Get()); sound && !event.soundContinuesNextAnim)
        animationSounds.push_back(sound);
}
}
