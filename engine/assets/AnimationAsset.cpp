/*
 * Reads an animation through the installed model reader and makes the tree entity that names the
 * file. Without a reader the result is null, which the base class records as a load error.
 */
#include "engine/assets/AnimationAsset.h"

#include "engine/assets/BundleAnimationReference.h"
#include "engine/assets/ModelReaders.h"

namespace Tavrel::Bundle
{
SmartPtr<BundleAssetReference> AnimationAsset::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleAnimationReference>();
    reference->SetAnimationName(GetFileName());
    return reference;
}

SmartPtr<RefCountedBase> AnimationAsset::Read() const
{
    return modelReaders.readAnimation ? modelReaders.readAnimation(GetFileName()) : nullptr;
}
}
