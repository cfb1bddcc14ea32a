/*
 * Wraps three kinds of models so that the scene can place, update and draw them alike. The ending
 * of the file name decides which kind the constructor creates, and the other methods act on
 * whichever instance exists. A figure whose file can't be read has none, so its methods do
 * nothing. The cache passed to the constructor keeps the loaded files in use and so has to outlive
 * the figure's need for them.
 */
#include "game/screens/menu/laboratory/LaboratoryFigure.h"

#include "engine/assets/BundleManager.h"
#include "engine/assets/BundleModel.h"
#include "engine/core/FileSystem.h"

namespace Tavrel
{
namespace
{
constexpr std::string_view Static = ".binmodel";
constexpr std::string_view Skinned = ".mesh";

// A model with bones has its animations beside it, for walking and for resting.
std::vector<AsciiString> FindAnimations(const AsciiString& fileName)
{
    // Walking comes first, as SetMoving() plays clip 0 for it. For "robot.mesh" these are
    // "robot.anim" and "robot_rest.anim", as far as they exist.
    std::vector<AsciiString> animations;
    if (fileName.EndsWithNoCase(Skinned))
        for (const char* clip : {".anim", "_rest.anim"})
            if (const AsciiString file = fileName.Substring(0, fileName.GetLength() - Skinned.size()) + clip;
                FileSystem::GetInstance().Exists(file))
                animations.push_back(Bundle::BundleManager::MakeKey(file));
    return animations;
}
}

bool LaboratoryFigure::IsFromModellingProgram(const AsciiString& fileName)
{
    return !fileName.EndsWithNoCase(Static) && !fileName.EndsWithNoCase(Skinned);
}

SmartPtr<Bundle::ModelContent> LaboratoryFigure::Cache::Get(const AsciiString& fileName)
{
    const SmartPtr<Bundle::BundleModel> file =
        Bundle::BundleManager::GetInstance().GetModel(fileName, {.animations = FindAnimations(fileName)});
    if (!file)
        return nullptr;
    // Held for the life of the cache; asking for the same file again adds another entry.
    uses.emplace_back(file);
    file->WaitForLoad(); // usually, the screen's bundle has loaded it
    return file->GetModel();
}

LaboratoryFigure::LaboratoryFigure(Cache& cache, const AsciiString& fileName, float scale, float alpha) : scale(scale)
{
    const SmartPtr<Bundle::ModelContent> model = cache.Get(fileName);
    if (!model)
        return;
    // The static casts below rely on the ending alone, so it has to agree with the kind of model
    // that the file gives.
    if (fileName.EndsWithNoCase(Static))
    {
        mesh = MakeSmart<MeshModelInstance>(StaticCast<MeshModel>(model));
        for (MeshMaterial& material : mesh->materials)
            material.opacity *= alpha;
    }
    else if (fileName.EndsWithNoCase(Skinned))
    {
        const auto own = StaticCast<SkinnedModel>(model);
        restClip = own->GetClips().size() - 1;
        skinned = SkinnedModelInstance::Create(own);
        for (size_t i = 0; skinned && i < own->GetMeshes().size(); ++i)
            skinned->GetMaterial(i).opacity *= alpha;
    }
    else
    {
        scene = MakeSmart<LabModelInstance>(StaticCast<LabModel>(model));
        scene->opacity = alpha;
    }
    // Applies the scale at once, since the rooms from the properties are never placed again.
    Place({});
}

void LaboratoryFigure::Place(const Matrix44& place)
{
    // The scale comes first, so it enlarges the model around its own origin and leaves the
    // position alone: with scale 2, a place at (1, 0, 0) stays there.
    const Matrix44 world = Matrix44::Scale(Vector3::One * scale) * place;
    if (mesh)
        mesh->world = world;
    if (skinned)
        skinned->world = world;
    if (scene)
        scene->world = world;
}

void LaboratoryFigure::SetMoving(bool isMovingNow)
{
    // Called at each update, so an unchanged state has to return early or the clip would start
    // again each time. The state begins as moving, and a first call with true does nothing.
    if (!skinned || std::exchange(isMoving, isMovingNow) == isMovingNow)
        return;
    constexpr float BlendTime = 0.25f;
    // A restClip of 0 means that the one clip is for walking; standing still then pauses it.
    if (restClip > 0)
        skinned->Play(isMovingNow ? 0 : restClip, true, BlendTime);
    else
        skinned->isPaused = !isMovingNow;
}

void LaboratoryFigure::Update(float seconds)
{
    if (skinned)
        skinned->Update(seconds);
    if (scene)
        scene->Update(seconds);
}

void LaboratoryFigure::Draw(ModelRenderer& renderer) const
{
    if (mesh)
        mesh->Draw(renderer);
    if (skinned)
        skinned->Draw(renderer);
    if (scene)
        scene->Draw(renderer);
}
}
