#include "engine/ui/files/ComponentInstantiationDefinition.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/ComponentTypeRegistry.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/ComponentXmlReader.h"
#include "engine/ui/files/ScreenFileReader.h"

#include <algorithm>

namespace Tavrel
{
class ComponentScreen;

namespace
{
template <typename T, typename Predicate>
T& FindOrAdd(std::vector<T>& list, Predicate isWanted)
{
    const auto found = std::find_if(list.begin(), list.end(), isWanted);
    return found == list.end() ? list.emplace_back() : *found;
}

std::unique_ptr<ComponentInstantiationDefinition> ReadStyle(const TiXmlElement& element, const AsciiString& path)
{
    auto style = std::make_unique<ComponentInstantiationDefinition>();
    return ComponentXmlReader(LogMistakes(path)).Read(element, *style) ? std::move(style) : nullptr;
}
}

UIPropertySkuValueGeneric* LoadedPropertyMap::Find(const AsciiString& name) const
{
    const auto found = std::find_if(values.begin(), values.end(),
                                    [&](const auto& value) { return value->GetName().EqualsNoCase(name); });
    return found == values.end() ? nullptr : found->get();
}

void LoadedPropertyMap::Set(std::unique_ptr<UIPropertySkuValueGeneric> value)
{
    for (auto& known : values)
        if (known->GetName().EqualsNoCase(value->GetName()))
        {
            known = std::move(value);
            return;
        }
    values.push_back(std::move(value));
}

bool LoadedPropertyMap::Remove(const AsciiString& name)
{
    return std::erase_if(values, [&](const auto& value) { return value->GetName().EqualsNoCase(name); }) > 0;
}

const LoadedAnimation::Variant* LoadedAnimation::Find(const SkuDefinition* sku) const
{
    for (; sku; sku = sku->fallbackDefinition)
        for (const Variant& variant : variants)
            if (variant.sku == sku)
                return &variant;
    return nullptr;
}

void LoadedAnimation::Set(const SkuDefinition* sku, SmartPtr<UIAnimation> animation)
{
    std::erase_if(variants, [&](const Variant& variant) { return variant.sku == sku; });
    variants.push_back({sku, std::move(animation)});
}

ComponentInstantiationDefinition::ComponentInstantiationDefinition() = default;
ComponentInstantiationDefinition::~ComponentInstantiationDefinition() = default;

void ComponentInstantiationDefinition::AddChild(std::unique_ptr<ComponentInstantiationDefinition> child)
{
    child->parent = this;
    children.push_back(std::move(child));
}

void ComponentInstantiationDefinition::SetState(std::shared_ptr<const ComponentStateLoadedData> state)
{
    FindOrAdd(states, [&](const auto& known) { return known->name.EqualsNoCase(state->name); }) = std::move(state);
}

void ComponentInstantiationDefinition::SetEvent(LoadedEvent event)
{
    FindOrAdd(events, [&](const LoadedEvent& known) { return known.name.EqualsNoCase(event.name); }) = std::move(event);
}

LoadedAnimation& ComponentInstantiationDefinition::StartAnimation(AnimationId name)
{
    LoadedAnimation& animation =
        FindOrAdd(animations, [&](const LoadedAnimation& known) { return known.name.EqualsNoCase(name); });
    animation = {name, {}};
    return animation;
}

std::unique_ptr<ComponentInstantiationDefinition> ComponentInstantiationDefinition::LoadScreen(const AsciiString& path)
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(path);
    if (!bytes)
    {
        LogOnce("{0}: there is no such file", path);
        return nullptr;
    }
    return ReadScreen(*bytes, path);
}

std::unique_ptr<ComponentInstantiationDefinition>
ComponentInstantiationDefinition::ReadScreen(std::span<const std::byte> bytes, const AsciiString& path)
{
    auto screen = std::make_unique<ComponentInstantiationDefinition>();
    screen->typeName = "ComponentScreen";
    if (ScreenFileReader::IsScreenFile(bytes))
    {
        const bool isWhole = ScreenFileReader(bytes).Read(*screen);
        if (!isWhole)
            Log("{0}: this screen file is damaged; {1} components of it are left", path, screen->CountComponents());
        return screen;
    }
    TiXmlDocument document;
    if (!XmlFile::Parse(bytes, path, document))
        return nullptr;
    ComponentXmlReader(LogMistakes(path)).Read(*document.RootElement(), *screen);
    return screen;
}

std::unique_ptr<ComponentInstantiationDefinition> ComponentInstantiationDefinition::LoadStyle(const AsciiString& path)
{
    TiXmlDocument document;
    return XmlFile::Load(path, document) ? ReadStyle(*document.RootElement(), path) : nullptr;
}

std::vector<std::unique_ptr<ComponentInstantiationDefinition>>
ComponentInstantiationDefinition::LoadStyleSet(const AsciiString& path)
{
    std::vector<std::unique_ptr<ComponentInstantiationDefinition>> styles;
    TiXmlDocument document;
    if (XmlFile::Load(path, document))
        for (const TiXmlElement& element : XmlFile::Children(*document.RootElement()))
            if (auto style = ReadStyle(element, path))
                styles.push_back(std::move(style));
    return styles;
}

AsciiString ComponentInstantiationDefinition::GetPath() const
{
    return parent ? parent->GetPath().AppendChar('.').Append(id.Get()) : id.Get();
}

size_t ComponentInstantiationDefinition::CountComponents() const
{
    size_t count = 1;
    for (const auto& child : children)
        count += child->CountComponents();
    return count;
}

const ComponentDefinition* ComponentInstantiationDefinition::GetDefinition() const
{
    return ComponentDefinitions::GetInstance().Find(typeName);
}

bool ComponentInstantiationDefinition::IsScreen() const
{
    const ComponentTypeDescriptor* type = ComponentTypeRegistry::GetInstance().Find(typeName);
    return type && type->IsKindOf(ComponentTypeDescriptor::Of<ComponentScreen>());
}

const ComponentStateLoadedData* ComponentInstantiationDefinition::FindState(const AsciiString& name) const
{
    const auto found =
        std::find_if(states.begin(), states.end(), [&](const auto& state) { return state->name.EqualsNoCase(name); });
    return found == states.end() ? nullptr : found->get();
}

const UIAnimation* ComponentInstantiationDefinition::FindAnimation(const AsciiString& name) const
{
    for (const LoadedAnimation& animation : animations)
        if (animation.name.EqualsNoCase(name))
        {
            const LoadedAnimation::Variant* variant = animation.Find(Skus::GetInstance().GetCurrent());
            return variant ? variant->animation.Get() : nullptr;
        }
    return nullptr;
}
}
