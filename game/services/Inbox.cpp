/*
 * Turns a JSON text into at most one waiting message. Receive parses the list and keeps its first
 * unread entry in next, from where Take removes it, so a message is handed out once per Receive.
 */
#include "game/services/Inbox.h"

#include "engine/core/Log.h"

#include <jansson.h>

#include <climits>
#include <memory>

namespace Tavrel
{
namespace
{
AsciiString GetText(const json_t* object, const char* key)
{
    const char* text = json_string_value(json_object_get(object, key));
    return text ? AsciiString(text) : AsciiString();
}

// Messages come from outside, so they can only give countable rewards in positive amounts.
std::vector<Reward> ReadRewards(json_t* object)
{
    std::vector<Reward> rewards;
    const char* name = nullptr;
    json_t* amount = nullptr;
    json_object_foreach(object, name, amount)
    {
        const RewardType type = FromName<RewardType>(name);
        // This is 0 for anything but a JSON integer, so 2.5 or "100" is refused below.
        const json_int_t count = json_integer_value(amount);
        // Relies on the order of RewardType. An amount of 2147483648 is refused, since it doesn't
        // fit an int.
        if (type <= RewardType::XP && count > 0 && count <= INT_MAX)
            rewards.push_back({type, {}, int(count)});
        else
            Log("A message can't give \"{0}\"", name);
    }
    return rewards;
}
}

void Inbox::Receive(std::string_view json)
{
    // Done before parsing, so an unreadable text also drops a message that nobody has taken.
    next.reset();
    json_error_t error;
    const std::unique_ptr<json_t, decltype(&json_decref)> list(json_loadb(json.data(), json.size(), 0, &error),
                                                               json_decref);
    if (!json_is_array(list.get()))
        return Log("Messages for the player can't be read: {0}", list ? "this isn't a list of them" : error.text);

    size_t index = 0;
    json_t* item = nullptr;
    json_array_foreach(list.get(), index, item)
    {
        if (next || json_is_true(json_object_get(item, "consumed")))
            continue;
        const json_t* message = json_object_get(item, "message");
        next = {GetText(message, "title"), GetText(message, "body"), ReadRewards(json_object_get(item, "rewards"))};
    }
}
}
