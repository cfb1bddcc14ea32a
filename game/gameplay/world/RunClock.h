#pragma once

namespace Tavrel
{
// Divides frames of any length into steps of a sixtieth of a second, so that runs are the same on all displays.
class RunClock
{
public:
    static constexpr float Step = 1.0f / 60;

    enum class Speed // speeds for debugging
    {
        Eighth,
        Quarter,
        Half,
        Normal,
        Double,
        Triple,
        Quadruple
    };

    int TakeSteps(float seconds, float factor);       // the whole steps that are due; the rest waits for the next frame
    float GetNextPart() const { return rest / Step; } // how much of the next step has passed, from 0 to 1
    void Reset() { *this = {}; }

    Speed speed = Speed::Normal;

private:
    float Settle(float seconds);

    float rest = 0;
    float drift = 0; // the time by which frames were longer than counted
};
}
