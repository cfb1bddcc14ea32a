#pragma once

#include "engine/assets/BundleEntity.h"
#include "engine/assets/BundleManagerRootNode.h"
#include "engine/assets/BundleTexture.h"
#include "engine/assets/ModelReaders.h"
#include "engine/ui/components/ComponentScreen.h"

namespace Tavrel::Bundle
{
class AnimationAsset;
class BundleModel;
class BundleSound;

// Owns all bundles and assets. The bundles form a tree of entities: the root, the bundles, and references to the assets
// in them. Each bundle is read from "bundles/NAME.xml"; "bundles/bundlemanager.xml" lists those to read at start-up.
// Every screen has one too, which is loaded before the screen opens and unloaded after it has closed.
//
// Any thread can request assets; everything else is for the main thread only.
class BundleManager
{
public:
    static BundleManager& GetInstance();

    void Initialise();
    void Shutdown();
    void Update(); // once a frame

    // Bundles
    BundleEntity* FindBundle(const AsciiString& name) const;
    BundleEntity& FindOrCreateBundle(const AsciiString& name); // reads its file first, if it has one
    // Replaces a bundle's contents with these assets, for content that is only known to code.
    BundleEntity& FillBundle(const AsciiString& name, const std::vector<SmartPtr<BundleAsset>>& assets);
    bool PrepareScreen(const AsciiString& screen); // loads its bundle; returns true once it is loaded
    GameCore::GameCoreEntity* FindEntityByPath(const AsciiString& path) const; // "$ROOT_BundleManager$.shop.coin"

    // Assets by file name; null for an empty name, and before Initialise. An AssetUse or a reference loads them.
    SmartPtr<BundleTexture> GetTexture(const AsciiString& path, const TextureSettings& settings);
    SmartPtr<BundleModel> GetModel(const AsciiString& path, const ModelSettings& settings);
    SmartPtr<AnimationAsset> GetAnimation(const AsciiString& path);
    SmartPtr<BundleSound> GetSound(const AsciiString& name);

    // Adds a reference to the asset below the user, usually a bundle, in the next frame. Without a user, it goes into
    // the bundle "[Unbundled]", unless another bundle already has the asset. Thread-safe.
    void PlaceInTree(SmartPtr<BundleAsset> asset, GameCore::GameCoreEntityWeakPtr<> user);

    static AsciiString MakeKey(const AsciiString& path); // the same for every spelling of a path

private:
    template <typename Asset, typename... Settings>
    SmartPtr<Asset> FindOrAdd(std::vector<SmartPtr<Asset>>& assets, const AsciiString& path,
                              const Settings&... settings);
    void ReadBundleList();
    void LoadBundle(const AsciiString& name);
    std::vector<BundleEntity*> GetBundles() const;
    void PlaceReference(const SmartPtr<BundleAsset>& asset, GameCore::GameCoreEntity* user);
    bool IsInAnyBundle(const BundleAsset& asset) const;
    BundleEntity& GetScreenBundle(const AsciiString& screen);
    void OnScreenAdded(ComponentScreen& screen);
    void UnloadUnneeded();
    void ReleaseUndrawnTextures();

    SmartPtr<BundleManagerRootNode> root;
    GameCore::GameCoreEntityWeakPtr<> unbundled;
    bool isFirstUpdatePending = true;
    int loadedDownScale = 0;

    Mutex listLock; // guards the following
    bool isRunning = false;
    std::vector<SmartPtr<BundleTexture>> textures;
    std::vector<SmartPtr<BundleModel>> models;
    std::vector<SmartPtr<AnimationAsset>> animations;
    std::vector<SmartPtr<BundleSound>> sounds;
};
}
