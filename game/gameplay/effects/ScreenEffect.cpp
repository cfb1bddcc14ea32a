/*
 * Runs the timed events of one screen effect and offers their combined result to WorldEffects.
 * Update starts events by the effect's clock, advances them and erases those that are over.
 * Freezes, slow motion and shaking are read through getters and flashes are drawn on request,
 * whereas a zoom is written straight into the shared zoom of WorldEffects and outlasts its event.
 */
#include "game/gameplay/effects/ScreenEffect.h"

#include "engine/core/Random.h"
#include "engine/render/GeometryBuffers.h"
#include "engine/render/IRenderer.h"
#include "engine/render/TextureLibrary.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr const char* PlainFlash = "art/textures/misc/flash";
constexpr float FlashRise = 0.08f; // seconds until its full strength, so that it isn't a blow to the eyes

// The layout in FlashDrawing finds uv right behind position, so the order of these fields matters.
struct FlashVertex
{
    Vector3 position;
    Vector2 uv;
};

// Shader and buffers for a rectangle from -1 to 1 on both axes, shared by all flashes. Without the
// shader, colour stays null, which DrawFlashes takes as the sign to draw nothing.
struct FlashDrawing
{
    SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("simple_vertex");
    const Uniform* colour = shader ? FindShaderUniform(*shader, "displaycolour") : nullptr;
    VertexLayout layout = {{0, 3, VertexAttribute::Float, 0}, {4, 2, VertexAttribute::Float, sizeof(Vector3)}};
    StaticBuffer vertices;
    StaticBuffer indices;

    FlashDrawing()
    {
        const FlashVertex corners[] = {
            {{-1, 1, 0}, {0, 0}}, {{1, 1, 0}, {1, 0}}, {{1, -1, 0}, {1, 1}}, {{-1, -1, 0}, {0, 1}}};
        constexpr uint16_t Triangles[] = {0, 1, 2, 0, 2, 3};
        vertices = CreateStaticBuffer(std::as_bytes(std::span(corners)));
        indices = CreateStaticBuffer(std::as_bytes(std::span(Triangles)));
    }
};

// A speed of 0 would stop the effect's own time, too, and with it the run.
bool IsSlow(const GFFXEvent& event) { return event.type == GFFXEvent::Type::SlowMotion && event.slowMotion.speed > 0; }
}

ScreenEffect::ScreenEffect(GameplayWorld& world, const DefGFFX& definition, Vector2 place)
    : world(world), definition(&definition), place(place)
{
    for (const GFFXEvent& event : definition.events)
        events.emplace_back().definition = &event;
}

void ScreenEffect::Update(float seconds)
{
    // Until this is set, IsFinished stays false, even for an effect without events.
    hasBegun = true;
    if (!definition)
        events.clear();
    for (Event& event : events)
    {
        if (!event.hasStarted && time >= event.definition->startTime)
            Start(event);
        if (event.hasStarted)
            Advance(event, seconds);
    }
    // Progress stops at 1 for one step, so that this moment is shown, and goes to 2 in the next,
    // which removes the event here.
    std::erase_if(events, [](const Event& event) { return event.progress > 1; });
    time += seconds;
}

void ScreenEffect::Start(Event& event)
{
    const GFFXEvent& wanted = *event.definition;
    event.hasStarted = true;
    if (wanted.type == GFFXEvent::Type::Spawn || wanted.type == GFFXEvent::Type::Effect)
        world.GetEffects().Play(wanted.effect.Get(), place + wanted.position);
    else if (wanted.type == GFFXEvent::Type::Zoom)
        event.zoom = world.GetEffects().zoom;
    else if (wanted.type == GFFXEvent::Type::Flash)
        event.texture = GetTextureLibrary().LoadTextureByPath(
            (wanted.flash.texture.IsEmpty() ? AsciiString(PlainFlash) : wanted.flash.texture) + ".tex");
}

// Runs from 1 down to 0. With a linear curve, a progress of 0.25 leaves 0.75. Curves that
// overshoot are cut off at both ends.
float ScreenEffect::GetLeft(const Event& event)
{
    return 1 - std::clamp(ApplyEase(event.definition->ease, std::min(event.progress, 1.0f)), 0.0f, 1.0f);
}

