/*
 * Gathers the bundles that a run needs and has them loaded before it starts. Begin makes the list
 * anew, with the bundle of the player's own equipment first and then those that RunContent names
 * for the request. Keep asks for all of them again in each frame and reports when none is loading
 * any more. LoadScenery goes through the same list, so it depends on an earlier Begin.
 */
#include "game/gameplay/world/RunAssets.h"

#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleSound.h"
#include "engine/assets/BundleTextureReference.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/skeleton/BundleFigure.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunContent.h"

#include <algorithm>

namespace Tavrel
{
using Bundle::BundleAsset;
using Bundle::BundleAssetReference;
using Bundle::BundleEntity;
using Bundle::BundleManager;

void RunAssets::Begin(const RunRequest& request, const Loadout& loadout)
{
    // Filled by the first Begin only; later runs reuse the same shaders.
    if (shaders.empty())
        for (const char* shader : {"background_render", "particles_render", "fast_vertex_unlit", "simple_vertex"})
            shaders.push_back(FindOrAddNamedEntry(shader));
    areLoaded = false;
    bundles = {&PackWardrobe(loadout)};
    for (const AsciiString& name : RunContent::GetBundleNames(request))
        bundles.push_back(&BundleManager::GetInstance().FindOrCreateBundle(name));
}

// Creates the bundle for the player's equipment and finds, which no bundle file can list
BundleEntity& RunAssets::PackWardrobe(const Loadout& loadout)
{
    RunContent content;
    content.AddHero(loadout);
    std::vector<SmartPtr<BundleAsset>> wanted;
    for (const DefSprite* sprite : content.GetSprites())
        wanted.push_back(BundleFigure::Get({sprite->filename, sprite->filenameSkel, sprite->skin}));
    for (const AsciiString& picture : content.GetPictures())
        wanted.push_back(BundleManager::GetInstance().GetTexture(picture, {}));
    for (const AsciiString& sound : content.GetSounds())
        wanted.push_back(BundleManager::GetInstance().GetSound(sound));
    return BundleManager::GetInstance().FillBundle("wardrobe", wanted);
}

bool RunAssets::Keep()
{
    for (BundleEntity* bundle : bundles)
        bundle->Need();
    // Any status except Loading counts, so a bundle that ends in another state doesn't hold up the
    // run.
    const auto isLoaded = [](const BundleEntity* bundle)
    { return bundle->GetStatus() != BundleEntity::Status::Loading; };
    // Once true, the answer stays true until the next Begin, even if a bundle should be loading
    // again.
    areLoaded = areLoaded || std::all_of(bundles.begin(), bundles.end(), isLoaded);
    return areLoaded;
}

void RunAssets::LoadScenery(GameplayWorld& world) const
{
    for (const BundleEntity* bundle : bundles)
        for (const GameCore::GameCoreEntity* child = bundle->GetFirstChild(); child; child = child->GetNextSibling())
            if (const auto* texture = GameCore::Cast<Bundle::BundleTextureReference>(child);
                texture && texture->textureName->EndsWith(".etc"))
                world.GetBackground().LoadPicture(BundleAssetReference::GetDisplayName(texture->textureName));
}
}
