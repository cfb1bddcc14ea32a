#pragma once

#include "game/defs/JsonSerializer.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Tavrel
{
// How another copy of the game compares with this one.
struct MergeTerms
{
    int prestige = 0;            // the other's minus this one's
    bool isPlayedLonger = false; // the other

    bool IsOtherAhead() const { return isPlayedLonger || prestige > 0; }
};

template <typename T>
class ProfileFields;
template <typename T>
void BindFields(T& record, JsonSerializer& json);
template <typename T>
void MergeFields(T& record, const T& other, const MergeTerms& terms);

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

    // For a field with a form of its own in the file; see ItemsCalled and PlacesByName
    template <typename Class, typename Member, typename Rule, typename Form>
    void Add(const char* key, Member Class::*field, Rule merge, Form bind)
    {
        if (json)
            bind(*json, key, record.*field);
        else
            merge(record.*field, other->*field, *terms);
    }

    // Fields that the file keeps in an object of their own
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

    // A part within the part, whose fields stand beside the others in the file
    template <typename Part>
    void AddPart(Part T::*part)
    {
        if (json)
            BindFields(record.*part, *json);
        else
            MergeFields(record.*part, other->*part, *terms);
    }

    // Merges the fields that were added with Merge::Together: calls with this record, the other one and the terms.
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

// What becomes of a field when two copies of a game become one. Any function with the same parameters will do, too.
namespace Merge
{
template <typename T, typename Function>
void ForEachPlace(T& own, const T& other, Function merge) // of an array, or the one value
{
    if constexpr (requires { std::tuple_size<T>::value; })
        for (size_t i = 0; i < own.size(); ++i)
            merge(own[i], other[i]);
    else
        merge(own, other);
}

inline constexpr auto Local = [](auto&, const auto&, const MergeTerms&) {}; // each device keeps its own
inline constexpr auto Together = Local;                                     // see ProfileFields::MergeTogether

// The larger number; a switch is on when either is
inline constexpr auto Larger = [](auto& own, const auto& other, const MergeTerms&)
{ ForEachPlace(own, other, [](auto& value, const auto& its) { value = std::max(value, its); }); };

// For what a new prestige takes back: the copy with the higher prestige counts, and of equal ones the rule
inline constexpr auto ByPrestige = [](auto rule)
{
    return [rule](auto& own, const auto& other, const MergeTerms& terms)
    {
        if (terms.prestige > 0)
            own = other;
        else if (terms.prestige == 0)
            rule(own, other, terms);
    };
};
inline constexpr auto LargerOfPrestige = ByPrestige(Larger);

// For what can't be compared
inline constexpr auto OfLongerPlayed = [](auto& own, const auto& other, const MergeTerms& terms)
{
    if (terms.isPlayedLonger)
        own = other;
};
inline constexpr auto OfLeader = [](auto& own, const auto& other, const MergeTerms& terms)
{
    if (terms.IsOtherAhead())
        own = other;
};

// Records with a list of fields: each field by its own rule
inline constexpr auto ByField = [](auto& own, const auto& other, const MergeTerms& terms)
{ ForEachPlace(own, other, [&terms](auto& value, const auto& its) { MergeFields(value, its, terms); }); };

// Lists that know themselves how to take over what another has
inline constexpr auto Joined = [](auto& own, const auto& other, const MergeTerms& terms) { own.Merge(other, terms); };

// Vectors of records with a key: missing ones are added, and the rule is for those that both copies have.
template <typename Entry, typename Key, typename Rule = decltype(ByField)>
constexpr auto UnitedBy(Key Entry::*key, Rule rule = ByField)
{
    return [key, rule](std::vector<Entry>& own, const std::vector<Entry>& others, const MergeTerms& terms)
    {
        for (const Entry& other : others)
        {
            const auto known =
                std::find_if(own.begin(), own.end(), [&](const Entry& entry) { return entry.*key == other.*key; });
            if (known == own.end())
                own.push_back(other);
            else
                rule(*known, other, terms);
        }
    };
}
}

// An array of objects with one value each: [{"value": 3}, {"value": 0}]
constexpr auto ItemsCalled(const char* itemKey)
{
    return [itemKey](JsonSerializer& json, const char* key, auto& values) { json.List(key, values, itemKey); };
}

// An array whose places have names, of the enumeration E: [{"id": "gold", "amount": 3}]. Unknown names are skipped.
// Without a value key the places are records.
template <typename E>
constexpr auto PlacesByName(const char* nameKey, const char* valueKey = nullptr)
{
    return [nameKey, valueKey]<typename T, size_t Count>(JsonSerializer& json, const char* key,
                                                         std::array<T, Count>& places)
    {
        const auto bind = [valueKey](JsonSerializer& item, T& place)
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

// For lists whose records may be gone from the content
template <typename T, typename Record>
void ForgetMissing(std::vector<T>& entries, DefRef<Record> T::*reference)
{
    std::erase_if(entries, [reference](const T& entry) { return !(entry.*reference); });
}
}
