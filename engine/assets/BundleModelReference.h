#pragma once

#include "engine/assets/BundleAssetReference.h"
#include "engine/assets/ModelReaders.h"

namespace Tavrel::Bundle
{
// Names a 3D model. The animation references below it are loaded with it.
class BundleModelReference final : public BundleAssetReference
{
public:
    Property<AsciiString> modelName{this, "ModelName"};
    Property<bool> translateBinModel{this, "TranslateBinModel", true};
    Property<bool> crowdRender{this, "CrowdRender", false};

    void SetModel(const AsciiString& path, const ModelSettings& settings); // also sets its name

    SmartPtr<BundleAsset> AcquireAsset() const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    AsciiString GetDescriptionName(const AsciiString& path) const; // "crowd/fan (C) (T)"

    mutable std::vector<AsciiString> animations; // keys; those of children stay when the children go
};
}
