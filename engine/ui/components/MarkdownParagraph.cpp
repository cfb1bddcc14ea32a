/*
 * Turns markdown into paragraphs, one for each line. Parse gives every line a fresh LineReader,
 * whose Read takes characters off the shared view and appends them to the output before the small
 * state machines for bold, links, images and entities see them. These remember positions in the
 * output and swap finished markup for tags through Replace, which keeps the positions valid.
 * Finish then picks the kind from what was counted on the way.
 */
#include "engine/ui/components/MarkdownParagraph.h"

#include <utility>

namespace Tavrel
{
namespace
{
constexpr size_t None = std::string::npos;

// Reads one line. Marks are positions in the output, and move when markup is replaced with a tag.
class LineReader
{
public:
    MarkdownParagraph Read(std::string_view& rest);

private:
    void ReadPlain(char c, char next);
    void ReadStar();
    void ReadEntity(char c);
    void ReadLink(char c);
    void ReadImage(char c);
    void CountMarkers(char c, char next);
    void MarkContent();
    void Replace(size_t place, size_t count, std::string_view with);
    MarkdownParagraph Finish();

    std::string text;
    size_t content = None; // start of the line's words

    int stars = 0; // 2: a bold word has started; 3: it may end
    size_t bold = None;
    size_t entity = None;

    enum class Link
    {
        None,
        Text,
        TextClosed,
        Target,
        Reference
    };
    Link link = Link::None;
    size_t linkStart = None;
    size_t linkEnd = None;

    enum class Image
    {
        None,
        Armed,
        Text,
        TextClosed,
        Reference,
        Complete
    };
    Image image = Image::None;

