/*
 * Emits single quads while the jetpack burns and moves, fades and draws each until its life is
 * over. Move counts down to the next quad, creates it with random properties, advances all quads
 * and drops the expired ones; Build then turns the rest into corners. A quad stores x relative to
 * the layer and y in the world, so it follows the hero sideways but not up or down. Age drives
 * everything visible: the fade, the animation frame and the removal.
 */
#include "game/gameplay/hero/ExhaustQuads.h"

#include "engine/core/MathHelpers.h"
#include "engine/core/Random.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
float DrawDegrees(int value, int spread)
{
    return float(Random::GetGlobal().NextBetween(value - spread, value + spread)) * RadiansPerDegree;
}
}

void ExhaustQuads::Move(const Step& step)
{
    // Zero while off, so a new burn emits in its first step. At most one quad appears per step.
    untilNext = step.isBurning ? untilNext - step.seconds : 0;
    if (step.isBurning && untilNext <= 0)
    {
        const JetpackFx::Spread& pause = settings.quadsSpawnTime;
        // The spread only lengthens the pause, unlike in DrawFrom: 0.1 with spread 0.05 gives 0.1
        // to 0.15.
        untilNext = Random::GetGlobal().NextBetween(pause.value, pause.value + std::max(pause.spread, 0.0f));
        quads.push_back(MakeQuad());
    }
    for (Quad& quad : quads)
        MoveQuad(quad, step.seconds);
    std::erase_if(quads, [](const Quad& quad) { return quad.age >= quad.life; });
}

ExhaustQuads::Quad ExhaustQuads::MakeQuad() const
{
    constexpr float SpeedUnit = 50;
    Quad quad;
    quad.place = {0, position.y};
    quad.fadeIn = std::max(DrawFrom(settings.quadsFadeInTime), 0.0f);
    quad.fadeOut = std::max(DrawFrom(settings.quadsFadeOutTime), 0.0f);
    // Life covers both fades plus the time between them. Negative draws count as zero, so fadeOut
    // never exceeds life.
    quad.life = quad.fadeIn + quad.fadeOut + std::max(DrawFrom(settings.quadsLifeTime), 0.0f);
    quad.alpha = std::clamp(DrawFrom(settings.quadsAlpha), 0.0f, 1.0f);
    const float speed = DrawFrom(settings.quadsSpeed) * SpeedUnit;
    // With y downwards, 90 degrees points straight down, so an angle of 0 in the record means
    // down.
    const float angle = DrawDegrees(settings.quadsAngle + 90, settings.quadsAngleSpread);
    quad.velocity = Vector2{std::cos(angle), std::sin(angle)} * speed;
    quad.rotation = DrawDegrees(settings.quadsRotation, settings.quadsRotationSpread);
    quad.rotationSpeed = DrawFrom(settings.quadsRotationSpeed);
    quad.size = DrawFrom(settings.quadsSize);
    quad.growth = DrawFrom(settings.quadsSizeIncrease);
    return quad;
}

void ExhaustQuads::MoveQuad(Quad& quad, float seconds)
{
    const JetpackFx::GroundCollision& ground = settings.quadsGround;
    // The quad's lower edge decides, so a larger or growing quad lands with its centre higher.
    const float lowest = world.GetView().GetFloorHeight() - ground.offset - quad.size * UnitsPerSize;
    if (ground.isOn && !quad.hasLanded && quad.place.y > lowest)
    {
        quad.hasLanded = true;
        // Skips to the fade-out: with fades of 0.2 and 0.3 and a life of 1.5, age 0.5 becomes 1.2.
        // The maximum keeps a quad that is already fading from growing younger.
        quad.age = std::max(quad.age, quad.life - quad.fadeOut);
        if (ground.effect)
            world.GetEffects().Play(ground.effect.Get(),
                                    Mirror({position.x + quad.place.x * UnitsPerSize, quad.place.y}),
                                    Coordinates::World, ground.effectScale);
    }
    if (!quad.hasLanded)
        quad.place += quad.velocity * seconds;
    quad.rotation += quad.rotationSpeed * seconds;
    quad.size += quad.growth * seconds;
    quad.age += seconds;
}

float ExhaustQuads::GetFade(const Quad& quad)
{
    // A zero fadeIn never gets here, as age starts at 0, so the division is by a positive number.
    if (quad.age < quad.fadeIn)
        return quad.age / quad.fadeIn;
    return quad.fadeOut > 0 ? std::clamp((quad.life - quad.age) / quad.fadeOut, 0.0f, 1.0f) : 1;
}

void ExhaustQuads::Build()
{
    for (const Quad& quad : quads)
    {
        const Vector2 centre = {position.x + quad.place.x * UnitsPerSize, quad.place.y};
        const float half = quad.size * UnitsPerSize;
        // The half size is already multiplied in, so the corners below need only signs of 1 or -1.
        const float cosine = std::cos(quad.rotation) * half, sine = std::sin(quad.rotation) * half;
        const float alpha = GetFade(quad) * quad.alpha;
        const auto corner = [&](float x, float y, float u, float v) { // turned counter-clockwise
            return Corner{centre + Vector2{x * cosine + y * sine, y * cosine - x * sine}, u, v, alpha};
        };
        AddQuad({corner(-1, -1, 0, 0), corner(1, -1, 1, 0), corner(1, 1, 1, 1), corner(-1, 1, 0, 1)},
                GetFrame(settings.animLoopFrames, quad.age));
    }
}
}
