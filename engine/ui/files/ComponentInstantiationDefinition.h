#pragma once

#include "engine/entity/DataSourcePath.h"
#include "engine/entity/UIPropertySkuValue.h"
#include "engine/ui/animation/EventCommand.h"
#include "engine/ui/animation/UIAnimation.h"

#include <map>
#include <span>

class TiXmlElement;

namespace Tavrel
{
class BinaryReader;
class ComponentDefinition;

// Values of properties, as a file gives them. Names are found without regard to case.
class LoadedPropertyMap
{
public:
    UIPropertySkuValueGeneric* Find(const AsciiString& name) const;
    void Set(std::unique_ptr<UIPropertySkuValueGeneric> value); // takes the place of one with that name
    bool Remove(const AsciiString& name);

    bool IsEmpty() const { return values.empty(); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }

private:
    std::vector<std::unique_ptr<UIPropertySkuValueGeneric>> values; // in the file's order
};

// A named set of values that a component can take on and off.
struct ComponentStateLoadedData
{
    DefaultId name;
    Vector2i location; // in an editor
    LoadedPropertyMap properties;
};

// An animation, which may be another one for each SKU.
struct LoadedAnimation
{
    struct Variant
    {
        const SkuDefinition* sku;
        SmartPtr<UIAnimation> animation;
    };

    const Variant* Find(const SkuDefinition* sku) const; // its own, else the nearest fallback's
    void Set(const SkuDefinition* sku, SmartPtr<UIAnimation> animation);

    AnimationId name;
    std::vector<Variant> variants;
};

struct LoadedEvent
{
    EventCommandId name;
    std::vector<VelloUI::EventCommand> commands;
};

// A component as a file describes it, with all that is below it: what screens, styles and component definitions consist
// of. It is read once, and components share what it holds.
class ComponentInstantiationDefinition
{
public:
    ComponentInstantiationDefinition();
    ~ComponentInstantiationDefinition();
    ComponentInstantiationDefinition(const ComponentInstantiationDefinition&) = delete;
    ComponentInstantiationDefinition& operator=(const ComponentInstantiationDefinition&) = delete;

    // Reading. Mistakes go to the log with the file's name and their line; what was read before them stays.
    static std::unique_ptr<ComponentInstantiationDefinition> LoadScreen(const AsciiString& path); // either form
    static std::unique_ptr<ComponentInstantiationDefinition> ReadScreen(std::span<const std::byte> bytes,
                                                                        const AsciiString& path);
    static std::unique_ptr<ComponentInstantiationDefinition> LoadStyle(const AsciiString& path); // nothing if it is bad
    static std::vector<std::unique_ptr<ComponentInstantiationDefinition>> LoadStyleSet(const AsciiString& path);

    ComponentTypeId typeName;
    ComponentId id;
    DefaultId styleName; // gives the values that this description leaves out
    LoadedPropertyMap properties;
    std::vector<std::shared_ptr<const ComponentStateLoadedData>> states;
    std::vector<LoadedAnimation> animations;
    std::vector<LoadedEvent> events;
    std::map<AsciiString, VelloUI::DataSourcePath> dataBindings; // by property
    bool isPartOfDefinition = false;                             // of its type's own tree, and not placed on a screen
    std::vector<std::unique_ptr<ComponentInstantiationDefinition>> children;

    // Screens only
    DefaultId version;
    int workspaceWidth = -1; // the size for which it is designed; -1: the project's
    int workspaceHeight = -1;

    // Adds what a file defines; replaces one with the same name.
    void AddChild(std::unique_ptr<ComponentInstantiationDefinition> child);
    void SetState(std::shared_ptr<const ComponentStateLoadedData> state);
    void SetEvent(LoadedEvent event);
    LoadedAnimation& StartAnimation(AnimationId name); // without variants yet

    const ComponentInstantiationDefinition* GetParent() const { return parent; }
    const ComponentDefinition* GetDefinition() const; // of its type; null if there is none
    bool IsScreen() const;
    AsciiString GetPath() const;    // "screen.component.child"
    size_t CountComponents() const; // itself and all below it

    const ComponentStateLoadedData* FindState(const AsciiString& name) const;
    // For the current SKU or its nearest fallback; null if none has one
    const UIAnimation* FindAnimation(const AsciiString& name) const;

private:
    const ComponentInstantiationDefinition* parent = nullptr;
};
}
