#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::Bundle
{
class BundleAssetReference;

// A bundle: the references below it are loaded and unloaded together.
class BundleEntity final : public GameCore::GameCoreEntity
{
public:
    // The first two are buttons: they do it, and are false again.
    Property<bool> unloadContent{this, "Unload content", false};
    Property<bool> loadContent{this, "Load content", false};
    Property<bool> loadOnStartup{this, "Load On Startup", false};

    void LoadContent();
    void UnloadContent();

    enum class Status
    {
        Unloaded,
        Loading, // something that it uses
        Unused,  // what is loaded is only kept by others
        Ready    // all of it
    };
    Status GetStatus() const;

    // One with an owner is unloaded some time after the owner has gone.
    void SetOwner(GameCoreEntity& newOwner);
    GameCoreEntity* GetOwner() const { return owner.Get(); }
    bool HasLostOwner() const { return hasOwner && !owner; }

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    std::vector<BundleAssetReference*> GetReferences() const; // at any depth

    GameCore::GameCoreEntityWeakPtr<> owner;
    bool hasOwner = false;
};
}
