/*
 * Stores short text inside the object and longer text in a malloc block, with isOnHeap telling
 * which union member is in use. Appending text or assigning a view goes through SetLength, which
 * makes room, writes the closing NUL and drops the cached hash. Code that overwrites characters
 * without changing the length must reset the hash itself, unless only their case changes.
 * Comparing two strings checks length and hash before the text, so a stale hash would make equal
 * names differ.
 */
#include "engine/core/AsciiString.h"

#include "engine/core/Hash.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <ostream>

namespace Tavrel
{
namespace
{
constexpr std::string_view WhiteSpace = "\t\n\r ";
}

AsciiString::AsciiString(std::string_view text) : AsciiString()
{
    if (text.empty())
        return;
    SetLength(text.size());
    std::memcpy(Data(), text.data(), text.size());
}

AsciiString::AsciiString(const AsciiString& other) : AsciiString(other.View())
{
    hash = std::atomic_ref(other.hash).load(std::memory_order_relaxed);
}

AsciiString::AsciiString(AsciiString&& other) noexcept
    : length(other.length), isOnHeap(other.isOnHeap), hash(other.hash)
{
    // These 24 bytes also cover HeapText, so this moves either form. The source must then become a
    // small empty string, or both destructors would free the same block.
    std::memcpy(small, other.small, sizeof small);
    other.length = other.isOnHeap = other.hash = 0;
    other.small[0] = '\0';
}

AsciiString& AsciiString::operator=(const AsciiString& other)
{
    if (this == &other)
        return *this;
    *this = other.View();
    hash = std::atomic_ref(other.hash).load(std::memory_order_relaxed);
    return *this;
}

AsciiString& AsciiString::operator=(AsciiString&& other) noexcept
{
    if (this == &other)
        return *this;
    Release();
    new (this) AsciiString(std::move(other));
    return *this;
}

AsciiString& AsciiString::operator=(std::string_view text)
{
    // The text may be part of this string.
    const char* old = CString();
    if (text.data() >= old && text.data() <= old + length)
    {
        // Moves before SetLength, whose closing NUL could overwrite the source: when "abcd" is
        // assigned its own "cd", the NUL lands on the 'c'.
        std::memmove(Data(), text.data(), text.size());
        SetLength(text.size());
        hash = 0;
        return *this;
    }
    SetLength(text.size());
    if (!text.empty())
        std::memcpy(Data(), text.data(), text.size());
    // SetLength keeps the hash if the length stays the same, as from "abc" to "xyz".
    hash = 0;
    return *this;
}

const AsciiString& AsciiString::Empty()
{
    static const AsciiString* const empty = new AsciiString; // never destroyed: other static objects may still use it
    return *empty;
}

void AsciiString::Release()
{
    if (!IsSmall())
        std::free(heap.block);
}

char* AsciiString::GetBuffer()
{
    // Only covers writes made before the next GetHash; a pointer kept longer needs another call.
    hash = 0;
    return Data();
}

void AsciiString::Grow(size_t characters)
{
    // Growing by half keeps repeated appends cheap: adding one character to 23 asks for 24 but
    // gets 34, plus the NUL.
    const size_t newCapacity = std::max(characters, length + size_t(length) / 2);
    char* block = static_cast<char*>(std::malloc(newCapacity + 1));
    // heap shares its bytes with small, so the text must be copied out before heap is assigned.
    std::memcpy(block, CString(), length + 1);
    Release();
    heap = {block, uint32_t(newCapacity)};
    isOnHeap = 1;
}

void AsciiString::Reserve(size_t characters)
{
    if (characters > (IsSmall() ? SmallCapacity : heap.capacity))
        Grow(characters);
}

void AsciiString::SetLength(size_t newLength)
{
    if (newLength == length)
        return;
    hash = 0;
    // Must come before length changes, because Grow copies length + 1 characters.
    Reserve(newLength);
    length = uint32_t(newLength) & INT32_MAX;
    Data()[newLength] = '\0';
}

AsciiString& AsciiString::Append(std::string_view text)
{
    if (text.empty())
        return *this;
    const size_t oldLength = length;
    const char* old = CString();
    const bool isOwnText = text.data() >= old && text.data() <= old + length;
    // SetLength may move the text, so a view into this string is remembered as an offset and found
    // again afterwards.
    const size_t offset = size_t(text.data() - old);
    SetLength(oldLength + text.size());
    std::memcpy(Data() + oldLength, isOwnText ? Data() + offset : text.data(), text.size());
    return *this;
}

AsciiString& AsciiString::AppendChar(char c)
{
    SetLength(length + size_t(1));
    Data()[length - 1] = c;
    return *this;
}

AsciiString& AsciiString::AppendInt(int32_t value)
{
    char digits[16];
    return Append(std::string_view(digits, std::to_chars(digits, std::end(digits), value).ptr));
}

AsciiString& AsciiString::AppendUnsigned(uint32_t value)
{
    char digits[16];
    return Append(std::string_view(digits, std::to_chars(digits, std::end(digits), value).ptr));
}

AsciiString& AsciiString::AppendFloat(float value)
{
    // Enough for the largest float: sign, 39 digits, point and six decimals make 47 characters.
    char digits[64];
    const auto end = std::to_chars(digits, std::end(digits), double(value), std::chars_format::fixed, 6).ptr;
    return Append(std::string_view(digits, end));
}

AsciiString& AsciiString::AppendBool(bool value) { return Append(value ? "true" : "false"); }

uint32_t AsciiString::ComputeHash() const
{
    const uint32_t value = HashName(CString());
    std::atomic_ref(hash).store(value, std::memory_order_relaxed); // several threads may read the same name
    return value;
}

int AsciiString::CompareNoCase(const AsciiString& other) const
{
    if (length != other.length)
        return length < other.length ? -1 : 1;
    const uint32_t mine = GetHash();
    const uint32_t others = other.GetHash();
    if (mine != others)
        return mine < others ? -1 : 1;
    // Only reached if the hashes agree. It stops at a NUL, where hashing stops too.
    for (size_t i = 0; i < length && (*this)[i] != '\0'; ++i)
    {
        const auto a = static_cast<unsigned char>(ToLowerAscii((*this)[i]));
        const auto b = static_cast<unsigned char>(ToLowerAscii(other[i]));
        if (a != b)
            return a < b ? -1 : 1;
    }
    return 0;
}

bool AsciiString::Equals(const AsciiString& other) const
{
    // The hash ignores case, so "Door" and "door" get as far as memcmp, which tells them apart.
    return length == other.length && GetHash() == other.GetHash() &&
           std::memcmp(CString(), other.CString(), length) == 0;
}

bool AsciiString::EqualsNoCase(const AsciiString& other) const
{
    return length == other.length && GetHash() == other.GetHash() && Tavrel::EqualsNoCase(View(), other.View());
}

bool AsciiString::EqualsNoCase(std::string_view text) const { return Tavrel::EqualsNoCase(View(), text); }

bool AsciiString::StartsWithNoCase(std::string_view text) const
{
    return length >= text.size() && Tavrel::EqualsNoCase(View().substr(0, text.size()), text);
}

bool AsciiString::EndsWithNoCase(std::string_view text) const
{
    // The length check comes first, as the subtraction would wrap for a longer text.
    return length >= text.size() && Tavrel::EqualsNoCase(View().substr(length - text.size()), text);
}

int AsciiString::IndexOf(char c) const
{
    const size_t index = std::string_view(CString()).find(c);
    return index == std::string_view::npos ? -1 : int(index);
}

int AsciiString::LastIndexOf(char c) const
{
    const size_t index = View().rfind(c);
    return index == std::string_view::npos ? -1 : int(index);
}

AsciiString AsciiString::Substring(size_t start, size_t end) const
{
    end = std::min<size_t>(end, length);
    return start < end ? AsciiString(View().substr(start, end - start)) : AsciiString();
}

AsciiString AsciiString::ToLower() const
{
    AsciiString copy = *this;
    // Data rather than GetBuffer: the copied hash ignores case and stays valid.
    std::transform(copy.Data(), copy.Data() + length, copy.Data(), ToLowerAscii);
    return copy;
}

AsciiString AsciiString::ReplaceChar(char from, char to) const
{
    AsciiString copy = *this;
    std::replace(copy.GetBuffer(), copy.GetBuffer() + length, from, to);
    return copy;
}

AsciiString AsciiString::Trim() const
{
    const size_t first = View().find_first_not_of(WhiteSpace);
    // Substring's end is exclusive, hence the + 1: "  ab " has its last letter at 3 and is cut
    // from 2 to 4.
    return first == std::string_view::npos ? AsciiString() : Substring(first, View().find_last_not_of(WhiteSpace) + 1);
}

AsciiString AsciiString::Pad(size_t width, Align align) const
{
    AsciiString padded;
    padded.SetLength(width);
    std::fill_n(padded.Data(), width, ' ');
    const size_t count = std::min<size_t>(width, length);
    // Right alignment keeps the end of a text that is too long: "12345" at width 3 becomes "345",
    // while Left gives "123".
    if (align == Align::Right)
        std::memcpy(padded.Data() + width - count, CString() + length - count, count);
    else
        std::memcpy(padded.Data(), CString(), count);
    return padded;
}

int32_t AsciiString::ToInt() const { return int32_t(std::strtol(CString(), nullptr, 0)); }

float AsciiString::ToFloat() const
{
    // from_chars accepts neither leading white space nor a plus sign, so both are skipped. White
    // space alone leaves an empty view.
    const std::string_view text = View().substr(std::min(View().find_first_not_of(WhiteSpace), View().size()));
    float value = 0;
    // On failure, including a number out of range, value stays 0.
    std::from_chars(text.data() + text.starts_with('+'), text.data() + text.size(), value);
    return value;
}

AsciiString operator+(const AsciiString& a, std::string_view b)
{
    AsciiString sum;
    sum.Reserve(a.GetLength() + b.size());
    return sum.Append(a.View()).Append(b);
}

std::ostream& operator<<(std::ostream& stream, const AsciiString& text) { return stream << text.View(); }

bool EqualsNoCase(std::string_view a, std::string_view b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return ToLowerAscii(x) == ToLowerAscii(y); });
}
}
