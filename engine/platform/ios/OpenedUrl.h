#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// Keeps the link that has started the program until the game is ready.
class OpenedUrl : public Singleton<OpenedUrl>
{
public:
    void SetOpenedUrl(const AsciiString& url); // before the game is ready, only the last one is kept
    void Deliver();                            // the game is ready: from now on it gets links at once
    void AddListener(Delegate<void(const AsciiString&)> listener) { listeners.Add(std::move(listener)); }
    void RemoveListener(const Delegate<void(const AsciiString&)>& listener) { listeners.Remove(listener); }

    const AsciiString& GetLast() const { return last; }
    bool isFollowed = false; // the last one, by the game's menu

private:
    AsciiString pending;
    AsciiString last;
    bool isReady = false;
    Event<const AsciiString&> listeners;
};
}
