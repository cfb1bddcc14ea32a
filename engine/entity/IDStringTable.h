#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Mutex.h"

#include <deque>
#include <unordered_set>

namespace Tavrel::VelloUI::Internal
{
// Stores each name once, so that names can be compared by address. Tables are never destroyed. Thread-safe.
class IDStringTable
{
public:
    enum class Case
    {
        Exact,
        Ignored
    };

    explicit IDStringTable(Case mode, int code = 0, const AsciiString& label = "Anonymous");

    // Returns the stored string for this text. If the table ignores case, the first spelling is kept.
    const AsciiString* Intern(const AsciiString& text);

    const AsciiString& GetLabel() const { return label; }
    int GetCode() const { return code; } // the table's number in screen files; 0 if it isn't one of those in IDString.h

private:
    struct Equal
    {
        Case mode;
        bool operator()(const AsciiString* a, const AsciiString* b) const
        {
            return mode == Case::Exact ? a->Equals(*b) : a->EqualsNoCase(*b);
        }
    };
    struct Hash
    {
        size_t operator()(const AsciiString* text) const { return text->GetHash(); } // not case-sensitive
    };

    AsciiString label;
    int code;
    Mutex lock;
    std::deque<AsciiString> strings;
    std::unordered_set<const AsciiString*, Hash, Equal> index;
};
}
