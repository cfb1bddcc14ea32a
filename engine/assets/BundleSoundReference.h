/*
 * Declares an entity that refers to a sound by name and gets the asset from the bundle manager on
 * request.
 */
#pragma once

#include "engine/assets/BundleAssetReference.h"

namespace Tavrel::Bundle
{
class BundleSoundReference final : public BundleAssetReference
{
public:
    Property<AsciiString> soundName{this, "SoundName"};

    void SetSoundName(const AsciiString& name); // also sets its name

    SmartPtr<BundleAsset> AcquireAsset() const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};
}
