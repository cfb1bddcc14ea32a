/*
 * Keeps a sound's name in a property and uses it to get the asset from the bundle manager.
 * SetSoundName sets the entity's name and the property together.
 */
#include "engine/assets/BundleSoundReference.h"

#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleSound.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleSoundReference, BundleAssetReference>
    registration("BundleSoundReference", {.kinds = {"BundleAsset", "BundleSound"}, .childKinds = {""}});
}

void BundleSoundReference::SetSoundName(const AsciiString& name)
{
    SetName(GetDisplayName(name));
    soundName = name;
}

// Compares addresses, so only a change of soundName itself leads to RenameFrom.
void BundleSoundReference::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    BundleAssetReference::OnPropertyChanged(property);
    if (&property == &soundName)
        RenameFrom("BundleSound", GetDisplayName(soundName));
}

SmartPtr<BundleAsset> BundleSoundReference::AcquireAsset() const
{
    return BundleManager::GetInstance().GetSound(soundName);
}
}
