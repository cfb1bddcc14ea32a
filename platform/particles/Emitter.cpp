/*
 * Simulates the particles of one emitter and turns them into textured quads. Update moves the
 * particles of each spray, drops the dead ones and then adds those that were born during the step;
 * WriteVertices and GetBounds read the result. Births follow from the clock and a running number
 * for each spray, and MakeParticle derives a particle's properties from the seed, the spray and
 * that number. The particles point to pictures in the emitter's data, so those must stay where
 * they are while it runs.
 */
#include "platform/particles/Emitter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Particles
{

namespace
{

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

// The random numbers of one particle
class Dice
{
public:
    explicit Dice(uint64_t seed) : state(seed) {}

    float Throw() // from 0 to just below 1
    {
        // The state advances by a fixed odd step and is then mixed, as in SplitMix64, so even
        // neighbouring seeds give unrelated numbers.
        state += 0x9E3779B97F4A7C15;
        uint64_t bits = (state ^ state >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        // The upper 24 bits fit into a float exactly. The largest result is (2^24 - 1) / 2^24, so
        // it can't round up to 1.
        return float(bits >> 40) / float(1 << 24);
    }
    float Throw(Range range) { return range.low + (range.high - range.low) * Throw(); }

private:
    uint64_t state;
};

// As y points down, a positive angle turns clockwise on the screen: (1, 0) turned by a quarter
// becomes (0, 1).
Point Turn(Point point, float angle)
{
    const float sine = std::sin(angle), cosine = std::cos(angle);
    return {point.x * cosine - point.y * sine, point.x * sine + point.y * cosine};
}

// A place within the source, relative to its middle
Point Choose(const Spray& spray, Dice& dice)
{
    // Both numbers are drawn for every source, so the later throws for a particle stay the same if
    // only the source changes.
    const float first = dice.Throw(), second = dice.Throw();
    switch (spray.source)
    {
    case Spray::Source::Point: return {};
    case Spray::Source::Box: return {(first * 2 - 1) * spray.extent.x, (second * 2 - 1) * spray.extent.y};
    // The root spreads the places evenly over the area: a quarter of the throws lie below 0.25,
    // and they land within half the radius, which is a quarter of the disc.
    case Spray::Source::Disc: return Turn({std::sqrt(first) * spray.extent.x, 0}, second * FullTurn);
    case Spray::Source::Ring: return Turn({spray.extent.x, 0}, second * FullTurn);
    }
    return {};
}

}

Emitter::Emitter(const EmitterData& newData, uint32_t newSeed)
    : data(newData), thrown(newData.sprays.size()), seed(newSeed), isLooping(newData.isLooping)
{
    // Reserves the estimated maximum up front, so that Throw rarely or never has to allocate while
    // the emitter runs.
    for (size_t i = 0; i < thrown.size(); ++i)
        thrown[i].particles.reserve(size_t(data.sprays[i].CountMaxLiving(data.duration)));
}

// Keeps the seed, so the same particles come again. Clearing hasMoved makes the next Update forget
// the old position; otherwise the first particles would be strewn along the way from there.
void Emitter::Restart()
{
    Stop();
    for (Thrown& each : thrown)
        each.count = 0;
    clock = 0;
    isThrowing = true;
    hasMoved = false;
}

void Emitter::Stop()
{
    isThrowing = false;
    for (Thrown& each : thrown)
        each.particles.clear();
}

bool Emitter::IsAlive() const
{
    // A looping emitter always has another round to come. Otherwise the loop below looks for a
    // spray that hasn't created all its particles yet.
    if (GetParticleCount() > 0 || (isThrowing && isLooping))
        return true;
    for (size_t i = 0; isThrowing && i < thrown.size(); ++i)
        if (thrown[i].count < uint64_t(data.sprays[i].count))
            return true;
    return false;
}

void Emitter::Update(float seconds)
{
    seconds *= timeFactor;
    // A time factor of 0 pauses everything. lastPosition stays as well, so the first step after a
    // pause covers the whole way moved meanwhile.
    if (seconds <= 0)
        return;
    if (!hasMoved)
        lastPosition = position;
    hasMoved = true;
    clock += seconds;
    for (size_t i = 0; i < thrown.size(); ++i)
    {
        // The old particles move before new ones are added, because Throw already brings the new
        // ones to their current age; the other order would move them twice.
        MoveParticles(i, seconds);
        if (isThrowing)
            Throw(i, seconds);
    }
    lastPosition = position;
}

// Moves the survivors to the front in place, which keeps the oldest first. One Step serves the
// whole spray, as its factors don't depend on the particle.
void Emitter::MoveParticles(size_t spray, float seconds)
{
    const Step step(data.sprays[spray], scale, seconds);
    std::vector<Particle>& particles = thrown[spray].particles;
    size_t living = 0;
    for (Particle& particle : particles)
    {
        step.Move(particle);
        if (particle.age < particle.life)
            particles[living++] = particle;
    }
    particles.resize(living);
}

// With 10 particles in a round of 2 seconds, a start of 0.5 and a duration of 1, number 25 is the
// sixth of the third round: 2 * 2 + 0.5 + 0.5 = 5 seconds. The count must not be 0. The sum is a
// double so that it stays precise after many rounds.
double Emitter::GetBirth(const Spray& spray, uint64_t number) const
{
    const auto perRound = uint64_t(spray.count);
    const double part = double(number % perRound) / double(perRound);
    return double(number / perRound) * data.duration + spray.start + part * spray.duration;
}

// Adds the particles that were born in the last seconds, each at its current age.
void Emitter::Throw(size_t index, float seconds)
{
    const Spray& spray = data.sprays[index];
    Thrown& state = thrown[index];
    // Skips whole rounds after a long step instead of making particles only to discard them. At
    // clock 10 with lives up to 1 and rounds of 2 seconds this is floor(4.5) - 1 = 3: rounds 0 to
    // 2 ended by second 6, so their particles are dead.
    const double roundsGone =
        std::floor((clock - spray.life.high) / data.duration) - 1; // their particles are gone, too
    if (isLooping && roundsGone > 0)
        state.count = std::max(state.count, uint64_t(roundsGone) * uint64_t(spray.count));
    while (isLooping || state.count < uint64_t(spray.count))
    {
        const auto age = float(clock - GetBirth(spray, state.count));
        // Births don't decrease with the number, so the first unborn particle ends the search. It
        // keeps its number for a later update.
        if (age < 0)
            break;
        Particle particle = MakeParticle(index, state.count++);
        if (age >= particle.life)
            continue;
        if (!spray.isAttached)
        {
            // Share of the way back to the last position: a particle born 0.01 seconds ago in a
            // step of 0.04 starts a quarter of the way back. Attached ones need none of this, as
            // the position is added when they are drawn.
            const float back = std::min(age / seconds, 1.0f);
            particle.place.x += std::lerp(position.x, lastPosition.x, back);
            particle.place.y += std::lerp(position.y, lastPosition.y, back);
        }
        Step(spray, scale, age).Move(particle);
        state.particles.push_back(particle);
    }
}

// Depends on nothing but the seed, the spray, the number and the current scale and angle. The
// order of the throws is part of the result: adding or moving one changes all values after it.
Emitter::Particle Emitter::MakeParticle(size_t index, uint64_t number) const
{
    const Spray& spray = data.sprays[index];
    Dice dice((uint64_t(seed) << 32 ^ index << 56) + number * 0xD1B54A32D192ED03);
    const Point from = Choose(spray, dice);
    float direction = dice.Throw() * FullTurn;
    // The throw becomes a deviation from -1 to 1 times the spread: 0.75 with a spread of 30
    // degrees gives +15. Without a set direction, a place off the middle points outwards, and one
    // in the middle keeps the random direction.
    if (spray.direction)
        direction = *spray.direction + (direction / FullTurn * 2 - 1) * spray.spread;
    else if (from.x != 0 || from.y != 0)
        direction = std::atan2(from.y, from.x);

    Particle particle;
    particle.place = Turn({(spray.place.x + from.x) * scale, (spray.place.y + from.y) * scale}, angle);
    particle.velocity = Turn({dice.Throw(spray.speed) * scale, 0}, direction + angle);
    particle.life = dice.Throw(spray.life);
    particle.angle = dice.Throw(spray.turn) + angle;
    particle.spin = dice.Throw(spray.spin);
    particle.size = dice.Throw(spray.scale);
    particle.phase = dice.Throw() * FullTurn;
    // Throw stays below 1, so the index stays below the number of pictures; there must be at least
    // one.
    particle.picture = &spray.pictures[size_t(dice.Throw() * float(spray.pictures.size()))];
    return particle;
}

// Drag takes the same share of the speed in each moment, so the speed decays exponentially.
Emitter::Step::Step(const Spray& spray, float scale, float newSeconds)
    : seconds(newSeconds), gravity{spray.gravity.x * scale, spray.gravity.y * scale}
{
    // With almost no drag, the general formulas would divide by 0 or subtract nearly equal
    // numbers, so the ones for free flight take over. With a drag of 2 for 0.5 seconds, keptSpeed
    // is about 0.37, way 0.32 and fall 0.09.
    const float slowing = spray.drag * seconds;
    const bool isFree = slowing < 1e-4f;
    keptSpeed = isFree ? 1 : std::exp(-slowing);
    way = isFree ? seconds : (1 - keptSpeed) / spray.drag;
    fall = isFree ? seconds * seconds / 2 : (seconds - way) / spray.drag;
}

void Emitter::Step::Move(Particle& particle) const
{
    // The place needs the velocity from the start of the step, so it has to come before the
    // velocity changes.
    particle.place.x += particle.velocity.x * way + gravity.x * fall;
    particle.place.y += particle.velocity.y * way + gravity.y * fall;
    particle.velocity.x = particle.velocity.x * keptSpeed + gravity.x * way;
    particle.velocity.y = particle.velocity.y * keptSpeed + gravity.y * way;
    particle.angle += particle.spin * seconds;
    particle.age += seconds;
}

uint32_t Emitter::GetParticleCount() const
{
    size_t count = 0;
    for (const Thrown& each : thrown)
        count += each.particles.size();
    return uint32_t(count);
}

Bounds Emitter::GetBounds() const
{
    Bounds bounds{1e9f, 1e9f, -1e9f, -1e9f};
    for (size_t i = 0; i < thrown.size(); ++i)
    {
        const Spray& spray = data.sprays[i];
        float reach = 0;
        // The distance from the pivot to the farthest possible corner. As a radius it holds for
        // any rotation, so the bounds may be larger than needed but don't depend on the angles.
        for (const Picture& picture : spray.pictures)
            reach = std::max(
                reach, std::hypot(std::max(-picture.left, picture.right), std::max(-picture.top, picture.bottom)));
        reach = (reach * spray.largestSize * spray.scale.high + spray.swayWidth) * scale;
        const Point from = spray.isAttached ? position : Point();
        for (const Particle& particle : thrown[i].particles)
        {
            bounds.left = std::min(bounds.left, from.x + particle.place.x - reach);
            bounds.top = std::min(bounds.top, from.y + particle.place.y - reach);
            bounds.right = std::max(bounds.right, from.x + particle.place.x + reach);
            bounds.bottom = std::max(bounds.bottom, from.y + particle.place.y + reach);
        }
    }
    return bounds.left < bounds.right ? bounds : Bounds();
}

// The span needs room for four times GetParticleCount() vertices; this isn't checked. Only
// neighbours share a run, since sorting by page would change which particle covers which.
std::span<const Run> Emitter::WriteVertices(std::span<Vertex> vertices)
{
    runs.clear();
    Vertex* corner = vertices.data();
    for (size_t i = 0; i < thrown.size(); ++i)
        for (const Particle& particle : thrown[i].particles)
        {
            const Run run{particle.picture->page, data.sprays[i].isAdditive, 1};
            if (runs.empty() || runs.back().page != run.page || runs.back().isAdditive != run.isAdditive)
                runs.push_back(run);
            else
                ++runs.back().count;
            WriteParticle(data.sprays[i], particle, corner);
            corner += 4;
        }
    return runs;
}

void Emitter::WriteParticle(const Spray& spray, const Particle& particle, Vertex* corner) const
{
    // A particle of age 0.5 and life 2 is at moment 16 of 64. The cap on the index keeps the look
    // after it within the array.
    const float moment = particle.age / particle.life * Spray::LookCount;
    const auto index = std::min(size_t(moment), size_t(Spray::LookCount - 1));
    const Look& look = spray.looks[index];
    // Only the size is blended between two looks; the colour comes from the earlier one.
    const float size = std::lerp(look.size, spray.looks[index + 1].size, moment - float(index)) * particle.size * scale;

    Point right{size, 0}; // the picture's x axis on the screen
    if (spray.isAhead)
    {
        // The lower limit avoids a division by 0 for a particle at rest.
        const float speed = std::max(std::hypot(particle.velocity.x, particle.velocity.y), 1e-6f);
        right = {particle.velocity.x / speed * size, particle.velocity.y / speed * size};
    }
    else if (particle.angle != 0)
        right = {std::cos(particle.angle) * size, std::sin(particle.angle) * size};
    // Taken before flipping, so that a flip changes the width alone. A negative width shows the
    // picture mirrored.
    const Point down{-right.y, right.x};
    if (spray.flipTime > 0)
    {
        const float width = std::cos(particle.age / spray.flipTime * FullTurn + particle.phase);
        right = {right.x * width, right.y * width};
    }

    Point middle = particle.place;
    if (spray.isAttached)
        middle = {middle.x + position.x, middle.y + position.y};
    // Swaying only shifts the drawn picture sideways on the screen; the particle's place and
    // flight don't know about it.
    if (spray.swayWidth > 0)
        middle.x += std::sin(particle.age / spray.swayTime * FullTurn + particle.phase) * spray.swayWidth * scale;

    const Picture& picture = *particle.picture;
    const auto write = [&](float x, float y, float u, float v) {
        *corner++ = {{middle.x + right.x * x + down.x * y, middle.y + right.y * x + down.y * y}, {u, v}, look.colour};
    };
    write(picture.left, picture.top, picture.textureLeft, picture.textureTop);
    write(picture.right, picture.top, picture.textureRight, picture.textureTop);
    write(picture.right, picture.bottom, picture.textureRight, picture.textureBottom);
    write(picture.left, picture.bottom, picture.textureLeft, picture.textureBottom);
}

}
