/*
 * Delivers messages to listeners registered under the hash of the message's name, and converts the
 * values that messages carry. A message that nobody has subscribed to is dropped without an
 * effect.
 */
#include "engine/ui/core/MessageDispatcher.h"

#include "engine/core/Format.h"

namespace Tavrel
{
MessageValue::MessageValue(int value) : kind(Kind::Integer), text(Format("{0}", value)) {}

MessageValue::MessageValue(float value) : kind(Kind::Float), text(Format("{0}", value)) {}

// An integer is read directly from its text, as a float can't hold every large one exactly. A
// float loses its fraction, so 2.7 gives 2, and text gives 0.
int MessageValue::GetInteger() const { return kind == Kind::Integer ? text.ToInt() : int(GetFloat()); }
float MessageValue::GetFloat() const { return kind == Kind::Integer || kind == Kind::Float ? text.ToFloat() : 0; }

MessageDispatcher& MessageDispatcher::GetInstance()
{
    // Never destroyed, so objects that go away during program exit can still unsubscribe.
    static MessageDispatcher& dispatcher = *new MessageDispatcher;
    return dispatcher;
}

void MessageDispatcher::Subscribe(const AsciiString& name, Listener listener)
{
    listeners[name.GetHash()].Add(std::move(listener));
}

void MessageDispatcher::Unsubscribe(const AsciiString& name, const Listener& listener)
{
    if (const auto found = listeners.find(name.GetHash()); found != listeners.end())
        found->second.Remove(listener);
}

void MessageDispatcher::Dispatch(const Message& message)
{
    if (const auto found = listeners.find(message.name.GetHash()); found != listeners.end())
        found->second(message);
}
}
