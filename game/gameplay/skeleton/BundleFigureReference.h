#pragma once

#include "engine/assets/BundleAssetReference.h"

namespace Tavrel
{
// Refers to a figure in a bundle.
class BundleFigureReference final : public Bundle::BundleAssetReference
{
public:
    Property<AsciiString> atlasName{this, "AtlasName"}; // files without their extensions
    Property<AsciiString> skeletonName{this, "SkeletonName"};
    Property<AsciiString> skin{this, "Skin"};

    SmartPtr<Bundle::BundleAsset> AcquireAsset() const override;
};
}
