#pragma once

#include "engine/assets/ModelReaders.h"
#include "engine/models/MeshBounds.h"
#include "engine/models/MeshFile.h"
#include "engine/models/ModelGeometry.h"
#include "engine/models/SkeletalAnimation.h"

namespace Tavrel
{
// A 3D model with bones, shared by its instances. It is prepared for the GPU: a vertex follows at most three bones, and
// a draw uses at most sixty.
class SkinnedModel final : public Bundle::ModelContent
{
public:
    static constexpr const char* SceneRoot = "-sceneroot-"; // name of the first bone, which never moves
    static constexpr size_t MaxInfluences = 3;
    static constexpr size_t MaxBonesInBatch = 60;

    struct Vertex : MeshVertex
    {
        std::vector<BoneInfluence> influences; // bones are indices into the batch's list
    };
    // Triangles for one draw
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
        int boneWeights = 0; // per vertex, at most
    };
    struct Bone
    {
        AsciiString name;
        AsciiString parentName;
        Matrix44 inverseBindMatrix;
        size_t parent = 0;
    };

    // An animation that matches the model's skeleton
    struct Clip
    {
        SmartPtr<const SkeletalAnimation> animation;
        std::vector<size_t> bones; // for each of the model's bones, the animation's
        std::vector<SkeletalAnimation::MaterialTrack>
            materialTracks; // only where they differ from the model's materials

        struct PointAndNormal
        {
            Vector3 position;
            Vector3 normal;
        };
        std::vector<std::vector<std::vector<PointAndNormal>>> crowdFrames; // by mesh, frame and vertex; only for crowds
    };

    static SmartPtr<SkinnedModel> Read(const AsciiString& path, bool isForCrowds = false); // null if that fails

    const std::vector<Mesh>& GetMeshes() const { return meshes; }
    const std::vector<Bone>& GetBones() const { return bones; }
    const std::vector<size_t>& GetBoneOrder() const { return boneOrder; } // parents before children
    const std::vector<Clip>& GetClips() const { return clips; }

    const Clip* AttachAnimation(const SmartPtr<const SkeletalAnimation>& animation); // null if it doesn't match
    // For each bone, the matrix that moves vertices into the frame's pose. The frame is clamped. Reuse the list, so
    // that it doesn't allocate again.
    void GetSkinMatrices(const Clip& clip, int frame, std::vector<Matrix44>& matrices) const;

    const std::vector<ModelGeometry>& GetGeometries(); // for each mesh; main thread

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
