#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tavrel
{
// A line of a markdown text, ready to be shown: bold words and links are in the tags "colour_markdown_bold_tag" and
// "colour_markdown_link_tag".
struct MarkdownParagraph
{
    enum class Kind
    {
        Heading1,
        Heading2,
        Heading3,
        Heading4,
        Text,
        Bullet,
        Rule,
        Image // not shown
    };

    Kind kind = Kind::Text;
    std::string text;

    static std::vector<MarkdownParagraph> Parse(std::string_view text); // one at least
};
}
