#pragma once

#include "engine/core/Delegate.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"

class TiXmlElement;
class TiXmlNode;

namespace Tavrel
{
class PropertyDefinitionGeneric;

// Called for each error in a file, with the line and a description.
using MistakeListener = Delegate<void(int line, const AsciiString& text)>;
MistakeListener LogMistakes(const AsciiString& path);

// Reads a component element ("component", "screen", "editorPrefab") with everything below it. Skips unknown elements.
// If an element is incomplete, reading stops and everything before it is kept.
class ComponentXmlReader
{
public:
    explicit ComponentXmlReader(MistakeListener listener) : report(std::move(listener)) {}

    bool Read(const TiXmlElement& element, ComponentInstantiationDefinition& description);

private:
    using Description = ComponentInstantiationDefinition;

    using EventKeyframes = std::vector<std::pair<uint32_t, std::vector<VelloUI::EventCommand>>>; // by time

    struct Section
    {
        const char* name;
        bool (ComponentXmlReader::*read)(const TiXmlElement&, Description&);
    };
    static const Section Sections[];

    bool ReadHead(const TiXmlElement& element, Description& description);
    bool ReadChild(const TiXmlElement& element, Description& description);
    bool ReadOwnProperty(const TiXmlElement& element, Description& description);
    bool ReadProperty(const TiXmlElement& element, Description& description, LoadedPropertyMap& properties);
    template <typename T>
    bool ReadValues(const TiXmlElement& element, const PropertyDefinitionGeneric& definition, LoadedPropertyMap& to);
    bool ReadStates(const TiXmlElement& element, Description& description);
    bool ReadState(const TiXmlElement& element, Description& description);
    bool ReadEvent(const TiXmlElement& element, Description& description);
    bool ReadWorkspace(const TiXmlElement& element, Description& description);
    bool ReadDataBindings(const TiXmlElement& element, Description& description);

    // AnimationXmlReader.cpp
    bool ReadAnimation(const TiXmlElement& element, Description& description);
    bool ReadSkuAnimations(const TiXmlElement& element, Description& description);
    LoadedAnimation* StartAnimation(const TiXmlElement& element, Description& description);
    SmartPtr<UIAnimation> ReadVariant(const TiXmlElement& element, AnimationId name, const Description& description);
    void ReadKeyframe(const TiXmlElement& element, UIAnimation& animation, const Description& description);
    void ReadEventKeyframe(const TiXmlElement& element, EventKeyframes& events);

    std::vector<VelloUI::EventCommand> ReadCommands(const TiXmlElement& element);
    bool Fail(const TiXmlNode& where, const AsciiString& text); // logs an error and returns false
    void Pass(const TiXmlNode& where, const AsciiString& text); // logs a warning and continues

    MistakeListener report;
};
}
