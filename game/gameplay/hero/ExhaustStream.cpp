/*
 * Builds ribbons out of nodes that leave the nozzle and draws them as strips of quads. Move opens
 * or closes the newest ribbon, lets Emit add a node to it, advances every ribbon and drops those
 * that are closed and empty. Only the last ribbon can be open. Nodes run from oldest to newest,
 * and x is kept relative to the layer at twice the world's scale. Water falls, lands and fades
 * out; a rainbow stops when its ribbon closes and then drifts left until it is far enough away.
 */
#include "game/gameplay/hero/ExhaustStream.h"

#include "engine/core/Random.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

namespace Tavrel
{
namespace
{
constexpr float Turn = 2 * std::numbers::pi_v<float>;
constexpr float MinDistance = 10; // between nodes
// Compared with a node's x before UnitsPerSize, so it means 200 world units left of the layer.
constexpr float FarLeft = -400;
}

void ExhaustStream::Move(const Step& step)
{
    constexpr float RainbowGoesOn = 0.5f; // seconds, after a short burn
    age += step.seconds;
    // Counts from the start of the burn, not its end: after a burn of 0.2 seconds a rainbow goes
    // on for 0.3 more. A burn resumed in that time extends the same ribbon.
    emissionTime = step.isBurning && !wasBurning ? 0 : emissionTime + step.seconds;
    wasBurning = step.isBurning;
    // The test for ribbons keeps a rainbow from appearing before the first burn, when emissionTime
    // is still small.
    const bool isEmitting =
        step.isBurning || (settings.streamIsRainbow && emissionTime < RainbowGoesOn && !ribbons.empty());
    if (isEmitting && (ribbons.empty() || !ribbons.back().isOpen))
        ribbons.emplace_back().id = nextId++;
    if (isEmitting)
        Emit(ribbons.back());
    else if (!ribbons.empty())
        ribbons.back().isOpen = false;
    for (Ribbon& ribbon : ribbons)
        MoveRibbon(ribbon, step.seconds);
    std::erase_if(ribbons, [](const Ribbon& ribbon) { return !ribbon.isOpen && ribbon.nodes.empty(); });
}

void ExhaustStream::Emit(Ribbon& ribbon)
{
    constexpr float VPerUnit = 0.1f;
    Random& random = Random::GetGlobal();
    const auto vary = [&random](Vector2 value, Vector2 spread)
    {
        return Vector2{random.NextBetween(value.x - spread.x, value.x + spread.x),
                       random.NextBetween(value.y - spread.y, value.y + spread.y)};
    };
    // An empty ribbon has no earlier height to measure from, so its first node takes lastV
    // unchanged.
    if (ribbon.nodes.empty())
        ribbon.lastHeight = position.y;
    Node node;
    node.place = node.drawn = {0, position.y};
    // MoveRibbon raises lastHeight at the stream's speed, so the texture flows even while the hero
    // hovers. At speed 300 and a step of 0.02 that is 6 units, or 0.6 of v.
    node.v = ribbon.lastV - VPerUnit * std::abs(ribbon.lastHeight - position.y);
    node.u = settings.streamIsRainbow ? 1.4f * ribbon.age : 0;
    node.phase = ribbon.age;
    node.width = settings.streamStartSize;
    node.alpha = settings.streamFadeInTime > 0 ? 0 : 1;
    node.swayAmount = vary(settings.streamOscillation, settings.streamOscillationSpread);
    node.swaySpeed = vary(settings.streamOscillationSpeed, settings.streamOscillationSpeedSpread);
    node.swayPhase = {random.NextBetween(0.0f, Turn), random.NextBetween(0.0f, Turn)};
    const float angle = float(settings.streamAngle + 90) * Turn / 360;
    node.velocity = Vector2{std::cos(angle), std::sin(angle)} * settings.streamSpeed;

    // Moves the newest node instead of adding another until it is far enough away.
    const float moved = ribbon.nodes.empty() ? 0 : (ribbon.nodes.back().drawn - node.drawn).Length();
    // At 4 units per step the travelled sum goes 4, 8, and the third step adds a node. The first
    // two nodes are always added, as a segment needs both.
    if (ribbon.nodes.size() > 1 && moved < MinDistance - ribbon.nodes.back().travelled)
    {
        node.travelled = ribbon.nodes.back().travelled + moved;
        ribbon.nodes.back() = node;
    }
    else
        ribbon.nodes.push_back(node);
    ribbon.lastV = node.v;
    ribbon.lastHeight = position.y;
}

void ExhaustStream::MoveRibbon(Ribbon& ribbon, float seconds)
{
    ribbon.age += seconds;
    ribbon.lastHeight -= settings.streamSpeed * seconds;
    std::optional<float> landedAt;
    std::erase_if(ribbon.nodes,
                  [&](Node& node)
                  {
                      const bool isThere = MoveNode(node, ribbon, seconds);
                      // Nodes are visited from the oldest on, so the newest landed one places the
                      // effect. The ribbon's id as key gives each ribbon its own.
                      if (node.hasLanded)
                          landedAt = node.drawn.x * UnitsPerSize;
                      return !isThere;
                  });
    if (landedAt)
        KeepEffect(ribbon.id, settings.streamGround.effect.Get(),
                   {position.x + *landedAt, world.GetView().GetFloorHeight()}, settings.streamGround.effectScale);
}

void ExhaustStream::Sway(Node& node, float seconds) const
{
    // Earlier sway carries over, so a steady push adds up: 10 with inertia 0.5 gives 10, 15, 17.5
    // and approaches 20.
    node.sway = node.sway * settings.streamOscillationInertia +
                node.swayAmount * Vector2{std::cos(node.swayPhase.x), std::cos(node.swayPhase.y)};
    node.swayPhase += node.swaySpeed * seconds;
}

bool ExhaustStream::MoveNode(Node& node, const Ribbon& ribbon, float seconds)
{
    const bool isRainbow = settings.streamIsRainbow;
    // A closed rainbow keeps its width, alpha and age; only the drift to the left and the wave
    // still shift it.
    const bool isMoving = !isRainbow || ribbon.isOpen;
    if (!isRainbow && node.drawn.y >= world.GetView().GetFloorHeight() - settings.streamGround.offset)
    {
        node.hasLanded = true;
        // A landed node stays until it has faded out. One that starts at the floor with alpha 0
        // goes at once.
        if (node.alpha <= 0)
            return false;
    }
    if (node.drawn.x <= FarLeft)
        return false;
    Sway(node, seconds);
    if (isRainbow)
    {
        constexpr float SlowDown = 0.95f;
        node.velocity.y *= SlowDown;
        node.v += seconds;
        node.u += seconds;
        node.place.x -= settings.streamRainbowLeftSpeed * seconds;
    }
    if (isMoving)
    {
        node.place += (node.velocity + node.sway) * seconds;
        node.width += settings.streamSizeIncrease * seconds;
        const float fade = node.hasLanded ? settings.streamFadeOutTime : settings.streamFadeInTime;
        // The share of a full fade in this step: 0.04 for a step of 0.02 and a fade of 0.5. No
        // fade time means a change at once.
        const float change = fade > 0 ? seconds / fade : 1;
        node.alpha = std::clamp(node.alpha + (node.hasLanded ? -change : change), 0.0f, 1.0f);
    }
    node.drawn = node.place;
    if (isRainbow)
    {
        constexpr float Wave = 20;
        // Applied to drawn only, so the wave doesn't add up in place. It reaches full height after
        // half a second, and its phase slows to a halt at age 2, which freezes the shape.
        node.drawn.y += std::min(2 * node.age, 1.0f) * Wave * std::cos(3 * node.phase);
        node.phase += std::max(1 - node.age / 2, 0.0f) * seconds;
    }
    if (isMoving)
        node.age += seconds;
    return true;
}

void ExhaustStream::Build()
{
    for (const Ribbon& ribbon : ribbons)
        BuildRibbon(ribbon);
}

void ExhaustStream::BuildRibbon(const Ribbon& ribbon)
{
    const std::vector<Node>& nodes = ribbon.nodes;
    const int frame = GetFrame(settings.animLoopFrames, age);
    const float frameWidth = GetFrameWidth();
    const float taper = settings.streamIsRainbow ? 0.1f : 0.2f; // share of the ribbon that tapers at each end
    const auto placeOf = [this](const Node& node) {
        return Vector2{position.x + node.drawn.x * UnitsPerSize, node.drawn.y};
    };
    const auto cornerOf = [&](size_t i, Vector2 side, float u)
    {
        const bool isNew = ribbon.isOpen && !settings.streamIsRainbow; // still attached to the jetpack
        // Alpha grows by taper with each node from an end: at 0.2 the sixth node is the first at
        // full alpha. Open water tapers only at its old end.
        const float fromEnd = float(isNew ? i : std::min(i, nodes.size() - 1 - i)) * taper;
        // AddQuad multiplies u by the frame's width, so dividing here keeps node.u in whole
        // pictures.
        return Corner{placeOf(nodes[i]) + side * (nodes[i].width * UnitsPerSize), u + nodes[i].u / frameWidth,
                      nodes[i].v, nodes[i].alpha * std::min(fromEnd, 1.0f)};
    };
    Vector2 side = settings.streamIsRainbow ? Vector2{0, 1} : Vector2();
    // Written as i + 1 so that an empty ribbon doesn't wrap the unsigned size below zero.
    for (size_t i = 0; i + 1 < nodes.size(); ++i)
    {
        const Vector2 segment = placeOf(nodes[i + 1]) - placeOf(nodes[i]);
        const float length = segment.Length();
        // Perpendicular to the segment. Two nodes in one place have no direction, so the last side
        // is used again.
        Vector2 next = length > 0 ? Vector2{-segment.y, segment.x} / length : side;
        if (settings.streamIsRainbow)
            next = (side + next) / 2; // rounds its bends
        if (side == Vector2())
            side = next;
        AddQuad({cornerOf(i, -side, 0), cornerOf(i, side, 1), cornerOf(i + 1, next, 1), cornerOf(i + 1, -next, 0)},
                frame);
        // The next quad starts with the edge this one ended with, which leaves no gaps at bends.
        side = next;
    }
}
}
