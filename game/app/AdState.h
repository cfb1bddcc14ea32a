#pragma once

#include <string_view>

namespace Tavrel
{
// When advertisements may be offered. One for the whole program, while the game's data lives.
struct AdState
{
    int stateCount = 10;
    int offerState = 0;
    int startValue = 0;
    int cooldown = 0; // interstitials wait until it is over
    float interval = 0;
    bool areAdsEnabled = true; // until the player buys something
};

void CreateAdState();
void DestroyAdState();
AdState* GetAdState(); // null before and after
}
