#pragma once

#include "engine/core/Duration.h"
#include "engine/core/Event.h"
#include "game/profile/parts/SteadyClock.h"
#include "game/profile/parts/Transaction.h"

namespace Tavrel
{
// What the parts of a profile need from the whole: the time, saving, and reporting what is earned and spent.
class ProfileContext
{
public:
    explicit ProfileContext(int64_t now) : now(now), steadyClock(now) {}
    ProfileContext(const ProfileContext&) = delete;
    ProfileContext& operator=(const ProfileContext&) = delete;

    int64_t Now() const { return now; }                     // seconds since 1970, for dates
    int64_t SteadyNow() const { return steadyClock.Now(); } // for everything that fills up or comes back
    // Set a time in the future to now, and return true: it was saved while the clock was wrong. The tolerance keeps
    // players from gaining anything by turning the clock back and forth.
    bool ForgetFuture(int64_t& time, int64_t tolerance = SecondsPerDay) const;
    bool ForgetSteadyFuture(int64_t& time) const;

    // Saves are written in the background, one at a time. Unless forced, only while the story allows saving.
    void RequestSave(bool isForced = false);

    void ReportEarned(std::string_view currency, int amount, EarnReason reason);
    void ReportSpent(std::string_view currency, int amount, SpendReason reason);
    Event<const Transaction&> onTransaction;

    bool isOnboardingFinished = false; // the story says so at each start

protected:
    int64_t now;
    SteadyClock steadyClock;
    bool isSaveRequested = false;
    bool isSaveForced = false;
};

// A reference to another part of the same profile. Assigning a part copies its values but not its neighbours, so a part
// can take over the values of another profile.
template <typename T>
class Neighbour
{
public:
    Neighbour(T& part) : part(part) {}
    Neighbour(const Neighbour&) = default;
    Neighbour& operator=(const Neighbour&) { return *this; }

    T* operator->() const { return &part; }
    T& operator*() const { return part; }

private:
    T& part;
};
}
