#pragma once

#include "platform/particles/EmitterData.h"

#include <span>

namespace Particles
{

// A corner of a particle. Its colour isn't multiplied by alpha, unlike those of the pictures.
struct Vertex
{
    Point place;
    Point texture;
    std::array<uint8_t, 4> colour;
};

// Particles that are drawn together: the next `count` ones. Each has four vertices, clockwise from the upper left.
struct Run
{
    int page = 0;
    bool isAdditive = false;
    uint32_t count = 0;
};

struct Bounds
{
    float left = 0, top = 0, right = 0, bottom = 0;
};

// A running emitter. A particle's whole life follows from the seed and its number, and its flight is calculated exactly
// for steps of any length, so the picture doesn't depend on the frame rate.
class Emitter
{
public:
    Emitter(const EmitterData& data, uint32_t seed); // the data must outlive it

    // Life
    void Restart();                                  // from the beginning, without particles
    void Interrupt() { isThrowing = false; }         // lets the living ones finish
    void Stop();                                     // removes all particles at once
    bool IsAlive() const;                            // it has particles or will have some
    void SetLooping(bool isOn) { isLooping = isOn; } // the data has the initial value
    void SetTimeFactor(float factor) { timeFactor = factor; }
    void Update(float seconds);

    // Place. The particles of an update start along the way from the last place to this one.
    void SetPosition(Point place) { position = place; }
    void SetScale(float factor) { scale = factor; }
    void SetAngle(float radians) { angle = radians; } // clockwise; only affects new particles

    // Drawing
    uint32_t GetParticleCount() const;
    Bounds GetBounds() const; // around all particles; empty without any
    std::span<const Run>
    WriteVertices(std::span<Vertex> vertices); // four for each particle; the runs are valid until the next call

private:
    struct Particle
    {
        Point place; // relative to the emitter if it is attached
        Point velocity;
        float age = 0, life = 1; // in seconds
        float angle = 0, spin = 0;
        float size = 1;
        float phase = 0; // for swaying and flipping
        const Picture* picture = nullptr;
    };
    // What a step does to all particles of a spray
    struct Step
    {
        Step(const Spray& spray, float scale, float seconds);
        void Move(Particle& particle) const;

        float seconds;
        float keptSpeed, way, fall; // factors of the velocity, and of gravity for place and velocity
        Point gravity;
    };
    struct Thrown
    {
        std::vector<Particle> particles; // the oldest first
        uint64_t count = 0;              // number of particles created so far
    };

    double GetBirth(const Spray& spray, uint64_t number) const;
    void Throw(size_t spray, float seconds);
    Particle MakeParticle(size_t spray, uint64_t number) const;
    void MoveParticles(size_t spray, float seconds);
    void WriteParticle(const Spray& spray, const Particle& particle, Vertex* corner) const;

    const EmitterData& data;
    std::vector<Thrown> thrown; // for each spray
    std::vector<Run> runs;
    uint32_t seed;
    double clock = 0;
    bool isThrowing = true;
    bool isLooping = false;
    bool hasMoved = false; // since it began
    float timeFactor = 1;
    Point position;
    Point lastPosition;
    float scale = 1;
    float angle = 0;
};

}
