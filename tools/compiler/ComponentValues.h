#pragma once

#include "tools/compiler/Job.h"

#include <memory>

class TiXmlDocument;
class TiXmlElement;

namespace Tavrel
{
class AsciiString;
class Component;
class ComponentDefinition;
struct SkuDefinition;
struct VelloUIProjectConfiguration;
}

namespace Tavrel::ContentCompiler
{
// What a component's properties are in the end, on each kind of device: what its own XML says, else its style, else its
// type.
class ComponentValues
{
public:
    struct Subject
    {
        const TiXmlElement& element;
        const Component* instance;            // of its type; nothing when there is none
        const ComponentDefinition* type;      // nothing when there is none
        const TiXmlElement* moment = nullptr; // a state or a keyframe of it, whose values come first
    };
    struct Value
    {
        std::string text;
        const TiXmlElement* place = nullptr; // where the component says so itself; nothing: it comes from elsewhere
    };

    ComponentValues(Job& job, const VelloUIProjectConfiguration& project);
    ~ComponentValues();

    Value Find(const Subject& subject, std::string_view property, const SkuDefinition& sku);

    // A <property> of a component, a <keyframeValue> or a <propertyDefinition> that is about this property
    static const TiXmlElement* FindElement(const TiXmlElement& parent, std::string_view property);

private:
    Value FindIn(const TiXmlElement& parent, std::string_view property, const SkuDefinition& sku) const;
    const TiXmlElement* FindStyle(const TiXmlElement& component);

    Job& job;
    const VelloUIProjectConfiguration& project;
    std::map<std::string, std::unique_ptr<TiXmlDocument>> styles;
};
}
