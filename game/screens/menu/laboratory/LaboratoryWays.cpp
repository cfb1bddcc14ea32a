/*
 * Moves things through the laboratory along nodes and clips of models. LaboratoryPath has no state
 * that changes and computes a looping transform for the time it's given, while LaboratoryWanderer
 * is advanced by Update. That counts down the rest, then steps towards the target; at a waypoint,
 * Arrive sets the rest and picks the next target at once, so during a rest the target is already
 * the node to go to afterwards.
 */
#include "game/screens/menu/laboratory/LaboratoryWays.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavrel
{
// Without a model, a clip or a channel the duration stays 0, which IsEmpty reports.
LaboratoryPath::LaboratoryPath(SmartPtr<LabModel> newModel) : model(std::move(newModel))
{
    if (!model || model->animations.empty() || model->animations[0].channels.empty())
        return;
    duration = model->animations[0].duration;
    node = model->animations[0].channels[0].node;
}

// Needs a path that isn't empty, as the model and the clip are used without a check. A translation
// or rotation that the clip lacks comes from the node's own transform.
Matrix44 LaboratoryPath::GetPlace(float time) const
{
    BoneKey key = model->nodeTransforms[size_t(node)].key;
    for (const LabAnimChannel& channel : model->animations[0].channels)
    {
        const Vector4 value = channel.GetValue(std::fmod(time, duration));
        if (channel.node != node)
            continue;
        if (channel.kind == LabAnimChannel::Kind::Translation)
            key.translation = {value.x, value.y, value.z};
        else if (channel.kind == LabAnimChannel::Kind::Rotation)
            key.rotation = value;
    }
    key.scale = Vector3::One;
    return key.ToMatrix();
}

LaboratoryWanderer::LaboratoryWanderer(SmartPtr<LabModel> newWays) : ways(std::move(newWays))
{
    for (size_t i = 0; ways && i < ways->nodeScripts.size(); ++i)
        if (ways->nodeScripts[i].nodeType == "spawn")
        {
            target = int(i);
            position = GetPosition(target);
            Arrive();
            return;
        }
}

// Continues to a neighbour, and only turns back if there is no other.
void LaboratoryWanderer::Arrive()
{
    const LabNodeScript& waypoint = ways->nodeScripts[size_t(target)];
    constexpr float StopTime = 2;
    constexpr float LongRestTime = 5;
    restTime = waypoint.nodeType == "stop" ? StopTime : waypoint.nodeType == "rest" ? LongRestTime : 0;
    std::vector<int> following;
    for (const AsciiString& name : waypoint.nodes)
        if (const int node = ways->FindNode(name); node >= 0 && node != target)
            following.push_back(node);
    // A single neighbour is kept even if the wanderer came from there, so a dead end sends it
    // back.
    if (following.size() > 1)
        std::erase(following, former);
    former = target;
    // With -1 it stands still from then on, since IsWalking needs a target.
    target = following.empty() ? -1 : following[random.NextBelow(uint32_t(following.size()))];
}

void LaboratoryWanderer::TurnTo(float wanted, float seconds)
{
    constexpr float Speed = 4; // radians per second
    // Takes the short way round: from 3 to -3 the turn is about 0.28, not -6.
    const float turn = std::remainder(wanted - heading, 2 * std::numbers::pi_v<float>);
    heading += std::clamp(turn, -Speed * seconds, Speed * seconds);
}

void LaboratoryWanderer::Update(float seconds)
{
    restTime -= seconds;
    if (!IsWalking())
        return TurnTo(0, seconds);
    constexpr float Speed = 0.55f; // units per second
    const Vector3 offset = GetPosition(target) - position;
    const float step = Speed * seconds;
    // Within one step counts as arrived, which also keeps an offset of zero away from Normalised.
    if (offset.Length() <= step)
        return Arrive();
    position += offset.Normalised() * step;
    TurnTo(std::atan2(offset.x, offset.z), seconds);
}

Matrix44 LaboratoryWanderer::GetPlace() const
{
    const float c = std::cos(heading);
    const float s = std::sin(heading);
    return {{c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, position.x, position.y, position.z, 1}};
}
}
