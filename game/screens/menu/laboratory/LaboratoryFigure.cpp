#include "game/screens/menu/laboratory/LaboratoryFigure.h"

namespace Tavrel
{
namespace
{
constexpr std::string_view Static = ".binmodel";
constexpr std::string_view Skinned = ".mesh";

SmartPtr<RefCountedBase> Read(const AsciiString& fileName)
{
    if (fileName.EndsWithNoCase(Static))
    {
        const SmartPtr<MeshModel> model = MeshModel::Read(fileName);
        if (model)
            model->BakeNodeTransforms();
        return model;
    }
    if (!fileName.EndsWithNoCase(Skinned))
        return LabModel::Import(fileName);
    const SmartPtr<SkinnedModel> model = SkinnedModel::Read(fileName);
    const AsciiString name = fileName.Substring(0, fileName.GetLength() - Skinned.size());
    for (const char* clip : {".anim", "_rest.anim"})
        if (const SmartPtr<SkeletalAnimation> animation = model ? SkeletalAnimation::Read(name + clip) : nullptr)
            model->AddAnimation(animation);
    return model;
}
}

bool LaboratoryFigure::IsFromModellingProgram(const AsciiString& fileName)
{
    return !fileName.EndsWithNoCase(Static) && !fileName.EndsWithNoCase(Skinned);
}

SmartPtr<RefCountedBase> LaboratoryFigure::Cache::Get(const AsciiString& fileName)
{
    const auto [found, isNew] = models.try_emplace(fileName);
    if (isNew)
        found->second = Read(fileName);
    return found->second;
}

LaboratoryFigure::LaboratoryFigure(Cache& cache, const AsciiString& fileName, float scale, float alpha) : scale(scale)
{
    const SmartPtr<RefCountedBase> model = cache.Get(fileName);
    if (!model)
        return;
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
    Place({});
}

void LaboratoryFigure::Place(const Matrix44& place)
{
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
    if (!skinned || std::exchange(isMoving, isMovingNow) == isMovingNow)
        return;
    constexpr float BlendTime = 0.25f;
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
