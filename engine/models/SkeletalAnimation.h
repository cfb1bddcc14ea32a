#pragma once

#include "engine/core/Matrix44.h"
#include "engine/models/MeshMaterial.h"

#include <algorithm>
#include <cstdint>

namespace Tavrel
{
// Where a bone is, seen from its parent
struct BoneKey
{
    Vector4 rotation = {0, 0, 0, 1}; // a quaternion that turns the parent into the bone
    Vector3 scale = Vector3::One;
    Vector3 translation;

    static BoneKey FromMatrix(const Matrix44& matrix); // the nearest one, where the matrix slants
    Matrix44 ToMatrix() const;
};

// How the bones of a skeleton move, and how materials change meanwhile; sixty frames are a second.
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
        AsciiString name; // of the material
        std::vector<MeshMaterial> frames;
        bool changes = false;
    };

    static SmartPtr<SkeletalAnimation> Read(const AsciiString& path); // nothing when that fails

    const AsciiString& GetPath() const { return path; }
    const std::vector<Bone>& GetBones() const { return bones; } // the first is the scene's root
    int GetFrameCount() const { return frameCount; }
    BoneKey GetKey(size_t bone, int frame) const;
    const std::vector<MaterialTrack>& GetMaterialTracks() const { return materialTracks; }

private:
    friend class SkeletalAnimationReader;

    // The values of all frames; one that comes again is kept once.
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
