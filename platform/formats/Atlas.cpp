/*
 * Converts an atlas from and to its text. Read goes through the lines with a TextReader, which
 * keeps the first error and then returns only empty words and zeros, so one check at the end of
 * each line is enough. A part belongs to the last page before it, and Write therefore puts each
 * page's parts right after it.
 */
#include "platform/formats/Atlas.h"

#include "platform/formats/TextReader.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Formats
{

namespace
{

void AppendNumber(std::string& text, float value)
{
    std::array<char, 32> digits;
    text += ' ';
    // Without a format, to_chars writes the shortest digits that give the same float again, so 1.6
    // stays "1.6".
    text.append(digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr);
}

}

std::optional<Atlas> Atlas::Read(std::string_view text, std::string& error)
{
    Atlas atlas;
    TextReader reader(text);
    while (reader.NextLine())
    {
        const std::string_view word = reader.Word();
        // This is the only successful way out. Text after it isn't read.
        if (word == "end")
            return atlas;
        if (word == "page")
        {
            Page page;
            page.image = reader.Word();
            const float width = reader.Number();
            const float height = reader.Number();
            // The range is checked before the conversion to int, which drops fractions: 512.5
            // becomes 512.
            if (width >= 1 && height >= 1 && width <= 0xFFFF && height <= 0xFFFF)
            {
                page.width = int(width);
                page.height = int(height);
            }
            else
                reader.Fail("a page needs a width and a height");
            atlas.pages.push_back(page);
        }
        else if (word == "part")
        {
            Part part;
            part.name = reader.Word();
            // Before the first page this is -1, which is refused below.
            part.page = int(atlas.pages.size()) - 1;
            for (float* value :
                 {&part.x, &part.y, &part.width, &part.height, &part.left, &part.top, &part.pixelsPerUnit})
                *value = reader.Number();
            if (part.page < 0)
                reader.Fail("a part needs a page before it");
            if (part.pixelsPerUnit <= 0)
                reader.Fail("a part needs more than 0 pixels a unit");
            atlas.parts.push_back(part);
        }
        else
            reader.Fail("expected page, part or end, found \"" + std::string(word) + '"');
        reader.ExpectLineEnd();
        if (reader.HasFailed())
            break;
    }
    // Without a failure, the loop can only have ended because the text did.
    error = reader.HasFailed() ? reader.GetError() : "the text ends before its last line, end";
    return std::nullopt;
}

std::string Atlas::Write() const
{
    std::string text;
    for (size_t page = 0; page < pages.size(); ++page)
    {
        text += "page " + pages[page].image;
        AppendNumber(text, float(pages[page].width));
        AppendNumber(text, float(pages[page].height));
        text += '\n';
        // Parts are regrouped by page, so their indices can change when the text is read again. A
        // part whose page doesn't exist is left out.
        for (const Part& part : parts)
        {
            if (part.page != int(page))
                continue;
            text += "part " + part.name;
            for (float value : {part.x, part.y, part.width, part.height, part.left, part.top, part.pixelsPerUnit})
                AppendNumber(text, value);
            text += '\n';
        }
    }
    return text + "end\n";
}

int Atlas::Find(std::string_view name) const
{
    // If names occur twice, the first part is found.
    const auto found = std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.name == name; });
    return found == parts.end() ? -1 : int(found - parts.begin());
}

}
