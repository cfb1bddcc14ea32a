/*
 * An asset that is told apart by its file name alone, since it has no settings; counting users and
 * loading are left to the base class.
 */
#pragma once

#include "engine/assets/BundleAsset.h"

namespace Tavrel::Bundle
{
class AnimationAsset final : public BundleAsset
{
public:
    using BundleAsset::BundleAsset;

    // Compares exactly, so the key must already have the spelling that MakeKey produces.
    bool Matches(const AsciiString& key) const { return GetFileName() == key; }
    SmartPtr<RefCountedBase> GetAnimation() const { return GetContent<RefCountedBase>(); } // null until it is loaded

    SmartPtr<BundleAssetReference> MakeReference() const override;

private:
    SmartPtr<RefCountedBase> Read() const override;
};
}
