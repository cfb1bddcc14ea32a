#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>

namespace Tavrel
{
// Textures. The cache only knows what somebody holds.

SmartPtr<Texture2D> UserInterfaceManager::GetTexture(const AsciiString& name, RescaleMode rescale, bool noMipMaps,
                                                     bool wraps)
{
    if (name.IsEmpty())
        return nullptr;
    WeakPtr<Texture2D>& known = textures[{PathNormalize(name).ToLower(), rescale, noMipMaps, wraps}];
    SmartPtr<Texture2D> texture = known.Lock();
    if (!texture && (texture = textureLoader(name, rescale, noMipMaps)))
    {
        const TextureWrap wrap = wraps ? TextureWrap::Repeat : TextureWrap::Clamp;
        texture->SetWrap(wrap, wrap);
        known = texture;
    }
    return texture;
}

void UserInterfaceManager::OnFileChanged(const AsciiString& changedPath)
{
    const AsciiString path = PathNormalize(changedPath).ToLower();
    if (std::erase_if(textures, [&](const auto& entry) { return entry.first.name == path; }) > 0)
        textureReloaded(path);

    const PathElements parts = PathGetElements(path);
    if (path.EndsWith(".uistyle") && styles)
        styles->Reload(path.Substring(parts.name, parts.extension).ReplaceChar('.', '\0').CString());
    if (styles && styles->GetOverrideFile().EqualsNoCase(path))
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

float UserInterfaceManager::PlayAnimationOnScreens(const AsciiString& name)
{
    float longest = 0;
    for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
        longest = std::max(longest, screen->PlayAnimation(name));
    return longest;
}

// Radio groups

UserInterfaceManager::RadioGroup& UserInterfaceManager::GetRadioGroup(const AsciiString& name)
{
    for (const auto& group : radioGroups)
        if (group->name == name)
            return *group;
    radioGroups.push_back(std::make_unique<RadioGroup>());
    radioGroups.back()->name = name;
    return *radioGroups.back();
}

void UserInterfaceManager::AddRadioMember(const AsciiString& groupName, RadioMember& button)
{
    RadioGroup& group = GetRadioGroup(groupName);
    if (std::find(group.members.begin(), group.members.end(), &button) != group.members.end())
        return;
    group.members.push_back(&button);
    if (group.selected)
        button.SetSelected(false);
    if (group.selected && button.IsDefault() && group.FindDefault() == &button)
        SelectRadioMember(groupName, button);
}

void UserInterfaceManager::RemoveRadioMember(const AsciiString& groupName, const RadioMember& button)
{
    RadioGroup& group = GetRadioGroup(groupName);
    std::erase(group.members, &button);
    if (group.selected == &button)
        group.selected = nullptr; // the next update selects another one
}

void UserInterfaceManager::SelectRadioMember(const AsciiString& groupName, RadioMember& button)
{
    RadioGroup& group = GetRadioGroup(groupName);
    group.selected = &button;
    for (RadioMember* member : std::vector(group.members))
        if (member != &button)
            member->SetSelected(false);
    button.SetSelected(true);
}

UserInterfaceManager::RadioMember* UserInterfaceManager::RadioGroup::FindDefault() const
{
    const auto found = std::find_if(members.begin(), members.end(), [](RadioMember* m) { return m->IsDefault(); });
    return found != members.end() ? *found : members.empty() ? nullptr : members.front();
}

void UserInterfaceManager::ChooseRadioMembers()
{
    for (size_t i = 0; i < radioGroups.size(); ++i)
        if (RadioMember* chosen = radioGroups[i]->selected ? nullptr : radioGroups[i]->FindDefault())
            SelectRadioMember(radioGroups[i]->name, *chosen);
}
}
