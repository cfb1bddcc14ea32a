#pragma once

#include "platform/gpu/Library.h"
#include "platform/gpu/Resources.h"

namespace Gpu
{

enum class VertexFormat : uint8_t
{
    Invalid,
    Float2,
    Float3,
    Float4,
    UChar4Normalized
};

struct VertexElement
{
    VertexFormat format = VertexFormat::Invalid;
    size_t offset = 0;
};

// Element i feeds the vertex function's attribute i.
struct VertexLayout
{
    std::vector<VertexElement> elements;
    size_t stride = 0;
};

struct PipelineDescriptor
{
    std::shared_ptr<const Function> vertexFunction;
    std::shared_ptr<const Function> fragmentFunction;
    VertexLayout layout;
    Blending blending;
};

// Two functions, a vertex layout and blending, ready for drawing.
class Pipeline
{
public:
    Pipeline(PipelineDescriptor description, std::shared_ptr<Resource> linkedProgram)
        : descriptor(std::move(description)), program(std::move(linkedProgram)), serial(++lastSerial)
    {
    }

    const PipelineDescriptor& Descriptor() const { return descriptor; }
    const Resource& Program() const { return *program; }
    uint64_t Serial() const { return serial; } // unique

    // The arguments that must be bound for the functions, besides the vertex buffer
    const std::vector<Argument>& VertexArguments() const { return descriptor.vertexFunction->arguments; }
    const std::vector<Argument>& FragmentArguments() const { return descriptor.fragmentFunction->arguments; }

private:
    PipelineDescriptor descriptor;
    std::shared_ptr<Resource> program;
    uint64_t serial;

    static inline uint64_t lastSerial = 0;
};

}
