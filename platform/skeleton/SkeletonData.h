#pragma once

#include "platform/formats/Atlas.h"
#include "platform/skeleton/Animation.h"
#include "platform/skeleton/Pose.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Skeletal
{

using Formats::Atlas;

struct Point
{
    float x = 0, y = 0;
};

enum class BlendMode : uint8_t
{
    Normal,
    Additive,
    Multiply,
    Screen
};

struct Bone
{
    std::string name;
    int parent = -1; // comes before its children
};

struct Slot
{
    std::string name;
    int bone = 0;
    BlendMode blend = BlendMode::Normal;
    std::optional<Colour> dark;
};

// What a slot can show: a picture from the atlas on four corners or a mesh, or a polygon that clips the slots after it.
struct Attachment
{
    enum class Kind : uint8_t
    {
        Region,
        Mesh,
        Clipping
    };
    // How much a bone moves a vertex. Without influences all vertices follow the slot's bone.
    struct Influence
    {
        int bone = 0;
        Point position; // in that bone's coordinates
        float weight = 1;
    };

    Kind kind = Kind::Region;
    std::string part; // name of a part in the atlas; empty for a polygon
    Colour colour;
    std::vector<Point> vertices;
    std::vector<uint8_t> influenceCounts; // for each vertex of a mesh that several bones bend
    std::vector<Influence> influences;
    std::vector<Point> coordinates; // within the part, 0 to 1
    std::vector<uint16_t> triangles;
    int lastClipped = -1; // the last slot that a polygon clips

    // Filled in from the atlas when the skeleton is loaded
    int page = 0;
    void* texture = nullptr;
    std::vector<Point> pageCoordinates;

    size_t GetVertexCount() const { return influenceCounts.empty() ? vertices.size() : influenceCounts.size(); }
};

// What animations and skins call something that a slot can show, such as "grin" in the slot "mouth"
struct Look
{
    int slot = 0;
    std::string name;
};

// An attachment for each look. -1 shows the one of the first skin, `NoAttachment` shows nothing.
struct Skin
{
    static constexpr int NoAttachment = -2;

    std::string name;
    std::vector<int> attachments;
};

// The contents of a skeleton file, shared by all its figures. Lengths are in units of the skeleton, y points up, angles
// are in degrees counter-clockwise. The first bone is the root, the first skin is called "default".
class SkeletonData
{
public:
    int FindBone(std::string_view name) const; // these return -1 if there is none
    int FindSlot(std::string_view name) const;
    int FindSkin(std::string_view name) const;
    int FindLook(int slot, std::string_view name) const;
    const Animation* FindAnimation(std::string_view name) const;

    // Whether the data is consistent: all indices are valid, parents come first, curves have keys.
    bool IsSound() const;

    // Looks up every attachment in the atlas. False, with the reason in `error`, if one is missing.
    bool AttachTo(const Atlas& atlas, std::string& error);

    std::vector<Bone> bones;
    std::vector<Slot> slots; // from back to front
    std::vector<Look> looks;
    std::vector<Attachment> attachments;
    std::vector<Skin> skins;
    std::vector<std::string> events;
    std::vector<Animation> animations;
    Pose setup;
};

}
