#pragma once

#include "engine/core/Event.h"
#include "engine/entity/DataSourcePath.h"

#include <span>

namespace Tavrel::VelloUI
{
class DataSourceEdit;

// A JSON document with a name that game code fills and components show. Main thread.
class DataSource : public RefCountedBase
{
public:
    // Tests one row of a list: the value at the path in it against the operand.
    using Operator = bool (*)(const Json::Value& row, const DataSourcePath& path, const Json::Value& operand);
    using Sorter = bool (*)(const Json::Value& a, const Json::Value& b); // whether a goes before b

    // The source of that name; a new, empty one when there is none yet.
    static SmartPtr<DataSource> GetOrCreate(const AsciiString& name);
    static void ForgetAll();

    Event<const DataSource&> changed;

    const Json::Value& GetRoot() const { return root; }
    DataSourceEdit Edit();
    void NotifyChanged(); // waits while an edit is open

    // What lists of rows are filtered and ordered by; names ignore case
    static Operator FindOperator(const AsciiString& name); // "<", "<=", ">", ">=", "==" or "!="; none for others
    static Sorter FindSorter(const AsciiString& name);     // "By JSON Value"
    static std::span<const char* const> GetOperatorNames();
    static std::span<const char* const> GetSorterNames();

private:
    friend class DataSourceEdit;

    Json::Value root;
    int openEdits = 0;
};

// Write access to a value of a source. Listeners hear of all changes at once, when the last edit of the source ends.
class DataSourceEdit
{
public:
    DataSourceEdit() = default; // an empty one accepts everything and does nothing
    DataSourceEdit(SmartPtr<DataSource> source, Json::Value* value);
    DataSourceEdit(DataSourceEdit&& other) noexcept;
    DataSourceEdit& operator=(DataSourceEdit&& other) noexcept;
    ~DataSourceEdit() { Release(); }

    DataSourceEdit Child(const char* key); // the member of that name, made when missing
    DataSourceEdit Append(const Json::Value& element);
    void Set(const Json::Value& newValue);
    Json::Value* GetValue() const { return value; }
    void Release();

private:
    SmartPtr<DataSource> source;
    Json::Value* value = nullptr;
};

// A component's view of a source, which the components below it look up by name. Those that show its value remember the
// version, and looks again when it has changed.
class DataSourceProvider : public RefCountedBase
{
public:
    virtual DataSource* GetDataSource() = 0;
    virtual const Json::Value& GetValue() = 0;
    virtual AsciiString GetName() const { return {}; }

    int32_t GetVersion() const { return version; }
    void BumpVersion();

    static uint32_t GetRevision(); // changes whenever the version of any provider does

private:
    int32_t version = 1;
};
}
