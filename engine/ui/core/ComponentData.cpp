/*
 * Feeds properties from JSON data sources. BindProperty records a path and marks the bindings
 * dirty; RefreshDataBindings later resolves each path, sets the property and notes the version of
 * every source it read. CheckDataLinks compares those versions and the change generation with the
 * present ones, and marks the bindings dirty again when something has moved. The converters at the
 * top return nothing for a value that doesn't fit the property's type, which sends it through text
 * instead.
 */
#include "engine/core/Log.h"
#include "engine/ui/components/ComponentTriggerGroup.h"
#include "engine/ui/core/ComponentLinks.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <json/writer.h>

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
// Converts JSON values to property values. Types without a JSON form are read from text.
bool IsNumber(const Json::Value& value) { return value.isNumeric() || value.isBool(); }

// The length has to match exactly. Booleans count as numbers, so [2, true] gives 2 and 1.
template <size_t Count>
std::optional<std::array<float, Count>> ToFloats(const Json::Value& value)
{
    std::array<float, Count> numbers;
    if (!value.isArray() || value.size() != Count)
        return {};
    for (Json::ArrayIndex i = 0; i < Count; ++i)
        if (!IsNumber(value[i]))
            return {};
        else
            numbers[i] = value[i].asFloat();
    return numbers;
}

// Takes [r, g, b], [r, g, b, a] or an object with those keys. Channels are clamped and lose their
// fraction, so [300, -5, 12.9] becomes 255, 0, 12 with alpha 255. A missing or unusable alpha
// stays 255, while any other bad channel rejects the colour.
std::optional<Colour> ToColour(const Json::Value& value)
{
    constexpr const char* Channels[] = {"r", "g", "b", "a"};
    const bool isArray = value.isArray() && (value.size() == 3 || value.size() == 4);
    if (!isArray && !value.isObject())
        return {};
    int channels[4] = {0, 0, 0, 255};
    for (Json::ArrayIndex i = 0; i < 4; ++i)
    {
        const Json::Value& channel = isArray ? value.get(i, Json::Value()) : value.get(Channels[i], Json::Value());
        if (IsNumber(channel))
            channels[i] = int(std::clamp(channel.asDouble(), 0.0, 255.0));
        else if (i < 3)
            return {};
    }
    return Colour::FromBytes(uint8_t(channels[0]), uint8_t(channels[1]), uint8_t(channels[2]), uint8_t(channels[3]));
}

AsciiString ToText(const Json::Value& value)
{
    if (value.isString())
        return value.asCString();
    // Has to come before the integer tests, because JsonCpp also reports a whole real such as 2.0
    // as an Int64.
    if (value.type() == Json::realValue) // whole ones look like others
        return Format("{0}", value.asDouble());
    if (value.isInt64())
        return Format("{0}", value.asInt64());
    // Reached only by integers above the signed range.
    if (value.isUInt64())
        return Format("{0}", value.asUInt64());
    if (value.isBool())
        return Format("{0}", value.asBool());
    Json::StreamWriterBuilder compact;
    compact["indentation"] = "";
    return Json::writeString(compact, value).c_str();
}

template <typename T>
std::optional<T> Convert(const Json::Value& value)
{
    if constexpr (std::is_same_v<T, bool>)
    {
        if (IsNumber(value))
            return value.asDouble() != 0;
        if (value.isArray() || value.isObject())
            return !value.empty();
    }
    else if constexpr (std::is_same_v<T, float>)
    {
        if (IsNumber(value))
            return value.asFloat();
    }
    else if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, uint32_t>)
    {
        using Limits = std::numeric_limits<T>;
        // Clamped as a double, which holds every 32-bit integer exactly, because converting an
        // out-of-range double is undefined. For int32_t 5000000000 becomes 2147483647, and for
        // uint32_t -1 becomes 0.
        if (IsNumber(value))
            return T(std::clamp(value.asDouble(), double(Limits::min()), double(Limits::max())));
    }
    else if constexpr (std::is_same_v<T, Vector2>)
    {
        if (const auto v = ToFloats<2>(value))
            return Vector2{(*v)[0], (*v)[1]};
    }
    else if constexpr (std::is_same_v<T, Vector3>)
    {
        if (const auto v = ToFloats<3>(value))
            return Vector3{(*v)[0], (*v)[1], (*v)[2]};
    }
    else if constexpr (std::is_same_v<T, Vector4>)
    {
        if (const auto v = ToFloats<4>(value))
            return Vector4{(*v)[0], (*v)[1], (*v)[2], (*v)[3]};
    }
    else if constexpr (std::is_same_v<T, Colour>)
        return ToColour(value);
    return {};
}
}

