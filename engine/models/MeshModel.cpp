/*
 * Builds a static model from a mesh file and sorts each mesh's triangles for eight directions of
 * view in advance, so that drawing only has to choose a list. Read fills the meshes,
 * BakeNodeTransforms can move their vertices into the model's space, and GetGeometries copies
 * vertices and lists to the GPU. Baking has to come before the first GetGeometries, because
 * geometry that exists already isn't made again for changed vertices.
 */
#include "engine/models/MeshModel.h"

#include <algorithm>
#include <numeric>

namespace Tavrel
{
SmartPtr<MeshModel> MeshModel::Read(const AsciiString& path)
{
    std::optional<MeshFile> file = MeshFile::Read(path, MeshFile::Kind::Static);
    if (!file)
        return nullptr;
    const auto model = MakeSmart<MeshModel>();
    for (MeshFile::Mesh& source : file->meshes)
    {
        Mesh& mesh = model->meshes.emplace_back();
        mesh.name = source.name;
        mesh.material = std::move(source.material);
        mesh.nodeMatrix = source.nodeMatrix;
        mesh.vertices = std::move(source.vertices);
        for (const MeshVertex& vertex : mesh.vertices)
            mesh.loadedBounds.Add(vertex.position);
        mesh.bounds = mesh.loadedBounds;
        SortTriangles(mesh);
    }
    return model;
}

void MeshModel::SortTriangles(Mesh& mesh)
{
    // Vertices that don't complete a triangle are ignored: 7 vertices make 2 triangles.
    const size_t count = mesh.vertices.size() / 3;
    std::vector<Vector3> centres(count);
    for (size_t i = 0; i < 3 * count; ++i)
        centres[i / 3] += mesh.vertices[i].position / 3;

    std::vector<uint16_t> order(count);
    std::iota(order.begin(), order.end(), uint16_t(0));
    for (int octant = 0; octant < OctantCount; ++octant)
    {
        // For example, octant 5 has the bits 4 and 1, which gives the direction (-1, 1, -1).
        const Vector3 direction = {octant & 4 ? -1.0f : 1.0f, octant & 2 ? -1.0f : 1.0f, octant & 1 ? -1.0f : 1.0f};
        // A larger product means farther along the direction, so the farthest triangle comes
        // first.
        std::sort(order.begin(), order.end(),
                  [&](uint16_t a, uint16_t b) { return centres[a].Dot(direction) > centres[b].Dot(direction); });
        std::vector<Triangle>& triangles = mesh.trianglesByOctant[size_t(octant)];
        triangles.clear();
        for (const uint16_t triangle : order)
            triangles.push_back({uint16_t(3 * triangle), uint16_t(3 * triangle + 1), uint16_t(3 * triangle + 2)});
    }
}

void MeshModel::BakeNodeTransforms()
{
    // A second call must do nothing, as it would apply the matrices to vertices that are already
    // transformed.
    if (std::exchange(isBaked, true))
        return;
    for (Mesh& mesh : meshes)
    {
        // Only bounds follows the moved vertices; loadedBounds keeps the box from the file.
        mesh.bounds = {};
        for (MeshVertex& vertex : mesh.vertices)
        {
            vertex.position = mesh.nodeMatrix.TransformPoint(vertex.position);
            // A node matrix with a scale changes the normal's length, so it is brought back to 1.
            vertex.normal = TransformDirection(mesh.nodeMatrix, vertex.normal).Normalised();
            mesh.bounds.Add(vertex.position);
        }
        // The centres have moved and may have turned, so the old orders no longer hold.
        SortTriangles(mesh);
    }
}

const std::vector<ModelGeometry>& MeshModel::GetGeometries()
{
    const auto make = [](const Mesh& mesh)
    {
        std::vector<ModelVertex> vertices(mesh.vertices.size());
        for (size_t i = 0; i < vertices.size(); ++i)
        {
            const MeshVertex& vertex = mesh.vertices[i];
            vertices[i] = {.position = vertex.position, .normal = vertex.normal, .texCoord = vertex.texCoord};
            vertices[i].SetColour(vertex.colour);
        }
        // Each octant's list has the same length, so with n triangles the list of octant k starts
        // at index 3 * n * k. MeshModelInstance::Draw relies on this.
        std::vector<uint16_t> indices;
        for (const std::vector<Triangle>& triangles : mesh.trianglesByOctant)
            for (const Triangle& triangle : triangles)
                indices.insert(indices.end(), triangle.begin(), triangle.end());
        return ModelGeometry(vertices, std::move(indices));
    };
    return geometries.Get(meshes, make);
}

std::vector<AsciiString> MeshModel::GetTextureNames() const
{
    std::vector<AsciiString> names;
    for (const Mesh& mesh : meshes)
        mesh.material.AddTextureNames(names);
    return names;
}

void MeshModel::SetTexture(const AsciiString& name, const SmartPtr<Texture2D>& texture)
{
    for (Mesh& mesh : meshes)
        mesh.material.SetTexture(name, texture);
}
}
