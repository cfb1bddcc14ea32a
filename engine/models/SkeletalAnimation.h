#pragma once

#include "engine/core/Matrix44.h"
#include "engine/models/MeshMaterial.h"

#include <cstdint>

namespace Tavrel
{
// A bone's transform relative to its parent
struct BoneKey
{
    Vector4 rotation = {0, 0, 0, 1}; // a conjugated quaternion
    Vector3 scale = Vector3::One;
    Vector3 translation;

    static BoneKey FromMatrix(const Matrix44& matrix); // approximate if the matrix slants
    Matrix44 ToMatrix() const;
};

// Movements of a skeleton's bones, and changes of materials, with sixty frames per second
class SkeletalAnimation final : public RefCountedBase
{
public:
    struct Bone
    {
        AsciiString name;
        AsciiString parent;
    };
    struct MaterialTrack
    {
        AsciiString name; // name of the material
        std::vector<MeshMaterial> frames;
        bool changes = false;
    };

    static SmartPtr<SkeletalAnimation> Read(const AsciiString& path); // null if that fails

    const AsciiString& GetPath() const { return path; }
    const std::vector<Bone>& GetBones() const { return bones; } // the first one is the scene's root
    int GetFrameCount() const { return frameCount; }
    BoneKey GetKey(size_t bone, int frame) const;
    const std::vector<MaterialTrack>& GetMaterialTracks() const { return materialTracks; }

private:
    friend class SkeletalAnimationReader;

    // The values of all frames, without duplicates
    template <typename T>
    struct Track
    {
        std::vector<T> values;
        std::vector<uint16_t> frames;
    };
    struct BoneTracks
    {
        Track<Vector4> rotations;
        Track<Vector3> scales;
        Track<Vector3> translations;
    };

    AsciiString path;
    std::vector<Bone> bones;
    std::vector<BoneTracks> tracks;
    std::vector<MaterialTrack> materialTracks;
    int frameCount = 0;
};
}
