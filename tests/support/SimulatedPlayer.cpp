/*
 * Plays the game by touch: each update decides whether a finger should be down to thrust the hero
 * towards a target height. Every few frames, `Look` lists dangers and pickups, `Judge` simulates
 * the flight to each of nine heights, and the best becomes the target after a delay. Vertical
 * positions grow downwards, so thrust lowers y. Delays, slips and misjudged speeds come from
 * `skill` and make the play imperfect.
 */
#include "tests/support/SimulatedPlayer.h"

#include "engine/platform/ios/TavrelViewController.h"
#include "game/defs/DefIdentities.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"

using namespace Tavrel;

namespace
{
constexpr float HalfHero = 39;
constexpr Vector2 HalfHeroBox = {17, 28};
constexpr float Lookahead = 1.3f; // seconds
// The time step of `Judge`, in seconds. It has to be a whole number of sixtieths, here three,
// because the hero is moved by frames and the obstacles by seconds.
constexpr float Grain = 1.0f / 20;
constexpr float CloseCall = 24;

struct Area
{
    Vector2 centre;
    Vector2 halfSize;
};

// Where an enemy that warns is going to strike. What hangs under the ceiling reaches down.
Area FindTarget(const GameEntity& entity, const DefBBox& box)
{
    constexpr float Hanging = WorldView::Ceiling + 50;
    const Vector2 place = entity.GetPosition();
    if (place.y > Hanging || box.offset != Vector2())
    {
        const float cosine = std::cos(entity.GetRotation()), sine = std::sin(entity.GetRotation());
        const Vector2 offset = {box.offset.x * cosine - box.offset.y * sine,
                                box.offset.x * sine + box.offset.y * cosine};
        return {place + offset, box.size * 0.5f};
    }
    // The position is the upper end here: at y = 40 with a length of 200, the area reaches from 40
    // to 240.
    const float length = std::max(entity.GetSize().y, box.size.y);
    return {place + Vector2{0, length * 0.5f}, {box.size.x * 0.5f, length * 0.5f}};
}

// A slanting beam that passes the hero is only in the way where it passes him.
Area CutAt(float x, const Area& area, float rotation)
{
    const float distance = x - area.centre.x;
    const float cosine = std::abs(std::cos(rotation));
    if (rotation == 0 || std::abs(distance) > area.halfSize.x * cosine)
        return area;
    // The slant makes the beam thicker along the vertical: a half height of 10 at 60 degrees
    // becomes 10 / 0.5 = 20.
    return {{x, area.centre.y + distance * std::tan(rotation)}, {HalfHeroBox.x, area.halfSize.y / cosine}};
}

// Pushes the hero up if he is below his target height, or falls towards it too fast.
bool WantsThrust(float y, float velocity, float target) { return y + velocity * 12 > target; }
}

void SimulatedPlayer::Hold(bool isHeld)
{
    if (isHeld == isHolding)
        return;
    isHolding = isHeld;
    const App::Touch finger{.id = 7, .x = 0.6f, .y = 0.6f};
    if (TavrelViewController* view = TavrelViewController::mainInstance())
        isHeld ? view->touchesBegan(finger) : view->touchesEnded(finger);
}

void SimulatedPlayer::Update(const GameplayWorld& world)
{
    const JetpackHero* hero = world.GetHeroController();
    if (!hero || (hero->GetState() != JetpackHero::State::Flying && hero->GetState() != JetpackHero::State::Riding))
        return Hold(false);
    if (--framesUntilLook <= 0)
    {
        framesUntilLook = skill.framesToReact;
        Look(world);
        float best = -1e9f;
        const float floor = WorldView::Floor - HalfHero, ceiling = WorldView::Ceiling + HalfHero;
        for (int lane = 0; lane <= 8; ++lane)
        {
            const float height = ceiling + (floor - ceiling) * float(lane) / 8;
            if (const float value = Judge(height, world); value > best)
            {
                best = value;
                nextTarget = height;
            }
        }
        if (skill.slip > 0)
            nextTarget += random.NextBetween(-skill.slip, skill.slip);
        framesUntilMove = skill.framesToMove;
    }
    // Delays the new target by `framesToMove` frames; 0 applies it at once. Another look restarts
    // the count, so `framesToMove` has to be less than `framesToReact`, or the target never
    // changes.
    if (framesUntilMove-- == 0)
        target = nextTarget;
    // The rule looks 12 frames ahead: at y = 300, falling by 5 a frame, it already thrusts for a
    // target of 350, because 300 + 60 lies below it.
    Hold(WantsThrust(world.GetHero()->GetPosition().y, hero->GetVelocity().y, target));
}

