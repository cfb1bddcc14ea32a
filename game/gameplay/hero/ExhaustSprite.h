#pragma once

#include "game/gameplay/hero/ExhaustLayer.h"

namespace Tavrel
{
// A picture, or a column of them down to the ground. It has animations to appear, to stay while the jetpack burns, and
// to disappear.
class ExhaustSprite final : public ExhaustLayer
{
public:
    using ExhaustLayer::ExhaustLayer;
    ~ExhaustSprite() override;

private:
    enum class Phase
    {
        In,
        Loop,
        Out,
        Off
    };
    void Move(const Step& step) override;
    void Build() override;
    void Enter(Phase next);
    void UpdatePhase(const Step& step);
    void UpdateEntity(const Step& step);
    Vector2 GetFrames() const; // first and last frame of the current phase
    float GetPhaseTime() const;
    float GetStrength() const;
    void BuildColumn();
    void BuildThunder(Vector2 end, float length);

    Phase phase = Phase::Off;
    float age = 0; // time since the phase started
    float strengthBefore = 1;
    int firstFrame = 0; // lightning never starts twice with the same frame
    int entity = 0;     // its serial
};
}
