#pragma once

#include <atomic>
#include <compare>
#include <cstdint>
#include <cstring>
#include <functional>
#include <iosfwd>
#include <string_view>

namespace Tavrel
{
// The engine's string of 8-bit characters: names, paths, keys and messages. Always NUL-terminated; texts of up to 23
// characters cost no allocation. The case-insensitive hash is computed on first use and kept.
class AsciiString
{
public:
    enum class Align
    {
        Left,
        Right
    };

    AsciiString() { small[0] = '\0'; }
    AsciiString(const char* text) : AsciiString(text ? std::string_view(text) : std::string_view()) {}
    AsciiString(std::string_view text);
    AsciiString(const char* text, size_t length) : AsciiString(text ? std::string_view(text, length) : "") {}
    AsciiString(const AsciiString& other);
    AsciiString(AsciiString&& other) noexcept;
    ~AsciiString() { Release(); }

    AsciiString& operator=(const AsciiString& other);
    AsciiString& operator=(AsciiString&& other) noexcept;
    AsciiString& operator=(std::string_view text);
    AsciiString& operator=(const char* text) { return *this = text ? std::string_view(text) : std::string_view(); }

    static const AsciiString& Empty();

    // The text
    const char* CString() const { return IsSmall() ? small : heap.block; }
    char* GetBuffer(); // for writing in place; resets the hash
    size_t GetLength() const { return length; }
    bool IsEmpty() const { return length == 0; }
    std::string_view View() const { return {CString(), length}; }
    operator std::string_view() const { return View(); }
    char operator[](size_t index) const { return CString()[index]; }

    // Changing it
    void Clear() { SetLength(0); }
    void SetLength(size_t newLength); // keeps the old text; the caller writes the new characters
    void Reserve(size_t characters);
    AsciiString& Append(std::string_view text);
    AsciiString& Append(const char* text) { return text ? Append(std::string_view(text)) : *this; }
    AsciiString& AppendChar(char c);
    AsciiString& AppendInt(int32_t value);
    AsciiString& AppendUnsigned(uint32_t value);
    AsciiString& AppendFloat(float value); // six decimals
    AsciiString& AppendBool(bool value);   // "true" or "false"
    AsciiString& operator+=(std::string_view text) { return Append(text); }
    AsciiString& operator+=(char c) { return AppendChar(c); }

    // Comparing: by length, then hash, then text, so it isn't alphabetical. Sorted files rely on this order.
    uint32_t GetHash() const // HashName of the text up to the first NUL
    {
        const uint32_t cached = std::atomic_ref(hash).load(std::memory_order_relaxed);
        return cached != 0 || length == 0 ? cached : ComputeHash();
    }
    int Compare(const AsciiString& other) const
    {
        if (length != other.length)
            return length < other.length ? -1 : 1;
        const uint32_t mine = GetHash();
        const uint32_t others = other.GetHash();
        return mine == others ? std::memcmp(CString(), other.CString(), length) : mine < others ? -1 : 1;
    }
    int CompareNoCase(const AsciiString& other) const;
    bool Equals(const AsciiString& other) const;
    bool EqualsNoCase(const AsciiString& other) const;
    bool EqualsNoCase(std::string_view text) const;
    bool StartsWith(std::string_view text) const { return View().starts_with(text); }
    bool EndsWith(std::string_view text) const { return View().ends_with(text); }
    bool StartsWithNoCase(std::string_view text) const;
    bool EndsWithNoCase(std::string_view text) const;

    // Searching and copying; an index is -1 if nothing was found
    int IndexOf(char c) const;
    int LastIndexOf(char c) const;
    AsciiString Substring(size_t start, size_t end = SIZE_MAX) const;
    AsciiString ToLower() const;
    AsciiString ReplaceChar(char from, char to) const;
    AsciiString Trim() const;                         // removes tabs, line ends and spaces from both ends
    AsciiString Pad(size_t width, Align align) const; // exactly this wide: filled with spaces, or cut
    int32_t ToInt() const;                            // decimal, 0x hexadecimal or 0 octal; 0 if it isn't a number
    float ToFloat() const;                            // 0 if it isn't a number

    friend bool operator==(const AsciiString& a, const AsciiString& b) { return a.Equals(b); }
    friend bool operator==(const AsciiString& a, const char* b) { return a.View() == (b ? b : ""); }
    friend bool operator==(const AsciiString& a, std::string_view b) { return a.View() == b; }
    friend std::strong_ordering operator<=>(const AsciiString& a, const AsciiString& b) { return a.Compare(b) <=> 0; }

private:
    static constexpr size_t SmallCapacity = 23;
    struct HeapText
    {
        char* block;
        uint32_t capacity; // in characters
    };

    bool IsSmall() const { return !isOnHeap; }
    char* Data() { return IsSmall() ? small : heap.block; }
    void Release();
    uint32_t ComputeHash() const;
    void Grow(size_t characters);

    uint32_t length : 31 = 0;
    uint32_t isOnHeap : 1 = 0;
    mutable uint32_t hash = 0; // 0: not computed yet
    union
    {
        char small[SmallCapacity + 1];
        HeapText heap;
    };
};

AsciiString operator+(const AsciiString& a, std::string_view b);
std::ostream& operator<<(std::ostream& stream, const AsciiString& text);

// Only affects ASCII letters, regardless of the locale.
constexpr char ToLowerAscii(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }
bool EqualsNoCase(std::string_view a, std::string_view b);
}

template <>
struct std::hash<Tavrel::AsciiString>
{
    size_t operator()(const Tavrel::AsciiString& text) const noexcept { return text.GetHash(); }
};
