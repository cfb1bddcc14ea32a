/*
 * Plays the clips of a shared skinned model and draws it in the resulting pose. Play and Update
 * move the time, and Pose turns it into a frame and skin matrices, mixed with the former pose
 * during a transition. Draw picks a level of detail from the size on the screen and adds each
 * batch of the meshes shown at that level. Parts, meshes and geometries are matched by index, so
 * their order has to stay the same.
 */
#include "engine/models/SkinnedModelInstance.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float FrameRate = 60;
constexpr int MaxLevels = 3;
}

SmartPtr<SkinnedModelInstance> SkinnedModelInstance::Create(const SmartPtr<SkinnedModel>& model)
{
    // At least one clip is required, because Play takes the number of clips minus one and Pose
    // reads a clip without checking.
    if (!model || model->GetClips().empty())
        return nullptr;
    return SmartPtr<SkinnedModelInstance>(new SkinnedModelInstance(model));
}

SkinnedModelInstance::SkinnedModelInstance(const SmartPtr<SkinnedModel>& model) : model(model)
{
    for (const SkinnedModel::Mesh& mesh : model->GetMeshes())
    {
        Part part{.material = mesh.material, .baseName = mesh.name};
        // Only the length of this text matters. It fits each level as long as levels have one
        // digit: "Arm_LOD_2" loses 6 characters and becomes "Arm" with level 2.
        constexpr std::string_view Suffix = "_LOD_1";
        for (int level = 1; level <= MaxLevels; ++level)
            if (AsciiString suffix = "_LOD_"; mesh.name.EndsWithNoCase(suffix.AppendInt(level)))
            {
                part.level = level;
                part.baseName = mesh.name.View().substr(0, mesh.name.View().size() - Suffix.size());
            }
        highestLevel = std::max(highestLevel, part.level);
        bounds.Add(mesh.bounds.min);
        bounds.Add(mesh.bounds.max);
        parts.push_back(std::move(part));
    }
    Pose();
    formerPose = pose;
}

// Animation

void SkinnedModelInstance::Play(size_t newClip, bool loops, float blendSeconds)
{
    // A clip number that is too high selects the last clip.
    clip = std::min(newClip, model->GetClips().size() - 1);
    isLooping = loops;
    isFinished = false;
    blendTime = std::max(blendSeconds, 0.0f);
    time = -blendTime;
    // Saved before Pose overwrites it. During a running transition this is the mixture on display,
    // so a new clip starts without a jump.
    formerPose = pose;
    Pose();
}

void SkinnedModelInstance::Update(float seconds)
{
    if (isPaused)
        return;
    time += seconds;
    Pose();
}

void SkinnedModelInstance::Pose()
{
    const SkinnedModel::Clip& played = model->GetClips()[clip];
    const int count = played.animation->GetFrameCount();
    const float length = float(count) / FrameRate;
    // A clip with 30 frames lasts 0.5 seconds, so when looping, a time of 1.25 becomes 0.25, which
    // is frame 15.
    if (isLooping && time >= length)
        time = std::fmod(time, length);
    isFinished = !isLooping && time >= length;
    // A negative time gives frame 0, so a transition leads to the new clip's first frame. A
    // finished clip stays on its last one.
    frame = isFinished ? count - 1 : std::clamp(int(time * FrameRate), 0, count - 1);
    model->GetSkinMatrices(played, frame, pose);
    if (time >= 0)
        return;
    // Rises from 0 to 1 as time goes from -blendTime to 0: with 0.2 seconds, a time of -0.05 gives
    // 0.75. Without a transition Play starts at 0, and the division isn't reached.
    const float share = time / blendTime + 1;
    for (size_t i = 0; i < pose.size(); ++i)
        for (size_t j = 0; j < std::size(pose[i].m); ++j)
            pose[i].m[j] = std::lerp(formerPose[i].m[j], pose[i].m[j], share);
}

const MeshMaterial& SkinnedModelInstance::GetShownMaterial(const Part& part) const
{
    // A track that is shorter than the clip holds its last material.
    for (const SkeletalAnimation::MaterialTrack& track : model->GetClips()[clip].materialTracks)
        if (track.name == part.material.name)
            return track.frames[std::min(size_t(frame), track.frames.size() - 1)];
    return part.material;
}

// Levels of detail

int SkinnedModelInstance::ChooseLevel(const ModelRenderer& renderer) const
{
    if (highestLevel == 0)
        return 0;
    const ModelCamera& camera = renderer.GetCamera();
    const Vector3 centre = world.TransformPoint((bounds.min + bounds.max) / 2);
    const float distance = (centre - camera.GetEye()).Dot(camera.GetDirection());
    const float height = TransformDirection(world, bounds.max - bounds.min).Length();
    // The lower limit keeps the divisor positive when the model is beside or behind the camera.
    // With a field of view of 90 degrees, a diagonal of 4 at distance 10 gives 4 / 20 = 0.2, which
    // is level 1.
    const float onScreen = height / std::max(2 * distance * std::tan(camera.fieldOfView / 2), camera.nearest);
    constexpr float MinHeights[] = {0.35f, 0.18f, 0.09f}; // as parts of the screen's, for levels 0 to 2
    const auto fitting =
        std::find_if(std::begin(MinHeights), std::end(MinHeights), [&](float least) { return onScreen >= least; });
    return int(fitting - std::begin(MinHeights));
}

// A mesh without this level shows the next finer one.
bool SkinnedModelInstance::IsShownAt(const Part& part, int level) const
{
    // If only "Arm" and "Arm_LOD_1" exist, level 2 shows "Arm_LOD_1". Parts with the same name and
    // level don't hide each other.
    return part.level <= level && std::none_of(parts.begin(), parts.end(),
                                               [&](const Part& other) {
                                                   return other.level > part.level && other.level <= level &&
                                                          other.baseName.EqualsNoCase(part.baseName);
                                               });
}

void SkinnedModelInstance::Draw(ModelRenderer& renderer)
{
    if (!isVisible)
        return;
    const std::vector<ModelGeometry>& geometries = model->GetGeometries();
    const int level = ChooseLevel(renderer);
    for (size_t i = 0; i < geometries.size(); ++i)
    {
        if (!IsShownAt(parts[i], level))
            continue;
        const SkinnedModel::Mesh& mesh = model->GetMeshes()[i];
        for (const SkinnedModel::Batch& batch : mesh.batches)
            renderer.Add({.geometry = &geometries[i],
                          .material = &GetShownMaterial(parts[i]),
                          .world = world,
                          .centre = world.TransformPoint((mesh.bounds.min + mesh.bounds.max) / 2),
                          .firstIndex = uint32_t(batch.firstIndex),
                          .indexCount = uint32_t(batch.indexCount),
                          .skin = pose,
                          .skinBones = batch.bones,
                          .boneWeights = mesh.boneWeights});
    }
}
}
