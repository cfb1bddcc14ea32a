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

// What the records of one load share: where their references lead, and what was found wrong on the way.
class DefReading
{
public:
    virtual ~DefReading() = default;

    // The guid that a text in a file stands for, and that of a record whose file gives it none. Whoever reads files
    // that were written by people may understand more than guids here.
    virtual Guid ReadGuid(json_t* text, const DefKind& kind);
    virtual Guid MakeGuid(json_t* record, const DefKind& kind);
    virtual AsciiString DescribeGuid(const Guid& guid) const { return guid.ToString(); } // for people

    void SetFile(const AsciiString& name) { file = name; }
    const AsciiString& GetFile() const { return file; }
    const DefRecord* GetRecord() const { return record; } // the one of a list that is being read

    void AddFault(std::string_view key, std::string_view fault);      // in the record that is being read
    void AddGraveFault(std::string_view key, std::string_view fault); // it, or its file, can't be used at all
    void AddUnreadFaults();                                           // references whose record no file has
    const ContentFaults& GetFaults() const { return faults; }

    void SetStrict(bool strict) { isStrict = strict; } // keys that nobody reads are faults too
    bool IsStrict() const { return isStrict; }

private:
    friend class DefListBase;
    friend class DefScope;
    friend class JsonSerializer;

    // Comes back to the record that was being read before.
    class RecordScope
    {
    public:
        explicit RecordScope(DefReading& reading) : reading(reading), record(reading.record), part(reading.part) {}
        ~RecordScope()
        {
            reading.record = record;
            reading.part = part;
        }
        RecordScope(const RecordScope&) = delete;

    private:
        DefReading& reading;
        const DefRecord* record;
        const DefRecord* part;
    };
    void Enter(const DefRecord& inner)
    {
        record = record ? record : &inner;
        part = &inner;
    }

    struct Place
    {
        AsciiString file;
        const DefRecord* record;
        const DefRecord* part; // the innermost, when records hold others
        AsciiString key;
    };
    struct Promise
    {
        const DefRecord* record; // made by the first reference to it
        Place place;
    };

    void AddFault(const Place& place, std::string_view fault);
    DefListBase* FindList(const DefKind& kind) const;

    AsciiString file;
    const DefRecord* record = nullptr;
    const DefRecord* part = nullptr;
    std::vector<DefListBase*> localLists;
    std::vector<Promise> promises;
    ContentFaults faults;
    bool isStrict = false;
};

// While it lives, references to these kinds lead into these lists: triggers, tasks and states belong to one behaviour.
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
