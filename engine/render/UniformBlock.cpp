/*
 * Keeps a program's parameter values in one byte buffer, at the offsets that the shader's
 * reflected members give.
 */
#include "engine/render/UniformBlock.h"

#include <algorithm>

namespace Tavrel
{
// Rounds the length up to a multiple of 16, so 20 becomes 32. The bytes start as zeros.
UniformBlock::UniformBlock(const std::vector<Gpu::StructMember>& members, size_t length)
    : bytes((length + 15) / 16 * 16)
{
    for (const Gpu::StructMember& member : members)
    {
        // Members that aren't arrays count as one element.
        const int count = std::max(member.arrayLength, 1);
        const size_t size = Gpu::SizeOf(member.type) * size_t(count);
        uniforms.push_back({AsciiString(member.name), member.type, count, member.offset, size});
    }
}

const Uniform* UniformBlock::Find(std::string_view name) const
{
    const auto found = std::find_if(uniforms.begin(), uniforms.end(),
                                    [name](const Uniform& uniform) { return uniform.name.View() == name; });
    return found == uniforms.end() ? nullptr : &*found;
}

void UniformBlock::Set(const Uniform& uniform, std::span<const std::byte> value)
{
    if (uniform.offset + uniform.size > bytes.size())
        return; // it belongs to another shader
    // A shorter value leaves the uniform's remaining bytes as they were.
    const size_t size = std::min(uniform.size, value.size());
    std::copy_n(value.begin(), size, bytes.begin() + std::ptrdiff_t(uniform.offset));
}
}
