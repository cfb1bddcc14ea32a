#pragma once

#include "engine/assets/AssetUse.h"
#include "engine/assets/BundleAsset.h"
#include "game/gameplay/skeleton/SpineData.h"

#include <vector>

namespace Tavrel
{
// Loads a figure before it is first shown: its skeleton, its pictures, and the data about its animations that all
// instances share.
class BundleFigure final : public Bundle::BundleAsset
{
public:
    struct Names
    {
        AsciiString atlas;    // without ".atlas"
        AsciiString skeleton; // without ".skel"; empty: the atlas's own
        AsciiString skin;     // empty: "default"

        auto operator<=>(const Names&) const = default;
    };
    static SmartPtr<BundleFigure> Get(const Names& names); // shared; null without an atlas
    // Begins to load them. They stay loaded as long as the result exists.
    static std::vector<Bundle::AssetUse> Use(const std::vector<Names>& figures);
    static std::vector<Bundle::AssetUse> LoadNow(const std::vector<Names>& figures); // also waits until they are there

    explicit BundleFigure(const Names& names) : BundleAsset(names.atlas), names(names) {}
    SmartPtr<Bundle::BundleAssetReference> MakeReference() const override;

private:
    struct Content;

    SmartPtr<RefCountedBase> Read() const override;
    SmartPtr<RefCountedBase> TakeOver(SmartPtr<RefCountedBase> read) const override;

    const Names names;
};
}
