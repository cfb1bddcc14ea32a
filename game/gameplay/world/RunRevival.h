#pragma once

#include "engine/core/Event.h"

namespace Tavrel
{
class GameplayWorld;

// In a laboratory, a fallen hero can get up again for some gems. The player has a few seconds to decide; then the run
// is over. The display shows the offer and takes the gems.
class RunRevival
{
public:
    static constexpr float Time = 6; // seconds to decide

    void Reset();                                     // for the next run
    void Update(GameplayWorld& world, float seconds); // once a frame

    bool IsOffered() const { return isOffered; } // until the hero flies again or the run ends
    bool IsFree() const { return isFree; }       // and there is no time limit
    int GetPrice() const { return price; }       // in gems
    float GetTimeLeft() const { return timeLeft; }

    void Accept(GameplayWorld& world);
    bool IsAccepted() const { return isAccepted; }
    void Decline() { isDeclined = true; }
    Event<bool /*isAccepted*/> onAnswered; // no answer in time counts as a no

    bool isNextFree = false; // set by scripts; doesn't change the current offer
    bool isHeld = false;     // stops the time while the player is away or has something else to answer

private:
    void Offer(GameplayWorld& world);

    bool isOffered = false;
    bool isAccepted = false;
    bool isDeclined = false;
    bool isFree = false;
    int price = 0;
    float timeLeft = 0;
};
}
