#pragma once

#include "platform/skeleton/SkeletonData.h"

#include <span>

namespace Skeletal
{

// One figure: the pose of its bones, the skin it wears, and where that puts every vertex.
class Skeleton
{
public:
    explicit Skeleton(const SkeletonData& data); // the data must outlive it

    const SkeletonData& GetData() const { return data; }

    // Pose
    void SetToSetupPose() { pose = data.setup; }
    void SetScale(float x, float y) { scaleX = x, scaleY = y; } // -1 mirrors
    float GetScaleX() const { return scaleX; }
    float GetScaleY() const { return scaleY; }
    void UpdateWorldTransforms();

    // Skins. "wenna+cans" wears the second over the first. False when there is no such skin; the figure then keeps its
    // own.
    bool SetSkin(std::string_view names);

    // Shows a part of any skeleton in a slot, whatever skin and animation say; null gives the slot back to them. Its
    // skeleton must stay loaded meanwhile.
    void Wear(int slot, const Attachment* attachment);
    const Attachment* GetAttachment(int slot) const;

    // Bones, in units of the skeleton. An index that names no bone is a fault of the caller.
    Point GetPosition(int bone) const { return {worlds[size_t(bone)].x, worlds[size_t(bone)].y}; }
    Point ToBone(int bone, Point point) const; // from the skeleton's space into the bone's own
    float GetRotation(int bone) const;         // of its x axis, in degrees

    // Writes as many points as the attachment has vertices.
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
    std::vector<const Attachment*> shown; // for each look, by the skin
    std::vector<const Attachment*> worn;  // for each slot
};

}