// Makes sure that an event's last moment is shown before it ends.
void ScreenEffect::Advance(Event& event, float seconds) const
{
    const GFFXEvent& wanted = *event.definition;
    if (wanted.type == GFFXEvent::Type::Shake)
    {
        constexpr float FullTurn = 6.2831855f;
        // Without a set direction, each step draws a new random angle, so the screen jitters to
        // all sides. With one, it is pushed along that angle, given in degrees, by an amplitude
        // that fades.
        const float angle = wanted.shake.hasDirection ? wanted.shake.angle * FullTurn / 360
                                                      : Random::GetGlobal().NextBetween(0.0f, FullTurn);
        event.shake = Vector2{std::cos(angle), std::sin(angle)} * (wanted.shake.amplitude * GetLeft(event));
    }
    const float duration = wanted.type == GFFXEvent::Type::Zoom ? wanted.zoom.time : wanted.duration;
    // At a speed of 0.5, a step of 0.01 slowed seconds counts as 0.02, so the event ends after its
    // duration in real time.
    event.time +=
        IsSlow(wanted) ? seconds / wanted.slowMotion.speed : seconds; // lasts its own time, not the slowed one
    // Comes before the end is decided, so that a zoom without duration still takes effect in its
    // only step.
    if (wanted.type == GFFXEvent::Type::Zoom)
        Zoom(event);
    if (event.progress >= 1 || duration <= 0)
        event.progress = 2;
    else
        event.progress = std::min(event.time / duration, 1.0f);
}

// From the zoom that the event has found to its own, which stays
void ScreenEffect::Zoom(const Event& event) const
{
    const GFFXEvent::Zoom& wanted = event.definition->zoom;
    const float share = wanted.isAtOnce || wanted.time <= 0 ? 1 : std::min(event.time / wanted.time, 1.0f);
    const Vector2 centre = (wanted.isRelative ? place : Vector2()) + wanted.position - world.GetView().GetMiddle();
    WorldEffects::Zoom& zoom = world.GetEffects().zoom;
    zoom.factor = event.zoom.factor + (wanted.zoom - event.zoom.factor) * share;
    // From a factor of 1 the new centre applies at once, because without a zoom there is no old
    // centre to move from. Otherwise it glides over along with the factor.
    if (wanted.zoom != 1) // on the way back, the centre stays
        zoom.centre = event.zoom.factor == 1 ? centre : event.zoom.centre + (centre - event.zoom.centre) * share;
}

// True from the freeze's start until Update erases it. WorldEffects goes on updating screen
// effects meanwhile, or the freeze would never end.
bool ScreenEffect::HoldsWorld() const
{
    return std::any_of(events.begin(), events.end(),
                       [](const Event& event)
                       { return event.hasStarted && event.definition->type == GFFXEvent::Type::Freeze; });
}

// Slow motions multiply: two at 0.5 give a quarter of the speed.
float ScreenEffect::GetTimeFactor() const
{
    float factor = 1;
    for (const Event& event : events)
        if (event.hasStarted && IsSlow(*event.definition))
            factor *= event.definition->slowMotion.speed;
    return factor;
}

Vector2 ScreenEffect::GetShake() const
{
    Vector2 sum;
    for (const Event& event : events)
        sum += event.shake;
    return sum;
}

void ScreenEffect::DrawFlashes() const
{
    for (const Event& event : events)
    {
        if (!event.texture)
            continue;
        // Built at the first flash, when the renderer is in use, and never destroyed.
        static const auto& drawing = *new FlashDrawing;
        if (!drawing.colour)
            return;
        Vector4 colour = event.definition->flash.colour.ToFloats() * (1 / 255.0f);
        // Rises over the first 0.08 seconds, so it is at half strength after 0.04, unless the
        // fading by the event's curve is already lower.
        colour.w *= std::min(event.time / FlashRise, GetLeft(event));
        IRenderer& renderer = GetRenderer();
        renderer.SetDepthTest(false);
        renderer.Set2DDefaults();
        SetCurrentShader(*drawing.shader);
        SetShaderUniform(*drawing.colour, colour);
        event.texture->Bind(0);
        BindStaticVertices(drawing.vertices, drawing.layout);
        SetStaticIndices(drawing.indices);
        DrawIndexedTriangles(6);
        Texture2D::Unbind(0);
    }
}
}
