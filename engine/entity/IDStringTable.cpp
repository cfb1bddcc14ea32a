/*
 * Keeps one stored copy of each name per table, so that callers can compare names by pointer. Each
 * GetInstance calls Table with its own code, which makes a separate instantiation with its own
 * table, created at the first call. Intern then works under that table's lock.
 */
#include "engine/entity/IDString.h"

namespace Tavrel::VelloUI::Internal
{
IDStringTable::IDStringTable(Case mode, int code, const AsciiString& label)
    : label(label), code(code), index(0, Hash(), Equal{mode})
{
}

const AsciiString* IDStringTable::Intern(const AsciiString& text)
{
    const MutexLock guard(lock);
    if (const auto found = index.find(&text); found != index.end())
        return *found;
    // A deque doesn't move its elements when it grows at the end, so the pointers in the index and
    // those given to callers stay valid.
    const AsciiString& kept = strings.emplace_back(text);
    index.insert(&kept);
    return &kept;
}

namespace
{
// Never destroyed, because static objects in any file may use names until the end.
template <int Code>
IDStringTable& Table(IDStringTable::Case mode, const char* label = "Anonymous")
{
    static IDStringTable& table = *new IDStringTable(mode, Code, label);
    return table;
}
}

using enum IDStringTable::Case;

IDStringTable& IDStringTableDefault::GetInstance() { return Table<1>(Exact); }
IDStringTable& PropertyNameTable::GetInstance() { return Table<2>(Exact, "PropertyNameTable"); }
IDStringTable& ComponentTypeNameTable::GetInstance() { return Table<3>(Ignored, "ComponentTypeNameTable"); }
IDStringTable& EventCommandNameTable::GetInstance() { return Table<4>(Exact); }
IDStringTable& ComponentIdTable::GetInstance() { return Table<5>(Exact); }
IDStringTable& AnimationNameTable::GetInstance() { return Table<6>(Exact); }
}
