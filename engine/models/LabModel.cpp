/*
 * Looks things up in an imported model and samples its clips. The two texture methods belong
 * together: the names that one collects are those under which the other puts a texture into each
 * place that uses it. Sampling finds the keys around a moment and mixes them, with rotations
 * handled apart from other values.
 */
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

std::vector<AsciiString> LabModel::GetTextureNames() const
{
    std::vector<AsciiString> names{gradient.name};
    for (const LabPrimitive& primitive : primitives)
    {
        primitive.material.AddTextureNames(names);
        names.push_back(primitive.lightmap.name);
    }
    // Sorting comes first because unique drops only neighbouring duplicates.
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    std::erase(names, AsciiString());
    return names;
}

void LabModel::SetTexture(const AsciiString& textureName, const SmartPtr<Texture2D>& texture)
{
    if (gradient.name == textureName)
        gradient.texture = texture;
    for (LabPrimitive& primitive : primitives)
    {
        primitive.material.SetTexture(textureName, texture);
        if (primitive.lightmap.name == textureName)
            primitive.lightmap.texture = texture;
    }
}

Vector4 LabAnimChannel::GetValue(float time) const
{
    // Keys must be sorted by time and not empty. Here next is the first key later than the time,
    // so the division below can't be by zero. With keys 10 at 0 s and 20 at 2 s, 0.5 s gives a
    // share of 0.25 and the value 12.5.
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
    // A quaternion and its negative are the same rotation; a negative dot product means that the
    // negative is nearer.
    if (a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0)
        b = b * -1;
    const Vector4 mixed = a + (b - a) * share;
    const float length = std::sqrt(mixed.x * mixed.x + mixed.y * mixed.y + mixed.z * mixed.z + mixed.w * mixed.w);
    return length > 0 ? mixed * (1 / length) : a;
}
}
