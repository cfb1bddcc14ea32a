#pragma once

#include "engine/core/Vector.h"
#include "engine/render/GeometryBuffers.h"

#include <span>
#include <vector>

namespace Tavrel
{
// A vertex as the GPU is given it.
struct ModelVertex
{
    Vector3 position;
    Vector3 normal;
    Vector2 texCoord;
    Vector2 lightmapCoord = {};
    std::array<uint8_t, 4> colour = {255, 255, 255, 255}; // red, green, blue, alpha
    std::array<uint8_t, 4> bones = {};                    // their places in the draw's list
    Vector4 weights = {};

    void SetColour(Vector4 newColour); // from 0 to 1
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
    const StaticBuffer& GetEdges() const; // twice as many indices: the lines around each triangle; made when needed

private:
    StaticBuffer vertices;
    StaticBuffer triangles;
    mutable StaticBuffer edges;
    std::vector<uint16_t> indices;
};

// What a model's meshes have on the GPU: made when it is first drawn, and again for another device.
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
    bool IsCurrent(); // else it is empty now

    std::vector<ModelGeometry> geometries;
    std::weak_ptr<Gpu::Device> device;
};
}
