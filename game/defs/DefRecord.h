#pragma once

#include "engine/core/Guid.h"

namespace Tavrel
{
class DefRefBase;
class JsonSerializer;

// A piece of game content: an enemy, a wave, a skin. References use its guid; people and the balancing tables use its
// id. Main thread only, as are references.
class DefRecord
{
public:
    DefRecord() = default;
    DefRecord(const DefRecord&) = delete;
    DefRecord& operator=(const DefRecord&) = delete;
    virtual ~DefRecord(); // references to it become empty

    const Guid& GetGuid() const { return guid; }
    const AsciiString& GetId() const { return id; }

    // Names each field with its key, for reading and writing. Fields keep their value when the file lacks the key.
    virtual void Bind(JsonSerializer&) {}

private:
    friend class DefListBase;
    friend class DefReading;
    friend class DefRefBase;
    friend class JsonSerializer;

    Guid guid;
    AsciiString id;
    DefRefBase* references = nullptr; // the list of references to this record
    int place = 0;                    // its position in the file
    bool isRead = false;              // false: so far, only references have named it
};
}
