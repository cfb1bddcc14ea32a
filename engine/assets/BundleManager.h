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

// All bundles and all assets. Bundles lie in a tree: the root, the bundles, and references to assets in them. Each
// bundle has a file, "bundles/NAME.xml"; "bundles/bundlemanager.xml" names those that are there from the start. What a
// screen shows is in a bundle, too: that one is loaded before the screen opens, and unloaded after it has closed.
//
// Assets may be asked for by any thread; everything else belongs to the main thread.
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
    // For what only code knows: has the bundle refer to these assets and no others, and loads them.
    BundleEntity& FillBundle(const AsciiString& name, const std::vector<SmartPtr<BundleAsset>>& assets);
    bool PrepareScreen(const AsciiString& screen); // for one that will open: loads its bundle; true when that is loaded
    GameCore::GameCoreEntity* FindEntityByPath(const AsciiString& path) const; // "$ROOT_BundleManager$.shop.coin"

    // Assets by their files; nothing for an empty name, and while the manager doesn't run. They are loaded when an
    // AssetUse or a reference uses them.
    SmartPtr<BundleTexture> GetTexture(const AsciiString& path, const TextureSettings& settings);
    SmartPtr<BundleModel> GetModel(const AsciiString& path, const ModelSettings& settings);
    SmartPtr<AnimationAsset> GetAnimation(const AsciiString& path);
    SmartPtr<BundleSound> GetSound(const AsciiString& name);

    // Has a reference below the user, usually a bundle, use the asset from the next frame on. Without a user it lies in
    // the bundle "[Unbundled]", unless another bundle has the asset. From any thread.
    void PlaceInTree(SmartPtr<BundleAsset> asset, GameCore::GameCoreEntityWeakPtr<> user);

    static AsciiString MakeKey(const AsciiString& path); // one for all ways to write a path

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

    Mutex listLock; // over what follows
    bool isRunning = false;
    std::vector<SmartPtr<BundleTexture>> textures;
    std::vector<SmartPtr<BundleModel>> models;
    std::vector<SmartPtr<AnimationAsset>> animations;
    std::vector<SmartPtr<BundleSound>> sounds;
};
}
