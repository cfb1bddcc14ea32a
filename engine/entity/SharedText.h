#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

#include <array>

namespace Tavrel
{
// A text in one word, shared by its copies. Most texts of a component are empty, or are what its class or file gave it.
class SharedText
{
public:
    SharedText(const AsciiString& text = {})
    {
        if (text.IsEmpty())
            return;
        // Many components have the same.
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
