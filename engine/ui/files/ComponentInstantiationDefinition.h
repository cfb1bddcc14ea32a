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

// Property values from a file. Names aren't case-sensitive.
class LoadedPropertyMap
{
public:
    UIPropertySkuValueGeneric* Find(const AsciiString& name) const;
    void Set(std::unique_ptr<UIPropertySkuValueGeneric> value); // replaces a value with the same name
    bool Remove(const AsciiString& name);

    bool IsEmpty() const { return values.empty(); }
    auto begin() const { return values.begin(); }
    auto end() const { return values.end(); }

private:
    std::vector<std::unique_ptr<UIPropertySkuValueGeneric>> values; // in the file's order
};

// A named set of property values that a component can switch to.
struct ComponentStateLoadedData
{
    DefaultId name;
    Vector2i location; // position in an editor
    LoadedPropertyMap properties;
};

// An animation, which can have a variant for each SKU.
struct LoadedAnimation
{
    struct Variant
    {
        const SkuDefinition* sku;
        SmartPtr<UIAnimation> animation;
    };

    const Variant* Find(const SkuDefinition* sku) const; // falls back to the nearest variant
    void Set(const SkuDefinition* sku, SmartPtr<UIAnimation> animation);

    AnimationId name;
    std::vector<Variant> variants;
};

struct LoadedEvent
{
    EventCommandId name;
    std::vector<VelloUI::EventCommand> commands;
};

// A component and everything below it, as described in a file. Screens, styles and component definitions consist of
// them. Each file is read once, and the components created from it share its data.
class ComponentInstantiationDefinition
{
public:
    ComponentInstantiationDefinition();
    ~ComponentInstantiationDefinition();
    ComponentInstantiationDefinition(const ComponentInstantiationDefinition&) = delete;
    ComponentInstantiationDefinition& operator=(const ComponentInstantiationDefinition&) = delete;

    // Reading. Errors are logged with the file name and the line; everything before the error is kept.
    static std::unique_ptr<ComponentInstantiationDefinition> LoadScreen(const AsciiString& path); // compiled or XML
    static std::unique_ptr<ComponentInstantiationDefinition> ReadScreen(std::span<const std::byte> bytes,
                                                                        const AsciiString& path);
    static std::unique_ptr<ComponentInstantiationDefinition> LoadStyle(const AsciiString& path); // null after errors
    static std::vector<std::unique_ptr<ComponentInstantiationDefinition>> LoadStyleSet(const AsciiString& path);

    ComponentTypeId typeName;
    ComponentId id;
    DefaultId styleName; // style for the values that aren't set here
    LoadedPropertyMap properties;
    std::vector<std::shared_ptr<const ComponentStateLoadedData>> states;
    std::vector<LoadedAnimation> animations;
    std::vector<LoadedEvent> events;
    std::map<AsciiString, VelloUI::DataSourcePath> dataBindings; // by property name
    bool isPartOfDefinition = false; // belongs to a component type's definition, not to a screen
    std::vector<std::unique_ptr<ComponentInstantiationDefinition>> children;

    // Only for screens
    DefaultId version;
    int workspaceWidth = -1; // the size that the screen is designed for; -1: the project's
    int workspaceHeight = -1;

    // Adds something from a file, replacing anything with the same name.
    void AddChild(std::unique_ptr<ComponentInstantiationDefinition> child);
    void SetState(std::shared_ptr<const ComponentStateLoadedData> state);
    void SetEvent(LoadedEvent event);
    LoadedAnimation& StartAnimation(AnimationId name); // creates it without variants

    const ComponentInstantiationDefinition* GetParent() const { return parent; }
    const ComponentDefinition* GetDefinition() const; // the definition of its type; null if there is none
    bool IsScreen() const;
    AsciiString GetPath() const;    // "screen.component.child"
    size_t CountComponents() const; // including itself

    const ComponentStateLoadedData* FindState(const AsciiString& name) const;
    // The variant for the current SKU or its nearest fallback; null if there is none
    const UIAnimation* FindAnimation(const AsciiString& name) const;

private:
    const ComponentInstantiationDefinition* parent = nullptr;
};
}
