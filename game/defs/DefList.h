#pragma once

#include "game/defs/DefFolderTree.h"
#include "game/defs/DefKinds.h"
#include "game/defs/JsonSerializer.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace Tavrel
{
// Something that is read from a file in the folder "json".
class DefFile
{
public:
    virtual ~DefFile() = default;
    virtual void BindFile(JsonSerializer& json) = 0;
    virtual size_t GetCount() const = 0; // number of records
};

// The base of all lists of records; see DefList.
class DefListBase : public DefFile
{
public:
    explicit DefListBase(const DefKind& kind) : kind(kind) {}
    ~DefListBase() override;
    DefListBase(const DefListBase&) = delete;

    const DefKind& GetKind() const { return kind; }
    size_t GetCount() const override { return records.size(); }
    DefRecord* FindRecord(const Guid& guid) const;
    DefRecord* FindRecordById(std::string_view id) const;
    DefRecord& FindOrCreate(const Guid& guid);
    int IndexOf(const DefRecord* record) const; // -1 when it isn't here
    void Clear();
    void Publish(); // from now on, references of this kind look here

    // Reads or writes the array under the key. Known records are updated, and so are those that so far only references
    // have named. The array's records come first in the list, in their order.
    void Bind(JsonSerializer& json, const char* key);

    void BindFile(JsonSerializer& json) override
    {
        Bind(json, kind.list);
        BindSettings(json);
    }

protected:
    const std::vector<std::unique_ptr<DefRecord>>& GetRecords() const { return records; }

private:
    virtual std::unique_ptr<DefRecord> Make() const = 0;
    virtual void BindSettings(JsonSerializer&) {} // what the file has besides the records
    void Read(JsonSerializer& json, const char* key);
    void Write(JsonSerializer& json, const char* key) const;
    void ReadRecord(json_t* item, int place, DefReading& reading);

    const DefKind& kind;
    std::vector<std::unique_ptr<DefRecord>> records;
    std::unordered_map<Guid, DefRecord*> byGuid; // for long lists only
    DefFolderTree folders;
};

// Owns records of one kind, in the order of their file. It is a list of the database, or part of a larger record.
template <typename T>
class DefList : public DefListBase
{
public:
    DefList() : DefListBase(KindOf<T>) {}

    const T& operator[](size_t index) const { return static_cast<const T&>(*GetRecords()[index]); }
    const T* Find(const Guid& guid) const { return static_cast<const T*>(FindRecord(guid)); }
    const T* FindById(std::string_view id) const { return static_cast<const T*>(FindRecordById(id)); }
    // The index is clamped. Null when the list is empty.
    const T* GetNearest(int index) const
    {
        return GetCount() ? &(*this)[size_t(std::clamp(index, 0, int(GetCount()) - 1))] : nullptr;
    }

    class Iterator
    {
    public:
        explicit Iterator(const std::unique_ptr<DefRecord>* record) : record(record) {}
        const T& operator*() const { return static_cast<const T&>(**record); }
        Iterator& operator++()
        {
            ++record;
            return *this;
        }
        bool operator==(const Iterator&) const = default;

    private:
        const std::unique_ptr<DefRecord>* record;
    };
    Iterator begin() const { return Iterator(GetRecords().data()); }
    Iterator end() const { return Iterator(GetRecords().data() + GetCount()); }

private:
    std::unique_ptr<DefRecord> Make() const override { return std::make_unique<T>(); }
};
}
