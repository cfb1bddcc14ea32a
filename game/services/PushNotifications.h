#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/files/StringTable.h"
#include "platform/services/Notifications.h"

namespace Tavrel
{
class PlayerProfile;

// Notifications that invite the player back, for example because his energy is full or an event is ending. They are
// scheduled when he leaves the game, and cancelled when he returns.
class PushNotifications : public Singleton<PushNotifications>
{
public:
    explicit PushNotifications(const std::filesystem::path& folder); // folder for the scheduled notifications

    void Schedule(); // only if the player allows notifications
    void Cancel();
    size_t CountPending() const { return service.GetPending().size(); }

    void Minimised() { service.StartShowing(); }
    void Restored() { service.StopShowing(); }
    // Returns the data of the last notification that was clicked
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
    StringTable texts; // in the device's language, which may differ from the game's
    int count = 0;     // number of scheduled notifications
};
}
