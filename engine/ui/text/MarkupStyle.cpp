/*
 * Turns a text with tags into plain text and a style for each character. Parse walks through the
 * text with a stack of open tags. ParseTag lays a tag's changes over the style around it, and
 * ParseStyleTag works out those changes once for each different tag and keeps them in parsedTags.
 * Characters refer to their style by index, and index 0 is the text's own style.
 */
#include "engine/ui/text/MarkupStyle.h"

#include "engine/core/Path.h"
#include "engine/core/Utf8.h"
#include "engine/ui/text/FontSystem.h"

#include <algorithm>
#include <cstdlib>

namespace Tavrel
{
namespace
{
constexpr int LargestSize = 1000;

// Reads one number and moves `position` behind the next comma, or to the end, where further reads
// give 0: "255,0" has a blue of 0.
uint8_t ReadByte(const std::string& text, size_t& position)
{
    const auto number = uint8_t(std::strtol(text.c_str() + std::min(position, text.size()), nullptr, 10));
    const size_t comma = text.find(',', position);
    position = comma == text.npos ? text.size() : comma + 1;
    return number;
}
}

MarkupMode ParseMarkupMode(const AsciiString& word)
{
    return word == "Colourise"       ? MarkupMode::Colourise
           : word == "StripTagsOnly" ? MarkupMode::StripTagsOnly
                                     : MarkupMode::None;
}

int MarkupStyle::ApplyToSize(int textSize) const
{
    constexpr int Smallest = 6;

    const int own = this->size.value_or(textSize);
    // With 20 percent, a size of 24 becomes 28.8 and is cut to 28. Without a percentage the size
    // isn't clamped here.
    return sizePercent == 0 ? own : std::clamp(int(float(sizePercent + 100) / 100 * float(own)), Smallest, LargestSize);
}

void MarkupStyleMap::Rearrange(std::span<const int> sources, size_t from, size_t to)
{
    if (IsEmpty())
        return;
    // The table can end before the line does, and each place of the line needs an entry before
    // styles can be moved around in it.
    styleOf.resize(std::max(styleOf.size(), to));
    const std::vector<uint16_t> former = styleOf;
    for (size_t i = from; i < to; ++i)
        styleOf[i] = former[size_t(sources[i])];
}

std::u32string MarkupStyleMap::Parse(std::u32string_view text, MarkupMode mode, const Font* font)
{
    styles.resize(1);
    styleOf.clear();
    std::u32string plain;
    std::vector<uint16_t> open = {0}; // styles of all open tags
    int depth = 0;
    size_t tagStart = 0;
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char32_t character = text[i];
        if (character == '<')
        {
            if (depth++ == 0)
                tagStart = i + 1;
        }
        else if (character == '>' && depth > 0)
        {
            if (--depth > 0)
                continue;
            const std::string tag = ToUtf8(text.substr(tagStart, i - tagStart));
            // Closes the last tag whatever name follows the slash. Entry 0 stays, so an extra
            // "</>" changes nothing.
            if (tag.starts_with('/'))
                open.resize(std::max<size_t>(open.size() - 1, 1));
            else if (!tag.empty() && font && styles.size() < UINT16_MAX)
            {
                styles.push_back(ParseTag(tag, styles[open.back()], mode, *font));
                open.push_back(uint16_t(styles.size() - 1));
            }
        }
        else if (depth == 0)
        {
            if (open.back() != 0)
            {
                // Fills the gap since the last styled character with 0: "a<b>c</>d" gives {0, 1}.
                // Without styled characters the table stays empty.
                styleOf.resize(plain.size() + 1);
                styleOf.back() = open.back();
            }
            plain += character;
        }
    }
    return plain;
}

MarkupStyle MarkupStyleMap::ParseTag(const std::string& tag, const MarkupStyle& outer, MarkupMode mode,
                                     const Font& font)
{
    MarkupStyle style = outer;
    if (tag.find(',') != tag.npos)
    {
        size_t position = 0;
        // Read one after the other, as C++ doesn't fix the order in which arguments are evaluated.
        const uint8_t red = ReadByte(tag, position);
        const uint8_t green = ReadByte(tag, position);
        style.colour = Colour::FromBytes(red, green, ReadByte(tag, position));
        return style;
    }

    const AsciiString name = AsciiString(tag).Trim().ToLower();
    if (mode == MarkupMode::Colourise)
        if (const MarkupStyle* named = FontSystem::GetInstance().FindNamedStyle(name))
            return *named;

    const MarkupStyle& own = ParseStyleTag(name, font);
    if (own.font)
        style.font = own.font;
    if (own.size)
        style.size = own.size;
    // Nested percentages are added, not multiplied: "<+20>" inside "<+20>" gives 40, not 44.
    style.sizePercent = std::clamp(style.sizePercent + own.sizePercent, -LargestSize, LargestSize);
    return style;
}

const MarkupStyle& MarkupStyleMap::ParseStyleTag(const AsciiString& tag, const Font& font)
{
    const auto [known, isNew] = parsedTags.try_emplace(tag);
    MarkupStyle& style = known->second;
    if (!isNew)
        return style;
    const auto load = [&](const AsciiString& path)
    { style.font = FontSystem::GetInstance().GetFont(path, font.GetFamily().name); };
    if (tag.EndsWith("ttf") || tag.EndsWith("otf"))
    {
        load(tag);
        return style;
    }

    AsciiString ending;
    // The letters are added in this order, so "<ub>" and "<bu>" both look for a file ending in
    // "_bu.ttf".
    for (const char letter : {'b', 'i', 'u'})
        if (tag.IndexOf(letter) >= 0)
            ending += letter;
    if (!ending.IsEmpty())
        load(font.GetPath().Substring(0, PathGetElements(font.GetPath()).extension) + "_" + ending + ".ttf");
    const auto number = int(std::clamp<long>(std::strtol(tag.CString(), nullptr, 0), -LargestSize, LargestSize));
    if (tag.GetLength() >= 2 && (tag[0] == '+' || tag[0] == '-'))
        style.sizePercent = number;
    else if (number > 0)
        style.size = number;
    return style;
}
}
