/*
 * Keeps JSON documents by name and tells listeners about changes when a group of edits has ended.
 * Edit opens access to the root, and Child and Append open further edits on values inside it;
 * openEdits counts them all. Releasing the last one fires the changed event. Providers count their
 * versions separately from this, with one revision shared by all of them.
 */
#include "engine/entity/DataSource.h"

#include <unordered_map>

namespace Tavrel::VelloUI
{
namespace
{
using Registry = std::unordered_map<AsciiString, SmartPtr<DataSource>>;
Registry& GetRegistry()
{
    static Registry registry;
    return registry;
}

template <typename Compare>
bool Test(const Json::Value& row, const DataSourcePath& path, const Json::Value& operand)
{
    return Compare()(path.Resolve(row), operand);
}

constexpr const char* OperatorNames[] = {"<", "<=", ">", ">=", "==", "!="};
// In the same order as OperatorNames, since FindOperator uses one index for both: ">=" is at 3,
// and so is greater_equal.
constexpr DataSource::Operator Operators[] = {Test<std::less<>>,     Test<std::less_equal<>>,
                                              Test<std::greater<>>,  Test<std::greater_equal<>>,
                                              Test<std::equal_to<>>, Test<std::not_equal_to<>>};
constexpr const char* SorterNames[] = {"By JSON Value"};

uint32_t revision = 1;
}

SmartPtr<DataSource> DataSource::GetOrCreate(const AsciiString& name)
{
    SmartPtr<DataSource>& source = GetRegistry()[name];
    if (!source)
        source = MakeSmart<DataSource>();
    return source;
}

// Sources that are still referenced elsewhere live on, but GetOrCreate will make new ones for
// their names.
void DataSource::ForgetAll() { GetRegistry().clear(); }

DataSourceEdit DataSource::Edit() { return {this, &root}; }

void DataSource::NotifyChanged()
{
    if (openEdits == 0)
        changed(*this);
}

DataSource::Operator DataSource::FindOperator(const AsciiString& name)
{
    for (size_t i = 0; i < std::size(OperatorNames); ++i)
        if (name == OperatorNames[i])
            return Operators[i];
    return nullptr;
}

DataSource::Sorter DataSource::FindSorter(const AsciiString& name)
{
    if (!name.EqualsNoCase(std::string_view(SorterNames[0])))
        return nullptr;
    return [](const Json::Value& a, const Json::Value& b) { return a < b; };
}

std::span<const char* const> DataSource::GetOperatorNames() { return OperatorNames; }
std::span<const char* const> DataSource::GetSorterNames() { return SorterNames; }

DataSourceEdit::DataSourceEdit(SmartPtr<DataSource> editedSource, Json::Value* editedValue)
    : source(std::move(editedSource)), value(source ? editedValue : nullptr)
{
    if (source)
        ++source->openEdits;
}

// The new edit takes over the other one's place in openEdits, so the count doesn't change.
DataSourceEdit::DataSourceEdit(DataSourceEdit&& other) noexcept
    : source(std::move(other.source)), value(std::exchange(other.value, nullptr))
{
}

DataSourceEdit& DataSourceEdit::operator=(DataSourceEdit&& other) noexcept
{
    if (this != &other)
    {
        // Ends the old edit first, which can notify its listeners before the new one is taken
        // over.
        Release();
        source = std::move(other.source);
        value = std::exchange(other.value, nullptr);
    }
    return *this;
}

// Values of other types can't have members.
DataSourceEdit DataSourceEdit::Child(const char* key)
{
    const bool takesMembers = value && (value->isObject() || value->isNull());
    // A null value becomes an object here. If the value can't have members, the new edit ignores
    // changes but still delays the notification.
    return {source, takesMembers ? &(*value)[key] : nullptr};
}

DataSourceEdit DataSourceEdit::Append(const Json::Value& element)
{
    const bool takesElements = value && (value->isArray() || value->isNull());
    return {source, takesElements ? &value->append(element) : nullptr};
}

// Edits opened on members or elements of the old value must not be used afterwards, as their
// values are gone.
void DataSourceEdit::Set(const Json::Value& newValue)
{
    if (value)
        *value = newValue;
}

void DataSourceEdit::Release()
{
    // Keeps the source alive while listeners run. This edit is already empty by then, so releasing
    // it again does nothing.
    const SmartPtr<DataSource> edited = std::move(source);
    value = nullptr;
    if (edited && --edited->openEdits == 0)
        edited->NotifyChanged();
}

void DataSourceProvider::BumpVersion()
{
    ++version;
    ++revision;
}

uint32_t DataSourceProvider::GetRevision() { return revision; }
}
