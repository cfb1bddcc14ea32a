#pragma once

#include "engine/core/Matrix44.h"
#include "engine/models/MeshMaterial.h"

#include <optional>
#include <vector>

namespace Tavrel
{
struct MeshVertex
{
    Vector3 position;
    Vector3 normal;
    Vector2 texCoord;
    Vector4 colour;
};

inline Vector3 TransformDirection(const Matrix44& matrix, Vector3 direction)
{
    const Vector4 turned = matrix.Transform({direction.x, direction.y, direction.z, 0});
    return {turned.x, turned.y, turned.z};
}

struct BoneInfluence
{
    uint32_t bone = 0;
    float weight = 1;

    bool operator==(const BoneInfluence&) const = default;
};

// The contents of a mesh file, which consists of keywords with values. Every three vertices are a triangle.
struct MeshFile
{
    struct Mesh
    {
        AsciiString name;
        MeshMaterial material;
        Matrix44 nodeMatrix;
        std::vector<MeshVertex> vertices;
        std::vector<std::vector<BoneInfluence>> influences; // for each vertex, in files with bones
    };
    struct Bone
    {
        AsciiString name;
        AsciiString parent;
        Matrix44 matrix;
        Matrix44 inverseBindMatrix;
    };

    enum class Kind
    {
        Static = 1,
        Skinned = 2
    };

    std::vector<Mesh> meshes;
    std::vector<Bone> bones;

    static std::optional<MeshFile> Read(const AsciiString& path, Kind kind); // logs what is wrong
};
}
