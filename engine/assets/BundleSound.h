#pragma once

#include "engine/assets/BundleAsset.h"

namespace Tavrel::Bundle
{
// A sound effect that is kept decoded in the sound bank, so that it plays without delay.
class BundleSound final : public BundleAsset
{
public:
    using BundleAsset::BundleAsset;

    bool Matches(const AsciiString& key) const { return GetFileName() == key; }

    SmartPtr<BundleAssetReference> MakeReference() const override;

private:
    SmartPtr<RefCountedBase> Read() const override;
    void OnUnload() override;
};
}
