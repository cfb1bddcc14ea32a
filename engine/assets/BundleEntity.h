#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::Bundle
{
class BundleAssetReference;

// A bundle. It loads and unloads all assets that are referenced below it together.
class BundleEntity final : public GameCore::GameCoreEntity
{
public:
    // The first two are buttons for an editor: setting one runs the command and sets it back to false.
    Property<bool> unloadContent{this, "Unload content", false};
    Property<bool> loadContent{this, "Load content", false};
    Property<bool> loadOnStartup{this, "Load On Startup", false};

    void LoadContent();
    void UnloadContent();

    enum class Status
    {
        Unloaded,
        Loading, // at least one asset isn't there yet
        Unused,  // other bundles have loaded some of its assets
        Ready    // all assets are loaded
    };
    Status GetStatus() const;

    bool IsContentLoaded() const { return isContentLoaded; } // also true while loading

    // The screen that the bundle belongs to; null while that doesn't exist
    void SetOwner(GameCoreEntity& newOwner) { owner = &newOwner; }
    GameCoreEntity* GetOwner() const { return owner.Get(); }

    // For bundles that are unloaded when Need hasn't been called for a while
    void Need();
    int CountFrameWithoutNeed() { return isNeededAtTimes ? ++framesWithoutNeed : 0; }

    Json::Value ToJson() const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    std::vector<BundleAssetReference*> GetReferences() const; // all below it

    GameCore::GameCoreEntityWeakPtr<> owner;
    bool isContentLoaded = false;
    bool isNeededAtTimes = false;
    int framesWithoutNeed = 0;
};
}
