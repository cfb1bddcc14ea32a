#pragma once

#include "engine/core/Singleton.h"

namespace Tavrel
{
// The video that the player is watching for a reward
struct AdState : OptionalSingleton<AdState>
{
    enum class Offer
    {
        None,
        UnderWay,
        Watched,
        Failed
    };
    void OfferVideo(); // the result comes in a later frame

    Offer offer = Offer::None;
};

inline AdState* GetAdState() { return AdState::GetInstance(); }
}
