#pragma once

#include "engine/entity/SceneRoot.h"
#include "engine/ui/core/UserInterfaceLayer.h"

namespace Tavrel
{
struct LayerInfo;
struct VelloUIProjectConfiguration;

// The interface's layers, from the lowest to the highest. Files call them by name, components by number.
class UserInterfaceLayers
{
public:
    explicit UserInterfaceLayers(const VelloUIProjectConfiguration& project);
    ~UserInterfaceLayers();
    UserInterfaceLayers(const UserInterfaceLayers&) = delete;
    UserInterfaceLayers& operator=(const UserInterfaceLayers&) = delete;

    auto begin() const { return layers.begin(); }
    auto end() const { return layers.end(); }

    UserInterfaceLayer* Find(int number) const; // null if there is none
    UserInterfaceLayer* Find(const AsciiString& name) const;
    int GetNumber(const AsciiString& name) const;      // -1 if there is none
    AsciiString GetName(int number) const;             // "< use parent >" for -1
    int GetNumberBeside(int number, int offset) const; // of the layer that many places above or below; -1 for none

    GameCore::GameCoreEntity* FindEntity(const AsciiString& path) const; // for paths like "$ROOT_Layer$.menu"

private:
    void Add(const std::vector<LayerInfo>& infos, uint32_t phases);

    std::vector<std::unique_ptr<UserInterfaceLayer>> layers;
    SmartPtr<GameCore::SceneRoot> entities; // has a child for each layer
};
}
