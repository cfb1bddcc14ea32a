/*
 * Connects an animation's file name in the bundle tree with its asset. The name is a property, and
 * the asset is looked up from it whenever the base class asks, so a change takes effect at the
 * next UseAsset.
 */
#include "engine/assets/BundleAnimationReference.h"

#include "engine/assets/AnimationAsset.h"
#include "engine/assets/BundleManager.h"

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleAnimationReference, BundleAssetReference>
    registration("BundleAnimationReference", {.kinds = {"BundleAsset", "BundleAnimation"}, .childKinds = {""}});
}

void BundleAnimationReference::SetAnimationName(const AsciiString& name)
{
    // Set first, so that RenameFrom no longer finds the initial name when the property changes.
    SetName(GetDisplayName(name));
    animationName = name;
}

void BundleAnimationReference::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    BundleAssetReference::OnPropertyChanged(property);
    // A new entity that is given "walk.anim" becomes "walk"; one that already has another name
    // keeps it.
    if (&property == &animationName)
        RenameFrom("BundleAnimation", GetDisplayName(animationName));
}

SmartPtr<BundleAsset> BundleAnimationReference::AcquireAsset() const
{
    return BundleManager::GetInstance().GetAnimation(animationName);
}
}
