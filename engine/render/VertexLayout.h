#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Tavrel
{
// One input of a shader, as it lies in a vertex.
struct VertexAttribute
{
    enum Type : int
    {
        Byte = 0, // read as 0 to 1
        Float = 5
    };

    int semantic = 0; // place in the list of shader inputs
    int count = 0;
    int type = Float; // flags above the lowest 12 bits are ignored
    int offset = 0;

    bool operator==(const VertexAttribute&) const = default;
};

// How the vertices of a buffer are laid out. Its hash tells layouts apart; whoever fills the list sets it.
struct VertexLayout
{
    uint32_t hash = 0;
    std::vector<VertexAttribute> attributes;

    VertexLayout() = default;
    VertexLayout(std::initializer_list<VertexAttribute> list);

    int GetStride() const;
    bool operator==(const VertexLayout&) const = default;
};

const VertexLayout& GetBatchVertexLayout(); // of Vertex

int GetVertexComponentSize(int type);
int GetVertexAttributeIndex(std::string_view name); // "IN_position", "IN_uv"...; 0 for a name that is none
uint32_t HashVertexLayout(const VertexLayout& layout);
}
