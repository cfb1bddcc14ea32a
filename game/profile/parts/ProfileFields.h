#pragma once

#include "game/defs/JsonSerializer.h"
#include "game/profile/parts/MergeRules.h"

namespace Tavrel
{
template <typename T>
void BindFields(T& record, JsonSerializer& json);

// The saved fields of T. ListFields of T names each field once, with its key and the rule by which it is merged with
// another copy of the game; reading, writing and merging all go through that list.
//
//     void Energy::ListFields(ProfileFields<Energy>& fields)
//     {
//         fields.Add("energy", &Energy::amount, Merge::Local);
//     }
template <typename T>
class ProfileFields
{
public:
    ProfileFields(T& record, JsonSerializer& json) : record(record), json(&json) {}
    ProfileFields(T& record, const T& other, const MergeTerms& terms) : record(record), other(&other), terms(&terms) {}

    bool IsReading() const { return json && json->IsReading(); }
    bool IsWriting() const { return json && !json->IsReading(); }

    template <typename Class, typename Member, typename Rule>
    void Add(const char* key, Member Class::*field, Rule merge)
    {
        Add(key, field, merge, BindValue<Member>);
    }

    // For fields with a special form in the file; see ItemsCalled and PlacesByName
    template <typename Class, typename Member, typename Rule, typename Form>
    void Add(const char* key, Member Class::*field, Rule merge, Form bind)
    {
        if (json)
            bind(*json, key, record.*field);
        else
            merge(record.*field, other->*field, *terms);
    }

    // For fields that are in an object of their own in the file
    template <typename Function>
    void Object(const char* key, Function list)
    {
        if (!json)
            return list(*this);
        json->Object(key,
                     [&](JsonSerializer& inner)
                     {
                         ProfileFields fields(record, inner);
                         list(fields);
                     });
    }

    // For a part within this part. In the file, its fields are on the same level as the others.
    template <typename Part>
    void AddPart(Part T::*part)
    {
        if (json)
            BindFields(record.*part, *json);
        else
            MergeFields(record.*part, other->*part, *terms);
    }

    // For fields that were added with Merge::Together. The function gets this record, the other one and the terms.
    template <typename Function>
    void MergeTogether(Function merge)
    {
        if (!json)
            merge(record, *other, *terms);
    }

private:
    template <typename Member>
    static void BindValue(JsonSerializer& json, const char* key, Member& value)
    {
        if constexpr (requires { value.Bind(json, key); })
            value.Bind(json, key);
        else if constexpr (requires { json.Field(key, value); })
            json.Field(key, value);
        else
            json.List(key, value);
    }

    T& record;
    JsonSerializer* json = nullptr; // null while merging
    const T* other = nullptr;
    const MergeTerms* terms = nullptr;
};

template <typename T>
void BindFields(T& record, JsonSerializer& json)
{
    ProfileFields<T> fields(record, json);
    record.ListFields(fields);
}

template <typename T>
void MergeFields(T& record, const T& other, const MergeTerms& terms)
{
    ProfileFields<T> fields(record, other, terms);
    record.ListFields(fields);
}

// An array of objects with one value each: [{"value": 3}, {"value": 0}]
constexpr auto ItemsCalled(const char* itemKey)
{
    return [itemKey](JsonSerializer& json, const char* key, auto& values) { json.List(key, values, itemKey); };
}

// An array indexed by the enumeration E: [{"id": "gold", "amount": 3}]. Unknown names are skipped. Without a value key,
// the elements are records.
template <typename E>
constexpr auto PlacesByName(const char* nameKey, const char* valueKey = nullptr)
{
    return [nameKey, valueKey]<typename T, size_t Count>(JsonSerializer& json, const char* key,
                                                         std::array<T, Count>& places)
    {
        const auto bind = [&](JsonSerializer& item, T& place)
        {
            if constexpr (Bindable<T>)
                place.Bind(item);
            else
                item.Field(valueKey, place);
        };
        const json_t* saved = json.IsReading() ? json.Find(key) : nullptr;
        for (size_t i = 0; i < json_array_size(saved); ++i)
        {
            JsonSerializer item(json_array_get(saved, i), JsonSerializer::Mode::Read);
            E name = E(Count);
            item.Field(nameKey, name);
            if (size_t(name) < Count)
                bind(item, places[size_t(name)]);
        }
        if (json.IsReading())
            return;
        json_t* array = json.Add(key, json_array());
        for (size_t i = 0; i < Count; ++i)
        {
            json_t* object = json_object();
            json_array_append_new(array, object);
            JsonSerializer item(object, JsonSerializer::Mode::Write);
            E name = E(i);
            item.Field(nameKey, name);
            bind(item, places[i]);
        }
    };
}

// Removes entries whose record is no longer in the content.
template <typename T, typename Record>
void ForgetMissing(std::vector<T>& entries, DefRef<Record> T::*reference)
{
    std::erase_if(entries, [reference](const T& entry) { return !(entry.*reference); });
}
}
