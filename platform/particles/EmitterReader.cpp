/*
 * Parses the text format of emitters line by line into EmitterData. Unindented lines open an
 * emitter or a spray; indented ones set a property of the current spray through the table of names
 * and methods. Some values depend on lines that may come later, so a spray is completed and
 * checked only when the next one, the next emitter or the end of the text arrives. Errors are kept
 * in the text reader and turn the whole result into nothing at the end.
 */
#include "platform/formats/TextReader.h"
#include "platform/particles/EmitterData.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

namespace Particles
{

namespace
{

constexpr float ShortestTime = 0.01f; // in seconds, for lives and rounds
constexpr float LongestTime = 60;
constexpr float LargestNumber = 1e5f;
constexpr float Degree = std::numbers::pi_v<float> / 180;

class EmitterReader
{
public:
    explicit EmitterReader(std::string_view text) : reader(text) {}

    std::optional<std::vector<EmitterData>> Read(std::string& error);

private:
    // One line of a spray.
    struct Line
    {
        std::string_view name;
        void (EmitterReader::*read)();
    };
    static const Line Lines[];

    // A value of a look at a moment of the life: a number, or the three parts of a colour
    struct Key
    {
        float time = 0;
        std::array<float, 3> values{};
    };

    void ReadEmitter();
    void ReadSpray();
    void ReadLine();
    void FinishSpray();
    void FinishEmitter();

    void ReadBurst() { spray->count = int(Between(1, MaxParticles)); }
    // Only noted here, as the count also depends on the time line, which may follow. If a spray
    // has both a rate and a burst, FinishSpray lets the rate win.
    void ReadRate() { rate = Between(0.01f, LargestNumber); }
    void ReadTime();
    void ReadFrom();
    void ReadAt() { spray->place = ReadPoint(); }
    void ReadLife() { spray->life = ReadRange(ShortestTime, LongestTime); }
    void ReadSpeed() { spray->speed = ReadRange(-LargestNumber, LargestNumber); }
    void ReadDirection();
    void ReadGravity();
    void ReadDrag() { spray->drag = Between(0, 1000); }
    void ReadSize();
    void ReadAlpha();
    void ReadColour();
    void ReadScale() { spray->scale = ReadRange(0, 1000); }
    void ReadTurn() { spray->turn = ReadAngles(); }
    void ReadSpin() { spray->spin = ReadAngles(); }
    void ReadSway();
    void ReadFlips() { spray->flipTime = Between(ShortestTime, LongestTime); }
    void ReadAhead() { spray->isAhead = true; }
    void ReadAttached() { spray->isAttached = true; }
    void ReadAdditive() { spray->isAdditive = true; }

    float Between(float low, float high);
    Point ReadPoint();
    Range ReadRange(float low, float high); // A, or A to B
    Range ReadAngles();
    // The other two parts stay 0. Sharing the type with colours lets ReadKeys and SetLooks serve
    // both.
    std::array<float, 3> ReadNumber() { return {Between(0, 1000)}; }
    std::array<float, 3> ReadRgb();

    // TIME: VALUE, TIME: VALUE ... or one value for the whole life
    std::vector<Key> ReadKeys(std::array<float, 3> (EmitterReader::*readValue)());
    template <typename Set>
    void SetLooks(const std::vector<Key>& keys, Set set);

