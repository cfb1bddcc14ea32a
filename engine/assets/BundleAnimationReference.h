#pragma once

#include "engine/assets/BundleAssetReference.h"

namespace Tavrel::Bundle
{
// Names an animation of 3D models. Below a model's reference it belongs to that model.
class BundleAnimationReference final : public BundleAssetReference
{
public:
    Property<AsciiString> animationName{this, "AnimationName"};

    void SetAnimationName(const AsciiString& name); // also sets its name

    SmartPtr<BundleAsset> AcquireAsset() const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};
}
