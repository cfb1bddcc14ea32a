#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/SmartPtr.h"
#include "tools/compiler/Job.h"

#include <functional>
#include <memory>

class TiXmlDocument;
class TiXmlElement;

namespace Tavrel
{
class Component;
class ComponentDefinition;
struct SkuDefinition;
struct VelloUIProjectConfiguration;
}

namespace Tavrel::ContentCompiler
{
// Finds the value that a component's property has on a kind of device: from its own XML, else its prefab,
// else its style, else its type.
class ComponentValues
{
public:
    struct Subject
    {
        const TiXmlElement& element;
        SmartPtr<Component> instance;         // of its type; null if the type is unknown or no component
        const ComponentDefinition* type;      // null if the type is unknown
        const TiXmlElement* moment = nullptr; // a state or a keyframe, whose values come first

        static Subject Of(const TiXmlElement& component);
        static AsciiString GetTypeName(const TiXmlElement& component);
    };
    struct Value
    {
        std::string text;
        const TiXmlElement* place = nullptr; // null if the value comes from a prefab, a style or the type
    };

    ComponentValues(Job& job, const VelloUIProjectConfiguration& project);
    ~ComponentValues();

    Value Find(const Subject& subject, std::string_view property, const SkuDefinition& sku);

    // Calls the function for each state and each keyframe.
    static void ForEachMoment(const Subject& subject, const std::function<void(const Subject&)>& function);
    // Separates "atlas#frame"; otherwise returns the names as they are.
    static std::pair<std::string, std::string> SplitPicture(const std::string& atlas, const std::string& texture);
    static std::string GetStyleFile(const AsciiString& style);
    // The <property>, <keyframeValue> or <propertyDefinition> for this property
    static const TiXmlElement* FindElement(const TiXmlElement& parent, std::string_view property);

private:
    Value FindIn(const TiXmlElement& parent, std::string_view property, const SkuDefinition& sku) const;
    const TiXmlElement* FindStyle(const TiXmlElement& component);
    // What the component is a copy of, if it or one around it has a prefab. The first one counts most.
    std::vector<const TiXmlElement*> FindOriginals(const TiXmlElement& component);
    const TiXmlElement* ReadRoot(const std::string& file);

    Job& job;
    const VelloUIProjectConfiguration& project;
    std::map<std::string, std::unique_ptr<TiXmlDocument>> documents; // styles and prefabs
};
}
