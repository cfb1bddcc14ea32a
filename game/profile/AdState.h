#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
// When ads can be shown or offered.
struct AdState : OptionalSingleton<AdState>
{
    enum class Offer // a video with a reward
    {
        None,
        UnderWay,
        Watched,
        Failed
    };
    void OfferVideo(); // the result comes in a later frame

    int stateCount = 10;
    Offer offer = Offer::None;
    int startValue = 0;
    int cooldown = 0; // no interstitials before it ends
    float interval = 0;
    bool areAdsEnabled = true; // off once the player has bought something
};

inline AdState* GetAdState() { return AdState::GetInstance(); }
}
