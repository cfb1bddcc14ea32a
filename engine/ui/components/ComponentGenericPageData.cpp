/*
 * Connects the pages with a list in a data source. A change of the path, the filter or the sorting
 * marks the bindings as dirty; RefreshDataBindings then chooses and orders the entries, sets
 * numPages to their number and notifies the pages. What is stored are indices into the list, not
 * copies, so GetPageEntry reads the current data on each call. The same schema classes also supply
 * the choices for editors.
 */
#include "engine/entity/DataSourceSchema.h"
#include "engine/ui/components/ComponentGenericPageArray.h"

#include <json/reader.h>
#include <json/writer.h>

#include <algorithm>
#include <numeric>
#include <optional>

// Pages that show a list's entries.
namespace Tavrel
{
using VelloUI::DataSource;
using VelloUI::DataSourcePath;
using VelloUI::DataSourceProvider;
using VelloUI::DataSourceSchema;

namespace
{
std::optional<Json::Value> ParseJson(const AsciiString& text)
{
    Json::CharReaderBuilder builder;
    builder["collectComments"] = false;
    // Text after the value makes parsing fail, so "5 apples" isn't taken for the number 5.
    builder["failIfExtra"] = true;
    const std::unique_ptr<Json::CharReader> reader(builder.newCharReader());
    Json::Value value;
    const char* const first = text.CString();
    return reader->parse(first, first + text.GetLength(), &value, nullptr) ? std::optional(value) : std::nullopt;
}
}

DataSourceProvider* ComponentGenericPageArray::FindPageSource() const
{
    return listPath.source.IsEmpty() ? nullptr : FindDataSource(listPath.source);
}

DataSource* ComponentGenericPageArray::GetPageDataSource() const
{
    DataSourceProvider* source = FindPageSource();
    return source ? source->GetDataSource() : nullptr;
}

// Returns an array or a null value, whose size is 0, so callers can use the size without checking
// the type.
const Json::Value& ComponentGenericPageArray::GetPageList() const
{
    DataSourceProvider* source = FindPageSource();
    const Json::Value& list = source ? listPath.Resolve(source->GetValue()) : Json::Value::nullSingleton();
    return list.isArray() ? list : Json::Value::nullSingleton();
}

const Json::Value& ComponentGenericPageArray::GetPageEntry(int page) const
{
    const Json::Value& list = GetPageList();
    // The list may have become shorter since the entries were chosen, so the stored index is
    // checked, too. With entries {2, 0}, page 0 shows list[2], or a null value if the list now has
    // two elements.
    const bool exists = page >= 0 && page < int(entries.size()) && entries[size_t(page)] < list.size();
    return exists ? list[entries[size_t(page)]] : Json::Value::nullSingleton();
}

std::vector<Json::ArrayIndex> ComponentGenericPageArray::ChooseEntries() const
{
    const Json::Value& list = GetPageList();
    std::vector<Json::ArrayIndex> chosen(list.size());
    std::iota(chosen.begin(), chosen.end(), 0);

    const DataSourcePath filterKey(pageDataSourceFilterKey->View());
    // A key without a value, or a value without a key, doesn't filter at all.
    if (!filterKey.IsEmpty() && !pageDataSourceFilterValue->IsEmpty())
    {
        const DataSource::Operator passes = DataSource::FindOperator(pageDataSourceFilterOperator);
        // Text that isn't JSON is compared as a string: 12 becomes a number, abc the string "abc".
        const Json::Value operand = ParseJson(pageDataSourceFilterValue).value_or(pageDataSourceFilterValue->CString());
        // If the operator is unknown, no entry passes and there are no pages.
        std::erase_if(chosen, [&](Json::ArrayIndex i) { return !passes || !passes(list[i], filterKey, operand); });
    }

    const DataSourcePath sortKey(pageDataSourceSortKey->View());
    const DataSource::Sorter goesBefore = DataSource::FindSorter(pageDataSourceSorter);
    // Without a key or a known sorter, the list's own order stays.
    if (sortKey.IsEmpty() || !goesBefore)
        return chosen;
    // Entries that the sorter treats as equal stay in the list's order. Reversing turns them
    // around as well: with the keys 2, 1, 1 and a sorter that puts lower ones first, the indices
    // are 1, 2, 0, and descending 0, 2, 1.
    std::stable_sort(chosen.begin(), chosen.end(),
                     [&](Json::ArrayIndex a, Json::ArrayIndex b)
                     { return goesBefore(sortKey.Resolve(list[a]), sortKey.Resolve(list[b])); });
    if (pageDataSourceSortDescending)
        std::reverse(chosen.begin(), chosen.end());
    return chosen;
}

void ComponentGenericPageArray::RefreshDataBindings()
{
    ComponentGenericScrollingPane::RefreshDataBindings();
    // Without a list, numPages stays as the file or other code has set it.
    if (listPath.IsEmpty())
        return;
    WatchDataSource(listPath.source, FindPageSource());
    // The entries must be set before numPages, because a new number can create and load pages,
    // which may ask for their entry at once.
    entries = ChooseEntries();
    numPages = int32_t(entries.size());
    // Even if the number is the same, a page may now stand for another entry, so all of them are
    // notified.
    for (const auto& page : pages)
        page->OnDataChanged();
}

void ComponentGenericPageArray::OnDataPropertyChanged(const UIPropertyMapEntryGeneric& property)
{
    if (&property == &pageDataSourcePath)
    {
        listPath = DataSourcePath(pageDataSourcePath->View());
        // No return here: the path is also in the list below, which marks the bindings as dirty.
        FollowDataSources();
    }
    else if (&property == &pageDataSourceFilterValue && IsLoaded() && !pageDataSourceFilterValue->IsEmpty() &&
             !ParseJson(pageDataSourceFilterValue))
    {
        // Rewrites abc as "abc" with the quotes, which is valid JSON. The assignment is a change
        // of its own that passes the check and marks the bindings, so this call can stop.
        pageDataSourceFilterValue = Json::valueToQuotedString(pageDataSourceFilterValue->CString()).c_str();
        return;
    }
    for (const UIPropertyMapEntryGeneric* choosing : std::initializer_list<const UIPropertyMapEntryGeneric*>{
             &pageDataSourcePath, &pageDataSourceFilterKey, &pageDataSourceFilterOperator, &pageDataSourceFilterValue,
             &pageDataSourceSorter, &pageDataSourceSortKey, &pageDataSourceSortDescending})
        if (&property == choosing)
            MarkDataBindingsDirty();
}

// Choices for these properties in editors
bool ComponentGenericPageArray::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    const auto isAsked = [&key](std::string_view name) { return key.EqualsNoCase(name); };
    if (isAsked("SubPageDataSourceFilterOperator"))
        for (const char* name : DataSource::GetOperatorNames())
            values.emplace_back(name);
    else if (isAsked("SubPageDataSourceSorter"))
        for (const char* name : DataSource::GetSorterNames())
            values.emplace_back(name);
    else if (isAsked("SubPageDataSourceKey"))
    {
        // The keys come from the data that is there now, so an empty list may offer none. The
        // result is still true, as the question was understood.
        const DataSourceSchema list(GetPageList());
        if (const DataSourceSchema* entry = list.GetElements())
            entry->AddMemberPaths({}, &DataSourceSchema::HasContent, values);
    }
    else if (isAsked("SubPageDataSourceArray"))
        for (const auto& [name, source] : GetDataSources())
        {
            DataSourcePath place;
            // Puts the source in front, so that a choice is a complete path for
            // pageDataSourcePath.
            place.source = name;
            DataSourceSchema(source->GetValue()).AddMemberPaths(place, &DataSourceSchema::HasElements, values);
        }
    else
        return ComponentGenericScrollingPane::GetDropDownValues(key, values);
    return true;
}
}
