#pragma once

#include "engine/core/Delegate.h"
#include "engine/ui/animation/UICallback.h"

#include <list>

namespace Tavrel
{
enum class UIMessageType : int
{
    Invalid = -1,
    None,
    Draw,
    DrawComponent,
    Update,
    UpdateComponent,
    TouchDown,
    TouchUp,
    HandleInput,
    AnimationDispatchEvent,
    Command
};
UIMessageType ParseMessageType(const AsciiString& name); // case-sensitive, as in scripts

// A message that the interface or a script sends to listeners.
struct UIMessage
{
    UIMessageType type = UIMessageType::None;
    Component* sender = nullptr;
    AsciiString content; // text of a script's message
    int layer = 0;       // only for Draw
    float seconds = 0;   // only for Update

    static UIMessage MakeDraw(int layer) { return {UIMessageType::Draw, nullptr, {}, layer, 0}; }
    static UIMessage MakeUpdate(float seconds) { return {UIMessageType::Update, nullptr, {}, 0, seconds}; }
    AsciiString Describe() const;
};

// Calls listeners in the order in which they were added. A listener can stop the message from reaching the others, or
// abort the action that it announces.
class UIMessageListeners
{
public:
    enum Category : uint32_t
    {
        Realtime = 1, // from Draw to UpdateComponent
        Input = 2,
        Animation = 4,
        Command = 8
    };
    using Listener = Delegate<void(const UIMessage&, ScriptResult& result, bool& stop)>;

    void Add(UIMessageType type, Listener listener) { entries.push_back({type, 0, std::move(listener)}); }
    void AddForCategories(uint32_t categories, Listener listener)
    {
        entries.push_back({UIMessageType::None, categories, std::move(listener)});
    }
    void Remove(const Listener& listener); // removes all its entries
    bool IsEmpty() const { return entries.empty(); }
    bool Broadcast(const UIMessage& message); // false if a listener aborted it

private:
    struct Entry
    {
        UIMessageType type;
        uint32_t categories;
        Listener listener; // null if it was removed
    };

    std::list<Entry> entries;
    int depth = 0;
};
}