void Component::SetPropertyFromData(const AsciiString& name, const Json::Value& value)
{
    UIPropertyMapEntryGeneric* entry = FindProperty(name);
    if (!entry)
        LogOnce("{0}: a data binding names the property \"{1}\", which it doesn't have", GetFullPath(), name);
    else if (value.isNull())
        entry->RestoreLoadedValue();
    else
        WithPropertyType(entry->GetType(),
                         [&]<typename T>()
                         {
                             // The cast relies on WithPropertyType choosing the T that belongs to
                             // the entry's type.
                             if (const std::optional<T> converted = Convert<T>(value))
                                 static_cast<UIPropertyMapEntry<T>*>(entry)->SetValue(*converted);
                             else
                                 entry->FromString(ToText(value));
                             return true;
                         });
}

void Component::SetDataValue(const AsciiString& text)
{
    // Only the first property found gets the value, so a component with both shows it as text.
    for (const char* shown : {"text", "texture"})
        if (auto* property = FindProperty<AsciiString>(shown))
            return property->SetValue(text);
}

// Bindings

Component::DataLinks& Component::GetDataLinks()
{
    // Created on first use, so the component enters the manager's list just once.
    if (!dataLinks)
    {
        dataLinks = std::make_unique<DataLinks>();
        UserInterfaceManager::GetInstance().boundComponents.push_back(this);
    }
    return *dataLinks;
}

void Component::BindProperty(const AsciiString& property, const VelloUI::DataSourcePath& path)
{
    GetDataLinks().bindings[property] = path;
    MarkDataBindingsDirty();
}

void Component::MarkDataBindingsDirty()
{
    areBindingsDirty = dataLinks != nullptr;
    if (areBindingsDirty)
        Wake();
}

// Passes the question up the parents; it ends in null at a component that has none.
VelloUI::DataSourceProvider* Component::FindDataSource(const AsciiString& source) const
{
    return uiParent ? uiParent->FindDataSource(source) : nullptr;
}

std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> Component::GetDataSources() const
{
    return uiParent ? uiParent->GetDataSources() : decltype(GetDataSources())();
}

void Component::WatchDataSource(const AsciiString& name, VelloUI::DataSourceProvider* source)
{
    if (!source)
    {
        if (IsAttachedToRoot() && !name.StartsWith("^"))
            LogOnce("{0}: its screen has no data source \"{1}\"", GetFullPath(), name);
        return;
    }
    auto& watched = GetDataLinks().watched;
    // Several bindings to one source share an entry, which keeps the version noted first.
    // ApplyDataBinding notes it before reading the value, so a change made while properties are
    // being set still shows up in the next check.
    const auto isSame = [&](const DataLinks::Watched& known) { return known.provider == source; };
    if (std::none_of(watched.begin(), watched.end(), isSame))
        watched.push_back({source, source->GetVersion()});
}

void Component::RefreshDataBindings()
{
    // Cleared before the work, so that a property's change can mark the bindings dirty again
    // without losing the mark.
    areBindingsDirty = false;
    if (!dataLinks)
        return;
    dataLinks->watched.clear();
    dataLinks->generation = GetChangeGeneration();
    const auto bindings = dataLinks->bindings; // a copy, because a property's change may add bindings
    for (const auto& [property, path] : bindings)
        ApplyDataBinding(property, path);
}

void Component::ApplyDataBinding(const AsciiString& property, const VelloUI::DataSourcePath& path)
{
    VelloUI::DataSourceProvider* provider = FindDataSource(path.source);
    WatchDataSource(path.source, provider);
    SetPropertyFromData(property, provider ? path.Resolve(provider->GetValue()) : Json::Value::nullSingleton());
}

// Disabled components aren't updated, but their data may enable them. It also fires triggers, which are always
// disabled.
void Component::CheckDataLinks()
{
    const auto isOld = [](const DataLinks::Watched& known) { return known.provider->GetVersion() != known.version; };
    const bool hasMoved = dataLinks->generation != GetChangeGeneration();
    // If the generation has moved, the watched sources aren't asked at all.
    if (!hasMoved && std::none_of(dataLinks->watched.begin(), dataLinks->watched.end(), isOld))
        return;
    MarkDataBindingsDirty();
    // An enabled component keeps the dirty mark for its own update. Below a disabled parent
    // nothing more is done yet.
    if (IsEnabled() || !uiParent || !uiParent->IsEnabled())
        return;
    if (IsKindOf<ComponentTrigger>() || IsKindOf<ComponentTriggerGroup>())
        return RefreshDataBindings();
    // Works on a copy, since setting a property may change the bindings. The noted versions and
    // generation stay as they are, so later checks come back here until RefreshDataBindings renews
    // them.
    for (const auto& [property, path] : std::map(dataLinks->bindings))
        if (property.EqualsNoCase(std::string_view("enabled")))
            ApplyDataBinding(property, path);
}
}
