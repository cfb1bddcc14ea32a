/*
 * Translates message names from scripts into types and delivers messages to listeners. A listener
 * is registered for one type or for a mask of categories, and Broadcast() checks both. Listeners
 * may add, remove or broadcast while a message is being delivered; the depth counter delays the
 * erasing of entries until the outermost broadcast ends.
 */
#include "engine/ui/core/UIMessage.h"

#include "engine/core/Format.h"

#include <iterator>

namespace Tavrel
{
namespace
{
struct MessageName
{
    const char* name;
    UIMessageType type;
};
// Names with Min, Max or First stand for the message at that end of a range, so "InputMax" parses
// to the same type as "HandleInput".
constexpr MessageName MessageNames[] = {
    {"None", UIMessageType::None},
    {"FirstValid", UIMessageType::Draw},
    {"RealtimeMin", UIMessageType::Draw},
    {"Draw", UIMessageType::Draw},
    {"DrawComponent", UIMessageType::DrawComponent},
    {"Update", UIMessageType::Update},
    {"UpdateComponent", UIMessageType::UpdateComponent},
    {"RealtimeMax", UIMessageType::UpdateComponent},
    {"InputMin", UIMessageType::TouchDown},
    {"TouchDown", UIMessageType::TouchDown},
    {"TouchUp", UIMessageType::TouchUp},
    {"HandleInput", UIMessageType::HandleInput},
    {"InputMax", UIMessageType::HandleInput},
    {"AnimationMin", UIMessageType::AnimationDispatchEvent},
    {"AnimationDispatchEvent", UIMessageType::AnimationDispatchEvent},
    {"AnimationMax", UIMessageType::AnimationDispatchEvent},
    {"Command", UIMessageType::Command},
};

// The result is one bit to test against a listener's mask: Draw gives 1 and HandleInput gives 2,
// so a mask of 3 receives both. Types without a category give 0, which matches no mask.
uint32_t CategoryOf(UIMessageType type)
{
    switch (type)
    {
    case UIMessageType::Draw:
    case UIMessageType::DrawComponent:
    case UIMessageType::Update:
    case UIMessageType::UpdateComponent: return UIMessageListeners::Realtime;
    case UIMessageType::TouchDown:
    case UIMessageType::TouchUp:
    case UIMessageType::HandleInput: return UIMessageListeners::Input;
    case UIMessageType::AnimationDispatchEvent: return UIMessageListeners::Animation;
    case UIMessageType::Command: return UIMessageListeners::Command;
    default: return 0;
    }
}
}

UIMessageType ParseMessageType(const AsciiString& name)
{
    for (const MessageName& entry : MessageNames)
        if (name == entry.name)
            return entry.type;
    return UIMessageType::Invalid;
}

AsciiString UIMessage::Describe() const
{
    switch (type)
    {
    case UIMessageType::Draw: return Format("UIMessageDataDraw {layer = {0}; }", layer);
    case UIMessageType::Update: return Format("UIMessageDataUpdate {dt = {0}; }", seconds);
    default: return content;
    }
}

void UIMessageListeners::Remove(const Listener& listener)
{
    for (Entry& entry : entries)
        if (entry.listener == listener)
            entry.listener.Clear();
    // During a broadcast the cleared entries stay in the list, because the loops in Broadcast()
    // hold iterators to them. The outermost broadcast erases them.
    if (depth == 0)
        entries.remove_if([](const Entry& entry) { return !entry.listener; });
}

bool UIMessageListeners::Broadcast(const UIMessage& message)
{
    // Besides saving work, this guards std::prev below, which needs at least one entry.
    if (entries.empty())
        return true;

    const uint32_t category = CategoryOf(message.type);
    ScriptResult result = ScriptResult::Continue;
    bool stop = false;
    ++depth;
    // The iterator stays valid throughout, since adding to a std::list moves nothing and no entry
    // is erased while depth is above 0.
    const auto last = std::prev(entries.end()); // listeners added during the broadcast wait for the next message
    for (auto entry = entries.begin(); !stop && result != ScriptResult::Abort; ++entry)
    {
        if (entry->listener && (entry->type == message.type || (entry->categories & category)))
        {
            // A copy, because a listener that removes itself clears the entry's delegate while it
            // is still running.
            const Listener listener = entry->listener;
            listener(message, result, stop);
        }
        if (entry == last)
            break;
    }
    if (--depth == 0)
        entries.remove_if([](const Entry& entry) { return !entry.listener; });
    // A listener that only sets "stop" keeps the message from the rest, but the announced action
    // still goes ahead.
    return result != ScriptResult::Abort;
}
}
