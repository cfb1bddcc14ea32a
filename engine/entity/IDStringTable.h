#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Mutex.h"

#include <deque>
#include <unordered_set>

namespace Tavrel::VelloUI::Internal
{
// Keeps each name once, so that two names are equal when their addresses are. A table lives as long as the program.
// Safe from any thread.
class IDStringTable
{
public:
    enum class Case
    {
        Exact,
        Ignored
    };

    explicit IDStringTable(Case mode, int code = 0, const AsciiString& label = "Anonymous");

    // The one string for this text; without regard to case it is spelled as it came first.
    const AsciiString* Intern(const AsciiString& text);

    const AsciiString& GetLabel() const { return label; }
    int GetCode() const { return code; } // what screen files call this table; 0 for any but the six of IDString.h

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
        size_t operator()(const AsciiString* text) const { return text->GetHash(); } // ignores case
    };

    AsciiString label;
    int code;
    Mutex lock;
    std::deque<AsciiString> strings;
    std::unordered_set<const AsciiString*, Hash, Equal> index;
};
}
