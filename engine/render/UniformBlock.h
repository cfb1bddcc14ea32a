#pragma once

#include "engine/core/AsciiString.h"
#include "platform/gpu/Library.h"

#include <span>
#include <vector>

namespace Tavrel
{
// A value that a shader program is given before it draws.
struct Uniform
{
    AsciiString name;
    Gpu::DataType type = Gpu::DataType::Float;
    int count = 1; // of elements
    size_t offset = 0;
    size_t size = 0; // in bytes, all elements

    bool operator==(const Uniform&) const = default;
};

// The uniforms of a program with the bytes of their values, laid out as the shader reads them.
class UniformBlock
{
public:
    UniformBlock() = default;
    UniformBlock(const std::vector<Gpu::StructMember>& members, size_t length);

    const std::vector<Uniform>& GetUniforms() const { return uniforms; }
    const Uniform* Find(std::string_view name) const; // none when the program lacks it
    std::span<const std::byte> GetBytes() const { return bytes; }

    // Copies the uniform's size, or fewer bytes when the value is shorter.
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
