/*
 * Converts property values to text and back, and checks text strictly. Reading is lenient:
 * TakeNumber takes one number off the front of a view, TakeList repeats that between commas, and
 * whatever can't be read keeps the value set beforehand. The strict side starts at
 * IsPropertyValue, which picks a check by type, and uses ReadWholeList to reject leftovers that
 * the lenient side ignores. Both sides share the helpers for numbers, false words and hexadecimal
 * digits, so a change to one of these affects reading and validation alike.
 */
#include "engine/entity/PropertyText.h"

#include "engine/core/Format.h"
#include "engine/core/NamedColours.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

namespace Tavrel
{
namespace
{
constexpr std::string_view WhiteSpace = "\t\n\r ";
constexpr std::string_view Blanks = " \t";

std::string_view Trimmed(std::string_view text, std::string_view characters)
{
    // Once a first character is found, the search for the last one can't fail. The result points
    // into the caller's text.
    const size_t first = text.find_first_not_of(characters);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(characters) - first + 1);
}

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Reads a number after optional white space, and removes it from the text. If there is none, the text stays as it is.
template <typename T>
bool TakeNumber(std::string_view& text, T& number)
{
    // If there is only white space, the search gives npos, and min turns that into an empty rest
    // instead of an invalid position.
    std::string_view rest = text.substr(std::min(text.find_first_not_of(WhiteSpace), text.size()));
    // from_chars accepts a minus sign but no plus sign.
    rest.remove_prefix(rest.starts_with('+'));
    const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
    if (error != std::errc())
        return false;
    text = rest.substr(size_t(end - rest.data()));
    return true;
}

// Reads "1,2,3" and stops at the first missing number or comma.
template <typename T>
void TakeList(std::string_view text, T* numbers, int count)
{
    // Numbers after the stop keep the caller's values: "1,,3" sets only the first. White space may
    // follow a comma, but before one it ends the list.
    for (int i = 0; i < count && TakeNumber(text, numbers[i]) && text.starts_with(','); ++i)
        text.remove_prefix(1);
}

template <typename Vector>
Vector ReadVector(std::string_view text, int count)
{
    // Missing components are zero, so "1,2" read as three numbers gives 1,2,0.
    float numbers[4] = {};
    TakeList(text, numbers, count);
    Vector vector{};
    for (int i = 0; i < count; ++i)
        vector[i] = numbers[i];
    return vector;
}

template <typename Vector>
AsciiString WriteVector(const Vector& vector, int count)
{
    // FormatFloat keeps five decimals by default, so smaller differences are lost when the text is
    // read back.
    AsciiString text = FormatFloat(vector[0]);
    for (int i = 1; i < count; ++i)
        text.AppendChar(',').Append(FormatFloat(vector[i]));
    return text;
}

// The length of a zero at the start, such as "0", "-0.00" or "00e+5".
size_t LengthOfZero(std::string_view text)
{
    // A sign counts only if a zero follows. For "-0.00", the position goes from 1 to 2 after the
    // zero, to 3 after the point and to 5 at the end.
    size_t at = text.size() > 1 && (text[0] == '+' || text[0] == '-') && text[1] == '0';
    const auto skipWhile = [&](auto matches)
    {
        const size_t start = at;
        while (at < text.size() && matches(text[at]))
            ++at;
        return at > start;
    };
    const auto isZero = [](char c) { return c == '0'; };
    if (!skipWhile(isZero))
        return 0;
    if (at < text.size() && text[at] == '.')
    {
        ++at;
        skipWhile(isZero);
    }
    const std::string_view exponent = text.substr(at);
    if (!exponent.empty() && std::string_view("DEde").find(exponent[0]) != std::string_view::npos)
    {
        // The exponent belongs to the zero only if it has a digit: "0e5" has length 3, but "0e"
        // has length 1.
        const size_t sign = exponent.size() > 1 && (exponent[1] == '+' || exponent[1] == '-');
        if (exponent.size() > 1 + sign && IsDigit(exponent[1 + sign]))
        {
            at += 1 + sign;
            skipWhile(IsDigit);
        }
    }
    return at;
}

size_t LengthOfFalse(std::string_view text)
{
    if (text.empty())
        return 0;
    // The result is the length of the matching start, not a verdict on the whole text. "nope"
    // gives 2 and "fal" gives 1, so StringToBool sees that characters are left over and returns
    // true.
    switch (ToLowerAscii(text[0]))
    {
    case 'f': return EqualsNoCase(text.substr(1, 4), "alse") ? 5 : 1;
    case 'n': return text.size() > 1 && ToLowerAscii(text[1]) == 'o' ? 2 : 1;
    default: return LengthOfZero(text);
    }
}

int HexDigit(char c)
{
    c = ToLowerAscii(c);
    // Returns -1 for other characters, which callers must check before they calculate with the
    // result.
    return IsDigit(c) ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

// All numbers of "1,2,3"; empty if the text contains anything else.
template <typename T>
std::vector<T> ReadWholeList(std::string_view text)
{
    std::vector<T> numbers;
    // The loop's last step removes the comma, so a number must follow it: "1,2," ends with a
    // failed TakeNumber and gives an empty list.
    for (T number; TakeNumber(text, number); text.remove_prefix(1))
    {
        numbers.push_back(number);
        if (!text.starts_with(','))
            return Trimmed(text, WhiteSpace).empty() ? numbers : std::vector<T>();
    }
    return {};
}

bool IsVector(std::string_view text, size_t count)
{
    const std::vector<float> numbers = ReadWholeList<float>(text);
    // from_chars also reads "inf" and "nan", which are not valid here.
    return numbers.size() == count &&
           std::all_of(numbers.begin(), numbers.end(), [](float number) { return std::isfinite(number); });
}

bool IsBool(std::string_view text)
{
    const std::string_view word = Trimmed(text, WhiteSpace);
    const auto isWord = [word](std::string_view known) { return EqualsNoCase(word, known); };
    constexpr std::string_view TrueWords[] = {"true", "t", "yes", "y", "1"};
    // StringToBool returns true for any word it doesn't know, such as "maybe". Its false results
    // can be relied on, but true words need their own list.
    return !word.empty() && (!StringToBool(word) || std::any_of(std::begin(TrueWords), std::end(TrueWords), isWord));
}

bool IsWholeNumber(std::string_view text) // of 32 bits
{
    std::string_view digits = Trimmed(text, Blanks);
    // Only one sign is removed. from_chars takes no minus sign for unsigned numbers, so "--5"
    // fails.
    digits.remove_prefix(digits.starts_with('-') || digits.starts_with('+'));
    const bool isHexadecimal = digits.starts_with("0x");
    digits.remove_prefix(isHexadecimal ? 2 : 0);
    uint32_t number = 0;
    const auto [end, error] =
        std::from_chars(digits.data(), digits.data() + digits.size(), number, isHexadecimal ? 16 : 10);
    return error == std::errc() && end == digits.data() + digits.size();
}

bool IsColour(std::string_view text)
{
    if (text.find(',') != text.npos)
    {
        // With 64-bit channels, 300 is read as it is and then fails the range check, instead of
        // wrapping to a valid byte.
        const std::vector<int64_t> channels = ReadWholeList<int64_t>(text);
        return (channels.size() == 3 || channels.size() == 4) &&
               std::all_of(channels.begin(), channels.end(), [](int64_t value) { return value >= 0 && value <= 255; });
    }
    if (text.starts_with("0x"))
        return (text.size() == 8 || text.size() == 10) && IsWholeNumber(text);
    return FindNamedColour(text).has_value();
}

uint8_t HexByte(std::string_view text, size_t at)
{
    // The caller must make sure that both positions exist. "80" gives 8 * 16 + 0 = 128, and a
    // wrong digit makes the whole byte 0.
    const int high = HexDigit(text[at]);
    const int low = HexDigit(text[at + 1]);
    return high < 0 || low < 0 ? 0 : uint8_t(high * 16 + low);
}
}

AsciiString FormatFloat(float value, int decimals)
{
    // The largest float has 39 digits before the point, so a sign, the point and five decimals
    // make 46 characters. More than 23 decimals might not fit.
    char text[64];
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals).ptr;
    std::string_view number(text, size_t(end - text));
    // Without this check, 100 with no decimals would become "1". Otherwise "2.50000" becomes
    // "2.5", and "3.00000" first becomes "3." and then "3".
    if (number.find('.') != number.npos)
    {
        number = number.substr(0, number.find_last_not_of('0') + 1);
        if (number.ends_with('.'))
            number.remove_suffix(1);
    }
    return number;
}

