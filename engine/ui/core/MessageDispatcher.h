#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Event.h"

#include <map>
#include <memory>

namespace Tavrel
{
// A value in a message. It is stored as text and can be read as any type.
class MessageValue
{
public:
    MessageValue() = default;
    MessageValue(const AsciiString& text) : kind(Kind::Text), text(text) {}
    MessageValue(int value);
    MessageValue(float value);

    bool IsSet() const { return kind != Kind::Empty; }
    const AsciiString& GetText() const { return text; }
    int GetInteger() const;
    float GetFloat() const; // 0 if it was set as text, even if that looks like a number

private:
    enum class Kind
    {
        Empty,
        Text,
        Integer,
        Float
    };

    Kind kind = Kind::Empty;
    AsciiString text;
};

struct Message
{
    AsciiString name;
    std::map<AsciiString, MessageValue> values;
};

// Sends messages to everyone who listens to their name, ignoring case. Sender and listener don't need to know each
// other.
class MessageDispatcher
{
public:
    using Listener = Delegate<void(const Message&)>;

    static MessageDispatcher& GetInstance();

    void Subscribe(const AsciiString& name, Listener listener);
    void Unsubscribe(const AsciiString& name, const Listener& listener);
    void Dispatch(const Message& message);

private:
    std::map<uint32_t, Event<const Message&>> listeners; // by the hash of the message's name
};
}
