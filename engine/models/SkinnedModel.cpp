#include "engine/models/SkinnedModel.h"

#include "engine/core/Log.h"
#include "engine/models/SkinnedModelBuilder.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
Matrix44 ToMatrix(const BoneKey& key)
{
    const auto [x, y, z, w] = key.rotation;
    const Vector3 rows[] = {
        Vector3{1 - 2 * y * y - 2 * z * z, 2 * x * y - 2 * z * w, 2 * x * z + 2 * y * w} * key.scale.x,
        Vector3{2 * x * y + 2 * z * w, 1 - 2 * x * x - 2 * z * z, 2 * y * z - 2 * x * w} * key.scale.y,
        Vector3{2 * x * z - 2 * y * w, 2 * y * z + 2 * x * w, 1 - 2 * x * x - 2 * y * y} * key.scale.z,
        key.translation};
    Matrix44 matrix;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 3; ++column)
            matrix.m[4 * row + column] = rows[row][column];
    return matrix;
}
}

SmartPtr<SkinnedModel> SkinnedModel::Read(const AsciiString& path, bool isForCrowds)
{
    std::optional<MeshFile> file = MeshFile::Read(path, MeshFile::Kind::Skinned);
    if (!file)
        return nullptr;
    const auto model = MakeSmart<SkinnedModel>();
    model->isForCrowds = isForCrowds;
    SkinnedModelBuilder(*model).Build(std::move(*file));
    return model;
}

// Animations

const SkinnedModel::Clip* SkinnedModel::AttachAnimation(const SmartPtr<const SkeletalAnimation>& animation)
{
    if (!animation || animation->GetFrameCount() < 1)
        return nullptr;
    const std::vector<SkeletalAnimation::Bone>& moved = animation->GetBones();
    Clip clip{.animation = animation, .bones = {0}, .animatedMaterials = {}, .crowdFrames = {}};
    for (size_t i = 1; i < bones.size(); ++i)
    {
        const auto match = std::find_if(moved.begin(), moved.end(),
                                        [&](const SkeletalAnimation::Bone& bone) {
                                            return bone.name.EqualsNoCase(bones[i].name) &&
                                                   bone.parent.EqualsNoCase(bones[i].parentName);
                                        });
        if (match == moved.end())
            return nullptr;
        clip.bones.push_back(size_t(match - moved.begin()));
    }
    for (const Mesh& mesh : meshes)
    {
        const auto& tracks = animation->GetMaterialTracks();
        const auto track = std::find_if(tracks.begin(), tracks.end(),
                                        [&](const auto& other) { return other.name == mesh.material.name; });
        if (track != tracks.end() && (track->changes || track->frames.front() != mesh.material))
            clip.animatedMaterials.push_back(track->name);
    }
    return &clips.emplace_back(std::move(clip));
}

std::vector<Matrix44> SkinnedModel::GetSkinMatrices(const Clip& clip, int frame) const
{
    const int shown = std::clamp(frame, 0, clip.animation->GetFrameCount() - 1);
    std::vector<Matrix44> matrices(bones.size());
    for (const size_t bone : boneOrder)
        if (bone != 0)
            matrices[bone] = ToMatrix(clip.animation->GetKey(clip.bones[bone], shown)) * matrices[bones[bone].parent];
    for (size_t bone = 0; bone < bones.size(); ++bone)
        matrices[bone] = bones[bone].inverseBindMatrix * matrices[bone];
    return matrices;
}

void SkinnedModel::AddAnimation(const SmartPtr<RefCountedBase>& animation)
{
    const auto skeletal = StaticCast<const SkeletalAnimation>(animation);
    if (!AttachAnimation(skeletal))
        Log("{0}: this animation is for another skeleton than the model's", skeletal->GetPath());
}

// Crowds are drawn without bones: each frame is there with all its vertices.
void SkinnedModel::Finish()
{
    if (isForCrowds)
        for (Clip& clip : clips)
            BakeCrowdFrames(clip);
}

void SkinnedModel::BakeCrowdFrames(Clip& clip) const
{
    clip.crowdFrames.resize(meshes.size());
    for (int frame = 0; frame < clip.animation->GetFrameCount(); ++frame)
    {
        const std::vector<Matrix44> matrices = GetSkinMatrices(clip, frame);
        for (size_t i = 0; i < meshes.size(); ++i)
        {
            const Mesh& mesh = meshes[i];
            std::vector<Clip::PointAndNormal>& moved = clip.crowdFrames[i].emplace_back(mesh.vertices.size());
            for (const Batch& batch : mesh.batches)
                for (size_t index = batch.firstIndex; index < batch.firstIndex + batch.indexCount; ++index)
                {
                    const Vertex& vertex = mesh.vertices[mesh.indices[index]];
                    Clip::PointAndNormal& result = moved[mesh.indices[index]] = {};
                    for (const BoneInfluence& influence : vertex.influences)
                    {
                        const Matrix44& matrix = matrices[batch.bones[influence.bone]];
                        result.position += matrix.TransformPoint(vertex.position) * influence.weight;
                        result.normal += TransformDirection(matrix, vertex.normal) * influence.weight;
                    }
                }
        }
    }
}

// Textures

std::vector<AsciiString> SkinnedModel::GetTextureNames() const
{
    std::vector<AsciiString> names;
    for (const Mesh& mesh : meshes)
        mesh.material.AddTextureNames(names);
    return names;
}

void SkinnedModel::SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture)
{
    for (Mesh& mesh : meshes)
        mesh.material.SetTexture(name, texture);
}
}
