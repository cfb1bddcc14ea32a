#include "game/profile/AdState.h"

#include "engine/core/MainThreadQueue.h"

namespace Tavrel
{
// There is no ad service here, so players get the reward without a video.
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
