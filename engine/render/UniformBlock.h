#pragma once

#include "engine/core/AsciiString.h"
#include "platform/gpu/Library.h"

#include <span>
#include <vector>

namespace Tavrel
{
// A shader program's parameter
struct Uniform
{
    AsciiString name;
    Gpu::DataType type = Gpu::DataType::Float;
    int count = 1; // number of elements
    size_t offset = 0;
    size_t size = 0; // total size in bytes

    bool operator==(const Uniform&) const = default;
};

// The uniforms of a program, with their values in the layout that the shader reads
class UniformBlock
{
public:
    UniformBlock() = default;
    UniformBlock(const std::vector<Gpu::StructMember>& members, size_t length);

    const std::vector<Uniform>& GetUniforms() const { return uniforms; }
    const Uniform* Find(std::string_view name) const; // null if the program has none
    std::span<const std::byte> GetBytes() const { return bytes; }

    // Copies at most the uniform's size.
    void Set(const Uniform& uniform, std::span<const std::byte> value);
    template <typename T>
    void Set(const Uniform& uniform, const T& value)
    {
        Set(uniform, std::as_bytes(std::span(&value, 1)));
    }

private:
    std::vector<Uniform> uniforms;
    std::vector<std::byte> bytes;
};
}
