#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>

namespace Tavrel
{
SmartPtr<EffectPropertyValues> UserInterfaceManager::CreateAddColourValues(Vector3 added)
{
    if (!addColourEffect)
    {
        SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("addColour");
        if (!shader)
            return nullptr;
        addColourEffect = MakeSmart<Effect>(std::move(shader));
        addColourEffect->Declare({"addColourValue_R", ShaderParameterType::Float, 1, 0});
        addColourEffect->Declare({"addColourValue_G", ShaderParameterType::Float, 1, 1});
        addColourEffect->Declare({"addColourValue_B", ShaderParameterType::Float, 1, 2});
    }
    auto values = MakeSmart<EffectPropertyValues>(addColourEffect);
    values->Set("addColourValue_R", added.x);
    values->Set("addColourValue_G", added.y);
    values->Set("addColourValue_B", added.z);
    return values;
}

void UserInterfaceManager::OnFileChanged(const AsciiString& changedPath)
{
    const AsciiString path = PathNormalize(changedPath).ToLower();
    textures->Forget(path);
    for (Component* component = root.Get(); component; component = component->GetNextInTree(root.Get()))
        component->OnFileChanged(path);
    if (!styles)
        return;
    if (path.EndsWith(".uistyle"))
    {
        const size_t start = PathGetElements(path).name;
        styles->Reload(path.Substring(start, path.GetLength() - std::string_view(".uistyle").size()));
    }
    if (styles->GetOverrideFile().EqualsNoCase(path))
        styles->RequestOverrideFile(path);
}

void UserInterfaceManager::RequestStyleOverrideFile(const AsciiString& path)
{
    if (styles)
        styles->RequestOverrideFile(path);
}

// Texts

StringTable* UserInterfaceManager::GetStringTable(const AsciiString& name)
{
    const auto [known, isNew] = stringTables.try_emplace(name.ToLower());
    if (isNew)
    {
        auto table = std::make_unique<StringTable>();
        const AsciiString path = Format("{0}/{1}_header.str", project->stringTableRoot, name);
        if (table->Load(path, {}, project->defaultDeviceLanguage))
            known->second = std::move(table);
        else
            LogOnce("{0}: can't load the string table", path);
    }
    return known->second.get();
}

void UserInterfaceManager::LoadProjectStringTables()
{
    for (const AsciiString& name : project->stringTables)
        if (StringTable* table = GetStringTable(name); name.EqualsNoCase(project->defaultStringTable))
            defaultStringTable = table;
}

// The tables change theirs within the same call, some of them later than this; the components ask in the next update.
void UserInterfaceManager::OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&,
                                             const std::string&)
{
    hasLanguageChanged = true;
}

void UserInterfaceManager::UpdateTexts()
{
    if (std::exchange(hasLanguageChanged, false))
        for (Component* component = root.Get(); component; component = component->GetNextInTree(root.Get()))
            component->OnStringTableChanged();
}

float UserInterfaceManager::PlayAnimationOnScreens(const AsciiString& name)
{
    float longest = 0;
    for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
        longest = std::max(longest, screen->PlayAnimation(name));
    return longest;
}
}
