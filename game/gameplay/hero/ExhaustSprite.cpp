/*
 * Shows an animated picture at the nozzle or a column from there to the ground, and steers it
 * through the phases In, Loop, Out and Off. Move advances the age and phase first, since the
 * effect, the entity and later Build all depend on them. Age restarts with each phase and drives
 * both the frames and the strength. A tiled column may also own an entity in the world, which
 * lives from In to the end of Out and is removed with the layer.
 */
#include "game/gameplay/hero/ExhaustSprite.h"

#include "engine/core/Random.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
ExhaustSprite::~ExhaustSprite()
{
    if (GameEntity* spawned = world.Find(entity))
        spawned->Remove();
}

void ExhaustSprite::Move(const Step& step)
{
    age += step.seconds;
    UpdatePhase(step);
    if (settings.textureHeight == JetpackFx::TextureHeight::Tiled)
    {
        // The column's foot, found as in BuildColumn; the two must agree or the next layer will
        // miss it. A height of 200 and a tangent of 0.5 put the foot 100 to the left.
        const float lean = (position.y - GetGround()) * std::tan(settings.rotation);
        effectPoint = {position.x + lean, GetGround()};
        UpdateEntity(step);
        return;
    }
    effectPoint = position;
    // Not asking for the effect in Off is what makes UpdateEffects stop it.
    if (phase != Phase::Off)
        KeepEffect(0, settings.fixedEffect.Get(), position, settings.fixedEffectScale);
}

void ExhaustSprite::Enter(Phase next)
{
    if (next == Phase::In)
        firstFrame = Random::GetGlobal().NextBetween(0, 1000);
    // Must be read before phase and age change. Released at half strength, the column then fades
    // from 0.5 instead of jumping to 1.
    if (next == Phase::Out)
        strengthBefore = GetStrength();
    phase = next;
    age = 0;
}

void ExhaustSprite::UpdatePhase(const Step& step)
{
    // Judged by the phase before any change. The burning state goes first, so a short burn passes
    // from In straight to Out, and at most one change happens per step.
    const bool isOver = age > GetPhaseTime();
    if (step.isBurning && (phase == Phase::Out || phase == Phase::Off))
        Enter(Phase::In);
    else if (!step.isBurning && (phase == Phase::In || phase == Phase::Loop))
        Enter(Phase::Out);
    else if (phase == Phase::In && isOver)
        Enter(Phase::Loop);
    else if (phase == Phase::Out && isOver)
        Enter(Phase::Off);
}

Vector2 ExhaustSprite::GetFrames() const
{
    return phase == Phase::In    ? settings.animInFrames
           : phase == Phase::Out ? settings.animOutFrames
                                 : settings.animLoopFrames;
}

float ExhaustSprite::GetPhaseTime() const
{
    const float fade = phase == Phase::In    ? settings.tiledFadeInTime
                       : phase == Phase::Out ? settings.tiledFadeOutTime
                                             : 0;
    // Frames 0 to 4 at 0.1 seconds give 0.4, so the phase ends as its last frame comes up. A
    // longer fade prolongs the phase, and GetFrame repeats the frames meanwhile.
    return std::max(settings.frameDuration * (GetFrames().y - GetFrames().x), fade);
}

float ExhaustSprite::GetStrength() const
{
    if (phase == Phase::In && settings.tiledFadeInTime > 0)
        return std::min(age / settings.tiledFadeInTime, 1.0f);
    if (phase == Phase::Out && settings.tiledFadeOutTime > 0)
        return strengthBefore * std::max(1 - age / settings.tiledFadeOutTime, 0.0f);
    return 1;
}

