/*
 * Keeps a sound in the shared SoundBank for as long as the asset is loaded. Read and OnUnload must
 * use the same file name, so that the sound that was loaded is the one released.
 */
#include "engine/assets/BundleSound.h"

#include "engine/assets/BundleSoundReference.h"
#include "engine/audio/SoundBank.h"

namespace Tavrel::Bundle
{
SmartPtr<BundleAssetReference> BundleSound::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleSoundReference>();
    reference->SetSoundName(GetFileName());
    return reference;
}

SmartPtr<RefCountedBase> BundleSound::Read() const { return SoundBank::GetInstance().Load(GetFileName()); }

void BundleSound::OnUnload() { SoundBank::GetInstance().Unload(GetFileName()); }
}
