#pragma once

#include "engine/core/Colour.h"
#include "game/defs/DefKinds.h"
#include "game/defs/DefReading.h"
#include "game/defs/DefRef.h"
#include "game/defs/EnumNames.h"

#include <jansson.h>

#include <concepts>

namespace Tavrel
{
class JsonSerializer;

template <typename T>
concept Bindable = requires(T value, JsonSerializer& json)
{
    value.Bind(json);
};

// Reads an object of a JSON file into fields, or writes them into it: whoever owns the fields names each once. Reading
// leaves a field alone when its key is absent, and never fails on a value of the wrong kind: it then gives 0, false or
// the value there was. Strict reading tells of such values.
class JsonSerializer
{
public:
    enum class Mode
    {
        Read,
        Write
    };

    // The object may be null when it is read: all keys are then absent.
    JsonSerializer(json_t* object, Mode mode, DefReading* reading = nullptr);
    ~JsonSerializer();
    JsonSerializer(const JsonSerializer&) = delete;

    bool IsReading() const { return mode == Mode::Read; }
    DefReading* GetReading() const { return reading; }
    json_t* GetObject() const { return object; }

    void Field(const char* key, bool& value);
    void Field(const char* key, int& value); // numbers are cut towards zero and kept within the limits
    void Field(const char* key, int64_t& value);
    void Field(const char* key, float& value);
    void Field(const char* key, AsciiString& value);
    void Field(const char* key, Vector2& value); // all components or none
    void Field(const char* key, Vector3& value);
    void Field(const char* key, Colour& value);
    void Field(const char* key, Guid& value);

    template <typename E>
    requires std::is_enum_v<E>
    void Field(const char* key, E& value)
    {
        int number = int(value);
        Enumeration(key, number, NamesOf<E>.texts, NamesOf<E>.unknown);
        value = E(number);
    }

    // A reference stands in the file as the guid of its record, and nowhere when it is empty.
    template <typename T>
    void Field(const char* key, DefRef<T>& reference, const DefKind& kind = KindOf<T>)
    {
        Reference(key, reference, kind);
    }

    // Fields in an object of their own.
    template <Bindable T>
    void Field(const char* key, T& fields)
    {
        Object(key, [&](JsonSerializer& inner) { fields.Bind(inner); });
    }

    // The same for fields that lie apart: the function names them to the serialiser it is given.
    template <std::invocable<JsonSerializer&> Function>
    void Object(const char* key, Function bind)
    {
        json_t* value = IsReading() ? Find(key, Kind::Object) : Add(key, json_object());
        if (!value)
            return;
        JsonSerializer inner(value, mode, reading);
        bind(inner);
    }

    // An array of objects. With an item key each object holds one value under it, else the object is the value itself.
    // Reading appends.
    template <typename T>
    void List(const char* key, std::vector<T>& values, const char* itemKey = nullptr)
    {
        if (IsReading())
        {
            json_t* array = Find(key, Kind::Array);
            for (size_t i = 0; i < json_array_size(array); ++i)
                ReadItem(json_array_get(array, i), itemKey, values.emplace_back());
        }
        else
            WriteItems(key, itemKey, values);
    }

    // The same for a number of places that is fixed: the file may fill fewer.
    template <typename T, size_t Count>
    void List(const char* key, std::array<T, Count>& values, const char* itemKey = nullptr)
    {
        if (IsReading())
        {
            json_t* array = Find(key, Kind::Array);
            for (size_t i = 0; i < Count && i < json_array_size(array); ++i)
                ReadItem(json_array_get(array, i), itemKey, values[i]);
        }
        else
            WriteItems(key, itemKey, values);
    }

    // A set of references: places that name no record are left out.
    template <typename T>
    void References(const char* key, std::vector<DefRef<T>>& references, const char* itemKey)
    {
        List(key, references, itemKey);
        if (IsReading())
            std::erase_if(references, [](const DefRef<T>& reference) { return !reference; });
    }

    // For a value that no field fits
    json_t* Find(const char* key);               // reading: null when the key is absent
    bool HasFlag(const char* key);               // reading: it is there and true; for keys that are no longer written
    json_t* Add(const char* key, json_t* value); // writing: takes the value over and returns it

private:
    enum class Kind
    {
        Flag,
        Number,
        Text,
        Object,
        Array
    };
    json_t* Find(const char* key, Kind kind); // of whatever kind it is, but strict reading tells of others
    void AddStrictFault(const char* key, const char* fault) const;
    void Enumeration(const char* key, int& value, std::span<const std::string_view> names, int unknown);
    void Reference(const char* key, DefRefBase& reference, const DefKind& kind);
    void Components(const char* key, std::span<float* const> components);
    void CheckKeys() const;

    template <typename T>
    void ReadItem(json_t* item, const char* itemKey, T& value)
    {
        JsonSerializer inner(item, Mode::Read, reading);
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
    void* next = nullptr; // the entry after the last one found: files mostly keep the order of the fields
    size_t unread = 0;
    std::vector<AsciiString> keysRead; // for strict reading only
};
}
