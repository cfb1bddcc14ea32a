#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tavrel
{
// A line of a markdown text, ready to be shown. Bold words are tagged with "colour_markdown_bold_tag", links with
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

    static std::vector<MarkdownParagraph> Parse(std::string_view text); // returns at least one
};
}