bool StringToBool(std::string_view text)
{
    const std::string_view word = Trimmed(text, WhiteSpace);
    // The word is false if the false part covers it completely. That includes the empty word,
    // where both lengths are 0. "0.5" is true, because only "0." is covered.
    return LengthOfFalse(word) != word.size();
}

int32_t StringToInt(std::string_view text)
{
    std::string_view digits = Trimmed(text, Blanks);
    const bool isNegative = digits.starts_with('-');
    if (isNegative || digits.starts_with('+'))
        digits.remove_prefix(1);
    const uint32_t base = digits.starts_with("0x") ? 16 : 10;
    if (base == 16)
        digits.remove_prefix(2);

    uint32_t number = 0; // may overflow, so that the function works for signed and unsigned numbers
    for (const char c : digits)
    {
        const int digit = HexDigit(c);
        // One wrong character makes the whole result 0, so "12a" doesn't give 12.
        if (digit < 0 || uint32_t(digit) >= base)
            return 0;
        number = number * base + uint32_t(digit);
    }
    // Negating as unsigned avoids signed overflow, so "-2147483648" works. "4294967295" gives -1
    // here, and the conversion to uint32_t restores the original number.
    return int32_t(isNegative ? 0 - number : number);
}

Colour StringToColour(std::string_view text)
{
    if (text.find(',') != text.npos)
    {
        // Alpha starts at 255, so "255,0,0" is opaque.
        int64_t channels[4] = {0, 0, 0, 255};
        TakeList(text, channels, 4);
        return Colour::FromBytes(uint8_t(channels[0]), uint8_t(channels[1]), uint8_t(channels[2]),
                                 uint8_t(channels[3]));
    }
    if (text.starts_with("0x"))
    {
        if (text.size() == 8)
            return Colour::FromBytes(HexByte(text, 2), HexByte(text, 4), HexByte(text, 6));
        // Alpha comes first in the text but last in the call: "0x80FF0000" is red 255 with alpha
        // 128.
        if (text.size() == 10)
            return Colour::FromBytes(HexByte(text, 4), HexByte(text, 6), HexByte(text, 8), HexByte(text, 2));
        // Other lengths give black, whereas an unknown name gives white.
        return ColourBlack;
    }
    return FindNamedColour(text).value_or(ColourWhite);
}

