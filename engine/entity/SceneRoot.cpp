/*
 * Names the roots of entity trees, lists them and resolves full paths. The constructor adds a root
 * to the list and the destructor removes it, so GetAll returns those that exist. Roots of
 * Kind::Unknown are not listed.
 */
#include "engine/entity/SceneRoot.h"

#include "engine/core/Format.h"

namespace Tavrel::GameCore
{
namespace
{
const RegisterComponentType<SceneRoot, GameCoreEntity> registration("SceneRoot",
                                                                    {.kinds = {""}, .childKinds = {"GameTask"}});

constexpr const char* KindNames[] = {"Screen", "TasksLive", "TasksEditable", "Layer",
                                     "Prefab", "Entity",    "AssetMetaData", "BundleManager"};

std::vector<SceneRoot*>& GetRoots()
{
    static auto& roots = *new std::vector<SceneRoot*>;
    return roots;
}
}

SceneRoot::SceneRoot(Kind kind) : kind(kind)
{
    // Unknown is -1, which becomes the largest size_t and fails the range check. KindNames must
    // keep the enum's order.
    const size_t index = size_t(kind);
    SetName(Format("$ROOT_{0}$", index < std::size(KindNames) ? KindNames[index] : "Unknown"));
    if (kind != Kind::Unknown)
        GetRoots().push_back(this);
}

SceneRoot::~SceneRoot() { std::erase(GetRoots(), this); }

const std::vector<SceneRoot*>& SceneRoot::GetAll() { return GetRoots(); }

GameCoreEntity* SceneRoot::FindByFullPath(const AsciiString& path)
{
    if (!path.StartsWithNoCase(GetName()))
        return nullptr;
    std::string_view rest = path.View().substr(GetName().GetLength());
    // Removes the dots after the name, so ".menu" becomes "menu".
    rest.remove_prefix(std::min(rest.find_first_not_of('.'), rest.size()));
    return AsciiString(rest).Trim().IsEmpty() ? this : FindByPath(rest);
}
}
