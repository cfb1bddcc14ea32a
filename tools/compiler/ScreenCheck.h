#pragma once

#include "engine/core/AsciiString.h"
#include "tools/compiler/ComponentValues.h"

#include <set>

namespace Tavrel
{
class PropertyDefinitionGeneric;
}

namespace Tavrel::ContentCompiler
{
// Reports mistakes in a component's XML that the game would silently ignore: unknown attributes and names, values of
// the wrong type, events and commands that can't work.
class ScreenCheck
{
public:
    ScreenCheck(Job& job, const VelloUIProjectConfiguration& project) : job(job), project(project), values(job, project)
    {
    }

    void CheckComponent(const TiXmlElement& element, const Component* parent = nullptr);
    void CheckDefaults(const TiXmlElement& definition, const ComponentDefinition& type); // for a type

private:
    void CheckElement(const TiXmlElement& element, std::string_view kind);
    void CheckPart(const TiXmlElement& element, const ComponentDefinition& type);
    void CheckProperty(const TiXmlElement& element, const ComponentDefinition& type);
    void CheckBindings(const TiXmlElement& element, const ComponentDefinition& type);
    void CheckValue(const TiXmlElement& element, const PropertyDefinitionGeneric& property,
                    const char* attribute = "value");
    void CheckShown(const ComponentValues::Subject& subject);
    void CheckMoments(const ComponentValues::Subject& subject);
    void CheckPicture(const ComponentValues::Subject& subject, const SkuDefinition& sku);
    void CheckTextKey(const ComponentValues::Subject& subject, const SkuDefinition& sku);
    bool IsPicture(const std::string& atlas, const std::string& texture);
    bool IsTextKey(const std::string& key);
    bool IsSound(const std::string& cue);
    void CheckEvent(const TiXmlElement& element, const Component& component);
    void CheckCommand(const TiXmlElement& element);
    void CheckCall(const TiXmlElement& element, const AsciiString& name, int count);
    void Report(const TiXmlElement& where, const AsciiString& text);

    Job& job;
    const VelloUIProjectConfiguration& project;
    ComponentValues values;
    std::set<std::string> textKeys;                               // of the project's tables; read with the first lookup
    std::set<std::string> sounds;                                 // the same for the cues of records
    std::map<std::pair<std::string, std::string>, bool> pictures; // results of earlier lookups, by atlas and texture
    std::set<std::pair<int, std::string>> told;                   // so that several SKUs don't repeat a message
};
}
