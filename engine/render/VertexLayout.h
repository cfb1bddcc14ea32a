#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Tavrel
{
// A shader input inside a vertex
struct VertexAttribute
{
    enum Type : int
    {
        Byte = 0, // read as 0 to 1
        Float = 5
    };

    int semantic = 0; // index in the list of shader inputs
    int count = 0;
    int type = Float; // only the lowest 12 bits count
    int offset = 0;

    bool operator==(const VertexAttribute&) const = default;
};

// How vertices are laid out in a buffer. Set the hash, which identifies the layout, after filling the list.
struct VertexLayout
{
    uint32_t hash = 0;
    std::vector<VertexAttribute> attributes;

    VertexLayout() = default;
    VertexLayout(std::initializer_list<VertexAttribute> list);

    int GetStride() const;
    bool operator==(const VertexLayout&) const = default;
};

const VertexLayout& GetBatchVertexLayout(); // the layout of Vertex

int GetVertexComponentSize(int type);
int GetVertexAttributeIndex(std::string_view name); // "IN_position", "IN_uv"...; 0 for unknown names
uint32_t HashVertexLayout(const VertexLayout& layout);
}
