/*
 * Turns the text of SVG attributes into colours, paints, transforms, rectangles, points and path
 * commands. SvgTextReader is a cursor over a string_view: a read cuts the consumed characters off
 * the front, so the text must outlive the reader and the views it returns. The Parse functions put
 * one reader on an attribute and can report failure with an empty optional or false. PathReader is
 * more lenient: it replaces missing numbers by 0, skips what it can't read, and passes absolute
 * points to an SvgPathSink as it goes.
 */
#include "engine/render/svg/SvgText.h"

#include "engine/core/NamedColours.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180;

bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsLetter(char c) { return ToLowerAscii(c) >= 'a' && ToLowerAscii(c) <= 'z'; }
bool IsNameCharacter(char c) { return IsLetter(c) || IsDigit(c) || c == '_' || c == '-'; }

int HexDigit(char c) { return IsDigit(c) ? c - '0' : IsLetter(c) ? ToLowerAscii(c) - 'a' + 10 : 0; }

// A fourth digit or letter selects the long form: "ff8000" gives 255, 128 and 0. In the short form
// a digit counts twice, which equals multiplying by 17: "f80" gives 15 * 17 = 255, 8 * 17 = 136
// and 0. Digits past the end count as 0.
Colour ParseHexColour(std::string_view digits)
{
    const auto digit = [&](size_t i) { return i < digits.size() ? HexDigit(digits[i]) : 0; };
    const bool isShort = digits.size() < 4 || !(IsDigit(digits[3]) || IsLetter(digits[3]));
    const auto component = [&](size_t i)
    { return uint8_t(isShort ? digit(i) * 17 : digit(2 * i) << 4 | digit(2 * i + 1)); };
    return Colour::FromBytes(component(0), component(1), component(2));
}

std::optional<Colour> ParseRgb(SvgTextReader reader)
{
    std::array<uint8_t, 3> components;
    for (size_t i = 0; i < components.size(); ++i)
    {
        reader.SkipBlanks();
        const std::optional<float> number = reader.ReadNumber();
        if (!number)
            return std::nullopt;
        reader.SkipBlanks();
        // "50%" becomes about 127.5, which the cast cuts to 127. The clamp must come first,
        // because converting a float outside the range of uint8_t is undefined.
        const float value = *number * (reader.Accept('%') ? 2.55f : 1);
        components[i] = uint8_t(std::clamp(value, 0.0f, 255.0f));
        reader.SkipBlanks();
        if (i < 2 && !reader.Accept(',') && !reader.Accept(')'))
            return std::nullopt;
    }
    return Colour::FromBytes(components[0], components[1], components[2]);
}

// A transform's name and how many numbers it takes. Numbers that weren't given are 0 in the array;
// the count is for kinds where a missing number means something else.
struct TransformKind
{
    std::string_view name;
    int fewest;
    int most;
    AffineTransform (*make)(const std::array<float, 6>& n, int count);
};

// "translate(5)" relies on the zeros and moves by 5, 0. "scale(2)" needs the count, since it means
// 2, 2 while "scale(2, 0)" means 2, 0.
constexpr TransformKind TransformKinds[] = {
    {"matrix", 6, 6,
     [](const std::array<float, 6>& n, int) { return AffineTransform{n[0], n[1], n[2], n[3], n[4], n[5]}; }},
    {"translate", 1, 2, [](const std::array<float, 6>& n, int) { return AffineTransform{1, 0, 0, 1, n[0], n[1]}; }},
    {"scale", 1, 2,
     [](const std::array<float, 6>& n, int count)
     { return AffineTransform{n[0], 0, 0, count == 1 ? n[0] : n[1], 0, 0}; }},
    {"rotate", 1, 1,
     [](const std::array<float, 6>& n, int)
     {
         const float sine = std::sin(n[0] * DegreesToRadians);
         const float cosine = std::cos(n[0] * DegreesToRadians);
         return AffineTransform{cosine, sine, -sine, cosine, 0, 0};
     }},
    {"skewX", 1, 1, [](const std::array<float, 6>&, int) { return AffineTransform(); }},
    {"skewY", 1, 1, [](const std::array<float, 6>&, int) { return AffineTransform(); }},
};

std::optional<AffineTransform> ParseTransform(SvgTextReader& reader)
{
    const std::string_view name = reader.ReadName();
    const auto* kind = std::find_if(std::begin(TransformKinds), std::end(TransformKinds),
                                    [&](const TransformKind& k) { return EqualsNoCase(k.name, name); });
    reader.SkipBlanks();
    if (kind == std::end(TransformKinds) || !reader.Accept('('))
        return std::nullopt;
    std::array<float, 6> numbers{};
    int count = 0;
    // Without a ")" the loop ends at the end of the text, where ReadNumber fails. The count is
    // checked before the write, so a surplus number can't land outside the array.
    for (reader.SkipSeparators(); !reader.Accept(')'); reader.SkipSeparators())
    {
        const std::optional<float> number = reader.ReadNumber();
        if (!number || count == kind->most)
            return std::nullopt;
        numbers[size_t(count++)] = *number;
    }
    if (count < kind->fewest)
        return std::nullopt;
    return kind->make(numbers, count);
}

