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

    int TakeSteps(float seconds, float factor);       // the steps that reach this frame's time; the last may go beyond
    float GetNextPart() const { return rest / Step; } // from -1 to 0: the part of the last step that is still to come
    void Reset() { *this = {}; }

    Speed speed = Speed::Normal;

private:
    float Settle(float seconds);

    float rest = 0;
    float drift = 0; // the time by which frames were longer than counted
};
}
