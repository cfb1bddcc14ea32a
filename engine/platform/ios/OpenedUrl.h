#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"

namespace Tavrel
{
// Keeps the link that opened the program until the game is ready for it.
class OpenedUrl
{
public:
    static OpenedUrl& GetInstance();

    void SetOpenedUrl(const AsciiString& url); // a second one before the game is ready takes the first one's place
    void Deliver();                            // the game is ready: from now on links arrive at once
    void AddListener(Delegate<void(const AsciiString&)> listener) { listeners.Add(std::move(listener)); }
    void RemoveListener(const Delegate<void(const AsciiString&)>& listener) { listeners.Remove(listener); }

    const AsciiString& GetLast() const { return last; }

private:
    AsciiString pending;
    AsciiString last;
    bool isReady = false;
    Event<const AsciiString&> listeners;
};
}
