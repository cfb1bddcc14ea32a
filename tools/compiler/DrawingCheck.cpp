#include "tools/compiler/DrawingCheck.h"

#include "engine/core/Format.h"
#include "engine/render/svg/SvgText.h"

#include <tinyxml.h>

#include <algorithm>

namespace Tavrel::ContentCompiler
{
namespace
{
constexpr std::string_view UndrawnElements[] = {"clipPath", "filter", "foreignObject", "image",  "marker", "mask",
                                                "pattern",  "style",  "svg",           "symbol", "text"};

// Attributes, and the value of each that has no effect
constexpr std::pair<std::string_view, std::string_view> UndrawnAttributes[] = {
    {"clip-path", "none"},    {"filter", "none"}, {"marker-end", "none"}, {"marker-mid", "none"},
    {"marker-start", "none"}, {"mask", "none"},   {"opacity", "1"},       {"stroke-dasharray", "none"}};

bool IsDrawnTransform(std::string_view value)
{
    return value.find("skew") == std::string_view::npos && ParseTransformList(value);
}

bool IsDrawn(std::string_view name, std::string_view value)
{
    if (name == "d")
        return value.find_first_of("SsTt") == std::string_view::npos;
    if (name == "transform" || name == "gradientTransform")
        return IsDrawnTransform(value);
    const auto* undrawn = std::find_if(std::begin(UndrawnAttributes), std::end(UndrawnAttributes),
                                       [name](const auto& entry) { return entry.first == name; });
    return undrawn == std::end(UndrawnAttributes) || undrawn->second == value;
}

class DrawingCheck
{
public:
    DrawingCheck(Job& job, const std::string& path) : job(job), path(path) {}

    void CheckElement(const TiXmlElement& element)
    {
        for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute; attribute = attribute->Next())
            if (std::string_view(attribute->Name()) == "style")
                CheckStyle(element, attribute->Value());
            else
                CheckAttribute(element, attribute->Name(), attribute->Value());
        for (const TiXmlElement* child = element.FirstChildElement(); child; child = child->NextSiblingElement())
            if (std::count(std::begin(UndrawnElements), std::end(UndrawnElements), child->ValueStr()))
                job.Error(path, child->Row(), Format("the game doesn't draw <{0}>", child->Value()).View());
            else
                CheckElement(*child);
    }

private:
    void CheckStyle(const TiXmlElement& element, std::string_view declarations)
    {
        for (SvgTextReader reader(declarations); !reader.IsAtEnd();)
        {
            SvgTextReader declaration(reader.ReadUntil(';'));
            declaration.SkipBlanks();
            const std::string_view name = declaration.ReadName();
            declaration.SkipBlanks();
            declaration.Accept(':');
            declaration.SkipBlanks();
            CheckAttribute(element, name, declaration.Rest());
        }
    }

    void CheckAttribute(const TiXmlElement& element, std::string_view name, std::string_view value)
    {
        if (!IsDrawn(name, value))
            job.Error(path, element.Row(),
                      Format("the game doesn't draw <{0}> with {1}=\"{2}\"", element.Value(), name, value).View());
    }

    Job& job;
    const std::string& path;
};
}

void CheckDrawing(Job& job, const std::string& path, const TiXmlElement& root)
{
    DrawingCheck(job, path).CheckElement(root);
}
}
