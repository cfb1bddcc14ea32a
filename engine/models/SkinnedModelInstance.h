#pragma once

#include "engine/models/ModelRenderer.h"
#include "engine/models/SkinnedModel.h"

namespace Tavrel
{
// A visible copy of a skinned model, with its own pose and materials. It doesn't allocate while it moves.
class SkinnedModelInstance final : public RefCountedBase
{
public:
    static SmartPtr<SkinnedModelInstance> Create(const SmartPtr<SkinnedModel>& model); // null without animations

    Matrix44 world;
    bool isVisible = true;
    bool isPaused = false;

    // Starts a clip after a transition from the current pose that takes blendSeconds.
    void Play(size_t clip, bool isLooping = true, float blendSeconds = 0);
    void Update(float seconds);
    bool IsFinished() const { return isFinished; }

    MeshMaterial& GetMaterial(size_t mesh) { return parts[mesh].material; } // unless an animation changes it
    int GetHighestLevel() const { return highestLevel; }

    void Draw(ModelRenderer& renderer); // with details according to its size on the screen

private:
    explicit SkinnedModelInstance(const SmartPtr<SkinnedModel>& model);

    struct Part
    {
        MeshMaterial material;
        AsciiString baseName; // without the level's suffix
        int level = 0;        // 0: finest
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
    float time = 0; // negative during the transition
    float blendTime = 0;
    bool isLooping = true;
    bool isFinished = false;
    std::vector<Matrix44> pose;
    std::vector<Matrix44> formerPose;
};
}
