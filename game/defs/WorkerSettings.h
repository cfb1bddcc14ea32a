/*
 * Holds the settings that shape how workers flee, fall and react, together with the effects and
 * animations for it. The numbers start with usable defaults, while names and lists start empty
 * until Bind fills them.
 */
#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// The people in the lab who panic, run away and get knocked over.
struct WorkerSettings
{
    void Bind(JsonSerializer& json);

    int cowardPercent = 75; // the chance to run away
    // Both ends of one range, so a change to one has to respect the other.
    float runTimeMin = 4;
    float runTimeMax = 10;
    float stumbleAmount = 1;
    float knockedAmount = 1;
    float trampledAmount = 1;
    float groundOffset = 0;
    float groundAmplitude = 7.5f;
    float heroNearDistance = 100;
    float obstaclesDistance = 0;
    std::vector<DefRef<DefEntityTag>> obstaclesTags;
    CollisionGroups highFiveGroups;
    EntityEffectAttachment effectHighFive;
    EntityEffectAttachment effectBounce;

    AsciiString animWalk;
    AsciiString animRun;
    AsciiString animDeadFirstFront;
    AsciiString animDeadFirstBack;
    AsciiString animLieFaceDown;
    AsciiString animLieFaceUp;
    AsciiString animSlideFaceDown;
    AsciiString animSlideFaceUp;
    AsciiString animFrightened;
    AsciiString animReact;
    AsciiString animElectrified;
    AsciiString animBurned;
    AsciiString animFrozen;
    AsciiString animWarned;
    // After Bind neither list contains an empty name, but either list may itself be empty.
    std::vector<AsciiString> animsIdle;
    std::vector<AsciiString> animsBounce;
};
}
