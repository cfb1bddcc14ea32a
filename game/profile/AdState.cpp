#include "game/profile/AdState.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel
{
// Nobody sends videos to this machine, so the player needn't watch any for what they give.
void AdState::OfferVideo()
{
    offer = Offer::UnderWay;
    MainThreadQueue::GetInstance().Post(
        []
        {
            if (AdState* ads = GetAdState())
                ads->offer = Offer::Watched;
        });
}
}
