/*
 * Converts docks and anchors to and from text. A dock's name is found by its position in a table,
 * while anchors are pairs of name and flag that can be combined.
 */
#include "engine/ui/components/UIDock.h"

#include <algorithm>
#include <cctype>

namespace Tavrel
{
namespace
{
// The index is the value of UIDock, so the order must match the enum from None on, and a new value
// needs its name at the same position. Invalid has no entry.
constexpr const char* DockNames[] = {"None",
                                     "Top",
                                     "Left",
                                     "Right",
                                     "Bottom",
                                     "TopLeft",
                                     "TopRight",
                                     "BottomLeft",
                                     "BottomRight",
                                     "Fill",
                                     "FillKeepAspect",
                                     "DistributeH",
                                     "DistributeHReverse",
                                     "DistributeV",
                                     "DistributeVReverse"};

struct AnchorName
{
    const char* name;
    uint32_t flag;
};
constexpr AnchorName AnchorNames[] = {{"Top", AnchorFlags::Top},
                                      {"Left", AnchorFlags::Left},
                                      {"Right", AnchorFlags::Right},
                                      {"Bottom", AnchorFlags::Bottom}};

// isalnum needs a value in the unsigned char range. The second test keeps out bytes above 127
// whatever the locale says.
bool IsWordCharacter(char c) { return std::isalnum(static_cast<unsigned char>(c)) && static_cast<signed char>(c) > 0; }
bool IsSeparator(char c) { return c == ',' || c == ' ' || c == '\t'; }
}

UIDock ParseDock(const AsciiString& name)
{
    const auto found = std::find(std::begin(DockNames), std::end(DockNames), name.View());
    return found == std::end(DockNames) ? UIDock::Invalid : UIDock(found - std::begin(DockNames));
}

const char* DockToText(UIDock dock)
{
    // Invalid turns into a huge size_t, so one comparison covers both ends of the range.
    return size_t(dock) < std::size(DockNames) ? DockNames[size_t(dock)] : "Invalid";
}

// Unknown words are ignored, and after a word everything up to the next comma is skipped: "Top
// Left, Right" gives Top and Right, which is 6.
uint32_t AnchorFlags::Parse(std::string_view text)
{
    uint32_t flags = None;
    size_t i = 0;
    while (i < text.size())
    {
        const size_t start = i;
        while (i < text.size() && IsWordCharacter(text[i]))
            ++i;
        const std::string_view word = text.substr(start, i - start);
        for (const AnchorName& anchor : AnchorNames)
            if (EqualsNoCase(word, anchor.name))
                flags |= anchor.flag;

        // Only commas separate words.
        bool isAfterWord = !word.empty();
        while (i < text.size() && (IsSeparator(text[i]) || (isAfterWord && IsWordCharacter(text[i]))))
            if (text[i++] == ',')
                isAfterWord = false;
        // Any other character, such as ';', ends the parsing with the flags found so far. Without
        // this the loop would stay at that character forever.
        if (i < text.size() && !IsWordCharacter(text[i]))
            break;
    }
    return flags;
}

AsciiString AnchorFlags::ToText(uint32_t flags)
{
    AsciiString text;
    // The names come in the table's order, not by flag value: 5 becomes "Top, Left".
    for (const AnchorName& anchor : AnchorNames)
        if (flags & anchor.flag)
            text.Append(text.IsEmpty() ? "" : ", ").Append(anchor.name);
    return text.IsEmpty() ? "None" : text;
}
}
