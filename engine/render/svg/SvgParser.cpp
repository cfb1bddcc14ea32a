/*
 * Builds a drawing from an XML tree. TreeReader walks the elements and tries each one as a shape,
 * then as a container, then as a gradient; the nodes it makes go to the document, which owns them,
 * and those to be drawn also go into their parent's list of children. Attributes and "style" texts
 * end up in the same table of handlers, so a property is read alike in both. References by name
 * are only noted on the way, since a target may come later, and ResolveReferences links them at
 * the very end.
 */
#include "engine/render/svg/SvgParser.h"

#include "engine/core/XmlFile.h"
#include "engine/render/svg/SvgText.h"

#include <tinyxml.h>

#include <algorithm>

namespace Tavrel
{
namespace
{
// ParseChildren calls itself for nested groups, so this limits the use of the stack. What lies
// deeper is ignored.
constexpr int DeepestGroup = 200;

float GetNumber(const TiXmlElement& element, const char* name)
{
    const char* text = element.Attribute(name);
    // A missing attribute comes as null, which a string_view can't be made from. Like a text that
    // doesn't begin with a number, it ends up as 0.
    SvgTextReader reader(text ? text : "");
    reader.SkipBlanks();
    return reader.ReadNumber().value_or(0.0f);
}

// Attributes of shapes and groups

using StyleHandler = void (*)(std::string_view value, SvgStyle& style);

// One row of the table below. The handler is a plain function pointer, which is why SetPaint and
// SetNumber take the field as a template argument: each field gets a function of its own with the
// same signature.
struct PresentationAttribute
{
    std::string_view name;
    StyleHandler apply;
};

// Invalid values change nothing.
template <auto Member>
void SetPaint(std::string_view value, SvgStyle& style)
{
    if (std::optional<SvgPaint> paint = ParsePaint(value))
        style.*Member = std::move(paint);
}

template <auto Member>
void SetNumber(std::string_view value, SvgStyle& style)
{
    // Without a number the field keeps what it had, so a bad value doesn't hide one that was set
    // before or is inherited.
    if (const std::optional<float> number = SvgTextReader(value).ReadPercentage())
        style.*Member = number;
}

template <typename Value>
using Keywords = std::initializer_list<std::pair<std::string_view, Value>>;

// An unknown keyword leaves the property as it is. Value is deduced from the property, as the
// nested braces of the list can't tell it.
template <typename Value>
void SetKeyword(std::string_view text, Keywords<Value> keywords, std::optional<Value>& property)
{
    for (const auto& [keyword, value] : keywords)
        if (EqualsNoCase(text, keyword))
            property = value;
}

// A name that is missing here has no effect, whether it comes as an attribute or in a "style"
// text.
constexpr PresentationAttribute PresentationAttributes[] = {
    {"fill", SetPaint<&SvgStyle::fill>},
    {"stroke", SetPaint<&SvgStyle::stroke>},
    {"stroke-width", SetNumber<&SvgStyle::strokeWidth>},
    {"stroke-miterlimit", SetNumber<&SvgStyle::miterLimit>},
    {"fill-opacity", SetNumber<&SvgStyle::fillOpacity>},
    {"fill-rule",
     [](std::string_view value, SvgStyle& style) {
         SetKeyword(value, {{"nonzero", FillRule::NonZero}, {"evenodd", FillRule::EvenOdd}}, style.fillRule);
     }},
    {"stroke-linecap",
     [](std::string_view value, SvgStyle& style)
     {
         SetKeyword(value, {{"butt", LineCap::Butt}, {"round", LineCap::Round}, {"square", LineCap::Square}},
                    style.lineCap);
     }},
    {"stroke-linejoin",
     [](std::string_view value, SvgStyle& style)
     {
         SetKeyword(value, {{"miter", LineJoin::Miter}, {"round", LineJoin::Round}, {"bevel", LineJoin::Bevel}},
                    style.lineJoin);
     }},
};

// Other attributes, such as those of text, filters and dashes, have no effect.
void ApplyPresentationAttribute(std::string_view name, std::string_view value, SvgStyle& style)
{
    for (const PresentationAttribute& attribute : PresentationAttributes)
        if (attribute.name == name)
            attribute.apply(value, style);
}

void ApplyPresentationAttributes(const TiXmlElement& element, SvgStyle& style)
{
    // "transform" is handled apart from the table, so it counts only as an attribute and not
    // inside "style". A list that can't be parsed leaves the earlier transform.
    for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
        if (std::string_view(attribute->Name()) != "transform")
            ApplyPresentationAttribute(attribute->Name(), attribute->Value(), style);
        else if (const std::optional<AffineTransform> transform = ParseTransformList(attribute->Value()))
            style.transform = transform;
}

// Calls apply(name, value) for each declaration of a text like "fill: red; stroke: none".
template <typename Function>
void ForEachDeclaration(std::string_view text, Function apply)
{
    SvgTextReader reader(text);
    while (!reader.IsAtEnd())
    {
        // Each declaration gets a reader of its own, so a faulty one can't run into the next.
        SvgTextReader declaration(reader.ReadUntil(';'));
        declaration.SkipBlanks();
        const std::string_view name = declaration.ReadName();
        declaration.SkipBlanks();
        // A piece without a colon is skipped: "fill: red; oops; stroke: none" still applies both
        // fill and stroke. The blank rest after a last semicolon ends here too.
        if (!declaration.Accept(':'))
            continue;
        declaration.SkipBlanks();
        apply(name, declaration.Rest());
    }
}

void ApplyStyleAttribute(const TiXmlElement& element, SvgStyle& style)
{
    if (const char* text = element.Attribute("style"))
        ForEachDeclaration(text, [&style](std::string_view name, std::string_view value)
                           { ApplyPresentationAttribute(name, value, style); });
}

// Gradients

void ParseStopAttribute(std::string_view name, std::string_view value, SvgGradientStop& stop)
{
    // A function, so that the text is read as a number only for the properties that need one.
    // Unreadable text counts as 0.
    const auto number = [value] { return SvgTextReader(value).ReadPercentage().value_or(0.0f); };
    if (EqualsNoCase(name, "stop-color"))
    {
        // Opacity is in the top 8 bits and the colour in the lower 24, and each branch keeps the
        // bits of the other. An opacity of 0.5 gives 127.5, cut to 0x7F, and a colour that follows
        // leaves this 0x7F in place.
        const uint32_t alpha = stop.colour.value & 0xFF000000; // the opacity may come first
        ParseColour(value, stop.colour);
        stop.colour.value = alpha | (stop.colour.value & 0xFFFFFF);
    }
    else if (EqualsNoCase(name, "stop-opacity"))
        stop.colour.value = (stop.colour.value & 0xFFFFFF) | uint32_t(std::clamp(number() * 255, 0.0f, 255.0f)) << 24;
    else if (EqualsNoCase(name, "offset"))
        stop.offset = std::clamp(number(), 0.0f, 1.0f);
}

SvgGradientStop ParseStop(const TiXmlElement& element)
{
    SvgGradientStop stop;
    // Attributes and the declarations in "style" are applied in the order of the file, so the
    // later one wins if both set the same property.
    for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
        if (EqualsNoCase(attribute->Name(), "style"))
            ForEachDeclaration(attribute->Value(), [&stop](std::string_view name, std::string_view value)
                               { ParseStopAttribute(name, value, stop); });
        else
            ParseStopAttribute(attribute->Name(), attribute->Value(), stop);
    return stop;
}

// NotGiven is kept apart from the real values, so that ResolveGradients can tell what to take from
// the referenced gradient. Value appears in no argument that it can be deduced from, so callers
// have to name it.
template <typename Value>
Value FindNamed(const char* text, Keywords<Value> names)
{
    for (const auto& [name, value] : names)
        if (text && EqualsNoCase(text, name))
            return value;
    return Value::NotGiven;
}

void ParseGradientElement(const TiXmlElement& element, SvgDocument& document)
{
    const bool isLinear = element.ValueStr() == "linearGradient";
    // The last attempt in ParseChildren: elements that nothing else has taken end here without
    // effect.
    if (!isLinear && element.ValueStr() != "radialGradient")
        return;
    auto gradient = std::make_unique<SvgGradient>();
    gradient->kind = isLinear ? SvgGradient::Kind::Linear : SvgGradient::Kind::Radial;
    // A gradient without stops keeps an empty list, which ResolveGradients fills from the one that
    // "xlink:href" names.
    for (const TiXmlElement* stop = element.FirstChildElement("stop"); stop; stop = stop->NextSiblingElement("stop"))
        gradient->stops.push_back(ParseStop(*stop));
    gradient->units = FindNamed<SvgGradient::Units>(element.Attribute("gradientUnits"),
                                                    {{"objectBoundingBox", SvgGradient::Units::ObjectBoundingBox},
                                                     {"userSpaceOnUse", SvgGradient::Units::UserSpaceOnUse}});
    gradient->spread =
        FindNamed<SvgGradient::Spread>(element.Attribute("spreadMethod"), {{"pad", SvgGradient::Spread::Pad},
                                                                           {"reflect", SvgGradient::Spread::Reflect},
                                                                           {"repeat", SvgGradient::Spread::Repeat}});
    if (const char* transform = element.Attribute("gradientTransform"))
        gradient->transform = ParseTransformList(transform).value_or(AffineTransform());
    if (const char* href = element.Attribute("xlink:href"))
    {
        // The stored name has no "#", to match the ids that SetGradient gets: " #sky" becomes
        // "sky". The first character is dropped without a look at it.
        SvgTextReader reader(href);
        reader.SkipBlanks();
        reader.Take(); // "#"
        gradient->href = reader.Rest();
    }

    // A missing or unreadable attribute leaves the value that SvgGradient starts with.
    const auto read = [&element](const char* name, float& value)
    {
        if (const char* text = element.Attribute(name))
            value = SvgTextReader(text).ReadPercentage().value_or(value);
    };
    read("x1", gradient->start.x);
    read("y1", gradient->start.y);
    read("x2", gradient->end.x);
    read("y2", gradient->end.y);
    read("cx", gradient->centre.x);
    read("cy", gradient->centre.y);
    read("r", gradient->radius);
    // The focus defaults to the centre, so this must stand after "cx" and "cy" and before "fx" and
    // "fy". With "cx" 0.3 and no "fx", focus.x is 0.3.
    gradient->focus = gradient->centre;
    read("fx", gradient->focus.x);
    read("fy", gradient->focus.y);

    // Without an id no paint could refer to the gradient, so it is dropped.
    if (const char* id = element.Attribute("id"))
        document.SetGradient(id, std::move(gradient));
}

// Shapes; those without anything to draw are left out

using ShapeMaker = SvgNode* (*)(const TiXmlElement& element, SvgDocument& document);

// Like the other makers, returns a node that the document already owns, or null if there is
// nothing to draw. The caller adds it to a group and sets its style.
SvgNode* MakePath(const TiXmlElement& element, SvgDocument& document)
{
    const char* data = element.Attribute("d");
    if (!data || !*data)
        return nullptr;
    auto* node = document.Create<SvgPath>();
    ParsePathData(data, node->path);
    return node;
}

SvgNode* MakeRect(const TiXmlElement& element, SvgDocument& document)
{
    const auto box = Rectangle::FromSize(GetNumber(element, "x"), GetNumber(element, "y"), GetNumber(element, "width"),
                                         GetNumber(element, "height"));
    // Written as a negation so that NaN is refused too, which a test for <= 0 would let through.
    if (!(box.Width() > 0 && box.Height() > 0))
        return nullptr;
    // With only rx="4", both names become "rx" and the radii are (4, 4). With neither, both
    // lookups fail and give 0, which means square corners.
    const char* const rx = element.Attribute("rx") ? "rx" : "ry"; // a missing radius is like the other one
    const char* const ry = element.Attribute("ry") ? "ry" : "rx";
    return document.Create<SvgRect>(box, Vector2{GetNumber(element, rx), GetNumber(element, ry)});
}

SvgNode* MakeEllipse(const TiXmlElement& element, SvgDocument& document)
{
    const bool isCircle = element.ValueStr() == "circle";
    // A circle reads "r" twice and so becomes an ellipse with equal radii.
    const Vector2 radii{GetNumber(element, isCircle ? "r" : "rx"), GetNumber(element, isCircle ? "r" : "ry")};
    if (!(radii.x > 0 && radii.y > 0))
        return nullptr;
    return document.Create<SvgEllipse>(Vector2{GetNumber(element, "cx"), GetNumber(element, "cy")}, radii);
}

SvgNode* MakeLine(const TiXmlElement& element, SvgDocument& document)
{
    // Missing coordinates are 0, and a line is made in any case, even one without length.
    return document.Create<SvgLine>(Vector2{GetNumber(element, "x1"), GetNumber(element, "y1")},
                                    Vector2{GetNumber(element, "x2"), GetNumber(element, "y2")});
}

SvgNode* MakePolyline(const TiXmlElement& element, SvgDocument& document)
{
    const char* points = element.Attribute("points");
    // A missing list gives a shape without points, which SvgPolyline copes with. The two elements
    // differ only in whether the path is closed.
    return document.Create<SvgPolyline>(ParsePolyPoints(points ? points : ""), element.ValueStr() == "polygon");
}

constexpr std::pair<std::string_view, ShapeMaker> Shapes[] = {
    {"path", MakePath}, {"rect", MakeRect},         {"circle", MakeEllipse},  {"ellipse", MakeEllipse},
    {"line", MakeLine}, {"polyline", MakePolyline}, {"polygon", MakePolyline}};

// The tree

class TreeReader
{
public:
    explicit TreeReader(SvgDocument& document) : document(document) {}

