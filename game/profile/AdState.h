#pragma once

#include <string_view>

namespace Tavrel
{
// When advertisements may be offered. One for the whole program, while the game's data lives.
struct AdState
{
    enum class Offer // a video for which the player gets something
    {
        None,
        UnderWay,
        Watched,
        Failed
    };
    void OfferVideo(); // the answer comes a frame later at the earliest

    int stateCount = 10;
    Offer offer = Offer::None;
    int startValue = 0;
    int cooldown = 0; // interstitials wait until it is over
    float interval = 0;
    bool areAdsEnabled = true; // until the player buys something
};

void CreateAdState();
void DestroyAdState();
AdState* GetAdState(); // null before and after
}