void SimulatedPlayer::Look(const GameplayWorld& world)
{
    sights.clear();
    const GameEntity& hero = *world.GetHero();
    for (const auto& entity : world.GetEntities())
    {
        const DefEntity* definition = entity->GetDefinition();
        if (!definition || entity.get() == &hero || !entity->IsAlive() || !entity->HasEnteredView() ||
            IsHeroSide(entity->GetKind()))
            continue;
        const bool hurts = !definition->damage.emits.empty();
        const bool isPickup = definition->behavior && definition->sprite.renderLayer &&
                              definition->sprite.renderLayer->GetId() == "pickups" &&
                              !entity->GetBoxes().empty(); // without boxes, somebody has already taken it
        if (!hurts && !isPickup)
            continue;
        const bool movesWithView = entity->GetPositionMode() == Coordinates::View;
        // The hero's velocity is per frame, an entity's per second. If he flies at 5, a resting
        // entity approaches at 300 a second, while one that moves with the view keeps its own
        // speed.
        const Vector2 speedAhead = {movesWithView ? 0 : world.GetHeroController()->GetVelocity().x * 60, 0};
        if (entity->GetRightEdge() < hero.GetLeftEdge() && entity->GetVelocity().x <= speedAhead.x)
            continue; // left behind
        const Vector2 speed =
            (entity->GetVelocity() - speedAhead) * random.NextBetween(1 - skill.misjudgement, 1 + skill.misjudgement);
        const auto see = [&](const Area& whole)
        {
            const Area area = hurts ? CutAt(hero.GetPosition().x, whole, entity->GetRotation()) : whole;
            // With the hero's half box added to the reach, `Judge` can treat him as a point.
            sights.push_back({area.centre - hero.GetPosition(), speed, area.halfSize + HalfHeroBox, hurts,
                              hurts && definition->health});
        };
        if (!hurts)
            see({entity->GetPosition(), entity->GetSize() * 0.5f});
        for (const PlacedBox& box : hurts ? entity->GetBoxes() : std::vector<PlacedBox>())
            see({box.centre, box.halfSize});
        // An entity that is still warning is judged by the boxes of its definition, so the player
        // can leave the place before it strikes.
        if (hurts && (entity->GetBoxes().empty() || entity->GetAnimation(0) == "warning"))
            for (const DefBBox& box : definition->collision.boxes)
                see(FindTarget(*entity, box));
    }
}

float SimulatedPlayer::Judge(float height, const GameplayWorld& world) const
{
    const float start = world.GetHero()->GetPosition().y;
    float y = start;
    float velocity = world.GetHeroController()->GetVelocity().y;
    float value = -std::abs(height - start) * 0.002f; // prefers not to move without a reason
    std::vector<bool> met(sights.size());
    for (float time = 0; time < Lookahead; time += Grain)
    {
        for (int step = 0; step < int(Grain * 60); ++step)
        {
            // Thrust follows the same rule as in `Update`, so the simulated hero is steered as the
            // real one will be.
            velocity = (velocity + 0.15f - (WantsThrust(y, velocity, height) ? 0.36f : 0)) * 0.98f;
            y = std::clamp(y + velocity, WorldView::Ceiling + HalfHero, WorldView::Floor - HalfHero);
            if (y == WorldView::Ceiling + HalfHero || y == WorldView::Floor - HalfHero)
                velocity = 0;
        }
        for (size_t i = 0; i < sights.size(); ++i)
        {
            const Sight& sight = sights[i];
            const Vector2 distance = sight.position + sight.velocity * time - Vector2{0, y - start};
            // Negative only if both axes overlap: distances of 30 and 10 with reaches of 40 and 50
            // give max(-10, -40) = -10.
            const float gap = std::max(std::abs(distance.x) - sight.reach.x, std::abs(distance.y) - sight.reach.y);
            const float weight = 1.5f - time / Lookahead; // later obstacles can still be avoided
            // Subtracted in each time step, so longer contact costs more. A gap of 12 costs 4 * (1
            // - 12 / 24) = 2 before weighting.
            if (sight.hurts)
                value -= (gap < 0 ? 20.0f : gap < CloseCall ? 4.0f * (1 - gap / CloseCall) : 0) * weight;
            if (sight.isTarget && distance.x > 0 && std::abs(distance.y) < sight.reach.y)
                value += 0.08f * weight; // it is in the line of fire
            // A pickup counts once per simulated flight, however long he overlaps it.
            if (!sight.hurts && gap < 0 && !met[i])
            {
                met[i] = true;
                value += weight;
            }
        }
    }
    return value;
}
