#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

#include <array>

namespace Tavrel
{
// A text that takes one word of memory and is shared by its copies. Most of a component's texts are empty, or the same
// as in its class or file.
class SharedText
{
public:
    SharedText(const AsciiString& text = {})
    {
        if (text.IsEmpty())
            return;
        // Many components have the same texts.
        thread_local std::array<SmartPtr<const Holder>, 256> recent;
        SmartPtr<const Holder>& known = recent[text.GetHash() % recent.size()];
        if (!known || known->text != text)
            known = new Holder(text);
        holder = known;
    }

    operator const AsciiString&() const { return holder ? holder->text : AsciiString::Empty(); }
    bool operator==(const AsciiString& other) const { return static_cast<const AsciiString&>(*this) == other; }
    bool operator==(const SharedText& other) const
    {
        return holder == other.holder || *this == static_cast<const AsciiString&>(other);
    }

private:
    struct Holder final : RefCountedBase
    {
        explicit Holder(const AsciiString& text) : text(text) {}
        const AsciiString text;
    };

    SmartPtr<const Holder> holder;
};
}
