#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/files/StringTable.h"
#include "platform/services/Notifications.h"

namespace Tavrel
{
class PlayerProfile;

// What the desktop tells the player while he is away: that his energy is full,
// that an event ends... It is planned anew whenever he leaves, and dropped when
// he comes back.
class PushNotifications : public Singleton<PushNotifications>
{
public:
    explicit PushNotifications(const std::filesystem::path& folder); // where they wait

    void Schedule(); // the player leaves; nothing unless he allows it
    void Cancel();   // he is back
    size_t CountPending() const { return service.GetPending().size(); }

    void Minimised() { service.StartShowing(); }
    void Restored() { service.StopShowing(); }
    // Of one that the player has clicked on the desktop since
    std::optional<Services::Notifications::Payload> TakeOpened() { return service.TakeOpened(); }

private:
    void AddForGame(const PlayerProfile& profile);
    void AddForFactory(const PlayerProfile& profile);
    void AddForEvents(const PlayerProfile& profile);
    void AddPromotions();

    using Payload = Services::Notifications::Payload;
    void AddAfter(int64_t seconds, const char* text, const AsciiString& argument = {}, Payload payload = {});
    void Add(int64_t time, const AsciiString& text, Payload payload);
    AsciiString GetText(const AsciiString& key) const;

    Services::Notifications service;
    StringTable texts; // in the device's language, whatever the game speaks
    int count = 0;     // of those that are planned
};
} // namespace Tavrel
