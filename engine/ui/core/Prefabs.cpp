/*
 * Loads each prefab once, keeps its tree as the source for copies and brings the copies up to date
 * when a file changes. Find is the centre: Instantiate uses it to get the tree to copy, and entity
 * links reach it through the resolver that the constructor sets. It calls Load for files it hasn't
 * seen yet.
 */
#include "engine/ui/core/Prefabs.h"

#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/entity/EntityLink.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/ComponentInstantiationDefinition.h"
#include "engine/ui/files/EntityFileReader.h"

namespace Tavrel
{
using GameCore::EntityLink;
using GameCore::GameCoreEntity;

namespace
{
// Outer copies are updated first, then the copies inside them.
void FollowPrefabs(GameCoreEntity& root)
{
    // The copies are gathered before any is updated, because an update may change the tree that
    // the loop walks through. The smart pointers keep them alive meanwhile.
    std::vector<SmartPtr<GameCoreEntity>> copies;
    for (GameCoreEntity* entity = &root; entity; entity = entity->NextInSubtree(&root))
        if (entity->HasPrefabReference())
            copies.emplace_back(entity);
    for (const SmartPtr<GameCoreEntity>& copy : copies)
    {
        copy->SyncWithSource();
        for (GameCoreEntity* part = copy.Get(); part; part = part->NextInSubtree(copy.Get()))
            if (copy->IsLoaded())
                part->Load(true);
    }
}
}

Prefabs::Prefabs(const AsciiString& interfaceRoot) : folder(interfaceRoot + "/prefabs/")
{
    // The resolver holds a pointer to this object, so the destructor has to take it back.
    EntityLink::SetResolver({this, &Prefabs::Find});
}

Prefabs::~Prefabs()
{
    EntityLink::SetResolver({});
    // The map is emptied before the first deletion, so nothing finds a prefab that is being
    // deleted.
    for (const auto& [file, prefab] : std::exchange(loaded, {}))
        ComponentDeletion::DeleteNow(prefab.Get());
}

SmartPtr<GameCoreEntity> Prefabs::Load(const AsciiString& file)
{
    TiXmlDocument document;
    if (!XmlFile::Load(file, document))
        return nullptr;
    if (!XmlFile::IsNamed(*document.RootElement(), "component"))
        return GameCore::ReadEntityTree(*document.RootElement(), file);
    const auto description = ComponentInstantiationDefinition::LoadStyle(file);
    return description ? UserInterfaceManager::GetInstance().Instantiate(*description) : nullptr;
}

GameCoreEntity* Prefabs::Find(const AsciiString& prefab, const AsciiString& path)
{
    const AsciiString file = PathNormalize(prefab).ToLower();
    // The entry is made, as null, before the file is read. A prefab that refers to itself
    // therefore finds null instead of loading without end. A failed file stays null and isn't read
    // again until OnFileChanged removes it.
    if (loaded.try_emplace(file).second)
    {
        SmartPtr<GameCoreEntity> root = Load(file);
        if (root)
            root->SetIdentityLink(EntityLink(file, {}));
        else
            Log("{0}: this prefab can't be read", file);
        loaded[file] = std::move(root);
    }
    GameCoreEntity* found = loaded[file].Get();
    // Follows child names separated by dots: "panel.title" looks for "panel" below the root, then
    // for "title" below that. An empty path gives the root itself, and a missing child ends the
    // search with null.
    for (std::string_view rest = path.View(); found && !rest.empty();)
    {
        const size_t end = std::min(rest.find('.'), rest.size());
        found = found->FindChild(AsciiString(rest.substr(0, end)));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return found;
}

SmartPtr<Component> Prefabs::Instantiate(const ComponentInstantiationDefinition& description)
{
    const UIPropertySkuValueGeneric* name = description.properties.Find(PropertyName);
    if (!name)
        return nullptr;
    const AsciiString file = (folder + name->GetValueText() + ".prefab").ToLower();
    SmartPtr<GameCoreEntity> copy = GameCoreEntity::Instantiate(Find(file, {}), file);
    // A prefab whose root isn't a component is refused here too, which makes the static cast below
    // valid.
    if (!GameCore::Cast<Component>(copy.Get()))
    {
        LogOnce("{0}: there is no prefab \"{1}\"", description.GetPath(), name->GetValueText());
        return nullptr;
    }
    return StaticCast<Component>(std::move(copy));
}

// The path must have the form of the keys that Find makes, normalised and in lower case. Files
// that were never asked for are ignored.
void Prefabs::OnFileChanged(const AsciiString& path, Component& root)
{
    const auto known = loaded.find(path);
    if (known == loaded.end())
        return;
    const SmartPtr<GameCoreEntity> former = std::move(known->second);
    // With the entry gone, the next Find reads the changed file.
    loaded.erase(known);
    ComponentDeletion::DeleteNow(former.Get());
    // Goes through a copy of the map, as updating can load further prefabs and so add entries.
    // Prefabs come before the root, because they may contain copies of the changed one themselves.
    for (const auto& [file, prefab] : std::map(loaded))
        if (prefab)
            FollowPrefabs(*prefab);
    FollowPrefabs(root);
}
}
