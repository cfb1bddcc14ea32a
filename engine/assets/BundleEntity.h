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

    bool IsContentLoaded() const { return isContentLoaded; } // or on its way

    // The screen whose bundle it is; none while that isn't there
    void SetOwner(GameCoreEntity& newOwner) { owner = &newOwner; }
    GameCoreEntity* GetOwner() const { return owner.Get(); }

    // For what is only loaded while it is needed: loads it, and counts anew how long it wasn't.
    void Need();
    int CountFrameWithoutNeed() { return isNeededAtTimes ? ++framesWithoutNeed : 0; }

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    std::vector<BundleAssetReference*> GetReferences() const; // at any depth

    GameCore::GameCoreEntityWeakPtr<> owner;
    bool isContentLoaded = false;
    bool isNeededAtTimes = false;
    int framesWithoutNeed = 0;
};
}
