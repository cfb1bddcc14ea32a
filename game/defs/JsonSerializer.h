#pragma once

#include "engine/core/Colour.h"
#include "game/defs/DefKinds.h"
#include "game/defs/DefReading.h"
#include "game/defs/DefRef.h"
#include "game/defs/EnumNames.h"

#include <jansson.h>

#include <concepts>
#include <functional>
#include <limits>

namespace Tavrel
{
class JsonSerializer;

template <typename T>
concept Bindable = requires(T& value, JsonSerializer& json)
{
    value.Bind(json);
};

// What a number in a file may be.
struct NumberRange
{
    double least = 0;
    double most = std::numeric_limits<double>::infinity();
};
inline constexpr NumberRange NotNegative = {};
inline constexpr NumberRange Percentage = {0, 100};

// Reads fields from a JSON object, or writes them into it. The owner lists its fields once for both. Reading keeps the
// value of a field without a key, and never fails: a value of the wrong kind becomes 0, false or the old value. Strict
// reading reports such values.
class JsonSerializer
{
public:
    enum class Mode
    {
        Read,
        Write
    };

    // For reading, the object may be null. It then has no keys.
    JsonSerializer(json_t* object, Mode mode, DefReading* reading = nullptr);
    ~JsonSerializer();
    JsonSerializer(const JsonSerializer&) = delete;

    bool IsReading() const { return mode == Mode::Read; }
    DefReading* GetReading() const { return reading; }
    json_t* GetObject() const { return object; }

    void Field(const char* key, bool& value);
    void Field(const char* key, int& value); // numbers are truncated
    void Field(const char* key, int64_t& value);
    void Field(const char* key, float& value);
    void Field(const char* key, AsciiString& value);
    void Field(const char* key, Vector2& value); // all components or none
    void Field(const char* key, Vector3& value);
    void Field(const char* key, Colour& value);
    void Field(const char* key, Guid& value);

    // Strict reading reports numbers outside of the range.
    template <typename T>
    requires std::is_arithmetic_v<T>
    void Field(const char* key, T& value, const NumberRange& range)
    {
        Field(key, value);
        CheckRange(key, range);
    }

    template <typename E>
    requires std::is_enum_v<E>
    void Field(const char* key, E& value)
    {
        int number = int(value);
        Enumeration(key, number, NamesOf<E>.texts, NamesOf<E>.unknown);
        value = E(number);
    }

    // A reference is written as the guid of its record. Empty ones aren't written.
    template <typename T>
    void Field(const char* key, DefRef<T>& reference, const DefKind& kind = KindOf<T>)
    {
        Reference(key, reference, kind);
    }

    // A record as a nested object
    template <Bindable T>
    void Field(const char* key, T& fields)
    {
        Object(key, [&](JsonSerializer& inner) { fields.Bind(inner); });
    }

    // The same without a record: the function lists the fields.
    template <std::invocable<JsonSerializer&> Function>
    void Object(const char* key, Function bind)
    {
        json_t* value = IsReading() ? Find(key, Kind::Object) : Add(key, json_object());
        if (!value)
            return;
        JsonSerializer inner(value, mode, reading);
        bind(inner);
    }

    // An array of objects. With an item key, each object has one value under that key; without it, the objects are
    // records. Reading appends.
    template <typename T>
    void List(const char* key, std::vector<T>& values, const char* itemKey = nullptr)
    {
        if (IsReading())
        {
            json_t* array = Find(key, Kind::Array);
            for (size_t i = 0; i < json_array_size(array); ++i)
                ReadItem(json_array_get(array, i), key, itemKey, values.emplace_back());
        }
        else
            WriteItems(key, itemKey, values);
    }

    // The same with a fixed size. The file may have fewer items.
    template <typename T, size_t Count>
    void List(const char* key, std::array<T, Count>& values, const char* itemKey = nullptr)
    {
        if (IsReading())
        {
            json_t* array = Find(key, Kind::Array);
            for (size_t i = 0; i < Count && i < json_array_size(array); ++i)
                ReadItem(json_array_get(array, i), key, itemKey, values[i]);
        }
        else
            WriteItems(key, itemKey, values);
    }

    // A set of references. Those to missing records are dropped.
    template <typename T>
    void References(const char* key, std::vector<DefRef<T>>& references, const char* itemKey)
    {
        List(key, references, itemKey);
        if (IsReading())
            std::erase_if(references, [](const DefRef<T>& reference) { return !reference; });
    }

    // Settings that files may have, but that do nothing in the game.
    void Unused(std::initializer_list<const char*> keys);
    // Strict reading doesn't report the keys that the function would read.
    void AllowKeys(const std::function<void(JsonSerializer&)>& bind);

    // For special cases
    json_t* Find(const char* key);               // reading: null without the key
    bool HasFlag(const char* key);               // reading: whether an old key, which is no longer written, is true
    json_t* Add(const char* key, json_t* value); // writing: takes ownership of the value and returns it

private:
    enum class Kind
    {
        Flag,
        Number,
        Text,
        Name, // of an enumeration's value, or the value's number
        Object,
        Array
    };
    json_t* Find(const char* key, Kind kind); // strict reading reports values of another kind
    void AddStrictFault(const char* key, std::string_view fault) const;
    void CheckRange(const char* key, const NumberRange& range) const;
    void MarkPlace() const; // for the faults that follow
    void Enumeration(const char* key, int& value, std::span<const std::string_view> names, int unknown);
    void Reference(const char* key, DefRefBase& reference, const DefKind& kind);
    void Components(const char* key, std::span<float* const> components);
    void CheckKeys() const;

    template <typename T>
    void ReadItem(json_t* item, const char* key, const char* itemKey, T& value)
    {
        JsonSerializer inner(item, Mode::Read, reading);
        inner.list = key;
        inner.Item(itemKey, value);
    }

    template <typename T>
    static void WriteItem(json_t* item, const char* itemKey, T& value)
    {
        JsonSerializer inner(item, Mode::Write);
        inner.Item(itemKey, value);
    }

    template <typename T>
    void WriteItems(const char* key, const char* itemKey, T& values)
    {
        json_t* array = Add(key, json_array());
        for (auto& value : values)
        {
            json_t* item = json_object();
            json_array_append_new(array, item);
            WriteItem(item, itemKey, value);
        }
    }

    template <typename T>
    void Item(const char* itemKey, T& value)
    {
        if constexpr (Bindable<T>)
        {
            if (!itemKey)
                return value.Bind(*this);
        }
        Field(itemKey, value);
    }

    json_t* object;
    Mode mode;
    DefReading* reading;
    const char* list = nullptr; // the key of the list that the object is in
    void* next = nullptr;       // after the last entry found, since files mostly have the same order as the fields
    size_t unread = 0;
    std::vector<AsciiString> keysRead; // for strict reading only
};
}
