#include "engine/core/Format.h"
#include "engine/core/LerpModes.h"
#include "engine/core/MathHelpers.h"
#include "engine/core/XmlFile.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/ComponentXmlReader.h"

#include <algorithm>
#include <cstdlib>

namespace Tavrel
{
using namespace XmlFile;

namespace
{
// Means the value that the property has when the animation starts.
constexpr std::string_view GhostValue = "~~GHOST~~";

uint32_t ReadTime(const TiXmlElement& element)
{
    if (const AsciiString milliseconds = GetAttribute(element, "timeMillis"); !milliseconds.IsEmpty())
        return uint32_t(StringToInt(milliseconds));
    return SecondsToMilliseconds(PropertyValueFromString<float>(GetAttribute(element, "time")));
}

int ReadLoopCount(const AsciiString& text)
{
    return text == "forever" ? -1 : int(std::strtol(text.CString(), nullptr, 10));
}
}

LoadedAnimation* ComponentXmlReader::StartAnimation(const TiXmlElement& element, Description& description)
{
    const AsciiString name = GetAttribute(element, "name");
    if (name.IsEmpty())
    {
        Fail(element, "this animation has no \"name\"");
        return nullptr;
    }
    return &description.StartAnimation(AnimationId(name));
}

bool ComponentXmlReader::ReadAnimation(const TiXmlElement& element, Description& description)
{
    LoadedAnimation* animation = StartAnimation(element, description);
    if (animation)
        animation->Set(Skus::GetInstance().GetPrimary(), ReadVariant(element, animation->name, description));
    return animation;
}

bool ComponentXmlReader::ReadSkuAnimations(const TiXmlElement& element, Description& description)
{
    LoadedAnimation* animation = StartAnimation(element, description);
    if (!animation)
        return false;
    for (const TiXmlElement& child : Children(element))
    {
        const AsciiString name = GetAttribute(child, "name");
        if (!IsNamed(child, "sku") || child.Attribute("reference"))
            continue;
        if (const SkuDefinition* sku = Skus::GetInstance().Find(name))
            animation->Set(sku, ReadVariant(child, animation->name, description));
        else
            Pass(child, Format("the project has no SKU \"{0}\"", name));
    }
    return true;
}

SmartPtr<UIAnimation> ComponentXmlReader::ReadVariant(const TiXmlElement& element, AnimationId name,
                                                      const Description& description)
{
    auto animation = MakeSmart<UIAnimation>(name);
    animation->loopCount = ReadLoopCount(GetAttribute(element, "loop"));
    animation->nextAnimation = GetAttribute(element, "nextAnimation");
    animation->hasGhostFrame = StringToBool(GetAttribute(element, "hasGhostFrame"));

    EventKeyframes events;
    for (const TiXmlElement& child : Children(element))
        if (std::string_view(child.Value()) == "keyframe")
            ReadKeyframe(child, *animation, description);
        else if (std::string_view(child.Value()) == "keyframeEvent")
            ReadEventKeyframe(child, events);
        else
            Pass(child, Format("an animation has no <{0}>", child.Value()));
    for (const auto& [time, commands] : events)
        animation->AddEventKeyframe(time, commands);
    return animation;
}

void ComponentXmlReader::ReadKeyframe(const TiXmlElement& element, UIAnimation& animation,
                                      const Description& description)
{
    const uint32_t time = ReadTime(element);
    const ComponentDefinition* type = description.GetDefinition();
    for (const TiXmlElement& child : Children(element))
    {
        const std::string_view kind = child.Value();
        const AsciiString property = GetAttribute(child, "property");
        const PropertyDefinitionGeneric* definition = type ? type->FindPropertyDefinition(property) : nullptr;
        if (kind != "keyframeValue" && kind != "ghostKeyframe")
        {
            Pass(child, Format("a keyframe has no <{0}>", kind));
            continue;
        }
        if (!definition)
        {
            Pass(child, Format("{0} has no property \"{1}\"", description.typeName.Get(), property));
            continue;
        }

        const AsciiString curve = GetAttribute(child, "interpolation");
        const int interpolation = curve.IsEmpty() ? LerpModes::Linear : LerpModes::FromName(curve);
        if (interpolation == LerpModes::Invalid)
            Pass(child, Format("there is no interpolation \"{0}\"", curve));

        WithPropertyType(definition->type,
                         [&]<typename T>()
                         {
                             if (kind == "ghostKeyframe")
                             {
                                 auto& track = animation.FindOrCreateTrack<T>(definition->name);
                                 track.GetKeyframes().ghostInterpolation = interpolation;
                                 return;
                             }
                             const AsciiString value = GetAttribute(child, "value");
                             const bool isGhost = value == GhostValue;
                             animation.AddKeyframe<T>(
                                 definition->name,
                                 {time, interpolation, isGhost ? T() : PropertyValueFromString<T>(value), isGhost});
                         });
    }
}

void ComponentXmlReader::ReadEventKeyframe(const TiXmlElement& element, EventKeyframes& events)
{
    const uint32_t time = ReadTime(element);
    auto keyframe = std::find_if(events.begin(), events.end(), [&](const auto& known) { return known.first == time; });
    if (keyframe == events.end())
        keyframe = events.insert(events.end(), {time, {}});

    std::vector<VelloUI::EventCommand>& commands = keyframe->second;
    if (const AsciiString function = GetAttribute(element, "type"); !function.IsEmpty())
    {
        VelloUI::EventCommand& command = commands.emplace_back();
        command.name = function == "sound" ? AsciiString("PlaySound") : function;
        if (const AsciiString parameter = GetAttribute(element, "param"); !parameter.IsEmpty())
            command.parameters.emplace_back(parameter);
    }
    const std::vector<VelloUI::EventCommand> more = ReadCommands(element);
    commands.insert(commands.end(), more.begin(), more.end());
}
}
