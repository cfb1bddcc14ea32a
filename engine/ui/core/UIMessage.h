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
UIMessageType ParseMessageType(const AsciiString& name); // as scripts write it; case counts

// What the interface broadcasts to its listeners, and what scripts send.
struct UIMessage
{
    UIMessageType type = UIMessageType::None;
    Component* sender = nullptr;
    AsciiString content; // of a script's message
    int layer = 0;       // of Draw
    float seconds = 0;   // of Update

    static UIMessage MakeDraw(int layer) { return {UIMessageType::Draw, nullptr, {}, layer, 0}; }
    static UIMessage MakeUpdate(float seconds) { return {UIMessageType::Update, nullptr, {}, 0, seconds}; }
    AsciiString Describe() const;
};

// Listeners are asked in the order in which they came. One may end the round, or abort what the message is about.
class UIMessageListeners
{
public:
    enum Category : uint32_t
    {
        Realtime = 1, // Draw to UpdateComponent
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
    void Remove(const Listener& listener); // everywhere
    bool IsEmpty() const { return entries.empty(); }
    bool Broadcast(const UIMessage& message); // false if it was aborted

private:
    struct Entry
    {
        UIMessageType type;
        uint32_t categories;
        Listener listener; // none once it was removed
    };

    std::list<Entry> entries;
    int depth = 0;
};
}
