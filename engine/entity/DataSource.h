#pragma once

#include "engine/core/Event.h"
#include "engine/entity/DataSourcePath.h"

#include <span>

namespace Tavrel::VelloUI
{
class DataSourceEdit;

// A named JSON document, filled by game code and shown by components. Main thread only.
class DataSource : public RefCountedBase
{
public:
    // Compares the value at the path in a row with the operand.
    using Operator = bool (*)(const Json::Value& row, const DataSourcePath& path, const Json::Value& operand);
    using Sorter = bool (*)(const Json::Value& a, const Json::Value& b); // true if a comes before b

    // Finds the source by name, or creates an empty one.
    static SmartPtr<DataSource> GetOrCreate(const AsciiString& name);
    static void ForgetAll();

    Event<const DataSource&> changed;

    const Json::Value& GetRoot() const { return root; }
    DataSourceEdit Edit();
    void NotifyChanged(); // delayed while an edit is open

    // Filters and sorting for lists of rows; names aren't case-sensitive
    static Operator FindOperator(const AsciiString& name); // "<", "<=", ">", ">=", "==" or "!="; null if unknown
    static Sorter FindSorter(const AsciiString& name);     // "By JSON Value"; null if unknown
    static std::span<const char* const> GetOperatorNames();
    static std::span<const char* const> GetSorterNames();

private:
    friend class DataSourceEdit;

    Json::Value root;
    int openEdits = 0;
};

// Write access to a value in a data source. Listeners are notified once, when the source's last edit ends.
class DataSourceEdit
{
public:
    DataSourceEdit() = default; // an empty edit ignores all changes
    DataSourceEdit(SmartPtr<DataSource> source, Json::Value* value);
    DataSourceEdit(DataSourceEdit&& other) noexcept;
    DataSourceEdit& operator=(DataSourceEdit&& other) noexcept;
    ~DataSourceEdit() { Release(); }

    DataSourceEdit Child(const char* key); // creates the member if it is missing
    DataSourceEdit Append(const Json::Value& element);
    void Set(const Json::Value& newValue);
    Json::Value* GetValue() const { return value; }
    void Release();

private:
    SmartPtr<DataSource> source;
    Json::Value* value = nullptr;
};

// Gives components access to a data source under a name. Components that show a value remember the version, and read it
// again when the version has changed.
class DataSourceProvider : public RefCountedBase
{
public:
    virtual DataSource* GetDataSource() = 0;
    virtual const Json::Value& GetValue() = 0;
    virtual AsciiString GetName() const { return {}; }

    int32_t GetVersion() const { return version; }
    void BumpVersion();

    static uint32_t GetRevision(); // changes whenever any provider's version changes

private:
    int32_t version = 1;
};
}
