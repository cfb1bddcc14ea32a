/*
 * Turns a shared model into one animated copy with its own clips, matrices and materials. Each
 * update first handles the waiting events, which start and stop clips, then advances the clips and
 * runs their commands, and at last computes the pose. Drawing and the camera only read the
 * matrices of the latest pose. Commands go out through a delegate, and what they send back as
 * events is kept for the following update.
 */
#include "engine/models/LabModelInstance.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Tavrel
{
namespace
{
constexpr float FrameRate = 60; // for "on_frame"

bool Contains(const std::vector<AsciiString>& names, const AsciiString& name)
{
    return std::find(names.begin(), names.end(), name) != names.end();
}
}

LabModelInstance::LabModelInstance(const SmartPtr<LabModel>& model) : model(model)
{
    nodeMatrices.resize(model->nodeTransforms.size());
    keys.resize(model->nodeTransforms.size());
    for (const LabSkin& skin : model->skins)
    {
        skins.emplace_back(skin.joints.size());
        std::vector<uint32_t>& bones = skinBones.emplace_back(skin.joints.size());
        std::iota(bones.begin(), bones.end(), 0u);
    }
    // These are copies, so changes to the shine or opacity of this instance leave the shared model
    // as it is.
    for (const LabPrimitive& primitive : model->primitives)
        materials.push_back(primitive.material);
    // Gives the matrices their resting pose, so that the instance can be drawn before its first
    // update.
    Pose();
}

void LabModelInstance::SetShine(float power)
{
    // Materials that light themselves are left alone.
    for (MeshMaterial& material : materials)
        if (material.selfIllumination == 0)
        {
            material.specularLevel = 1;
            material.specularPower = power;
            material.specularMethod = "mathbasedperpixel";
        }
}

// Scripts

void LabModelInstance::Run(const LabAction& action) const
{
    if (!onCommand || (!action.conditionVariable.IsEmpty() && getVariable &&
                       getVariable(action.conditionVariable) != action.conditionValue))
        return;
    for (const AsciiString& command : action.commands)
        onCommand(command);
}

void LabModelInstance::Run(const std::vector<LabAction>& actions) const
{
    for (const LabAction& action : actions)
        Run(action);
}

void LabModelInstance::Start()
{
    for (const int node : model->scriptedNodes)
        Run(model->nodeScripts[size_t(node)].onInit);
    // The clips are added, since otherwise each would stop the one started before it.
    for (size_t i = 0; i < model->animations.size(); ++i)
        if (const LabAnimation& clip = model->animations[i]; clip.playOn.empty() && clip.playAddOn.empty())
            Play(i, true);
}

void LabModelInstance::Press(int node) { Run(model->nodeScripts[size_t(node)].onPress); }

// Events wait for the next update because scripts send them while clips are being advanced.
void LabModelInstance::SendEvent(const AsciiString& name) { events.push_back(name); }

void LabModelInstance::HandleEvent(const AsciiString& name)
{
    // Stopping comes first, so a clip that both stops and starts on this event begins anew. Clips
    // removed here don't run their "on_finished" actions.
    std::erase_if(playing, [&](const Playing& one) { return Contains(model->animations[one.clip].stopOn, name); });
    for (size_t i = 0; i < model->animations.size(); ++i)
        if (const LabAnimation& clip = model->animations[i]; Contains(clip.playOn, name))
            Play(i, false);
        else if (Contains(clip.playAddOn, name))
            Play(i, true);
}

// Clips

void LabModelInstance::Play(size_t clip, bool isAdded)
{
    // An added clip replaces only its own earlier run, so a clip is never in the list twice.
    // Pushing it to the back also makes it the last to be applied in the pose.
    std::erase_if(playing, [&](const Playing& one) { return !isAdded || one.clip == clip; });
    playing.push_back({clip});
    Run(model->animations[clip].onStart);
}

// Moves a clip on and runs the actions of the frames it passes. A finished clip that keeps its
// last pose stays in the list, and the early return prevents it from finishing again.
void LabModelInstance::Advance(Playing& one, float seconds)
{
    const LabAnimation& clip = model->animations[one.clip];
    if (one.isOver)
        return;
    // The start counts and the end doesn't, so a frame on the border of two updates runs once.
    // Frame 30 is at 0.5 s: a step from 0.4 to 0.5 leaves it to the next one.
    const auto runFrames = [&](float from, float to)
    {
        for (const auto& [frame, action] : clip.onFrame)
            if (const float time = float(frame) / FrameRate; time >= from && time < to)
                Run(action);
    };
    runFrames(one.time, one.time + seconds);
    one.time += seconds;
    if (one.time < clip.duration)
        return;
    ++one.loops;
    // With a loopTime of 2, the first end gives 1 loop and the clip goes on; the second gives 2
    // and it is over. A clip without duration ends at once, which also keeps zero out of fmod.
    one.isOver = !clip.isLooping || (clip.loopTime >= 0 && one.loops >= clip.loopTime) || clip.duration <= 0;
    // The time beyond the end is carried over: 2.15 s in a clip of 2 s becomes 0.15 s, and the
    // frames before that still run below.
    one.time = one.isOver ? clip.duration : std::fmod(one.time, clip.duration);
    if (one.isOver)
        Run(clip.onFinished);
    else
        runFrames(0, one.time);
}

void LabModelInstance::Update(float seconds)
{
    handled.clear();
    // Swapping lets the actions of starting clips send new events without changing the list that
    // is being walked.
    handled.swap(events);
    for (const AsciiString& name : handled)
        HandleEvent(name);
    for (Playing& one : playing)
        Advance(one, seconds);
    std::erase_if(playing, [&](const Playing& one) { return one.isOver && !model->animations[one.clip].stopAtEnd; });
    Pose();
}

// Starts from the model's own transforms each time, so nodes without a playing channel return to
// rest. Clips are then laid over each other in playing order; at full share a later one replaces
// the earlier value.
void LabModelInstance::Pose()
{
    for (size_t i = 0; i < keys.size(); ++i)
        keys[i] = model->nodeTransforms[i].key;
    for (const Playing& one : playing)
    {
        const LabAnimation& clip = model->animations[one.clip];
        // Fading applies to the first run only: with a fadeIn of 0.5, a clip at 0.2 s has a share
        // of 0.4.
        const float share = clip.fadeIn > 0 && one.loops == 0 ? std::min(one.time / clip.fadeIn, 1.0f) : 1;
        for (const LabAnimChannel& channel : clip.channels)
        {
            BoneKey& key = keys[size_t(channel.node)];
            const Vector4 value = channel.GetValue(one.time);
            const Vector3 vector = {value.x, value.y, value.z};
            if (channel.kind == LabAnimChannel::Kind::Translation)
                key.translation = key.translation + (vector - key.translation) * share;
            else if (channel.kind == LabAnimChannel::Kind::Scale)
                key.scale = key.scale + (vector - key.scale) * share;
            else
                key.rotation = LabAnimChannel::MixRotations(key.rotation, value, share);
        }
    }
    // The order guarantees that the parent's matrix is already final when a child is multiplied by
    // it.
    for (const int node : model->nodeOrder)
    {
        const int parent = model->nodeTransforms[size_t(node)].parent;
        nodeMatrices[size_t(node)] = keys[size_t(node)].ToMatrix();
        if (parent >= 0)
            nodeMatrices[size_t(node)] = nodeMatrices[size_t(node)] * nodeMatrices[size_t(parent)];
    }
    // Takes a vertex from the mesh to the joint's own space, then to the joint's current place in
    // the model.
    for (size_t i = 0; i < skins.size(); ++i)
        for (size_t joint = 0; joint < skins[i].size(); ++joint)
            skins[i][joint] =
                model->skins[i].inverseBindMatrices[joint] * nodeMatrices[size_t(model->skins[i].joints[joint])];
}

bool LabModelInstance::GetCamera(ModelCamera& camera) const
{
    if (model->cameras.empty())
        return false;
    const LabCamera& lens = model->cameras.front();
    camera.place = GetNodeMatrix(lens.node) * world;
    // Removes the scale of the node and the world from the three axes; the position in the fourth
    // row stays.
    for (int axis = 0; axis < 3; ++axis)
    {
        float* row = camera.place.m + 4 * axis;
        const Vector3 direction = Vector3{row[0], row[1], row[2]}.Normalised();
        row[0] = direction.x;
        row[1] = direction.y;
        row[2] = direction.z;
    }
    camera.fieldOfView = lens.fieldOfView;
    camera.nearest = lens.nearest;
    camera.farthest = lens.farthest;
    return true;
}

void LabModelInstance::Draw(ModelRenderer& renderer) const
{
    const std::vector<ModelGeometry>& geometries = model->GetGeometries();
    for (size_t i = 0; i < geometries.size(); ++i)
    {
        const LabPrimitive& primitive = model->primitives[i];
        // Computed from the model's value, not from the previous result, or the opacity would
        // shrink with every draw.
        materials[i].opacity = primitive.material.opacity * opacity;
        for (const LabMesh::Use& use : model->meshes[primitive.mesh].uses)
        {
            const bool isSkinned = use.skin >= 0;
            // The matrices of a skin already contain the node transforms, so a skinned mesh needs
            // only the world.
            const Matrix44 matrix = isSkinned ? world : GetNodeMatrix(use.node) * world;
            ModelRenderer::Part part{.geometry = &geometries[i],
                                     .material = &materials[i],
                                     .lightmap = primitive.lightmap.texture.Get(),
                                     .world = matrix,
                                     .centre = matrix.TransformPoint((primitive.bounds.min + primitive.bounds.max) / 2),
                                     .indexCount = uint32_t(primitive.indices.size())};
            if (isSkinned)
            {
                part.skin = skins[size_t(use.skin)];
                part.skinBones = skinBones[size_t(use.skin)];
                part.boneWeights = 4;
            }
            renderer.Add(part);
        }
    }
}
}
