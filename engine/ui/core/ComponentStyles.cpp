/*
 * Finds styles by name and exchanges them under components that already use them. Find prefers the
 * override set and otherwise loads one file per style on first request. Reload and
 * ApplyRequestedOverride hold on to the former definitions until Reapply has taken them back from
 * the components and applied the current ones. The maps own the definitions, so a pointer from
 * Find doesn't outlive such an exchange.
 */
#include "engine/ui/core/ComponentStyles.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentDefinition.h"

namespace Tavrel
{
namespace
{
// The key for files and sets; not case-sensitive
AsciiString KeyOf(const AsciiString& name)
{
    // "~default.Button" and "button" both become "button", so callers that must tell the original
    // from the override have to check the full name.
    constexpr std::string_view Prefix = ComponentStyles::OriginalPrefix;
    return (name.StartsWith(Prefix) ? name.Substring(Prefix.size()) : name).ToLower();
}
}

const ComponentInstantiationDefinition* ComponentStyles::Find(const AsciiString& name)
{
    const AsciiString key = KeyOf(name);
    if (const auto replaced = overrides.find(key); !name.StartsWith(OriginalPrefix) && replaced != overrides.end())
        return replaced->second.get();

    // A name without a file keeps its null entry, so the disk isn't searched again until Reload.
    const auto [known, isNew] = styles.try_emplace(key);
    if (isNew)
        known->second = ComponentInstantiationDefinition::LoadStyle(folder + key + ".uistyle");
    return known->second.get();
}

void ComponentStyles::Reload(const AsciiString& name)
{
    Styles former;
    // Reapply needs the former values, so they are moved out first. Erasing the entry then makes
    // the next Find read the file again.
    former[KeyOf(name)] = std::move(styles[KeyOf(name)]);
    styles.erase(KeyOf(name));
    Reapply(former);
}

ComponentStyles::Styles ComponentStyles::ReadOverrideFile(const AsciiString& path)
{
    Styles read;
    for (auto& style : ComponentInstantiationDefinition::LoadStyleSet(path))
    {
        const AsciiString name = style->id.Get();
        if (name.IsEmpty() || name.StartsWith(OriginalPrefix))
            continue;
        // What the override leaves out then comes from the original style. Without the prefix, the
        // style would be based on itself.
        if (style->styleName.IsEmpty())
            style->styleName = DefaultId(AsciiString(OriginalPrefix) + name);
        // If two names differ only in case, the first one is kept.
        read.emplace(KeyOf(name), std::move(style));
    }
    return read;
}

void ComponentStyles::ApplyRequestedOverride()
{
    if (!requestedFile)
        return;
    const AsciiString path = PathNormalize(std::exchange(requestedFile, std::nullopt)->Trim());
    // Asking for the file in use does nothing, unless ReloadOverrideFile has reported a change.
    if (path == overrideFile && !std::exchange(hasOverrideFileChanged, false))
        return;
    // A missing file leaves the present override in force.
    if (!path.IsEmpty() && !FileSystem::GetInstance().Exists(path))
        return LogOnce("{0}: there is no such style set", path);
    const Styles former = std::exchange(overrides, path.IsEmpty() ? Styles() : ReadOverrideFile(path));
    overrideFile = path;
    // The new set is already in place here. The first pass removes the former set's values,
    // including those of styles that the new set no longer has; the second reaches styles that
    // only the new set defines.
    Reapply(former);
    Reapply(overrides);
}

void ComponentStyles::ReloadOverrideFile()
{
    hasOverrideFileChanged = true;
    requestedFile = overrideFile;
}

void ComponentStyles::Reapply(const Styles& changed)
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    std::unordered_map<AsciiString, SmartPtr<Component>> fresh; // a new component of each type, without a style
    Component* root = manager.GetRoot();
    for (Component* component = root; component; component = component->GetNextInTree(root))
    {
        const std::vector<AsciiString> used = FindUsed(component->GetStyleName(), changed);
        if (used.empty())
            continue;
        const ComponentTypeId type =
            component->GetDefinition() ? component->GetDefinition()->GetType() : component->GetTypeDescriptor().GetId();
        // One model serves all components of its type during this pass.
        SmartPtr<Component>& model = fresh[type.Get()];
        if (!model)
            model = manager.CreateComponent(type);
        for (const AsciiString& name : used)
            if (const auto& style = changed.at(name))
                component->TakeBackStyle(*style, *model);
        component->ApplyStyle();
    }
}

// The changed styles that affect this one: itself, and those that it is based on
std::vector<AsciiString> ComponentStyles::FindUsed(DefaultId style, const Styles& changed)
{
    std::vector<AsciiString> used;
    // Follows the chain of base styles; the limit ends it if styles are based on each other in a
    // circle.
    for (size_t depth = 0; !style.IsEmpty() && depth < DeepestStyle; ++depth)
    {
        if (const AsciiString key = KeyOf(style.Get()); changed.contains(key))
            used.push_back(key);
        const ComponentInstantiationDefinition* found = Find(style.Get());
        style = found ? found->styleName : DefaultId();
    }
    return used;
}
}