// An entity in the column, which hits or collects things
void ExhaustSprite::UpdateEntity(const Step& step)
{
    if (!settings.tiledEntity)
        return;
    // Looked up by serial each step, because the entity may have gone in the meantime; while the
    // column is on, a new one then replaces it.
    GameEntity* spawned = world.Find(entity);
    if (phase == Phase::Off)
    {
        if (spawned)
            spawned->Remove();
        entity = 0;
        return;
    }
    if (!spawned)
        spawned = world.Spawn(settings.tiledEntity.Get(), EntityKind::HeroSpecial);
    entity = spawned->GetSerial();
    spawned->SetPosition(Mirror(step.nozzle + settings.offset));
    // Mirroring top to bottom reverses the sense of a turn.
    spawned->SetRotation(isUpsideDown ? -settings.rotation : settings.rotation);
}

// Geometry

void ExhaustSprite::Build()
{
    if (phase == Phase::Off)
        return;
    if (settings.textureHeight == JetpackFx::TextureHeight::Tiled)
        return BuildColumn();
    const float half = settings.scale * 50 * UnitsPerSize;
    const float cosine = std::cos(settings.rotation) * half, sine = std::sin(settings.rotation) * half;
    // Turns counter-clockwise, and mirrors the picture left to right.
    const auto corner = [&](float x, float y, float u, float v) {
        return Corner{position + Vector2{x * cosine + y * sine, y * cosine - x * sine}, u, v};
    };
    AddQuad({corner(-1, -1, 1, 0), corner(1, -1, 0, 0), corner(1, 1, 0, 1), corner(-1, 1, 1, 1)},
            GetFrame(GetFrames(), age));
}

void ExhaustSprite::BuildColumn()
{
    const float height = GetGround() - position.y;
    const float width = settings.scale * 100 * UnitsPerSize;
    // Also keeps the divisions by width here and by end.y in BuildThunder away from zero.
    if (height <= 0 || width <= 0)
        return;
    const Vector2 end = {-height * std::tan(settings.rotation), height};
    if (settings.tiledIsThunder)
        return BuildThunder(end, width);
    const float half = width * 0.5f;
    const float alpha = GetStrength();
    // Keeps the tiles square: 200 high and 50 wide makes v run to 4.
    const float repeats = height / width;
    AddQuad({Corner{position + Vector2{-half, 0}, 0, 0, alpha}, Corner{position + Vector2{half, 0}, 1, 0, alpha},
             Corner{position + end + Vector2{half, 0}, 1, repeats, alpha},
             Corner{position + end + Vector2{-half, 0}, 0, repeats, alpha}},
            GetFrame(GetFrames(), age));
}

// Each section shows the next frame; every other cycle is mirrored.
void ExhaustSprite::BuildThunder(Vector2 end, float width)
{
    const float section = settings.tiledThunderSectionHeight * UnitsPerSize;
    const float alpha = GetStrength();
    const float half = width * 0.5f;
    const int count = std::max(int(GetFrames().y - GetFrames().x) + 1, 1);
    const int passed = settings.frameDuration > 0 ? int(age / settings.frameDuration) : 0;
    // A section height of zero or less draws nothing; without that test the loop would not end.
    for (int i = 0; section > 0 && float(i) * section < end.y; ++i)
    {
        // Cuts the last section instead of squeezing it: a height of 250 with sections of 100
        // gives 1, 1 and 0.5, also used as v.
        const float share = std::min((end.y - float(i) * section) / section, 1.0f);
        const Vector2 top = position + end * (float(i) * section / end.y);
        const Vector2 bottom = top + end * (share * section / end.y);
        // Uses the same sum as GetFrame, so the mirroring flips just where the frames wrap. With
        // four frames and a sum of 5, frame 1 is mirrored; at 8, frame 0 is not.
        const bool isMirrored = (passed + i + firstFrame) / count % 2 != 0;
        const float left = isMirrored ? 1 : 0, right = 1 - left;
        AddQuad({Corner{top - Vector2{half, 0}, left, 0, alpha}, Corner{top + Vector2{half, 0}, right, 0, alpha},
                 Corner{bottom + Vector2{half, 0}, right, share, alpha},
                 Corner{bottom - Vector2{half, 0}, left, share, alpha}},
                GetFrame(GetFrames(), age, i + firstFrame));
    }
}
}
