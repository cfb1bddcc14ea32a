/*
 * Loads a model file together with the textures and animations it needs, and keeps the result as
 * one content object. Read asks modelReaders for the model, requests its assets from the bundle
 * manager, waits for them, and attaches them before it calls Finish. The Parts it returns is the
 * content that GetModel later looks into.
 */
#include "engine/assets/BundleModel.h"

#include "engine/assets/AnimationAsset.h"
#include "engine/assets/AssetUse.h"
#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleModelReference.h"
#include "engine/assets/BundleTexture.h"

#include <algorithm>

namespace Tavrel::Bundle
{
// The model with what keeps its textures and animations loaded
struct BundleModel::Parts : RefCountedBase
{
    SmartPtr<ModelContent> model;
    std::vector<AssetUse> uses;
};

// The test works one way: an own list of {run, idle} satisfies a wish for {run}, but not for {run,
// jump}. Order and duplicates in the wanted list don't matter, and an empty one matches.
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

SmartPtr<RefCountedBase> BundleModel::Read() const
{
    const auto parts = MakeSmart<Parts>();
    parts->model = modelReaders.readModel ? modelReaders.readModel(GetFileName(), settings) : nullptr;
    if (!parts->model)
        return nullptr;

    // All of them load at the same time.
    BundleManager& manager = BundleManager::GetInstance();
    // Requests come first and waiting later, since waiting inside these loops would load the
    // assets one after another. The name is kept because SetTexture needs it.
    std::vector<std::pair<AsciiString, SmartPtr<BundleTexture>>> textures;
    std::vector<SmartPtr<AnimationAsset>> animations;
    for (const AsciiString& name : parts->model->GetTextureNames())
        if (const SmartPtr<BundleTexture> texture = manager.GetTexture(name, {}))
        {
            textures.emplace_back(name, texture);
            parts->uses.emplace_back(texture);
        }
    // Animations named for a static model are ignored.
    if (parts->model->IsAnimated())
        for (const AsciiString& name : settings.animations)
            if (const SmartPtr<AnimationAsset> animation = manager.GetAnimation(name))
            {
                animations.push_back(animation);
                parts->uses.emplace_back(animation);
            }

    for (const auto& [name, texture] : textures)
        parts->model->SetTexture(name, StaticCast<Texture2D>(texture->WaitForContent()));
    // An animation without content is left out; the model still counts as read.
    for (const SmartPtr<AnimationAsset>& asset : animations)
        if (const SmartPtr<RefCountedBase> animation = asset->WaitForContent())
            parts->model->AddAnimation(animation);
    parts->model->Finish();
    return parts;
}
}
