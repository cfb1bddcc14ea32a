#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/Reward.h"

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace Tavrel
{
// Messages from the game's makers to this player, some with gifts. The service that fetches them calls Receive, and the
// main menu shows the first unread one.
class Inbox : public Singleton<Inbox>
{
public:
    struct Message
    {
        AsciiString title;
        AsciiString body;
        std::vector<Reward> rewards;
    };

    // [{"message": {"title": "...", "body": "..."}, "rewards": {"gold": 100}, "consumed": false}, ...]
    void Receive(std::string_view json);
    std::optional<Message> Take() { return std::exchange(next, std::nullopt); }

private:
    std::optional<Message> next;
};
}
