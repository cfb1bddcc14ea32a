/*
 * Describes how shader inputs lie inside a vertex and provides the one layout that batches use. An
 * attribute refers to its input by position in a fixed list of names, and sizes follow from the
 * component type. The constructor computes the hash from the finished list of attributes.
 */
#include "engine/render/VertexLayout.h"

#include "engine/core/AsciiString.h"
#include "engine/core/Hash.h"

#include <algorithm>
#include <array>

namespace Tavrel
{
namespace
{
// The position in this list is the attribute's semantic, so reordering the names changes layouts
// and their hashes.
constexpr std::array<std::string_view, 11> AttributeNames = {
    "IN_position", "IN_normal", "Tangent",         "Binormal", "IN_uv",           "BoneIndices",
    "BoneWeights", "Ambient",   "IN_vertexcolour", "IN_uv1",   "IN_vertexcolour2"};
// Bytes for types 0 to 4; all other types, such as Float with 5, take 4.
constexpr std::array<int, 5> SmallSizes = {1, 1, 2, 2, 2};
}

VertexLayout::VertexLayout(std::initializer_list<VertexAttribute> list) : attributes(list)
{
    hash = HashVertexLayout(*this);
}

int VertexLayout::GetStride() const
{
    int stride = 0;
    for (const VertexAttribute& attribute : attributes)
        stride += attribute.count * GetVertexComponentSize(attribute.type);
    return stride;
}

const VertexLayout& GetBatchVertexLayout()
{
    // Each offset is the sum of the sizes before it: 3 floats end at 12, 2 more at 20, 4 more at
    // 36, and the last 3 give a stride of 48.
    static const auto* layout =
        new VertexLayout{{GetVertexAttributeIndex("IN_position"), 3, VertexAttribute::Float, 0},
                         {GetVertexAttributeIndex("IN_uv"), 2, VertexAttribute::Float, 12},
                         {GetVertexAttributeIndex("IN_vertexcolour"), 4, VertexAttribute::Float, 20},
                         {GetVertexAttributeIndex("IN_normal"), 3, VertexAttribute::Float, 36}};
    return *layout;
}

int GetVertexComponentSize(int type)
{
    const size_t kind = size_t(type & 0xFFF);
    return kind < SmallSizes.size() ? SmallSizes[kind] : 4;
}

int GetVertexAttributeIndex(std::string_view name)
{
    const auto found = std::find(AttributeNames.begin(), AttributeNames.end(), name);
    return found == AttributeNames.end() ? 0 : int(found - AttributeNames.begin());
}

uint32_t HashVertexLayout(const VertexLayout& layout)
{
    AsciiString text;
    for (const VertexAttribute& attribute : layout.attributes)
        text.AppendInt(attribute.type)
            .AppendInt(attribute.offset)
            .AppendInt(attribute.count)
            .AppendInt(attribute.semantic);
    return HashName(text);
}
}
