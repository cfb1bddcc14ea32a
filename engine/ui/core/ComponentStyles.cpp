#include "engine/ui/core/ComponentStyles.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
constexpr std::string_view BasePrefix = "~default.";
}

const ComponentInstantiationDefinition* ComponentStyles::Find(const AsciiString& name)
{
    const bool isBase = name.StartsWith(BasePrefix);
    const AsciiString key = isBase ? name.Substring(BasePrefix.size()) : name;
    if (const auto replaced = overrides.find(key); !isBase && replaced != overrides.end())
        return replaced->second.get();

    const auto [known, isNew] = styles.try_emplace(key);
    if (isNew)
        known->second = ComponentInstantiationDefinition::LoadStyle(folder + key + ".uistyle");
    return known->second.get();
}

void ComponentStyles::Reload(const AsciiString& name)
{
    Styles changed;
    changed.try_emplace(name);
    styles.erase(name);
    Reapply(changed);
}

ComponentStyles::Styles ComponentStyles::ReadOverrideFile(const AsciiString& path)
{
    Styles read;
    for (auto& style : ComponentInstantiationDefinition::LoadStyleSet(path))
    {
        const AsciiString name = style->id.Get();
        if (name.IsEmpty() || name.StartsWith(BasePrefix))
            continue;
        if (style->styleName.IsEmpty())
            style->styleName = DefaultId(AsciiString(BasePrefix) + name);
        read.emplace(name, std::move(style));
    }
    return read;
}

void ComponentStyles::ApplyRequestedOverride()
{
    if (!requestedFile)
        return;
    const AsciiString path = PathNormalize(*std::exchange(requestedFile, std::nullopt));
    if (path == overrideFile)
        return;
    if (!path.IsEmpty() && !FileSystem::GetInstance().Exists(path))
        return LogOnce("{0}: there is no such style set", path);
    const Styles former = std::exchange(overrides, path.IsEmpty() ? Styles() : ReadOverrideFile(path));
    overrideFile = path;
    Reapply(former);
    Reapply(overrides);
}

void ComponentStyles::Reapply(const Styles& changed)
{
    Component* root = UserInterfaceManager::GetInstance().GetRoot();
    for (Component* component = root; component; component = component->GetNextInTree(root))
        if (changed.contains(component->GetStyleName().Get()))
            component->ApplyStyle();
}
}
