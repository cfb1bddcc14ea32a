#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"

namespace Tavrel
{
// A text in one word, shared by its copies. Most texts of a component are empty, or are what its class or file gave it.
class SharedText
{
public:
    SharedText(const AsciiString& text = {})
    {
        if (!text.IsEmpty())
            holder = new Holder(text);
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
