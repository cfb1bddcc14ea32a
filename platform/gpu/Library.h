#pragma once

#include "platform/gpu/Types.h"

#include <string>
#include <string_view>
#include <vector>

namespace Gpu
{

class Resource;

enum class DataType : uint8_t
{
    Float,
    Float2,
    Float3,
    Float4,
    Float3x3,
    Float4x4
};

size_t SizeOf(DataType type); // size in a buffer

// An input that a vertex function reads from the vertex buffer.
struct VertexAttribute
{
    std::string name;
    int index = 0;
    DataType type = DataType::Float4;
    bool isActive = false; // the function reads it
};

struct StructMember
{
    std::string name;
    size_t offset = 0;
    DataType type = DataType::Float;
    int arrayLength = 0; // 0: not an array
};

enum class ArgumentKind : uint8_t
{
    Buffer,
    Texture,
    Sampler
};

struct Argument
{
    std::string name;
    ArgumentKind kind = ArgumentKind::Buffer;
    int index = 0;
    bool isActive = false;
    std::vector<StructMember> members; // only for buffers
    size_t dataSize = 0;               // only for buffers
};

enum class Stage : uint8_t
{
    Vertex,
    Fragment
};

// An entry point of a library.
class Function
{
public:
    std::string name;
    Stage stage = Stage::Vertex;
    std::vector<VertexAttribute> attributes; // in the order of their indices
    std::vector<Argument> arguments;

    std::string translated; // the text that the driver compiles
    std::shared_ptr<Resource> compiled;
};

// The functions of a shader source.
class Library
{
public:
    explicit Library(std::vector<std::shared_ptr<const Function>> entryPoints) : functions(std::move(entryPoints)) {}

    std::shared_ptr<const Function> FindFunction(std::string_view name) const; // null if there is none

private:
    std::vector<std::shared_ptr<const Function>> functions;
};

}
