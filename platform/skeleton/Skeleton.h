#pragma once

#include "platform/skeleton/SkeletonData.h"

#include <span>

namespace Skeletal
{

// One figure: the pose of its bones, its skin, and the resulting vertices.
class Skeleton
{
public:
    explicit Skeleton(const SkeletonData& data); // the data must outlive it

    const SkeletonData& GetData() const { return data; }

    // Pose
    void SetScale(float x, float y) { scaleX = x, scaleY = y; } // -1 mirrors
    float GetScaleX() const { return scaleX; }
    float GetScaleY() const { return scaleY; }
    void UpdateWorldTransforms();

    // Skins. "wenna+cans" puts the second one over the first. Returns false and changes nothing if there is no such
    // skin.
    bool SetSkin(std::string_view names);

    // Shows a part of any skeleton in a slot, regardless of skin and animation, until it is called with null. That
    // skeleton must stay loaded.
    void Wear(int slot, const Attachment* attachment);
    const Attachment* GetAttachment(int slot) const;

    // Bones, in units of the skeleton. The index must be valid.
    Point GetPosition(int bone) const { return {worlds[size_t(bone)].x, worlds[size_t(bone)].y}; }
    Point ToBone(int bone, Point point) const; // from the skeleton's coordinates to the bone's
    float GetRotation(int bone) const;         // angle of its x axis, in degrees

    // Writes a point for each vertex of the attachment.
    void ComputeVertices(int slot, const Attachment& attachment, Point* points) const;

    Pose pose;

private:
    struct World
    {
        float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

        Point Transform(Point p) const { return {a * p.x + b * p.y + x, c * p.x + d * p.y + y}; }
    };

    const SkeletonData& data;
    float scaleX = 1, scaleY = 1;
    std::vector<World> worlds;
    std::vector<const Attachment*> shown; // for each look, as the skin says
    std::vector<const Attachment*> worn;  // for each slot
};

}
