/*
 * Loads a model with bones, ties animations to its skeleton and produces poses, geometry and baked
 * crowd frames. Attaching an animation makes a clip that maps the model's bones to the
 * animation's, and the poses are computed through that map. Finish has to come after the
 * animations are added, since it bakes just the clips that exist by then.
 */
#include "engine/models/SkinnedModel.h"

#include "engine/core/Log.h"
#include "engine/models/SkinnedModelBuilder.h"

#include <algorithm>

namespace Tavrel
{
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
    // GetSkinMatrices clamps to the last frame, and without frames that upper limit would be -1,
    // below the lower one.
    if (!animation || animation->GetFrameCount() < 1)
        return nullptr;
    const std::vector<SkeletalAnimation::Bone>& moved = animation->GetBones();
    Clip clip{.animation = animation, .bones = {0}, .materialTracks = {}, .crowdFrames = {}};
    // Every bone of the model needs a counterpart with the same name and parent name, ignoring
    // case. Extra bones in the animation do no harm, and the order may differ. A mismatch returns
    // before the model is changed.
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
        // A track that never changes and equals the mesh's material would have no effect, so it is
        // left out.
        if (track != tracks.end() && !track->frames.empty() &&
            (track->changes || track->frames.front() != mesh.material))
            clip.materialTracks.push_back(*track);
    }
    // Hands the meshes' textures to the clip's own copies of the materials; the shared animation
    // stays as it is. Textures set on the model later don't reach this clip, so they should be set
    // before attaching.
    for (const Mesh& mesh : meshes)
        for (const MeshMaterial::TextureUse& use : mesh.material.textures)
            for (SkeletalAnimation::MaterialTrack& track : clip.materialTracks)
                for (MeshMaterial& frame : track.frames)
                    if (use.texture)
                        frame.SetTexture(use.name, use.texture);
    // The pointer is valid only until another animation is attached, as the vector may then move
    // its clips.
    return &clips.emplace_back(std::move(clip));
}

void SkinnedModel::GetSkinMatrices(const Clip& clip, int frame, std::vector<Matrix44>& matrices) const
{
    const int shown = std::clamp(frame, 0, clip.animation->GetFrameCount() - 1);
    matrices.resize(bones.size());
    matrices[0] = {};
    // Parents come first in this order, so the parent's matrix already leads to model space when a
    // child is multiplied with it.
    for (const size_t bone : boneOrder)
        if (bone != 0)
            matrices[bone] = clip.animation->GetKey(clip.bones[bone], shown).ToMatrix() * matrices[bones[bone].parent];
    // This needs a loop of its own, because children must see their parent's matrix without the
    // inverse bind matrix. For a bone bound at x = 5 and posed at x = 7, a vertex at 6 goes to 1
    // and then to 8.
    for (size_t bone = 0; bone < bones.size(); ++bone)
        matrices[bone] = bones[bone].inverseBindMatrix * matrices[bone];
}

void SkinnedModel::AddAnimation(const SmartPtr<RefCountedBase>& animation)
{
    const auto skeletal = StaticCast<const SkeletalAnimation>(animation);
    if (!AttachAnimation(skeletal))
        Log("{0}: this animation is for another skeleton than the model's", skeletal->GetPath());
}

// For drawing a crowd without bones. The game has no crowds; the content compiler warns of models that ask for them.
void SkinnedModel::Finish()
{
    if (isForCrowds)
        for (Clip& clip : clips)
            BakeCrowdFrames(clip);
}

void SkinnedModel::BakeCrowdFrames(Clip& clip) const
{
    clip.crowdFrames.resize(meshes.size());
    std::vector<Matrix44> matrices;
    for (int frame = 0; frame < clip.animation->GetFrameCount(); ++frame)
    {
        GetSkinMatrices(clip, frame, matrices);
        for (size_t i = 0; i < meshes.size(); ++i)
        {
            const Mesh& mesh = meshes[i];
            // Vertices that no batch refers to keep the list's initial value.
            std::vector<Clip::PointAndNormal>& moved = clip.crowdFrames[i].emplace_back(mesh.vertices.size());
            for (const Batch& batch : mesh.batches)
                for (size_t index = batch.firstIndex; index < batch.firstIndex + batch.indexCount; ++index)
                {
                    const Vertex& vertex = mesh.vertices[mesh.indices[index]];
                    // Triangles share vertices, so one may come up repeatedly. Starting from zero
                    // each time keeps its weighted sums from doubling.
                    Clip::PointAndNormal& result = moved[mesh.indices[index]] = {};
                    for (const BoneInfluence& influence : vertex.influences)
                    {
                        // An influence refers to the batch's list: bone 2 in a batch with bones
                        // {0, 7, 9} is the model's bone 9.
                        const Matrix44& matrix = matrices[batch.bones[influence.bone]];
                        result.position += matrix.TransformPoint(vertex.position) * influence.weight;
                        result.normal += TransformDirection(matrix, vertex.normal) * influence.weight;
                    }
                }
        }
    }
}

const std::vector<ModelGeometry>& SkinnedModel::GetGeometries()
{
    const auto make = [](const Mesh& mesh)
    {
        std::vector<ModelVertex> vertices(mesh.vertices.size());
        for (size_t i = 0; i < vertices.size(); ++i)
        {
            const Vertex& vertex = mesh.vertices[i];
            vertices[i] = {.position = vertex.position, .normal = vertex.normal, .texCoord = vertex.texCoord};
            vertices[i].SetColour(vertex.colour);
            for (size_t influence = 0; influence < vertex.influences.size(); ++influence)
            {
                // The index stays relative to the batch, whose limit of sixty bones lets it fit
                // into a byte. Whoever draws the batch must supply its bone list as well.
                vertices[i].bones[influence] = uint8_t(vertex.influences[influence].bone);
                vertices[i].weights[int(influence)] = vertex.influences[influence].weight;
            }
        }
        return ModelGeometry(vertices, mesh.indices);
    };
    return geometries.Get(meshes, make);
}

// Textures

std::vector<AsciiString> SkinnedModel::GetTextureNames() const
{
    std::vector<AsciiString> names;
    for (const Mesh& mesh : meshes)
        mesh.material.AddTextureNames(names);
    return names;
}

// Passes the texture to every mesh, as several materials may use the same name.
void SkinnedModel::SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture)
{
    for (Mesh& mesh : meshes)
        mesh.material.SetTexture(name, texture);
}
}
