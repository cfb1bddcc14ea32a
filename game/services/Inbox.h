#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/Reward.h"

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace Tavrel
{
// A message from the game's makers to this player, perhaps with a gift. Whoever fetches messages puts them in here; the
// main menu shows the first that the player doesn't know yet.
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
