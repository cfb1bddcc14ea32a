/*
 * Turns a model's path, flags and animation list into a named entity, and back into a request to
 * the bundle manager. AcquireAsset combines the animations given to SetModel with those of the
 * child references.
 */
#include "engine/assets/BundleModelReference.h"

#include "engine/assets/BundleAnimationReference.h"
#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleModel.h"

#include <algorithm>

namespace Tavrel::Bundle
{
namespace
{
const RegisterComponentType<BundleModelReference, BundleAssetReference>
    registration("BundleModelReference", {.kinds = {"BundleAsset"}, .childKinds = {"BundleAnimation"}});

bool Contains(const std::vector<AsciiString>& names, const AsciiString& name)
{
    return std::find(names.begin(), names.end(), name) != names.end();
}
}

// The flags are set before the name, because GetDescriptionName reads them.
void BundleModelReference::SetModel(const AsciiString& path, const ModelSettings& settings)
{
    animations = settings.animations;
    translateBinModel = settings.translateBinModel;
    crowdRender = settings.crowdRender;
    SetName(GetDescriptionName(path));
    modelName = path;
}

void BundleModelReference::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    BundleAssetReference::OnPropertyChanged(property);
    if (&property == &modelName)
        RenameFrom("BundleModel", GetDescriptionName(modelName));
}

AsciiString BundleModelReference::GetDescriptionName(const AsciiString& path) const
{
    AsciiString name = GetDisplayName(path);
    if (crowdRender)
        name.Append(" (C)");
    if (translateBinModel)
        name.Append(" (T)");
    return name;
}

// Adds the children's keys to the remembered list, which is why that list is mutable. Two children
// with the same key add it once.
SmartPtr<BundleAsset> BundleModelReference::AcquireAsset() const
{
    for (const GameCoreEntity* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (const auto* animation = GameCore::Cast<BundleAnimationReference>(child))
            if (const AsciiString key = BundleManager::MakeKey(animation->animationName); !Contains(animations, key))
                animations.push_back(key);
    // The values in braces follow the order of the fields in ModelSettings.
    return BundleManager::GetInstance().GetModel(modelName, {translateBinModel, crowdRender, animations});
}
}
