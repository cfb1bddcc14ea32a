/*
 * Computes where the bones of one figure are and what its slots show. UpdateWorldTransforms turns
 * pose and scale into worlds, from which positions, rotations and vertices are read, so a change
 * to either has no effect on them until it runs again. A slot shows what it wears, else the pose's
 * look as found in shown, which SetSkin fills.
 */
#include "platform/skeleton/Skeleton.h"

#include <cmath>
#include <numbers>

namespace Skeletal
{

namespace
{

constexpr float Radians = std::numbers::pi_v<float> / 180;

}

Skeleton::Skeleton(const SkeletonData& newData)
    : pose(newData.setup), data(newData), worlds(newData.bones.size()), worn(newData.slots.size())
{
    SetSkin(""); // the first one alone
    UpdateWorldTransforms();
}

void Skeleton::UpdateWorldTransforms()
{
    for (size_t i = 0; i < worlds.size(); ++i)
    {
        const BonePose& bone = pose.bones[i];
        const float cosine = std::cos(bone.rotation * Radians), sine = std::sin(bone.rotation * Radians);
        const float a = cosine * bone.scaleX, b = -sine * bone.scaleY;
        const float c = sine * bone.scaleX, d = cosine * bone.scaleY;
        const int parentIndex = data.bones[i].parent;
        // Parents come before their children, so the parent's transform is already up to date
        // here. A bone without a parent starts from the figure's scale, which is how -1 mirrors
        // the whole figure.
        const World parent = parentIndex < 0 ? World{scaleX, 0, 0, scaleY, 0, 0} : worlds[size_t(parentIndex)];
        const Point place = parent.Transform({bone.x, bone.y});
        worlds[i] = {parent.a * a + parent.b * c,
                     parent.a * b + parent.b * d,
                     parent.c * a + parent.d * c,
                     parent.c * b + parent.d * d,
                     place.x,
                     place.y};
    }
}

bool Skeleton::SetSkin(std::string_view names)
{
    // Filled apart from shown, so that an unknown name can return without a change.
    std::vector<const Attachment*> chosen(data.looks.size());
    const auto putOn = [&](const Skin& skin)
    {
        // -1 keeps what an earlier skin put on, NoAttachment takes it off.
        for (size_t i = 0; i < chosen.size(); ++i)
            if (const int index = skin.attachments[i]; index != -1)
                chosen[i] = index < 0 ? nullptr : &data.attachments[size_t(index)];
    };
    if (!data.skins.empty())
        putOn(data.skins.front());
    while (!names.empty())
    {
        const std::string_view name = names.substr(0, names.find('+'));
        // The last name has no plus sign after it: with "cans" left, 5 is cut down to 4.
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        const int skin = data.FindSkin(name);
        if (skin < 0)
            return false;
        putOn(data.skins[size_t(skin)]);
    }
    shown = std::move(chosen);
    return true;
}

void Skeleton::Wear(int slot, const Attachment* attachment) { worn[size_t(slot)] = attachment; }

const Attachment* Skeleton::GetAttachment(int slot) const
{
    if (worn[size_t(slot)])
        return worn[size_t(slot)];
    const int look = pose.slots[size_t(slot)].look;
    return look < 0 ? nullptr : shown[size_t(look)];
}

Point Skeleton::ToBone(int bone, Point point) const
{
    const World& world = worlds[size_t(bone)];
    const float x = point.x - world.x, y = point.y - world.y;
    const float area = world.a * world.d - world.b * world.c;
    // A bone scaled to 0 can't be inverted; its origin stands in for the result.
    if (area == 0)
        return {};
    return {(x * world.d - y * world.b) / area, (y * world.a - x * world.c) / area};
}

float Skeleton::GetRotation(int bone) const
{
    const World& world = worlds[size_t(bone)];
    return std::atan2(world.c, world.a) / Radians;
}

void Skeleton::ComputeVertices(int slot, const Attachment& attachment, Point* points) const
{
    if (attachment.influenceCounts.empty())
    {
        const World& world = worlds[size_t(data.slots[size_t(slot)].bone)];
        for (const Point& vertex : attachment.vertices)
            *points++ = world.Transform(vertex);
        return;
    }
    const Attachment::Influence* influence = attachment.influences.data();
    for (uint8_t count : attachment.influenceCounts)
    {
        // The influences lie in one list in the order of the vertices, so the pointer runs on:
        // with counts of 2 and 1, the second vertex takes the third influence.
        Point sum;
        for (; count > 0; --count, ++influence)
        {
            const Point place = worlds[size_t(influence->bone)].Transform(influence->position);
            sum.x += place.x * influence->weight;
            sum.y += place.y * influence->weight;
        }
        *points++ = sum;
    }
}

}
