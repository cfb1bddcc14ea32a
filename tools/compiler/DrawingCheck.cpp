/*
 * Walks the XML tree of a drawing, compares it with lists of what the game renders and reports the
 * differences to the job. The ids of the whole tree are collected first, because a reference may
 * stand before its target. CheckElement then goes through attributes and children, and comes back
 * for each known child by way of CheckChild. Declarations in a style attribute are split up and
 * take the same path through CheckAttribute as plain attributes. The functions before the class
 * judge single names and values and don't touch the job.
 */
#include "tools/compiler/DrawingCheck.h"

#include "engine/core/Format.h"
#include "engine/render/svg/SvgText.h"

#include <tinyxml.h>

#include <algorithm>
#include <set>

namespace Tavrel::ContentCompiler
{
namespace
{
// The elements that the game reads, and the attributes without which each of them shows nothing
struct Element
{
    std::string_view name;
    std::vector<std::string_view> needed = {};
};
const Element Elements[] = {{"g"},
                            {"defs"},
                            {"use", {"xlink:href"}},
                            {"path", {"d"}},
                            {"rect", {"width", "height"}},
                            {"circle", {"r"}},
                            {"ellipse", {"rx", "ry"}},
                            {"line"},
                            {"polyline", {"points"}},
                            {"polygon", {"points"}},
                            {"linearGradient"},
                            {"radialGradient"},
                            {"stop"}};

// Data of drawing programs, such as "inkscape:label" and "-inkscape-stroke"
bool HasPrefix(std::string_view name) { return name.starts_with('-') || name.find(':') != name.npos; }

bool IsNote(std::string_view element) // for people
{
    return element == "title" || element == "desc" || element == "metadata" || HasPrefix(element);
}

// The attributes that the game reads, without those that a function below checks, and some that make no difference
constexpr std::string_view DrawnAttributes =
    " cx cy fill-opacity fill-rule fx fy gradientUnits height id offset points r rx ry spreadMethod stop-opacity "
    "stroke-linecap stroke-linejoin stroke-miterlimit stroke-width viewBox width x x1 x2 y y1 y2 "
    "clip-rule color color-rendering cursor enable-background image-rendering overflow pointer-events shape-rendering ";

// Attributes that drawing programs write, and the value of each that changes nothing
constexpr std::pair<std::string_view, std::string_view> UndrawnAttributes[] = {
    {"clip-path", "none"},      {"display", "inline"},     {"filter", "none"},       {"href", ""},
    {"marker-end", "none"},     {"marker-mid", "none"},    {"marker-start", "none"}, {"mask", "none"},
    {"opacity", "1"},           {"paint-order", "normal"}, {"stroke-opacity", "1"},  {"stroke-dasharray", "none"},
    {"stroke-dashoffset", "0"}, {"version", "1.1"},        {"visibility", "visible"}};

bool IsDrawnTransform(std::string_view value)
{
    // A value with "skew" anywhere in it is refused, whether or not the parser can read it.
    return value.find("skew") == std::string_view::npos && ParseTransformList(value);
}

bool IsPaint(std::string_view value)
{
    Colour colour;
    // A hex colour has 3 or 6 digits: "#fff" and "#12ab9f" pass, "#ffff" doesn't. The search
    // starts at 1 to leave out the '#'. A "url(#" value only has to begin like one here;
    // CheckAttribute looks for its id.
    if (value.starts_with('#'))
        return (value.size() == 4 || value.size() == 7) &&
               value.find_first_not_of("0123456789abcdefABCDEF", 1) == value.npos;
    return value == "none" || value.starts_with("url(#") || ParseColour(value, colour);
}

// Every command has as many numbers as it takes, or several times as many.
bool IsPath(std::string_view value)
{
    constexpr std::string_view Commands = "mlhvqcaz";
    // Shares its index with Commands: 'c' is at 5 and takes 6 numbers. Keep both in the same
    // order. Letters that aren't listed, such as 's' and 't', make the path fail.
    constexpr int NumbersOf[] = {2, 2, 1, 1, 4, 6, 7, 0};
    SvgTextReader reader(value);
    for (reader.SkipSeparators(); !reader.IsAtEnd();)
    {
        const size_t command = Commands.find(ToLowerAscii(reader.Take()));
        if (command == Commands.npos)
            return false;
        // The fourth and fifth values of an arc are flags of one digit, which may stand without a
        // separator. In "a5 5 0 01 10 10" the "01" has to be read as 0 and 1, giving seven values;
        // read as a number it would be one value, and the count would be wrong.
        const auto isFlag = [&](int place) { return Commands[command] == 'a' && (place % 7 == 3 || place % 7 == 4); };
        int count = 0;
        for (reader.SkipSeparators(); !reader.IsAtEnd() && Commands.find(ToLowerAscii(reader.Peek())) == Commands.npos;
             reader.SkipSeparators())
            if (!(isFlag(count++) ? reader.Accept('0') || reader.Accept('1') : reader.ReadNumber().has_value()))
                return false;
        const int taken = NumbersOf[command];
        // 'z' must have no numbers, and the others need at least one full set. "l 1 2 3 4" passes,
        // as 4 % 2 is 0, but "l 1 2 3" and a bare "l" fail.
        if (taken == 0 ? count != 0 : count == 0 || count % taken != 0)
            return false;
    }
    return true;
}

bool IsDrawn(std::string_view name, std::string_view value)
{
    if (name == "d")
        return IsPath(value);
    if (name == "transform" || name == "gradientTransform")
        return IsDrawnTransform(value);
    if (name == "fill" || name == "stroke" || name == "stop-color")
        return IsPaint(value);
    // The spaces around the name make it match whole words only, so that "r" isn't found inside
    // "rx"; this is why the list begins and ends with a space. The pairs are compared as text:
    // opacity="1" passes, opacity="1.0" is reported.
    return HasPrefix(name) || name == "xmlns" || DrawnAttributes.find(' ' + std::string(name) + ' ') != name.npos ||
           std::ranges::find(UndrawnAttributes, std::pair(name, value)) != std::end(UndrawnAttributes);
}

class DrawingCheck
{
public:
    DrawingCheck(Job& job, const std::string& path, const TiXmlElement& root) : job(job), path(path)
    {
        CollectIds(root);
    }

