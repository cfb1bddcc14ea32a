#pragma once

#include "engine/core/Guid.h"

namespace Tavrel
{
class DefRefBase;
class JsonSerializer;

// A piece of game content: an enemy, a wave, a skin. It is known by its guid; the id is the name that people and the
// balancing tables use. Records and references belong to the main thread.
class DefRecord
{
public:
    DefRecord() = default;
    DefRecord(const DefRecord&) = delete;
    DefRecord& operator=(const DefRecord&) = delete;
    virtual ~DefRecord(); // references to it become empty

    const Guid& GetGuid() const { return guid; }
    const AsciiString& GetId() const { return id; }

    // Names every field with its key, for reading as for writing. A key that the file lacks leaves the field alone.
    virtual void Bind(JsonSerializer&) {}

private:
    friend class DefListBase;
    friend class DefReading;
    friend class DefRefBase;
    friend class JsonSerializer;

    Guid guid;
    AsciiString id;
    DefRefBase* references = nullptr; // all that point here
    int place = 0;                    // in the file it was read from
    bool isRead = false;              // false while only references know of it
};
}
