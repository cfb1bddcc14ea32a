#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
// When advertisements may be offered.
struct AdState : OptionalSingleton<AdState>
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

inline AdState* GetAdState() { return AdState::GetInstance(); }
}
