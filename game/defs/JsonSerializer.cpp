/*
 * Moves values between C++ members and the keys of one JSON object. A Field call reads or writes
 * depending on the mode, so one Bind serves both directions. On reading, a missing key leaves the
 * member as it is, and numbers are clamped to leave room for later arithmetic. With a strict
 * DefReading, the serializer also notes the keys asked for, and its destructor reports those that
 * nothing read. A reference may name a record that hasn't been read yet; the record is then
 * created and noted as a promise.
 */
#include "game/defs/JsonSerializer.h"

#include "engine/core/Format.h"
#include "game/defs/DefList.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace Tavrel
{
namespace
{
// Within this limit, the sum of a few numbers doesn't overflow.
constexpr NumberRange SafeNumbers = {-500'000'000, 500'000'000};

float ToFloat(const json_t* number)
{
    return float(std::clamp(json_number_value(number), SafeNumbers.least, SafeNumbers.most));
}

// Numbers for colours have red in the lowest byte.
uint32_t SwapRedAndBlue(uint32_t colour)
{
    // Its own inverse, so reading and writing share it: 0xFF112233 becomes 0xFF332211 and back.
    return (colour & 0xFF00FF00) | (colour & 0xFF) << 16 | (colour >> 16 & 0xFF);
}

// Colours can also be "#rrggbb" or "#rrggbbaa".
std::optional<Colour> ReadColour(std::string_view text)
{
    uint32_t number = 0;
    const char* end = text.data() + text.size();
    // The digits must reach exactly to the end, so "#12345g" is refused just like a wrong length.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, number, 16).ptr != end)
        return std::nullopt;
    // Alpha comes last in the text but is the top byte of a Colour: "#112233" gives 0xFF112233 and
    // "#11223380" gives 0x80112233.
    return text.size() == 7 ? Colour{0xFF000000 | number} : Colour{number >> 8 | number << 24};
}
}

// The object is borrowed and must outlive the serializer, whose destructor can still walk its
// keys.
JsonSerializer::JsonSerializer(json_t* object, Mode mode, DefReading* reading)
    : object(object), mode(mode), reading(reading)
{
    if (mode == Mode::Read)
    {
        next = json_object_iter(object);
        unread = json_object_size(object);
    }
}

JsonSerializer::~JsonSerializer()
{
    if (reading && reading->IsStrict() && IsReading())
        CheckKeys();
}

// Tries the entry after the last one found, so a file in the order of the Bind calls needs one
// comparison per key; otherwise it searches the object. A Bind should ask for a key once: a second
// hit lowers unread again, and at zero the remaining keys would no longer be found.
json_t* JsonSerializer::Find(const char* key)
{
    if (reading && reading->IsStrict())
    {
        // Noted before the search, so that a key missing from the file is known too; AllowKeys
        // depends on it.
        keysRead.push_back(key);
        MarkPlace();
    }
    if (unread == 0)
        return nullptr;
    void* entry = next && std::strcmp(json_object_iter_key(next), key) == 0 ? next : json_object_iter_at(object, key);
    if (!entry)
        return nullptr;
    --unread;
    next = json_object_iter_next(object, entry);
    return json_object_iter_value(entry);
}

void JsonSerializer::Unused(std::initializer_list<const char*> keys)
{
    if (reading && reading->IsStrict())
        keysRead.insert(keysRead.end(), keys.begin(), keys.end());
}

// Runs bind on a null object: its fields find nothing and keep their values, but the names of
// their keys are noted and then count as read here.
void JsonSerializer::AllowKeys(const std::function<void(JsonSerializer&)>& bind)
{
    if (!reading || !reading->IsStrict())
        return;
    JsonSerializer none(nullptr, Mode::Read, reading);
    bind(none);
    keysRead.insert(keysRead.end(), none.keysRead.begin(), none.keysRead.end());
}

// Reports a value of the wrong type in a strict reading, yet returns it. Callers then rely on
// jansson's accessors, which give zero for other types: a string under an int key reads as 0.
json_t* JsonSerializer::Find(const char* key, Kind kind)
{
    // In the order of Kind, which is the index. A mask has one bit per jansson type: numbers have
    // bits 3 and 4, together 24, and shifting that by JSON_STRING, which is 2, leaves the lowest
    // bit clear.
    static constexpr struct
    {
        uint32_t types;
        const char* fault;
    } Kinds[] = {{1 << JSON_TRUE | 1 << JSON_FALSE, "is neither true nor false"},
                 {1 << JSON_INTEGER | 1 << JSON_REAL, "isn't a number"},
                 {1 << JSON_STRING, "isn't a string"},
                 {1 << JSON_STRING | 1 << JSON_INTEGER, "is neither a name nor its number"},
                 {1 << JSON_OBJECT, "isn't an object"},
                 {1 << JSON_ARRAY, "isn't a list"}};
    json_t* found = Find(key);
    if (found && (Kinds[size_t(kind)].types >> json_typeof(found) & 1) == 0)
        AddStrictFault(key, Kinds[size_t(kind)].fault);
    return found;
}

void JsonSerializer::AddStrictFault(const char* key, std::string_view fault) const
{
    if (reading && reading->IsStrict())
        reading->AddFault(key, fault);
}

void JsonSerializer::CheckRange(const char* key, const NumberRange& range) const
{
    if (!IsReading() || !reading || !reading->IsStrict())
        return;
    // Takes the raw number, since the member is already clamped, and bypasses Find, which would
    // count the key twice.
    const json_t* found = json_object_get(object, key);
    const double number = json_number_value(found);
    if (!json_is_number(found) || (number >= range.least && number <= range.most))
        return;
    AddStrictFault(key, std::isinf(range.most) ? Format("can't be below {0:.0}", range.least)
                                               : Format("must be between {0:.0} and {1:.0}", range.least, range.most));
}

// Doesn't test reading for null, so callers must do that first.
void JsonSerializer::MarkPlace() const
{
    reading->object = object;
    reading->list = list;
}

// json_object_set_new takes over the reference even on failure, so the returned pointer is
// borrowed from the object. A null value, which jansson makes of a NaN or invalid UTF-8, adds no
// key.
json_t* JsonSerializer::Add(const char* key, json_t* value)
{
    json_object_set_new(object, key, value);
    return value;
}

void JsonSerializer::CheckKeys() const
{
    MarkPlace();
    const char* key;
    json_t* value;
    json_object_foreach(object, key, value)
    {
        if (std::find(keysRead.begin(), keysRead.end(), AsciiString(key)) == keysRead.end())
            reading->AddFault(key, "nothing here reads this key");
    }
}

bool JsonSerializer::HasFlag(const char* key)
{
    const json_t* found = IsReading() ? Find(key, Kind::Flag) : nullptr;
    return json_is_true(found);
}

void JsonSerializer::Field(const char* key, bool& value)
{
    if (!IsReading())
        Add(key, json_boolean(value));
    else if (const json_t* found = Find(key, Kind::Flag))
        value = json_is_true(found);
}

void JsonSerializer::Field(const char* key, int& value)
{
    if (!IsReading())
        Add(key, json_integer(value));
    else if (const json_t* found = Find(key, Kind::Number))
    {
        constexpr double Limit = 2'147'000'000; // leaves room for what the game adds to a damaged save's numbers
        value = int(std::clamp(json_number_value(found), -Limit, Limit));
        // Narrower than the clamp: 600000000 is kept, but reported in a strict reading.
        CheckRange(key, SafeNumbers);
    }
}

void JsonSerializer::Field(const char* key, int64_t& value)
{
    // In two halves, since some JSON readers lose digits of 64-bit numbers.
    if (!IsReading())
    {
        json_t* halves = Add(key, json_object());
        json_object_set_new(halves, "h", json_integer(value >> 32));
        // The low half is written with a sign: 2147483648 gives h 0 and l -2147483648. Reading it
        // back as uint32_t keeps that sign from spilling into the high half.
        json_object_set_new(halves, "l", json_integer(int32_t(value)));
    }
    else if (const json_t* halves = Find(key, Kind::Object))
    {
        const auto high = uint64_t(json_integer_value(json_object_get(halves, "h")));
        const auto low = uint32_t(json_integer_value(json_object_get(halves, "l")));
        constexpr int64_t Limit = int64_t(1) << 60; // damaged files can have any number, and sums must not overflow
        value = std::clamp(int64_t(high << 32 | low), -Limit, Limit);
    }
}

void JsonSerializer::Field(const char* key, float& value)
{
    if (!IsReading())
        Add(key, json_real(double(value)));
    else if (const json_t* found = Find(key, Kind::Number))
    {
        value = ToFloat(found);
        CheckRange(key, SafeNumbers);
    }
}

void JsonSerializer::Field(const char* key, AsciiString& value)
{
    if (!IsReading())
        Add(key, json_string(value.CString())); // ends at a NUL, and leaves out what isn't UTF-8: both spoil a file
    else if (const json_t* found = Find(key, Kind::Text); json_is_string(found))
        value = std::string_view(json_string_value(found), json_string_length(found));
}

void JsonSerializer::Components(const char* key, std::span<float* const> components)
{
    constexpr const char* Names[] = {"x", "y", "z"};
    if (!IsReading())
    {
        json_t* vector = Add(key, json_object());
        for (size_t i = 0; i < components.size(); ++i)
            json_object_set_new(vector, Names[i], json_real(double(*components[i])));
        return;
    }
    const json_t* vector = Find(key, Kind::Object);
    if (!vector)
        return;
    const json_t* found[std::size(Names)] = {};
    // Finds all components before assigning one, so a vector that lacks a direction leaves the old
    // value whole.
    for (size_t i = 0; i < components.size(); ++i)
        if (!(found[i] = json_object_get(vector, Names[i])))
            return AddStrictFault(key, "lacks one of its directions");
    for (size_t i = 0; i < components.size(); ++i)
        *components[i] = ToFloat(found[i]);
}

void JsonSerializer::Field(const char* key, Vector2& value) { Components(key, std::array{&value.x, &value.y}); }

void JsonSerializer::Field(const char* key, Vector3& value)
{
    Components(key, std::array{&value.x, &value.y, &value.z});
}

// Accepts text or a number, hence the Find without a kind. Text that isn't a colour keeps the old
// value.
void JsonSerializer::Field(const char* key, Colour& value)
{
    if (!IsReading())
        Add(key, json_integer(SwapRedAndBlue(value.value)));
    else if (const json_t* found = Find(key); json_is_string(found))
    {
        const std::optional<Colour> colour = ReadColour(json_string_value(found));
        value = colour.value_or(value);
        if (!colour)
            AddStrictFault(key, "isn't a colour");
    }
    else if (found)
        value = Colour{SwapRedAndBlue(uint32_t(json_integer_value(found)))};
}

// The length is zero for a missing, empty or non-string value, so these keep the old guid.
void JsonSerializer::Field(const char* key, Guid& value)
{
    if (!IsReading())
        Add(key, json_string(value.ToString().CString()));
    else if (const json_t* found = Find(key); json_string_length(found) > 0)
        value = Guid::FromString({json_string_value(found), json_string_length(found)});
}

void JsonSerializer::Enumeration(const char* key, int& value, std::span<const std::string_view> names, int unknown)
{
    if (!IsReading())
    {
        // The cast makes a negative value huge, so it fails the test too. A value without a name
        // is left out, and a later reading keeps the default.
        if (size_t(value) < names.size() && !names[size_t(value)].empty())
            Add(key, json_stringn(names[size_t(value)].data(), names[size_t(value)].size()));
        return;
    }
    const json_t* found = Find(key, Kind::Name);
    if (json_is_integer(found))
    {
        const auto last = json_int_t(names.size()) - 1;
        // With five names, 7 becomes 4, and a strict reading reports the original number.
        value = int(std::clamp<json_int_t>(json_integer_value(found), 0, last));
        return CheckRange(key, {0, double(last)});
    }
    const std::string_view text(json_is_string(found) ? json_string_value(found) : "", json_string_length(found));
    if (text.empty())
        return;
    const auto name = std::find(names.begin(), names.end(), text);
    if (name != names.end())
        value = int(name - names.begin());
    else if (reading) // treated like a missing key, which always works
        reading->AddFault(key, Format("\"{0}\" is none of its values", text));
    else
        value = unknown;
}

void JsonSerializer::Reference(const char* key, DefRefBase& reference, const DefKind& kind)
{
    if (!IsReading())
    {
        if (reference.IsSet())
            Add(key, json_string(reference.GetRecord()->GetGuid().ToString().CString()));
        return;
    }
    json_t* text = Find(key, Kind::Text);
    if (json_string_length(text) == 0)
        return;
    // Without a DefReading, the guid is looked up among the records there are and none is created.
    // An invalid guid leaves the reference alone.
    if (!reading)
    {
        const Guid guid = Guid::FromString({json_string_value(text), json_string_length(text)});
        if (guid.IsValid())
            reference.Set(kind.records ? kind.records->FindRecord(guid) : nullptr);
        return;
    }
    const Guid guid = reading->ReadGuid(text, kind);
    DefListBase* list = reading->FindList(kind);
    if (!guid.IsValid() || !list)
        return reading->AddFault(key,
                                 Format("\"{0}\" isn't the guid of any of {1}", json_string_value(text), kind.list));
    // Creates the record if it isn't there yet, so records can refer to each other whatever order
    // they are read in.
    DefRecord& record = list->FindOrCreate(guid);
    reference.Set(&record);
    // Notes the record together with this key's place, so a reference to a record that stays
    // unread can be traced.
    if (!record.isRead)
        reading->promises.push_back({&record, reading->GetPlace(key)});
}
}
