#include "engine/ui/core/ComponentStyles.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentXmlReader.h"
#include "engine/ui/files/XmlFile.h"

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
    {
        const AsciiString path = folder + key + ".uistyle";
        if (TiXmlDocument document; XmlFile::Load(path, document) && document.RootElement())
        {
            known->second = std::make_unique<ComponentInstantiationDefinition>();
            ComponentXmlReader(LogMistakes(path)).Read(*document.RootElement(), *known->second);
        }
    }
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
    TiXmlDocument document;
    if (!XmlFile::Load(path, document) || !document.RootElement())
        return read;
    for (const TiXmlElement& element : XmlFile::Children(*document.RootElement()))
    {
        auto style = std::make_unique<ComponentInstantiationDefinition>();
        if (!ComponentXmlReader(LogMistakes(path)).Read(element, *style))
            continue;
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
