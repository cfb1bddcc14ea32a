#pragma once

#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
// The time by which things fill up and come back. It follows the device's clock but is never set back, so the same
// hours count only once, however often the player turns the clock forward and back.
//
// After the clock was set back, only time in the game counts until the clock has caught up. If it is more than two
// days behind, it was probably wrong before: the player needn't wait for it, but this works only once a month.
class SteadyClock
{
public:
    explicit SteadyClock(int64_t now) : time(now) {}
    void ListFields(ProfileFields<SteadyClock>& fields);

    void Update(float seconds, int64_t now); // with the seconds that were played, and the device's clock
    int64_t Now() const { return time; }

private:
    int64_t time;               // seconds since 1970, if the clock has always been right
    int64_t lead = 0;           // seconds by which it stays ahead of the device's clock
    int64_t lastCorrection = 0; // by the device's clock
    float played = 0;           // a part of a second
};
}