    int headingMarks = 0;
    int markers = 0; // at the end of the line; three or more make a rule
    bool isBullet = false;
};

MarkdownParagraph LineReader::Read(std::string_view& rest)
{
    bool isEscaped = false;
    // A complete image ends the paragraph at once, and whatever follows on the line is read as the
    // next one.
    while (!rest.empty() && image != Image::Complete)
    {
        const char c = rest.front();
        rest.remove_prefix(1);
        if (c == '\n')
            break;
        if (c == '\r')
            continue;
        if (c == '\\' && !isEscaped)
        {
            isEscaped = true;
            continue;
        }
        text += c;
        // An escaped character is kept as a word character and never reaches the markup handling.
        if (std::exchange(isEscaped, false))
            MarkContent();
        else
            ReadPlain(c, rest.empty() ? '\0' : rest.front());
    }
    return Finish();
}

void LineReader::ReadPlain(char c, char next)
{
    if (std::string_view(" #*-").find(c) == None)
        MarkContent();
    headingMarks += c == '#';
    // For "**a**" the count goes 1, 2, stays at 2 during the word, then 3 and 4. A star without a
    // second one beside it falls back from 1 or 3 to 0. This comes before CountMarkers and
    // ReadStar, which both use the new count.
    if (c == '*')
        ++stars;
    else if (stars == 1 || stars == 3)
        stars = 0;
    CountMarkers(c, next);
    if (c == '*')
        ReadStar();
    ReadImage(c);
    ReadLink(c);
    ReadEntity(c);
}

void LineReader::MarkContent()
{
    if (content == None)
        content = text.size() - 1;
}

void LineReader::Replace(size_t place, size_t count, std::string_view with)
{
    text.replace(place, count, with);
    // A mark at the place itself stays, so it points to the start of the new text. When the text
    // gets shorter the unsigned difference wraps around, but the sum is still right: "&amp;" to
    // "&" moves later marks back by 4.
    for (size_t* mark : {&content, &bold, &entity, &linkStart, &linkEnd})
        if (*mark != None && *mark > place)
            *mark += with.size() - count;
}

void LineReader::ReadStar()
{
    if (stars == 2)
        bold = text.size();
    if (stars < 4)
        return;
    stars = 0;
    const size_t start = bold - 2;
    // Without this, a heading or bullet that starts with a bold word would lose its opening tag
    // when Finish cuts the text at the content.
    if (content >= bold) // the tag belongs to the words
        content = start;
    // The closing stars are replaced first, as this leaves the start position unchanged.
    Replace(text.size() - 2, 2, "</colour_markdown_bold_tag>");
    Replace(start, 2, "<colour_markdown_bold_tag>");
}

void LineReader::ReadEntity(char c)
{
    if (c == '&')
        entity = text.size() - 1;
    else if (c == ' ')
        entity = None;
    else if (c == ';' && entity != None)
    {
        // The mark is cleared before replacing, so the new "&" doesn't begin another entity:
        // "&amp;nbsp;" becomes "&nbsp;" and stays that way.
        const size_t start = std::exchange(entity, None);
        const std::string_view name = std::string_view(text).substr(start);
        if (name == "&amp;")
            Replace(start, name.size(), "&");
        else if (name == "&nbsp;")
            Replace(start, name.size(), " ");
    }
}

void LineReader::ReadLink(char c)
{
    const size_t place = text.size() - 1;
    switch (link)
    {
    case Link::None:
        if (c == '[')
        {
            link = Link::Text;
            linkStart = place;
        }
        return;
    case Link::Text:
        if (c == ']')
        {
            link = Link::TextClosed;
            linkEnd = place;
        }
        return;
    // The second bracket must follow directly; after anything else the first pair remains ordinary
    // text.
    case Link::TextClosed: link = c == '(' ? Link::Target : c == '[' ? Link::Reference : Link::None; return;
    case Link::Target:
    case Link::Reference:
        if (c != (link == Link::Target ? ')' : ']'))
            return;
        link = Link::None;
        // Only the brackets around the words become tags. For "[a](b)" the "(b)" stays in the text
        // behind the closing tag.
        Replace(linkEnd, 1, "</colour_markdown_link_tag>");
        Replace(linkStart, 1, "<colour_markdown_link_tag>");
    }
}

// Only images by reference are recognised: "![text][name]".
void LineReader::ReadImage(char c)
{
    if (c == '!' && image == Image::None)
        image = Image::Armed;
    else if (c == '[' && image == Image::Armed)
        image = Image::Text;
    else if (c == ']' && image == Image::Text)
        image = Image::TextClosed;
    else if (c == '[' && image == Image::TextClosed)
        image = Image::Reference;
    else if (c == ']' && image == Image::Reference)
        image = Image::Complete;
}

void LineReader::CountMarkers(char c, char next)
{
    if (c == '*')
        ++markers;
    else if (c != ' ')
        markers = c == '-';
    // The star is already counted in stars here, so the second one of "** " doesn't make a bullet.
    isBullet |= (c == '*' || c == '-') && stars < 2 && next == ' ';
}

MarkdownParagraph LineReader::Finish()
{
    using Kind = MarkdownParagraph::Kind;
    constexpr int LastHeading = 4;
    constexpr int RuleMarkers = 3;

    if (image == Image::Complete)
        return {Kind::Image, text};
    // "## Title" has two marks and gives Kind(1), Heading2, with the text "Title". This relies on
    // the headings being the first values of Kind. With more than four marks the line is plain
    // text, but still without its marks.
    if (headingMarks > 0)
        return {headingMarks <= LastHeading ? Kind(headingMarks - 1) : Kind::Text,
                content == None ? text : text.substr(content)};
    if (markers >= RuleMarkers)
        return {Kind::Rule, text};
    if (isBullet)
        return {Kind::Bullet, "- " + (content == None ? std::string() : text.substr(content))};
    return {Kind::Text, text};
}
}

std::vector<MarkdownParagraph> MarkdownParagraph::Parse(std::string_view text)
{
    std::vector<MarkdownParagraph> paragraphs;
    // Reading before testing gives one empty paragraph for an empty text. A line break at the very
    // end adds none.
    do
        paragraphs.push_back(LineReader().Read(text));
    while (!text.empty());
    return paragraphs;
}
}