    void CheckElement(const TiXmlElement& element)
    {
        for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
            if (std::string_view(attribute->Name()) == "style")
                CheckStyle(element, attribute->Value());
            else
                CheckAttribute(element, attribute->Name(), attribute->Value());
        // A note is skipped with everything inside it, though CollectIds has taken its ids as
        // well.
        for (const TiXmlElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
            if (!IsNote(child->ValueStr()))
                CheckChild(*child);
    }

private:
    void CollectIds(const TiXmlElement& element)
    {
        if (const char* id = element.Attribute("id"))
            ids.insert(id);
        for (const TiXmlElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
            CollectIds(*child);
    }

    void CheckChild(const TiXmlElement& element)
    {
        const auto* known = std::find_if(std::begin(Elements), std::end(Elements),
                                         [&](const Element& entry) { return entry.name == element.ValueStr(); });
        // An unknown element gives one error, and nothing inside it is checked.
        if (known == std::end(Elements))
            return job.Error(path, element.Row(), Format("the game doesn't draw <{0}>", element.Value()).View());
        // These must be attributes of their own: a width that is set in the style attribute
        // doesn't count. An empty value is as bad as none, which matters for "d", since IsPath
        // accepts empty text.
        for (const std::string_view name : known->needed)
            if (const char* value = element.Attribute(std::string(name).c_str()); !value || !*value)
                job.Error(path, element.Row(), Format("this <{0}> has no \"{1}\"", element.Value(), name).View());
        CheckElement(element);
    }

    void CheckStyle(const TiXmlElement& element, std::string_view declarations)
    {
        for (SvgTextReader reader(declarations); !reader.IsAtEnd();)
        {
            // One declaration at a time: "fill: none; stroke: #fff" leads to two checks, fill with
            // "none" and stroke with "#fff".
            SvgTextReader declaration(reader.ReadUntil(';'));
            declaration.SkipBlanks();
            const std::string_view name = declaration.ReadName();
            declaration.SkipBlanks();
            declaration.Accept(':');
            declaration.SkipBlanks();
            if (!name.empty()) // there may be a line break after the last one
                CheckAttribute(element, name, declaration.Rest());
        }
    }

    void CheckAttribute(const TiXmlElement& element, std::string_view name, std::string_view value)
    {
        // Both forms of reference come down to the bare id: "#dot" and "url(#dot)" each give
        // "dot", because reading stops at the bracket or at the end.
        const std::string_view mark = name == "xlink:href" ? "#" : "url(#";
        if (value.starts_with(mark) && !ids.contains(SvgTextReader(value.substr(mark.size())).ReadUntil(')')))
            job.Error(path, element.Row(), Format("there is no id for {0}=\"{1}\"", name, value).View());
        if (!IsDrawn(name, value))
            job.Error(path, element.Row(),
                      Format("the game doesn't draw <{0}> with {1}=\"{2}\"", element.Value(), name, value).View());
    }

    Job& job;
    const std::string& path;
    // Views into the attribute values of the tree, so the tree must stay unchanged and outlive
    // this object.
    std::set<std::string_view> ids;
};
}

void CheckDrawing(Job& job, const std::string& path, const TiXmlElement& root)
{
    // The root goes straight to CheckElement, past the table of elements, which has no "svg". An
    // <svg> further inside is therefore reported.
    DrawingCheck(job, path, root).CheckElement(root);
}
}