// Feeds the sink, and keeps track of the current point for relative commands.
class PathReader
{
public:
    PathReader(std::string_view text, SvgPathSink& sink) : reader(text), sink(sink) {}

    // A command stays in force until the next letter, so "L 1 1 2 2" draws two lines. Each turn
    // takes at least one character, which makes the loop end on malformed text too.
    void Read()
    {
        char command = '\0';
        for (reader.SkipSeparators(); !reader.IsAtEnd(); reader.SkipSeparators())
        {
            const bool isNew = IsLetter(reader.Peek());
            if (isNew)
                command = reader.Take();
            // A number behind "z" doesn't close the path again: Draw knows no "z", so the number
            // is dropped in the last branch.
            if (ToLowerAscii(command) == 'z' && isNew)
            {
                sink.ClosePath();
                current = start;
            }
            else if (!Draw(command) && !isNew && !reader.ReadNumber())
                reader.Take(); // parameters of an unknown command
            // Drawing programs leave out the "l" after an "m".
            if (ToLowerAscii(command) == 'm')
                command = char(command - 'm' + 'l');
        }
    }

private:
    // Draws one segment, or returns false for an unknown command. Parameters go into locals first,
    // because C++ leaves the order of evaluating function arguments open and they must be read in
    // the text's order.
    bool Draw(char command)
    {
        const bool isRelative = command >= 'a';
        // Fixed for the whole segment, so that control points and end are all relative to its
        // beginning: "q 1 1 2 0" from 10, 10 has its control at 11, 11 and its end at 12, 10.
        origin = isRelative ? current : Vector2();
        switch (ToLowerAscii(command))
        {
        case 'm': sink.MoveTo(current = start = Point()); return true;
        case 'l': sink.LineTo(current = Point()); return true;
        case 'h': sink.LineTo(current = {origin.x + Number(), current.y}); return true;
        case 'v': sink.LineTo(current = {current.x, origin.y + Number()}); return true;
        case 'q':
        {
            const Vector2 control = Point();
            sink.QuadTo(control, current = Point());
            return true;
        }
        case 'c':
        {
            const Vector2 control1 = Point();
            const Vector2 control2 = Point();
            sink.CubicTo(control1, control2, current = Point());
            return true;
        }
        case 'a':
        {
            const float rx = Number();
            const float ry = Number();
            const float rotation = Number() * DegreesToRadians;
            const bool isLarge = Flag();
            const bool isSweeping = Flag();
            sink.ArcTo({rx, ry}, isLarge, isSweeping, current = Point(), rotation);
            return true;
        }
        default: return false;
        }
    }

    float Number() // 0 if the next command comes too early
    {
        // The letter stays unread for Read to find: "L 5 z" draws a line to 5, 0 and then closes.
        // Another character that starts no number is taken, so that reading moves on.
        reader.SkipSeparators();
        if (IsLetter(reader.Peek()) || reader.IsAtEnd())
            return 0;
        const std::optional<float> number = reader.ReadNumber();
        if (!number)
            reader.Take();
        return number.value_or(0.0f);
    }
    bool Flag() // a single digit, which the next number can follow directly
    {
        // In "a5 5 0 0110 10" the "0110" is the flags 0 and 1 and the number 10; ReadNumber would
        // take it as 110.
        reader.SkipSeparators();
        return reader.Accept('1') || (!reader.Accept('0') && Number() != 0);
    }
    Vector2 Point()
    {
        const float x = origin.x + Number();
        return {x, origin.y + Number()};
    }

    SvgTextReader reader;
    SvgPathSink& sink;
    Vector2 current;
    Vector2 start; // of the part that "z" closes
    Vector2 origin;
};
}

char SvgTextReader::Take()
{
    const char c = Peek();
    text.remove_prefix(text.empty() ? 0 : 1);
    return c;
}

void SvgTextReader::SkipBlanks()
{
    while (IsBlank(Peek()))
        text.remove_prefix(1);
}

void SvgTextReader::SkipSeparators()
{
    while (IsBlank(Peek()) || Peek() == ',')
        text.remove_prefix(1);
}

bool SvgTextReader::Accept(char wanted)
{
    // An empty text has to be checked as well, or a wanted '\0' would match what Peek gives at the
    // end.
    if (Peek() != wanted || text.empty())
        return false;
    text.remove_prefix(1);
    return true;
}

