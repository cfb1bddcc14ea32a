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
    using Triangle = std::array<uint16_t, 3>; // the indices of its vertices

    struct Mesh
    {
        AsciiString name;
        MeshMaterial material;
        Matrix44 nodeMatrix;
        std::vector<MeshVertex> vertices;
        MeshBounds loadedBounds;
        MeshBounds bounds;
        // All triangles, those first that lie farthest in a direction of view: to the right, up and away for the first
        // list; the bits 4, 2 and 1 of a list's number turn one of these round.
        std::array<std::vector<Triangle>, OctantCount> trianglesByOctant;
    };

    static SmartPtr<MeshModel> Read(const AsciiString& path); // nothing when that fails

    const std::vector<Mesh>& GetMeshes() const { return meshes; }
    bool IsBaked() const { return isBaked; }
    void BakeNodeTransforms(); // moves the vertices where the nodes are, the first time

    // Of each mesh: all its lists of triangles, one after the other. Main thread.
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
