#pragma once

#include "engine/core/AsciiString.h"
#include "tools/compiler/Job.h"

#include <set>

class TiXmlElement;

namespace Tavrel
{
class Component;
class ComponentDefinition;
class PropertyDefinitionGeneric;
struct VelloUIProjectConfiguration;
}

namespace Tavrel::ContentCompiler
{
// Finds in a component's XML what the game would pass over in silence: attributes that it doesn't read, values of the
// wrong kind, names that nothing has, events and commands that can't work. All become errors of the job.
class ScreenCheck
{
public:
    ScreenCheck(Job& job, const VelloUIProjectConfiguration& project) : job(job), project(project) {}

    void CheckComponent(const TiXmlElement& element);

private:
    void CheckAttributes(const TiXmlElement& element, std::string_view kind);
    void CheckPart(const TiXmlElement& element, const ComponentDefinition& type);
    void CheckProperty(const TiXmlElement& element, const ComponentDefinition& type);
    void CheckValue(const TiXmlElement& element, const PropertyDefinitionGeneric& property);
    void CheckPicture(const TiXmlElement& component);
    void CheckTextKey(const TiXmlElement& component);
    bool IsTextKey(const AsciiString& key);
    void CheckEvent(const TiXmlElement& element, const Component& component);
    void CheckCommand(const TiXmlElement& element);
    void Tell(const TiXmlElement& where, const AsciiString& text);

    Job& job;
    const VelloUIProjectConfiguration& project;
    std::set<std::string> textKeys; // of the project's tables, once a text was looked up
};
}
