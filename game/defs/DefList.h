#pragma once

#include "game/defs/DefFolderTree.h"
#include "game/defs/DefKinds.h"
#include "game/defs/JsonSerializer.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace Tavrel
{
// What a file of the folder "json" fills.
class DefFile
{
public:
    virtual ~DefFile() = default;
    virtual void BindFile(JsonSerializer& json) = 0;
    virtual size_t GetCount() const = 0; // of records
};

// What all lists of records have in common; see DefList.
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
    int IndexOf(const DefRecord* record) const; // -1 when it isn't in the list
    void Clear();
    void Publish(); // makes it the list that references to the kind lead into

    // The array under the key. Its records come first afterwards, in its order; a record that is there already, or that
    // a reference promised, is read into.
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
    virtual void BindSettings(JsonSerializer&) {} // what the file holds beside the records
    void Read(JsonSerializer& json, const char* key);
    void Write(JsonSerializer& json, const char* key) const;
    void ReadRecord(json_t* item, int place, DefReading& reading);

    const DefKind& kind;
    std::vector<std::unique_ptr<DefRecord>> records;
    std::unordered_map<Guid, DefRecord*> byGuid; // of lists too long to be searched
    DefFolderTree folders;
};

// Records of one kind in the order of their file: a list of the database, or the parts of a larger record. It owns
// them.
template <typename T>
class DefList : public DefListBase
{
public:
    DefList() : DefListBase(KindOf<T>) {}

    const T& operator[](size_t index) const { return static_cast<const T&>(*GetRecords()[index]); }
    const T* Find(const Guid& guid) const { return static_cast<const T*>(FindRecord(guid)); }
    const T* FindById(std::string_view id) const { return static_cast<const T*>(FindRecordById(id)); }
    // The record at the index, or the nearest there is; null in an empty list.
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
