/*
 * Loads a figure's data and pictures as one bundle asset and shares it between all who ask for the
 * same names. Get finds or makes the asset, Read loads the skeleton and waits for the pictures,
 * and TakeOver passes the data to the shared cache. The resulting Content holds both until it is
 * destroyed, when the data is released again.
 */
#include "game/gameplay/skeleton/BundleFigure.h"

#include "engine/assets/AssetUse.h"
#include "engine/assets/BundleManager.h"
#include "engine/core/WeakPtr.h"
#include "game/gameplay/skeleton/BundleFigureReference.h"

namespace Tavrel
{
// The cached figure and its pictures
struct BundleFigure::Content : RefCountedBase
{
    ~Content() override { ReleaseSpineData(data); }

    std::unique_ptr<SpineData> read; // until the cache has it
    SpineData* data = nullptr;
    std::vector<Bundle::AssetUse> pictures;
};

SmartPtr<BundleFigure> BundleFigure::Get(const Names& names)
{
    // Weak pointers don't keep figures alive: after the last user has gone, the entry stays and
    // the next call fills it again.
    static auto& figures = *new std::map<Names, WeakPtr<BundleFigure>>;
    if (names.atlas.IsEmpty())
        return nullptr;
    WeakPtr<BundleFigure>& known = figures[names];
    SmartPtr<BundleFigure> figure = known.Lock();
    if (!figure)
        known = figure = MakeSmart<BundleFigure>(names);
    return figure;
}

std::vector<Bundle::AssetUse> BundleFigure::Use(const std::vector<Names>& figures)
{
    std::vector<Bundle::AssetUse> uses;
    for (const Names& names : figures)
        if (const SmartPtr<BundleFigure> figure = Get(names))
            uses.emplace_back(figure);
    return uses;
}

std::vector<Bundle::AssetUse> BundleFigure::LoadNow(const std::vector<Names>& figures)
{
    std::vector<Bundle::AssetUse> uses = Use(figures);
    for (const Bundle::AssetUse& use : uses) // they load at the same time
        use.GetAsset().WaitForLoad();
    return uses;
}

SmartPtr<Bundle::BundleAssetReference> BundleFigure::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleFigureReference>();
    reference->SetName(names.atlas + " " + names.skin);
    reference->atlasName = names.atlas;
    reference->skeletonName = names.skeleton;
    reference->skin = names.skin;
    return reference;
}

SmartPtr<RefCountedBase> BundleFigure::Read() const
{
    const auto content = MakeSmart<Content>();
    // Only the reading treats an empty skin as "default". As keys of the map the two differ, so
    // they make two assets.
    content->read = ReadSpineData(names.atlas, names.skeleton, names.skin.IsEmpty() ? "default" : names.skin);
    if (!content->read->skeletonData)
        return nullptr;
    std::vector<SmartPtr<Bundle::BundleTexture>> pictures; // they load at the same time
    for (const std::unique_ptr<SpineTexture>& page : content->read->textures)
        if (const auto picture = Bundle::BundleManager::GetInstance().GetTexture(page->path, {}))
        {
            pictures.push_back(picture);
            content->pictures.emplace_back(picture);
        }
    for (const SmartPtr<Bundle::BundleTexture>& picture : pictures)
        picture->WaitForContent();
    return content;
}

SmartPtr<RefCountedBase> BundleFigure::TakeOver(SmartPtr<RefCountedBase> read) const
{
    // Null means that Read failed, and is passed on unchanged. Otherwise the content gives up its
    // own copy and keeps a pointer to the cached data.
    if (const SmartPtr<Content> content = StaticCast<Content>(read))
        content->data = &AcquireSpineData(std::move(content->read));
    return read;
}
}
