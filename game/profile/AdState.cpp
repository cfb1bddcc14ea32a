#include "game/profile/AdState.h"

#include "engine/core/MainThreadQueue.h"

#include <memory>

namespace Tavrel
{
namespace
{
std::unique_ptr<AdState> theState;
}

// Nobody sends videos to this machine, so the player needn't watch any for what they give.
void AdState::OfferVideo()
{
    offer = Offer::UnderWay;
    MainThreadQueue::GetInstance().Post(
        []
        {
            if (theState)
                theState->offer = Offer::Watched;
        });
}

void CreateAdState()
{
    if (!theState)
        theState = std::make_unique<AdState>();
}

void DestroyAdState() { theState.reset(); }

AdState* GetAdState() { return theState.get(); }
}