    void ParseChildren(const TiXmlElement& element, SvgGroup& parent)
    {
        // The depth is raised before the test and lowered after it in either case, so that it is
        // right again for the next sibling.
        if (++depth <= DeepestGroup)
            for (const TiXmlElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
                if (!ParseShapeElement(*child, parent) && !ParseContainerElement(*child, parent))
                    ParseGradientElement(*child, document);
        --depth;
    }

private:
    bool ParseShapeElement(const TiXmlElement& element, SvgGroup& parent)
    {
        const auto* shape = std::find_if(std::begin(Shapes), std::end(Shapes),
                                         [&](const auto& entry) { return entry.first == element.ValueStr(); });
        if (shape == std::end(Shapes))
            return false;
        // A known shape with nothing to draw still counts as handled, so it isn't tried as a
        // container or gradient. Without a node, its id isn't registered either.
        if (SvgNode* node = shape->second(element, document))
        {
            parent.children.push_back(node);
            RegisterElementId(element, node);
            // The order matters: "style" comes second and so overrides the attributes.
            ApplyPresentationAttributes(element, node->style);
            ApplyStyleAttribute(element, node->style);
        }
        return true;
    }

    bool ParseContainerElement(const TiXmlElement& element, SvgGroup& parent)
    {
        const std::string_view name = element.ValueStr();
        // A "g" joins its parent's children and is drawn. The group of "defs" has no parent: the
        // document owns it, but its content appears only through a use. Inner "symbol" and "svg"
        // elements count as handled, and their content is skipped.
        if (name == "g")
            ParseChildren(element, *CreateGroup(element, &parent));
        else if (name == "defs")
            ParseChildren(element, *CreateGroup(element, nullptr));
        else if (name == "use")
            ParseUse(element, parent);
        else
            return name == "symbol" || name == "svg";
        return true;
    }

    void ParseUse(const TiXmlElement& element, SvgGroup& parent)
    {
        const char* href = element.Attribute("xlink:href");
        // Only names within the same drawing can be resolved, so a reference that doesn't start
        // with "#" makes no group at all.
        if (!href || *href != '#')
            return;
        // The use becomes a group that stays empty for now. ResolveUses later puts the target into
        // it, so the style and transform given here act on the target as on any child.
        SvgGroup* group = CreateGroup(element, &parent);
        document.AddUse(group, href + 1);
        const AffineTransform shift{1, 0, 0, 1, GetNumber(element, "x"), GetNumber(element, "y")};
        // Must follow CreateGroup, which sets the transform from the attributes. The shift stands
        // on the right, as if translate(x, y) ended the list: with "scale(2)" and x="5", the
        // target's origin lands at 10.
        group->style.transform = group->style.transform.value_or(AffineTransform()) * shift;
    }

    // In groups, attributes override "style"; in shapes it is the other way round.
    SvgGroup* CreateGroup(const TiXmlElement& element, SvgGroup* parent)
    {
        auto* group = document.Create<SvgGroup>();
        // Added before its content is read, which keeps the children in the order of the file,
        // from back to front.
        if (parent)
            parent->children.push_back(group);
        RegisterElementId(element, group);
        ApplyStyleAttribute(element, group->style);
        ApplyPresentationAttributes(element, group->style);
        return group;
    }

    void RegisterElementId(const TiXmlElement& element, const SvgNode* node)
    {
        // An empty id is no name, so nothing is registered for it.
        if (const char* id = element.Attribute("id"); id && *id)
            document.RegisterElementId(id, node);
    }

    SvgDocument& document;
    // Number of ParseChildren calls that are under way.
    int depth = 0;
};
}

std::unique_ptr<SvgDocument> ParseSvgDocument(const TiXmlElement& root)
{
    if (root.ValueStr() != "svg")
        return nullptr;
    auto document = std::make_unique<SvgDocument>();
    // Starting values for the whole drawing, which all nodes inherit. They must come before the
    // root's attributes, which may replace them.
    document->style.strokeWidth = 1.0f;
    document->style.stroke = SvgPaint();
    TreeReader(*document).ParseChildren(root, *document);
    // The root follows the order of shapes, not of groups: "style" overrides the attributes.
    ApplyPresentationAttributes(root, document->style);
    ApplyStyleAttribute(root, document->style);
    if (const char* text = root.Attribute("viewBox"))
        document->SetViewBox(ParseViewBox(text).value_or(Rectangle()));
    // Has to be last: the names of all elements and gradients must be known, and the root's own
    // paints are resolved as well.
    document->ResolveReferences();
    return document;
}

std::unique_ptr<SvgDocument> ParseSvgText(std::string_view text)
{
    TiXmlDocument xml;
    // The tests run from left to right, so the root element is used only after parsing has worked
    // and the element is known to exist.
    return !XmlFile::ParseText(xml, text) || xml.Error() || !xml.RootElement() ? nullptr
                                                                               : ParseSvgDocument(*xml.RootElement());
}
}
