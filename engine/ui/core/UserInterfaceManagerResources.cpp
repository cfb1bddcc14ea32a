/*
 * Provides the interface with what its components draw on: a colour effect, styles, string tables
 * and fonts. Resources are made on first use and then shared, and changed files are passed on to
 * whatever was built from them. StartTexts and StopTexts form a pair around the font system and
 * the language observer. Between them, a language change refreshes the font cache, and UpdateTexts
 * later tells the components if their texts are outdated.
 */
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/Prefabs.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/text/FontSystem.h"

#include <algorithm>

namespace Tavrel
{
// Null means there is nothing to add, or no shader for it. One positive channel is enough: (0, 0,
// 0.2) gets values, (0, 0, 0) doesn't. The fourth component is ignored.
SmartPtr<EffectPropertyValues> UserInterfaceManager::CreateAddColourValues(Vector4 added)
{
    if (added.x <= 0 && added.y <= 0 && added.z <= 0)
        return nullptr;
    // The effect is made once and shared; each call gets its own values. If the shader isn't
    // found, the effect stays unset and the next call tries again.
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
    // Descriptions are stored under lower-case paths, so the changed path has to be converted
    // before it is compared.
    const AsciiString path = PathNormalize(changedPath).ToLower();
    // Stored copies go first, so that components reloading below don't pick up the old content
    // again.
    textures->Forget(path);
    descriptions.erase(path);
    for (Component* component = root.Get(); component; component = component->GetNextInTree(root.Get()))
        component->OnFileChanged(path);
    prefabs->OnFileChanged(path, *root);
    if (!styles)
        return;
    if (path.EndsWith(".uistyle"))
    {
        const size_t start = PathGetElements(path).name;
        // Cuts the folder and the extension off to get the style's name. "ui/menu.uistyle" has 15
        // characters and its name starts at 3, so the part from 3 to 15 - 8 = 7 is "menu".
        styles->Reload(path.Substring(start, path.GetLength() - std::string_view(".uistyle").size()));
    }
    if (styles->GetOverrideFile().EqualsNoCase(path))
        styles->ReloadOverrideFile();
}

void UserInterfaceManager::RequestStyleOverrideFile(const AsciiString& path)
{
    if (styles)
        styles->RequestOverrideFile(path);
}

// Texts

StringTable* UserInterfaceManager::GetStringTable(const AsciiString& name)
{
    // The entry is added before loading and stays empty if that fails. Later calls then return
    // null without reading the file again. Names differing only in case share one table.
    const auto [known, isNew] = stringTables.try_emplace(name.ToLower());
    if (isNew)
    {
        auto table = std::make_unique<StringTable>();
        table->SetFileChoice(
            {project->languageMappings, project->defaultDeviceLanguage, project->defaultLanguageSuffix});
        if (LoadStringTable(name, *table))
            known->second = std::move(table);
    }
    return known->second.get();
}

bool UserInterfaceManager::LoadStringTable(const AsciiString& name, StringTable& table) const
{
    // The name keeps the caller's spelling here. With the root "ui/text", "Menu" gives
    // "ui/text/Menu_header.str".
    const AsciiString path = Format("{0}/{1}_header.str", project->stringTableRoot, name);
    const bool isLoaded = table.Load(path, {}, project->defaultDeviceLanguage);
    if (!isLoaded)
        LogOnce("{0}: can't load the string table", path);
    return isLoaded;
}

void UserInterfaceManager::LoadProjectStringTables()
{
    for (const AsciiString& name : project->stringTables)
        if (StringTable* table = GetStringTable(name); name.EqualsNoCase(project->defaultStringTable))
            defaultStringTable = table;
}

// Registers this manager with objects that outlive the call, so StopTexts has to run before the
// manager goes away.
void UserInterfaceManager::StartTexts()
{
    FontSystem& fonts = FontSystem::GetInstance();
    fonts.Initialise(*project);
    fonts.refreshed.Add({this, &UserInterfaceManager::OnFontCacheRefreshed});
    fontSizesOfGroup = [](const AsciiString& group) { return FontSystem::GetInstance().GetFamily(group).sizes; };
    DeviceProperties::GetInstance().AddObserver(DeviceProperties::LANGUAGE,
                                                {this, &UserInterfaceManager::OnLanguageChanged});
}

// Removal works by passing the same object and method as in StartTexts, so the two must be changed
// together. The font system shuts down last, after its event no longer leads here.
void UserInterfaceManager::StopTexts()
{
    DeviceProperties::GetInstance().RemoveObserver(DeviceProperties::LANGUAGE,
                                                   {this, &UserInterfaceManager::OnLanguageChanged});
    FontSystem::GetInstance().refreshed.Remove({this, &UserInterfaceManager::OnFontCacheRefreshed});
    FontSystem::GetInstance().Shutdown();
}

// Discards the old language's glyphs to make room for the new ones.
void UserInterfaceManager::OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&,
                                             const std::string&)
{
    FontSystem::GetInstance().RefreshFontCache();
}

// Notifies texts at the start of the next frame, when all string tables have switched to the new language.
void UserInterfaceManager::UpdateTexts()
{
    // The flag is cleared before the components are told, so a change reported during the walk
    // isn't lost but handled by the next call.
    if (!std::exchange(areTextsOutdated, false))
        return;
    for (Component* component = root.Get(); component; component = component->GetNextInTree(root.Get()))
        component->OnStringTableChanged();
}

// Starts the animation on every screen and returns the largest result: 0.3 and 0.5 give 0.5.
// Without screens it is 0.
float UserInterfaceManager::PlayAnimationOnScreens(const AsciiString& name)
{
    float longest = 0;
    for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
        longest = std::max(longest, screen->PlayAnimation(name));
    return longest;
}
}
