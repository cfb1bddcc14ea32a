#pragma once

#include "engine/assets/BundleAsset.h"
#include "game/gameplay/skeleton/SpineData.h"

namespace Tavrel
{
// Has a figure read before anybody shows it: its skeleton, its pictures, and what instances know of its animations.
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
    static SmartPtr<BundleFigure> Get(const Names& names); // one for all who name the same; none without an atlas

    explicit BundleFigure(const Names& names) : BundleAsset(names.atlas), names(names) {}
    SmartPtr<Bundle::BundleAssetReference> MakeReference() const override;

private:
    struct Content;

    SmartPtr<RefCountedBase> Read() const override;
    SmartPtr<RefCountedBase> TakeOver(SmartPtr<RefCountedBase> read) const override;

    const Names names;
};
}
