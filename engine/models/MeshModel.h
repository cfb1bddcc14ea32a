#pragma once

#include "engine/assets/ModelReaders.h"
#include "engine/models/MeshBounds.h"
#include "engine/models/MeshFile.h"
#include "engine/models/ModelGeometry.h"

namespace Tavrel
{
// A 3D model without bones, shared by its instances.
class MeshModel final : public Bundle::ModelContent
{
public:
    static constexpr int OctantCount = 8;
    using Triangle = std::array<uint16_t, 3>; // vertex indices

    struct Mesh
    {
        AsciiString name;
        MeshMaterial material;
        Matrix44 nodeMatrix;
        std::vector<MeshVertex> vertices;
        MeshBounds loadedBounds;
        MeshBounds bounds;
        // All triangles, sorted from far to near for eight directions of view. The first one looks along +x, +y and +z;
        // the bits 4, 2 and 1 of the index reverse one axis each.
        std::array<std::vector<Triangle>, OctantCount> trianglesByOctant;
    };

    static SmartPtr<MeshModel> Read(const AsciiString& path); // null if that fails

    const std::vector<Mesh>& GetMeshes() const { return meshes; }
    bool IsBaked() const { return isBaked; }
    void BakeNodeTransforms(); // applies the node matrices to the vertices, once

    // For each mesh, with all its lists of triangles one after the other. Main thread.
    const std::vector<ModelGeometry>& GetGeometries();

    std::vector<AsciiString> GetTextureNames() const override;
    void SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture) override;

private:
    static void SortTriangles(Mesh& mesh);

    std::vector<Mesh> meshes;
    ModelGeometries geometries;
    bool isBaked = false;
};
}
