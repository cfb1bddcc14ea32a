#pragma once

#include "engine/assets/ModelReaders.h"
#include "engine/models/MeshBounds.h"
#include "engine/models/MeshFile.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/SkeletalAnimation.h"

namespace Tavrel
{
// A 3D model whose vertices follow bones, shared by its instances. It is prepared for a GPU that moves them: a vertex
// follows three bones at most, and a draw has to know sixty at most.
class SkinnedModel final : public Bundle::ModelContent
{
public:
    static constexpr const char* SceneRoot = "-sceneroot-"; // the first bone, which never moves
    static constexpr size_t MostInfluences = 3;
    static constexpr size_t MostBonesInBatch = 60;

    struct Vertex : MeshVertex
    {
        std::vector<BoneInfluence> influences; // a bone counts by its place in the batch
    };
    // What one draw can do
    struct Batch
    {
        std::vector<uint32_t> bones;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };
    struct Mesh
    {
        AsciiString name;
        MeshMaterial material;
        Matrix44 nodeMatrix;
        MeshBounds bounds;
        std::vector<Vertex> vertices;
        std::vector<uint16_t> indices; // triangles
        std::vector<Batch> batches;
        int boneWeights = 0; // that a vertex has at most
    };
    struct Bone
    {
        AsciiString name;
        AsciiString parentName;
        Matrix44 inverseBindMatrix;
        size_t parent = 0;
    };

    // An animation that fits the model's skeleton
    struct Clip
    {
        SmartPtr<const SkeletalAnimation> animation;
        std::vector<size_t> bones;                                    // the animation's, for each of the model's
        std::vector<SkeletalAnimation::MaterialTrack> materialTracks; // of those that differ from the model's

        struct PointAndNormal
        {
            Vector3 position;
            Vector3 normal;
        };
        std::vector<std::vector<std::vector<PointAndNormal>>>
            crowdFrames; // by mesh, frame, vertex; when it was asked for
    };

    static SmartPtr<SkinnedModel> Read(const AsciiString& path, bool isForCrowds = false); // nothing when that fails

    const std::vector<Mesh>& GetMeshes() const { return meshes; }
    const std::vector<Bone>& GetBones() const { return bones; }
    const std::vector<size_t>& GetBoneOrder() const { return boneOrder; } // parents before children
    const std::vector<Clip>& GetClips() const { return clips; }

    const Clip* AttachAnimation(const SmartPtr<const SkeletalAnimation>& animation); // nothing when it doesn't fit
    // What turns the vertices into the frame's pose, for each bone; a frame that isn't there is the nearest one. The
    // list is used again, so that a pose that is kept asks for memory once.
    void GetSkinMatrices(const Clip& clip, int frame, std::vector<Matrix44>& matrices) const;

    const std::vector<ModelGeometry>& GetGeometries(); // of each mesh; main thread

    std::vector<AsciiString> GetTextureNames() const override;
    bool IsAnimated() const override { return true; }
    void SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture) override;
    void AddAnimation(const SmartPtr<RefCountedBase>& animation) override;
    void Finish() override;

private:
    friend class SkinnedModelBuilder;

    void BakeCrowdFrames(Clip& clip) const;

    std::vector<Mesh> meshes;
    std::vector<Bone> bones;
    std::vector<size_t> boneOrder;
    std::vector<Clip> clips;
    ModelGeometries geometries;
    bool isForCrowds = false;
};
}
