#include "engine/models/LabModel.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
int LabModel::FindNode(std::string_view nodeName) const
{
    const auto found = std::find_if(nodeTransforms.begin(), nodeTransforms.end(),
                                    [&](const LabNodeTransform& node) { return node.name == nodeName; });
    return found == nodeTransforms.end() ? -1 : int(found - nodeTransforms.begin());
}

const std::vector<ModelGeometry>& LabModel::GetGeometries()
{
    return geometries.Get(primitives, [](const LabPrimitive& primitive)
                          { return ModelGeometry(primitive.vertices, primitive.indices); });
}

Vector4 LabAnimChannel::GetValue(float time) const
{
    const auto next =
        std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == keys.begin())
        return keys.front().value;
    const Key& former = *std::prev(next);
    if (next == keys.end() || isStepped)
        return former.value;
    const float share = (time - former.time) / (next->time - former.time);
    return kind == Kind::Rotation ? MixRotations(former.value, next->value, share)
                                  : former.value + (next->value - former.value) * share;
}

// Keys are so close that linear interpolation is good enough.
Vector4 LabAnimChannel::MixRotations(Vector4 a, Vector4 b, float share)
{
    if (a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0)
        b = b * -1;
    const Vector4 mixed = a + (b - a) * share;
    const float length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    return length > 0 ? mixed * (1 / length) : a;
}
}
