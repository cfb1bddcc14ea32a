#pragma once

#include "engine/core/Vector.h"
#include "engine/render/GeometryBuffers.h"

#include <span>
#include <vector>

namespace Tavrel
{
// A vertex as the GPU reads it
struct ModelVertex
{
    Vector3 position;
    Vector3 normal;
    Vector2 texCoord;
    Vector2 lightmapCoord = {};
    std::array<uint8_t, 4> colour = {255, 255, 255, 255}; // red, green, blue, alpha
    std::array<uint8_t, 4> bones = {};                    // indices into the draw's list of bones
    Vector4 weights = {};

    void SetColour(Vector4 newColour); // 0 to 1
};

const VertexLayout& GetModelVertexLayout();

// Triangles on the GPU. Main thread.
class ModelGeometry
{
public:
    ModelGeometry() = default;
    ModelGeometry(std::span<const ModelVertex> vertices, std::vector<uint16_t> triangles);

    const StaticBuffer& GetVertices() const { return vertices; }
    const StaticBuffer& GetTriangles() const { return triangles; }
    const StaticBuffer& GetEdges() const; // lines around each triangle, so twice as many indices; created on first use

private:
    StaticBuffer vertices;
    StaticBuffer triangles;
    mutable StaticBuffer edges;
    std::vector<uint16_t> indices;
};

// The GPU geometry of a model's meshes, created on first use and again for a new device.
class ModelGeometries
{
public:
    template <typename Mesh, typename Make>
    const std::vector<ModelGeometry>& Get(const std::vector<Mesh>& meshes, Make make)
    {
        if (!IsCurrent())
            for (const Mesh& mesh : meshes)
                geometries.push_back(make(mesh));
        return geometries;
    }

private:
    bool IsCurrent(); // if not, it has been emptied

    std::vector<ModelGeometry> geometries;
    std::weak_ptr<Gpu::Device> device;
};
}
