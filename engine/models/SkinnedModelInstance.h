#pragma once

#include "engine/models/ModelRenderer.h"
#include "engine/models/SkinnedModel.h"

namespace Tavrel
{
// One drawn copy of a skinned model, with its own pose and materials. Nothing in it asks for memory once it moves.
class SkinnedModelInstance final : public RefCountedBase
{
public:
    static SmartPtr<SkinnedModelInstance> Create(const SmartPtr<SkinnedModel>& model); // nothing without animations

    Matrix44 world;
    bool isVisible = true;
    bool isPaused = false;

    // From the pose of now it takes so many seconds to get into the clip, which begins then.
    void Play(size_t clip, bool isLooping = true, float blendSeconds = 0);
    void Update(float seconds);
    bool IsFinished() const { return isFinished; }

    MeshMaterial& GetMaterial(size_t mesh) { return parts[mesh].material; } // while no animation changes it
    int GetLevelOfDetail(size_t mesh) const { return parts[mesh].level; }
    int GetHighestLevel() const { return highestLevel; }

    void Draw(ModelRenderer& renderer); // each mesh in the level that its size on the screen asks for

private:
    explicit SkinnedModelInstance(const SmartPtr<SkinnedModel>& model);

    struct Part
    {
        MeshMaterial material;
        AsciiString baseName; // without the level
        int level = 0;        // 0 is the finest
    };

    void Pose();
    int ChooseLevel(const ModelRenderer& renderer) const;
    bool IsShownAt(const Part& part, int level) const;
    const MeshMaterial& GetShownMaterial(const Part& part) const;

    const SmartPtr<SkinnedModel> model;
    std::vector<Part> parts; // by mesh
    MeshBounds bounds;
    int highestLevel = 0;

    size_t clip = 0;
    int frame = 0;
    float time = 0; // below 0 while it blends
    float blendTime = 0;
    bool isLooping = true;
    bool isFinished = false;
    std::vector<Matrix44> pose;
    std::vector<Matrix44> formerPose;
};
}
