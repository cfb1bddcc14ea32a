#pragma once

#include "engine/core/Event.h"
#include "game/profile/parts/Transaction.h"

namespace Tavrel
{
// What the parts of a saved game may ask of the whole.
class ProfileContext
{
public:
    explicit ProfileContext(int64_t now) : now(now) {}
    ProfileContext(const ProfileContext&) = delete;
    ProfileContext& operator=(const ProfileContext&) = delete;

    int64_t Now() const { return now; } // seconds since 1970
    // A time that lies ahead was noted while the clock was wrong: it becomes now, and the answer is true. Where
    // somebody could gain by setting the clock to and fro, up to a day is waited for.
    bool ForgetFuture(int64_t& time, int64_t tolerance = 24 * 3600) const;

    // Saves are written in the background, one after another. Unless forced, they wait until the story allows it.
    void RequestSave(bool isForced = false);

    void ReportEarned(std::string_view currency, int amount, EarnReason reason);
    void ReportSpent(std::string_view currency, int amount, SpendReason reason);
    Event<const Transaction&> onTransaction;

    bool isOnboardingFinished = false; // the story says so at each start

protected:
    int64_t now;
    bool isSaveRequested = false;
    bool isSaveForced = false;
};

// A reference from one part of a profile to another. It stays the same when its owner is assigned, so that a part can
// take over the values of another profile's.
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
