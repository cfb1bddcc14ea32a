#pragma once

#include "engine/assets/BundleAsset.h"
#include "engine/assets/ModelReaders.h"

namespace Tavrel::Bundle
{
// A 3D model with the textures of its materials and the animations named in its settings. It counts as loaded when they
// all are, and keeps them loaded.
class BundleModel final : public BundleAsset
{
public:
    BundleModel(const AsciiString& key, const ModelSettings& settings) : BundleAsset(key), settings(settings) {}

    // True even if it has more animations than wanted
    bool Matches(const AsciiString& key, const ModelSettings& wanted) const;
    SmartPtr<ModelContent> GetModel() const; // null until it is loaded

    SmartPtr<BundleAssetReference> MakeReference() const override;

private:
    struct Parts;

    SmartPtr<RefCountedBase> Read() const override;

    const ModelSettings settings;
};
}