AsciiString ColourToString(Colour colour)
{
    return Format("{0},{1},{2},{3}", colour.Red(), colour.Green(), colour.Blue(), colour.Alpha());
}

bool IsPropertyValue(UIPropertyType type, std::string_view text)
{
    switch (type)
    {
    case UIPropertyType::Bool: return IsBool(text);
    case UIPropertyType::String: return true;
    case UIPropertyType::Vector3:
    case UIPropertyType::Rotation: return IsVector(text, 3);
    case UIPropertyType::Vector2: return IsVector(text, 2);
    case UIPropertyType::Float: return IsVector(text, 1);
    case UIPropertyType::Int: return IsWholeNumber(text);
    // IsWholeNumber accepts a minus sign, so unsigned values need this extra check.
    case UIPropertyType::Uint: return IsWholeNumber(text) && text.find('-') == text.npos;
    case UIPropertyType::Colour: return IsColour(text);
    case UIPropertyType::Vector4: return IsVector(text, 4);
    case UIPropertyType::Invalid: break;
    }
    return false;
}

AsciiString PropertyValueToString(bool value) { return value ? "True" : "False"; }
AsciiString PropertyValueToString(const AsciiString& value) { return value; }
AsciiString PropertyValueToString(const Vector3& value) { return WriteVector(value, 3); }
AsciiString PropertyValueToString(const Vector2& value) { return WriteVector(value, 2); }
AsciiString PropertyValueToString(float value) { return FormatFloat(value); }
AsciiString PropertyValueToString(const Rotation& value) { return WriteVector(value, 3); }
AsciiString PropertyValueToString(int32_t value) { return AsciiString().AppendInt(value); }
AsciiString PropertyValueToString(Colour value) { return ColourToString(value); }
AsciiString PropertyValueToString(const Vector4& value) { return WriteVector(value, 4); }
AsciiString PropertyValueToString(uint32_t value) { return AsciiString().AppendUnsigned(value); }

// The header only declares the template, so a type without a specialization here fails to link.
template <>
bool PropertyValueFromString(std::string_view text)
{
    return StringToBool(text);
}
template <>
AsciiString PropertyValueFromString(std::string_view text)
{
    return text;
}
template <>
Vector3 PropertyValueFromString(std::string_view text)
{
    return ReadVector<Vector3>(text, 3);
}
template <>
Vector2 PropertyValueFromString(std::string_view text)
{
    return ReadVector<Vector2>(text, 2);
}
template <>
float PropertyValueFromString(std::string_view text)
{
    float value = 0;
    TakeNumber(text, value);
    return value;
}
template <>
Rotation PropertyValueFromString(std::string_view text)
{
    return ReadVector<Vector3>(text, 3);
}
template <>
int32_t PropertyValueFromString(std::string_view text)
{
    return StringToInt(text);
}
template <>
Colour PropertyValueFromString(std::string_view text)
{
    return StringToColour(text);
}
template <>
Vector4 PropertyValueFromString(std::string_view text)
{
    return ReadVector<Vector4>(text, 4);
}
template <>
uint32_t PropertyValueFromString(std::string_view text)
{
    return uint32_t(StringToInt(text));
}
}