bool SvgTextReader::AcceptNoCase(std::string_view wanted)
{
    if (!EqualsNoCase(text.substr(0, wanted.size()), wanted))
        return false;
    text.remove_prefix(wanted.size());
    return true;
}

std::optional<float> SvgTextReader::ReadNumber()
{
    // The sign is read by hand because std::from_chars refuses a "+". The check of the next
    // character turns away a second sign, and also "inf" and "nan", which from_chars would accept.
    const size_t sign = Peek() == '+' || Peek() == '-' ? 1 : 0;
    const std::string_view digits = text.substr(sign);
    if (digits.empty() || !(IsDigit(digits[0]) || digits[0] == '.'))
        return std::nullopt;
    float value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // A number beyond float's range isn't a failure: value stays 0 and the text is still consumed,
    // as for "1e99".
    if (error == std::errc::invalid_argument)
        return std::nullopt;
    const bool isNegative = sign && text[0] == '-';
    text.remove_prefix(size_t(end - text.data()));
    return isNegative ? -value : value;
}

std::optional<float> SvgTextReader::ReadPercentage()
{
    SkipBlanks();
    std::optional<float> number = ReadNumber();
    SkipBlanks();
    if (number && Accept('%'))
        *number /= 100;
    return number;
}

std::string_view SvgTextReader::ReadName()
{
    const size_t length = size_t(std::find_if_not(text.begin(), text.end(), IsNameCharacter) - text.begin());
    const std::string_view name = text.substr(0, length);
    text.remove_prefix(length);
    return name;
}

std::string_view SvgTextReader::ReadUntil(char end)
{
    // Without the end character the part is the whole rest, and min keeps remove_prefix from
    // removing one character too many.
    const std::string_view part = text.substr(0, text.find(end));
    text.remove_prefix(std::min(part.size() + 1, text.size()));
    return part;
}

bool ParseColour(std::string_view text, Colour& colour)
{
    SvgTextReader reader(text);
    reader.SkipBlanks();
    std::optional<Colour> parsed;
    if (reader.Accept('#'))
        parsed = ParseHexColour(reader.Rest());
    else if (reader.AcceptNoCase("rgb("))
        parsed = ParseRgb(reader);
    else
        parsed = FindNamedColour(reader.Rest(), true);
    colour = parsed.value_or(colour);
    return parsed.has_value();
}

// "none" is a paint of its own, while an empty optional leaves the choice to the caller. A
// reference keeps just the identifier; its gradient pointer is still null.
std::optional<SvgPaint> ParsePaint(std::string_view text)
{
    SvgTextReader reader(text);
    reader.SkipBlanks();
    SvgPaint paint;
    if (EqualsNoCase(reader.Rest(), "none"))
        return paint;
    if (reader.AcceptNoCase("url("))
    {
        reader.SkipBlanks();
        if (!reader.Accept('#'))
            return std::nullopt;
        paint.kind = SvgPaint::Kind::Reference;
        paint.reference = reader.ReadUntil(')');
        return paint;
    }
    paint.kind = SvgPaint::Kind::Colour;
    ParseColour(reader.Rest(), paint.colour); // an unknown colour is black
    return paint;
}

// Multiplies in the order of the text, which matters because matrices don't commute. One bad
// transform drops the whole list, while an empty text gives the default transform.
std::optional<AffineTransform> ParseTransformList(std::string_view text)
{
    SvgTextReader reader(text);
    AffineTransform result;
    for (reader.SkipSeparators(); !reader.IsAtEnd(); reader.SkipSeparators())
    {
        const std::optional<AffineTransform> transform = ParseTransform(reader);
        if (!transform)
            return std::nullopt;
        result = result * *transform;
    }
    return result;
}

std::optional<Rectangle> ParseViewBox(std::string_view text)
{
    SvgTextReader reader(text);
    std::array<float, 4> numbers;
    for (float& number : numbers)
    {
        reader.SkipSeparators();
        const std::optional<float> parsed = reader.ReadNumber();
        if (!parsed)
            return std::nullopt;
        number = *parsed;
    }
    return Rectangle::FromSize(numbers[0], numbers[1], numbers[2], numbers[3]);
}

// Ends at the first thing that isn't a number and leaves out a coordinate without a partner: "0,0
// 10,10 5" gives two points.
std::vector<Vector2> ParsePolyPoints(std::string_view text)
{
    SvgTextReader reader(text);
    std::vector<Vector2> points;
    while (true)
    {
        reader.SkipSeparators();
        const std::optional<float> x = reader.ReadNumber();
        reader.SkipSeparators();
        const std::optional<float> y = reader.ReadNumber();
        if (!x || !y)
            return points;
        points.push_back({*x, *y});
    }
}

void ParsePathData(std::string_view text, SvgPathSink& sink) { PathReader(text, sink).Read(); }
}
