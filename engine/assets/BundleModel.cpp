#include "engine/assets/BundleModel.h"

#include "engine/assets/AnimationAsset.h"
#include "engine/assets/AssetUse.h"
#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleModelReference.h"
#include "engine/assets/BundleTexture.h"

#include <algorithm>

namespace Tavrel::Bundle
{
// The model with what it needs
struct BundleModel::Parts : RefCountedBase
{
    SmartPtr<ModelContent> model;
    std::vector<std::pair<AsciiString, SmartPtr<BundleTexture>>> textures; // by the names in its materials
    std::vector<SmartPtr<AnimationAsset>> animations;
    std::vector<AssetUse> uses; // of all these
};

bool BundleModel::Matches(const AsciiString& key, const ModelSettings& wanted) const
{
    const auto& own = settings.animations;
    return GetFileName() == key && settings.translateBinModel == wanted.translateBinModel &&
           settings.crowdRender == wanted.crowdRender &&
           std::all_of(wanted.animations.begin(), wanted.animations.end(),
                       [&](const AsciiString& name) { return std::find(own.begin(), own.end(), name) != own.end(); });
}

SmartPtr<ModelContent> BundleModel::GetModel() const
{
    const SmartPtr<Parts> parts = GetContent<Parts>();
    return parts ? parts->model : nullptr;
}

SmartPtr<BundleAssetReference> BundleModel::MakeReference() const
{
    const auto reference = GameCore::MakeEntity<BundleModelReference>();
    reference->SetModel(GetFileName(), settings);
    return reference;
}

BundleAsset::Content BundleModel::Read() const
{
    const auto parts = MakeSmart<Parts>();
    parts->model = modelReaders.readModel ? modelReaders.readModel(GetFileName(), settings) : nullptr;
    if (!parts->model)
        return nullptr;

    BundleManager& manager = BundleManager::GetInstance();
    for (const AsciiString& name : parts->model->GetTextureNames())
        if (const SmartPtr<BundleTexture> texture = manager.GetTexture(name, {}))
        {
            parts->textures.emplace_back(name, texture);
            parts->uses.emplace_back(texture);
        }
    for (const AsciiString& name : settings.animations)
        if (const SmartPtr<AnimationAsset> animation = manager.GetAnimation(name))
        {
            parts->animations.push_back(animation);
            parts->uses.emplace_back(animation);
        }
    for (const auto& [name, texture] : parts->textures)
        texture->WaitForFile();
    for (const SmartPtr<AnimationAsset>& animation : parts->animations)
        animation->WaitForFile();
    return parts;
}

BundleAsset::Content BundleModel::Complete(Content read)
{
    if (!read)
        return nullptr;
    const SmartPtr<Parts> parts = StaticCast<Parts>(read);
    for (const auto& [name, texture] : parts->textures)
    {
        texture->WaitForLoad();
        parts->model->SetTexture(name, texture->GetTexture());
    }
    for (const SmartPtr<AnimationAsset>& asset : parts->animations)
    {
        asset->WaitForLoad();
        if (const SmartPtr<RefCountedBase> animation = asset->GetAnimation())
            parts->model->AddAnimation(animation);
    }
    return parts;
}
}
