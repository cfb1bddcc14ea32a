/*
 * Hands out one shared asset per file and settings, and maintains the tree whose references load
 * them. Requests from any thread meet in FindOrAdd under listLock, while changes to the tree stay
 * on the main thread, which PlaceInTree reaches through the queue. Screens drive their bundles
 * through two hooks: preparing a screen loads its bundle, and adding it makes it the owner. Update
 * then keeps bundles of enabled screens alive and lets the others expire. Initialise must come
 * first, since most of the tree code relies on the root.
 */
#include "engine/assets/BundleManager.h"

#include "engine/assets/AnimationAsset.h"
#include "engine/assets/AssetLoadJob.h"
#include "engine/assets/BundleAssetReference.h"
#include "engine/assets/BundleModel.h"
#include "engine/assets/BundleSound.h"
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/core/Path.h"
#include "engine/core/WorkerPool.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/EntityFileReader.h"

#include <algorithm>

namespace Tavrel::Bundle
{
using GameCore::Cast;
using GameCore::GameCoreEntity;
using GameCore::GameCoreEntityWeakPtr;

namespace
{
constexpr const char* BundleList = "bundles/bundlemanager.xml";
constexpr const char* UnbundledName = "[Unbundled]";
constexpr size_t MinWorkers = 4; // a model's job waits for those of its textures
}

BundleManager& BundleManager::GetInstance()
{
    static BundleManager manager;
    return manager;
}

void BundleManager::Initialise()
{
    // With too few workers, model jobs could occupy all of them while waiting for texture jobs
    // that never get to run.
    GetWorkerPool().EnsureWorkers(MinWorkers);
    root = GameCore::MakeEntity<BundleManagerRootNode>();
    unbundled = root->GetOrCreateChild(UnbundledName, ComponentTypeDescriptor::Of<BundleEntity>());
    isFirstUpdatePending = true;
    {
        // From here on requests from other threads get assets instead of null.
        const MutexLock lock(listLock);
        isRunning = true;
    }
    ReadBundleList();
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    interface.screenAdded.Add({this, &BundleManager::OnScreenAdded});
    interface.prepareScreen = {this, &BundleManager::PrepareScreen};
}

void BundleManager::ReadBundleList()
{
    TiXmlDocument document;
    // The list is optional; without it, bundles are read when they are first asked for.
    if (!FileSystem::GetInstance().Exists(BundleList) || !XmlFile::Load(BundleList, document))
        return;
    for (const TiXmlElement& list : XmlFile::Children(document))
        if (XmlFile::IsNamed(list, "BundleManager"))
            for (const TiXmlElement& bundle : XmlFile::Children(list))
            {
                const AsciiString name = XmlFile::GetText(bundle);
                LoadBundle(name);
                // Searches by the name of the entity that was read, so this also reports a file
                // whose bundle has a different name.
                if (!FindBundle(name))
                    Log("{0}:{1}: there is no bundle \"{2}\"", BundleList, bundle.Row(), name);
            }
}

void BundleManager::Shutdown()
{
    // Makes a second call, or one without Initialise, harmless.
    if (!root)
        return;
    UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    // The hooks go before the tree, because both would look for a bundle below the root.
    interface.screenAdded.Remove({this, &BundleManager::OnScreenAdded});
    interface.prepareScreen = {};
    ComponentDeletion::DeleteNow(root.Get());
    root.Reset();

    // Once isRunning is false, FindOrAdd returns null, so no late request can refill the lists.
    const MutexLock lock(listLock);
    isRunning = false;
    textures.clear();
    models.clear();
    animations.clear();
    sounds.clear();
}

void BundleManager::Update()
{
    if (!root)
        return;
    // Without this reset, jobs would keep posting themselves again once the limit for large assets
    // was reached.
    AssetLoadJob::BeginFrame();
    // Left to the first update, so that Initialise itself doesn't start loading these bundles.
    if (std::exchange(isFirstUpdatePending, false))
        for (BundleEntity* bundle : GetBundles())
            if (bundle->loadOnStartup)
                bundle->LoadContent();
    const int downScale = UserInterfaceManager::GetInstance().GetTextures().GetDownScale();
    // Calling LoadContent on a loaded bundle makes its references look up their assets again.
    // Those that get the same asset as before keep it without reloading.
    if (std::exchange(loadedDownScale, downScale) != downScale)
        for (BundleEntity* bundle : GetBundles())
            if (bundle->IsContentLoaded())
                bundle->LoadContent(); // loads the textures at the new size
    UnloadUnneeded();
}

// Waits a while, in case the screen is opened again.
void BundleManager::UnloadUnneeded()
{
    constexpr int PatienceInFrames = 120;
    bool isAnyUnloaded = false;
    for (GameCoreEntity* child = root->GetFirstChild(); child; child = child->GetNextSibling())
    {
        auto* bundle = Cast<BundleEntity>(child);
        // A bundle whose screen is disabled or gone isn't needed. Bundles that never had a call to
        // Need return 0 from the counter and so stay.
        if (const auto* screen = Cast<ComponentScreen>(bundle ? bundle->GetOwner() : nullptr);
            screen && screen->IsEnabled())
            bundle->Need();
        else if (bundle && bundle->CountFrameWithoutNeed() > PatienceInFrames)
        {
            bundle->UnloadContent();
            isAnyUnloaded = true;
        }
    }
    if (isAnyUnloaded)
        ReleaseUndrawnTextures();
}

// Hidden components still hold their textures, but don't need the pixels.
void BundleManager::ReleaseUndrawnTextures()
{
    // Textures that an asset still holds must survive, even if nothing draws them at the moment.
    std::unordered_set<const Texture2D*> kept;
    {
        // Held just for the loop, so other threads can request assets while the library releases
        // textures.
        const MutexLock lock(listLock);
        for (const SmartPtr<BundleTexture>& asset : textures)
            if (const SmartPtr<Texture2D> texture = asset->GetTexture())
                kept.insert(texture.Get());
    }
    GetTextureLibrary().ReleaseUndrawn(kept);
}

// Bundles

std::vector<BundleEntity*> BundleManager::GetBundles() const
{
    std::vector<BundleEntity*> bundles;
    for (GameCoreEntity* child = root->GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* bundle = Cast<BundleEntity>(child))
            bundles.push_back(bundle);
    return bundles;
}

void BundleManager::LoadBundle(const AsciiString& name)
{
    // The name "shop" gives "bundles/shop.xml".
    const AsciiString path = Format("bundles/{0}.xml", name);
    // A bundle that is already in the tree isn't read again, so changes made to it at run time are
    // kept.
    if (name.IsEmpty() || FindBundle(name) || !FileSystem::GetInstance().Exists(path))
        return;
    const SmartPtr<GameCoreEntity> bundle = GameCore::ReadEntityFile(path);
    if (bundle && bundle->IsKindOf<BundleEntity>())
        root->AddChild(bundle);
    else if (bundle)
        Log("{0}: a BundleEntity is expected, not a {1}", path, bundle->GetTypeName());
}

BundleEntity* BundleManager::FindBundle(const AsciiString& name) const
{
    return root ? Cast<BundleEntity>(root->FindChild(name)) : nullptr;
}

BundleEntity& BundleManager::FindOrCreateBundle(const AsciiString& name)
{
    // The file has priority: once an empty bundle of that name existed, LoadBundle would skip the
    // file.
    LoadBundle(name);
    if (BundleEntity* bundle = FindBundle(name))
        return *bundle;
    const SmartPtr<BundleEntity> bundle = GameCore::MakeEntity<BundleEntity>();
    bundle->SetName(name);
    root->AddChild(bundle);
    return *bundle;
}

BundleEntity& BundleManager::FillBundle(const AsciiString& name, const std::vector<SmartPtr<BundleAsset>>& assets)
{
    BundleEntity& bundle = FindOrCreateBundle(name);
    // New assets are placed before old ones are removed, so an asset in both sets stays in use
    // throughout. Going from a, b to b, c first adds c, then deletes a, and b isn't reloaded.
    for (const SmartPtr<BundleAsset>& asset : assets)
        if (asset)
            PlaceReference(asset, &bundle);
    GameCoreEntity* next = nullptr;
    for (GameCoreEntity* child = bundle.GetFirstChild(); child; child = next)
    {
        // Fetched now, because the child may be deleted below.
        next = child->GetNextSibling();
        // Compares direct children only; entities that aren't references are left alone.
        if (const auto* reference = Cast<BundleAssetReference>(child);
            reference && std::find(assets.begin(), assets.end(), reference->GetAsset()) == assets.end())
            ComponentDeletion::DeleteNow(child);
    }
    return bundle;
}

BundleEntity& BundleManager::GetScreenBundle(const AsciiString& screen)
{
    // A screen without a bundle file gets an empty bundle, which is Ready immediately.
    return FindOrCreateBundle(Format("UIScreen_Bundle_{0}", screen));
}

void BundleManager::OnScreenAdded(ComponentScreen& screen) { GetScreenBundle(screen.GetName()).SetOwner(screen); }

bool BundleManager::PrepareScreen(const AsciiString& screen)
{
    BundleEntity& bundle = GetScreenBundle(screen);
    // Starts the loading if necessary and restarts the countdown, so repeated calls keep the
    // bundle from expiring before the screen opens.
    bundle.Need();
    // Tests for Loading rather than Ready: a reference that names no asset would keep the bundle
    // from becoming Ready, and the screen would never open.
    return bundle.GetStatus() != BundleEntity::Status::Loading;
}

GameCoreEntity* BundleManager::FindEntityByPath(const AsciiString& path) const
{
    return root ? root->FindByFullPath(path) : nullptr;
}

// Assets

AsciiString BundleManager::MakeKey(const AsciiString& path) { return PathNormalize(path).ToLower(); }

// Asset types need a constructor and a Matches method that take the key and then the settings in
// the same order. A new asset isn't loaded yet; that takes a user.
template <typename Asset, typename... Settings>
SmartPtr<Asset> BundleManager::FindOrAdd(std::vector<SmartPtr<Asset>>& assets, const AsciiString& path,
                                         const Settings&... settings)
{
    const AsciiString key = MakeKey(path);
    // Covers both search and insertion, so two threads that ask for the same file get the same
    // asset. The returned pointer is copied before the lock ends, as another insertion could move
    // the elements.
    const MutexLock lock(listLock);
    if (!isRunning || key.IsEmpty())
        return nullptr;
    const auto known = std::find_if(assets.begin(), assets.end(),
                                    [&](const SmartPtr<Asset>& asset) { return asset->Matches(key, settings...); });
    // Assets remain listed after they are unloaded, so a later request finds the same object.
    return known == assets.end() ? assets.emplace_back(MakeSmart<Asset>(key, settings...)) : *known;
}

SmartPtr<BundleTexture> BundleManager::GetTexture(const AsciiString& path, const TextureSettings& settings)
{
    // The settings are part of the identity: one file requested with two different settings gives
    // two assets.
    return FindOrAdd(textures, path, settings);
}

SmartPtr<BundleModel> BundleManager::GetModel(const AsciiString& path, const ModelSettings& settings)
{
    return FindOrAdd(models, path, settings);
}

SmartPtr<AnimationAsset> BundleManager::GetAnimation(const AsciiString& path) { return FindOrAdd(animations, path); }

SmartPtr<BundleSound> BundleManager::GetSound(const AsciiString& name) { return FindOrAdd(sounds, name); }

void BundleManager::PlaceInTree(SmartPtr<BundleAsset> asset, GameCoreEntityWeakPtr<> user)
{
    // The lambda holds the asset but refers to the user weakly. If the user is gone by then, the
    // asset is treated as one without a user.
    MainThreadQueue::GetInstance().Post(
        [this, asset = std::move(asset), user]
        {
            // Shutdown may have come between the request and this call.
            if (root)
                PlaceReference(asset, user.Get());
        });
}

void BundleManager::PlaceReference(const SmartPtr<BundleAsset>& asset, GameCoreEntity* user)
{
    if (!user && IsInAnyBundle(*asset))
        return;
    GameCoreEntity& parent = user ? *user : *unbundled;
    // Asks what each reference names now, not what it last used, so one that was never used is
    // found as well and no duplicate is added.
    for (GameCoreEntity* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* known = Cast<BundleAssetReference>(child); known && known->AcquireAsset() == asset)
        {
            known->UseAsset();
            return;
        }
    const SmartPtr<BundleAssetReference> reference = asset->MakeReference();
    parent.AddChild(reference);
    reference->UseAsset();
}

// Walks the tree for a reference that keeps the asset loaded. One in an unloaded bundle doesn't
// count, because it wouldn't hold the asset.
bool BundleManager::IsInAnyBundle(const BundleAsset& asset) const
{
    const GameCoreEntity* entity = root->GetFirstChild();
    while (entity)
    {
        const auto* reference = Cast<BundleAssetReference>(entity);
        if (reference && reference->IsUsingAsset() && reference->GetAsset() == &asset)
            return true;
        // Steps over the contents of "[Unbundled]". Otherwise an asset listed just there would
        // pass as bundled, and PlaceReference would return without using it again.
        entity =
            entity == unbundled.Get() ? entity->NextSkippingChildren(root.Get()) : entity->NextInSubtree(root.Get());
    }
    return false;
}
}