    Formats::TextReader reader;
    std::vector<EmitterData> emitters;
    // Points into the last emitter's vector, which may move its elements when it grows.
    // FinishSpray therefore has to clear this before another spray or emitter is added.
    Spray* spray = nullptr; // the one being read
    float rate = 0;         // if it has one; 0: a burst
    // Empty unless the time line has a "to"; the default differs between rates and bursts.
    std::optional<float> end;
};

// A new property needs an entry here and a method that reads the rest of its line. The order of
// the entries has no meaning.
const EmitterReader::Line EmitterReader::Lines[] = {
    {"burst", &EmitterReader::ReadBurst},
    {"rate", &EmitterReader::ReadRate},
    {"time", &EmitterReader::ReadTime},
    {"from", &EmitterReader::ReadFrom},
    {"at", &EmitterReader::ReadAt},
    {"life", &EmitterReader::ReadLife},
    {"speed", &EmitterReader::ReadSpeed},
    {"direction", &EmitterReader::ReadDirection},
    {"gravity", &EmitterReader::ReadGravity},
    {"drag", &EmitterReader::ReadDrag},
    {"size", &EmitterReader::ReadSize},
    {"alpha", &EmitterReader::ReadAlpha},
    {"colour", &EmitterReader::ReadColour},
    {"scale", &EmitterReader::ReadScale},
    {"turn", &EmitterReader::ReadTurn},
    {"spin", &EmitterReader::ReadSpin},
    {"sway", &EmitterReader::ReadSway},
    {"flips", &EmitterReader::ReadFlips},
    {"ahead", &EmitterReader::ReadAhead},
    {"attached", &EmitterReader::ReadAttached},
    {"additive", &EmitterReader::ReadAdditive},
};

std::optional<std::vector<EmitterData>> EmitterReader::Read(std::string& error)
{
    while (reader.NextLine())
    {
        if (reader.IsIndented())
            ReadLine();
        else if (reader.Take("emitter"))
            ReadEmitter();
        else if (reader.Take("spray"))
            ReadSpray();
        else
            reader.Fail("expected emitter or spray, found \"" + std::string(reader.Peek()) + '"');
        reader.ExpectLineEnd();
    }
    // No further line closes the last emitter, so it is done here; without this it would be
    // neither completed nor checked.
    FinishEmitter();
    if (!reader.HasFailed())
        return std::move(emitters);
    error = reader.GetError();
    return std::nullopt;
}

// emitter NAME [SECONDS] [loops]
void EmitterReader::ReadEmitter()
{
    // Has to come first: it checks emitters.back(), which must still be the previous emitter.
    FinishEmitter();
    const std::string name(reader.Word());
    if (std::any_of(emitters.begin(), emitters.end(), [&](const EmitterData& other) { return other.name == name; }))
        reader.Fail("there is an emitter \"" + name + "\" already");
    EmitterData& emitter = emitters.emplace_back();
    emitter.name = name;
    // Both parts are optional: "emitter smoke loops" keeps the default of one second.
    if (reader.IsNumberNext())
        emitter.duration = Between(ShortestTime, LongestTime);
    emitter.isLooping = reader.Take("loops");
}

// spray PICTURE ...
void EmitterReader::ReadSpray()
{
    FinishSpray();
    if (emitters.empty())
        return reader.Fail("a spray needs an emitter before it");
    spray = &emitters.back().sprays.emplace_back();
    // Runs at least once, so every spray has a picture; the emitter picks one without checking for
    // an empty list.
    do
    {
        Picture& picture = spray->pictures.emplace_back();
        picture.name = reader.Word();
        picture.line = reader.GetLineNumber();
    } while (!reader.Peek().empty());
}

void EmitterReader::ReadLine()
{
    const std::string_view name = reader.Word();
    const auto line =
        std::find_if(std::begin(Lines), std::end(Lines), [=](const Line& known) { return known.name == name; });
    // This check comes first because the methods in the table use the spray without testing it.
    if (!spray)
        reader.Fail("this line needs a spray before it");
    else if (line == std::end(Lines))
        reader.Fail("a spray has no \"" + std::string(name) + '"');
    else
        (this->*line->read)();
}

// Completes the spray being read, if there is one. It waits until now so that the lines of a spray
// can have any order.
void EmitterReader::FinishSpray()
{
    if (!spray)
        return;
    const float round = emitters.back().duration;
    // Without an end, a rate lasts until the round is over, while a burst ends as it starts and so
    // throws everything at once. In a round of 2 seconds, a rate of 20 from 0.5 lasts 1.5 seconds
    // and gives 30 particles.
    spray->duration = end.value_or(rate > 0 ? round : spray->start) - spray->start;
    if (rate > 0)
        spray->count = int(std::lround(std::min(rate * spray->duration, float(MaxParticles))));
    // Also catches a spray with neither burst nor rate, a rate so low that its count rounds to 0,
    // and a rate that starts after the round, which makes the duration negative.
    if (spray->count <= 0 || spray->duration < 0 || spray->start + spray->duration > round)
        reader.Fail("the spray before throws nothing in the emitter's time");
    // Starts from 0 because the default of 1 would be too large for a spray that stays smaller.
    // Without a size line, all looks have size 1 and so does this.
    spray->largestSize = 0;
    for (const Look& look : spray->looks)
        spray->largestSize = std::max(spray->largestSize, look.size);
    spray = nullptr;
    // Both would otherwise carry over to the next spray.
    rate = 0;
    end.reset();
}

void EmitterReader::FinishEmitter()
{
    FinishSpray();
    if (emitters.empty())
        return;
    int living = 0;
    // Limiting each spray to one above the maximum keeps the sum small, yet a single excessive
    // spray still exceeds the limit.
    for (const Spray& thrown : emitters.back().sprays)
        living += std::min(thrown.CountMaxLiving(emitters.back().duration), MaxParticles + 1);
    // An accepted spray counts as at least one particle, so 0 means that there was none.
    if (living == 0)
        reader.Fail("the emitter before has no spray");
    else if (living > MaxParticles)
        reader.Fail("the emitter before may have more than " + std::to_string(MaxParticles) + " particles at a time");
}

// time START [to END]
void EmitterReader::ReadTime()
{
    spray->start = Between(0, LongestTime);
    // The end can't lie before the start. Whether it fits into the emitter's round is checked in
    // FinishSpray.
    if (reader.Take("to"))
        end = Between(spray->start, LongestTime);
}

// from disc RADIUS, ring RADIUS or box WIDTH HEIGHT
void EmitterReader::ReadFrom()
{
    if (reader.Take("box"))
    {
        spray->source = Spray::Source::Box;
        spray->extent = ReadPoint();
        // The text has the full width and height, the spray half of them: "box 40 20" reaches 20
        // to each side and 10 up and down.
        spray->extent = {spray->extent.x / 2, spray->extent.y / 2};
        return;
    }
    spray->source = reader.Take("ring") ? Spray::Source::Ring : Spray::Source::Disc;
    if (spray->source == Spray::Source::Disc && !reader.Take("disc"))
        reader.Fail("expected disc, ring or box");
    const float radius = Between(0, LargestNumber);
    spray->extent = {radius, radius};
}

// direction DEGREES [spread DEGREES]
void EmitterReader::ReadDirection()
{
    spray->direction = Between(-LargestNumber, LargestNumber) * Degree;
    if (reader.Take("spread"))
        spray->spread = Between(0, 180) * Degree;
}

// gravity [X] Y
void EmitterReader::ReadGravity()
{
    // A single number is the vertical part. If another follows, the first was the horizontal one
    // after all: "gravity 5 100" gives x 5 and y 100.
    spray->gravity.y = Between(-LargestNumber, LargestNumber);
    if (reader.IsNumberNext())
        spray->gravity = {spray->gravity.y, Between(-LargestNumber, LargestNumber)};
}

// sway WIDTH SECONDS
void EmitterReader::ReadSway()
{
    spray->swayWidth = Between(0, LargestNumber);
    spray->swayTime = Between(ShortestTime, LongestTime);
}

void EmitterReader::ReadSize()
{
    SetLooks(ReadKeys(&EmitterReader::ReadNumber), [](Look& look, const auto& values) { look.size = values[0]; });
}

void EmitterReader::ReadAlpha()
{
    SetLooks(ReadKeys(&EmitterReader::ReadNumber), [](Look& look, const auto& values)
             { look.colour[3] = uint8_t(std::lround(std::min(values[0], 1.0f) * 255)); });
}

void EmitterReader::ReadColour()
{
    SetLooks(ReadKeys(&EmitterReader::ReadRgb),
             [](Look& look, const auto& values) {
                 // There are three values for four bytes, so the alpha at the end stays as it is.
                 std::transform(values.begin(), values.end(), look.colour.begin(),
                                [](float part) { return uint8_t(part); });
             });
}

// Returns the lower bound after any failure, so the callers can go on with a valid number and
// needn't check. The negated comparison also refuses NaN.
float EmitterReader::Between(float low, float high)
{
    const float value = reader.Number();
    if (!reader.HasFailed() && !(value >= low && value <= high))
        reader.Fail("this number lies outside its bounds");
    return reader.HasFailed() ? low : value;
}

Point EmitterReader::ReadPoint()
{
    const float x = Between(-LargestNumber, LargestNumber);
    return {x, Between(-LargestNumber, LargestNumber)};
}

Range EmitterReader::ReadRange(float low, float high)
{
    const float first = Between(low, high);
    // The second number has the first as its lower bound, so low is never above high: "4 to 2" is
    // an error, and "3" alone means 3 to 3.
    return {first, reader.Take("to") ? Between(first, high) : first};
}

Range EmitterReader::ReadAngles()
{
    const Range degrees = ReadRange(-LargestNumber, LargestNumber);
    return {degrees.low * Degree, degrees.high * Degree};
}

// Six digits, two for each part
std::array<float, 3> EmitterReader::ReadRgb()
{
    const std::string_view word = reader.Word();
    uint32_t value = 0;
    const auto [stop, fault] = std::from_chars(word.data(), word.data() + word.size(), value, 16);
    // from_chars stops at the first character that isn't a digit, so the end has to be compared,
    // too. ffcf33 gives 255, 207 and 51.
    if (word.size() != 6 || fault != std::errc() || stop != word.data() + word.size())
        reader.Fail("expected a colour like ffcf33, found \"" + std::string(word) + '"');
    return {float(value >> 16 & 255), float(value >> 8 & 255), float(value & 255)};
}

// Returns at least one key, with times from 0 to 1 that don't decrease; SetLooks needs both.
std::vector<EmitterReader::Key> EmitterReader::ReadKeys(std::array<float, 3> (EmitterReader::*readValue)())
{
    // A copy looks past the first word for a colon, so the real reader still stands before that
    // word, whether it is a time or the only value.
    Formats::TextReader ahead = reader;
    ahead.Word();
    if (ahead.Peek() != ":")
        return {{0, (this->*readValue)()}};
    std::vector<Key> keys;
    do
    {
        // Equal times are allowed and make a sudden change: in "0: 1, 0.5: 1, 0.5: 3" the value
        // jumps at half the life.
        const float time = Between(keys.empty() ? 0 : keys.back().time, 1);
        if (!reader.Take(":"))
            reader.Fail("expected : and a value after the time");
        keys.push_back({time, (this->*readValue)()});
    } while (reader.Take(","));
    return keys;
}

// Samples the keys at 65 moments, so that drawing needs no search. With 1 at 0.25 and 3 at 0.75,
// look 32 is at time 0.5, halfway between them, and gets 2.
template <typename Set>
void EmitterReader::SetLooks(const std::vector<Key>& keys, Set set)
{
    for (int i = 0; i <= Spray::LookCount; ++i)
    {
        const float time = float(i) / Spray::LookCount;
        const auto next = std::find_if(keys.begin(), keys.end(), [=](const Key& key) { return key.time > time; });
        // Before the first key and after the last one, both ends are the same key. The share is
        // then 0, which holds that key's value and avoids a division by 0.
        const Key& to = next == keys.end() ? keys.back() : *next;
        const Key& from = next == keys.begin() ? to : *(next - 1);
        const float part = to.time > from.time ? (time - from.time) / (to.time - from.time) : 0;
        std::array<float, 3> values;
        for (size_t value = 0; value < values.size(); ++value)
            values[value] = std::lerp(from.values[value], to.values[value], part);
        set(spray->looks[size_t(i)], values);
    }
}

}

std::optional<std::vector<EmitterData>> ReadEmitters(std::string_view text, std::string& error)
{
    // The names are copied into strings, so the result doesn't need the text any more.
    return EmitterReader(text).Read(error);
}

}
