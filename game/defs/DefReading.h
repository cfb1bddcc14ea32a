#pragma once

#include "engine/core/Guid.h"
#include "game/defs/ContentFaults.h"

#include <span>
#include <vector>

struct json_t;

namespace Tavrel
{
class DefListBase;
class DefRecord;
struct DefKind;

// One run of reading content: resolves references between records, and collects the faults.
class DefReading
{
public:
    virtual ~DefReading() = default;

    // The guid for a text in a file, and for a record, which may have none yet. The content compiler overrides these,
    // since people write names instead of guids.
    virtual Guid ReadGuid(json_t* text, const DefKind& kind);
    virtual Guid MakeGuid(json_t* record, const DefKind& kind);
    virtual AsciiString DescribeGuid(const Guid& guid) const { return guid.ToString(); }         // for people
    virtual int FindLine(const json_t* /*object*/, std::string_view /*key*/) const { return 0; } // 0: unknown

    void SetFile(const AsciiString& name) { file = name; }
    const AsciiString& GetFile() const { return file; }
    const DefRecord* GetRecord() const { return record; } // the one being read now

    void AddFault(std::string_view key, std::string_view fault);      // in the current record
    void AddGraveFault(std::string_view key, std::string_view fault); // the record or the file can't be used at all
    void AddUnreadFaults();                                           // adds references to missing records
    const ContentFaults& GetFaults() const { return faults; }

    void SetStrict(bool strict) { isStrict = strict; } // unknown keys are faults, too
    bool IsStrict() const { return isStrict; }

private:
    friend class DefListBase;
    friend class DefScope;
    friend class JsonSerializer;

    // Returns to the previous record at the end of the scope.
    class RecordScope
    {
    public:
        explicit RecordScope(DefReading& reading)
            : reading(reading), record(reading.record), part(reading.part), partKind(reading.partKind)
        {
        }
        ~RecordScope()
        {
            reading.record = record;
            reading.part = part;
            reading.partKind = partKind;
        }
        RecordScope(const RecordScope&) = delete;

    private:
        DefReading& reading;
        const DefRecord* record;
        const DefRecord* part;
        const DefKind* partKind;
    };
    void Enter(const DefRecord& inner, const DefKind& kind)
    {
        record = record ? record : &inner;
        part = &inner;
        partKind = &kind;
    }

    struct Place
    {
        AsciiString file;
        int line;
        const DefRecord* record;
        const DefRecord* part; // the innermost one, for records within records
        const DefKind* partKind;
        AsciiString key;
    };
    Place GetPlace(std::string_view key) const;
    struct Promise
    {
        const DefRecord* record; // created by the first reference to it
        Place place;
    };

    void AddFault(const Place& place, std::string_view fault);
    DefListBase* FindList(const DefKind& kind) const;

    AsciiString file;
    const DefRecord* record = nullptr;
    const DefRecord* part = nullptr;
    const DefKind* partKind = nullptr;
    const json_t* object = nullptr; // the one whose keys are being read, for strict readings
    const char* list = nullptr;     // the key of the list that it is in, if its record has several
    std::vector<DefListBase*> localLists;
    std::vector<Promise> promises;
    ContentFaults faults;
    bool isStrict = false;
};

// During its lifetime, references look in these lists, too. Each behaviour has its own triggers, tasks and states.
class DefScope
{
public:
    DefScope(DefReading* reading, std::initializer_list<DefListBase*> lists);
    ~DefScope();
    DefScope(const DefScope&) = delete;

private:
    DefReading* reading;
    size_t outerCount;
};
}
