#include "platform/gpu/gl/GlBackend.h"

#include <algorithm>
#include <cstring>

namespace Gpu
{

static GLenum ToGl(CompareFunction function) { return GL_NEVER + static_cast<GLenum>(function); }

static GLenum ToGl(BlendFactor factor)
{
    static constexpr std::array<GLenum, 10> Factors = {GL_ZERO,      GL_ONE,
                                                       GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
                                                       GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
                                                       GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA,
                                                       GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR};
    return Factors[static_cast<size_t>(factor)];
}

static void SetEnabled(GLenum capability, bool isEnabled) { (isEnabled ? glEnable : glDisable)(capability); }

void GlBackend::Play(const Pass& pass)
{
    BeginPass(pass.target);
    for (const DrawCall& draw : pass.draws)
    {
        UploadBuffers(draw);
        ApplyPipeline(*draw.pipeline);
        ApplyDepthAndCulling(draw);
        ApplyVertices(draw);
        ApplyTextures(draw);

        // Only this class links programs, so each is one of its own.
        auto& program = const_cast<GlProgram&>(*applied.program);
        SendData(program.vertexData, pass, draw.vertexBytes);
        SendData(program.fragmentData, pass, draw.fragmentBytes);

        glDrawElements(draw.primitive == Primitive::Lines ? GL_LINES : GL_TRIANGLES,
                       static_cast<GLsizei>(draw.indexCount), GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(draw.indexOffset));
    }
    if (pass.target.depth)
    {
        GLenum depth = GL_DEPTH_ATTACHMENT;
        glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
    }
}

void GlBackend::BeginPass(const PassDescriptor& target)
{
    glBindFramebuffer(GL_FRAMEBUFFER, FindFramebuffer(*target.colour, target.depth.get()));
    glViewport(0, 0, target.colour->Width(), target.colour->Height());
    if (target.loadAction == LoadAction::Clear)
    {
        std::array<GLfloat, 4> colour;
        std::copy(target.clearColour.begin(), target.clearColour.end(), colour.begin());
        glClearBufferfv(GL_COLOR, 0, colour.data());
    }
    if (target.depth)
    {
        const GLfloat farthest = 1.0f;
        glDepthMask(GL_TRUE); // clearing obeys it
        glClearBufferfv(GL_DEPTH, 0, &farthest);
        applied.depth.reset();
    }
}

void GlBackend::UploadBuffers(const DrawCall& draw)
{
    for (const Buffer* buffer : {draw.vertices, draw.indices})
    {
        if (!buffer->NeedsUpload() || std::find(uploaded.begin(), uploaded.end(), buffer) != uploaded.end())
            continue;
        glBindBuffer(GL_COPY_WRITE_BUFFER, buffer->Name());
        glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(buffer->Length()), buffer->Contents(),
                     GL_STREAM_DRAW);
        uploaded.push_back(buffer);
    }
}

void GlBackend::ApplyPipeline(const Pipeline& pipeline)
{
    if (applied.pipeline == pipeline.Serial())
        return;
    applied.pipeline = pipeline.Serial();
    const auto* program = static_cast<const GlProgram*>(&pipeline.Program());
    if (applied.program != program)
        glUseProgram(program->Name());
    applied.program = program;
    ApplyBlending(pipeline.Descriptor().blending);
}

void GlBackend::ApplyBlending(const Blending& blending)
{
    if (applied.blending == blending)
        return;
    applied.blending = blending;
    SetEnabled(GL_BLEND, blending.isEnabled);
    glBlendFuncSeparate(ToGl(blending.sourceColour), ToGl(blending.destinationColour), ToGl(blending.sourceAlpha),
                        ToGl(blending.destinationAlpha));
}

void GlBackend::ApplyDepthAndCulling(const DrawCall& draw)
{
    if (applied.depth != draw.depth)
    {
        applied.depth = draw.depth;
        SetEnabled(GL_DEPTH_TEST, draw.depth.isWriteEnabled || draw.depth.compare != CompareFunction::Always);
        glDepthMask(draw.depth.isWriteEnabled);
        glDepthFunc(ToGl(draw.depth.compare));
    }
    if (applied.cullMode != draw.cullMode)
    {
        applied.cullMode = draw.cullMode;
        SetEnabled(GL_CULL_FACE, draw.cullMode == CullMode::Back);
    }
    if (applied.frontFacing != draw.frontFacing)
    {
        // Pictures are drawn from the top row, which the driver takes for the bottom: it sees every face mirrored.
        applied.frontFacing = draw.frontFacing;
        glFrontFace(draw.frontFacing == Winding::Clockwise ? GL_CCW : GL_CW);
    }
}

void GlBackend::ApplyVertices(const DrawCall& draw)
{
    if (applied.indices != draw.indices)
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, draw.indices->Name());
    applied.indices = draw.indices;

    uint64_t pipeline = draw.pipeline->Serial();
    if (applied.vertices == draw.vertices && applied.vertexOffset == draw.vertexOffset && applied.layout == pipeline)
        return;
    applied.vertices = draw.vertices;
    applied.vertexOffset = draw.vertexOffset;
    applied.layout = pipeline;

    const VertexLayout& layout = draw.pipeline->Descriptor().layout;
    glBindBuffer(GL_ARRAY_BUFFER, draw.vertices->Name());
    for (GLuint i = 0; i < layout.elements.size(); ++i)
    {
        const VertexElement& element = layout.elements[i];
        bool isColour = element.format == VertexFormat::UChar4Normalized;
        GLint count = isColour ? 4 : 1 + static_cast<GLint>(element.format);
        const void* start = reinterpret_cast<const void*>(draw.vertexOffset + element.offset);
        if (element.format != VertexFormat::Invalid)
            glVertexAttribPointer(i, count, isColour ? GL_UNSIGNED_BYTE : GL_FLOAT, isColour,
                                  static_cast<GLsizei>(layout.stride), start);
    }
    for (; applied.enabledAttributes < layout.elements.size(); ++applied.enabledAttributes)
        glEnableVertexAttribArray(static_cast<GLuint>(applied.enabledAttributes));
    for (; applied.enabledAttributes > layout.elements.size(); --applied.enabledAttributes)
        glDisableVertexAttribArray(static_cast<GLuint>(applied.enabledAttributes - 1));
}

void GlBackend::ApplyTextures(const DrawCall& draw)
{
    GLuint sampler = draw.sampler ? draw.sampler->Name() : 0;
    for (int unit : applied.program->textures)
    {
        size_t place = static_cast<size_t>(unit);
        GLuint texture = draw.textures[place] ? draw.textures[place]->Name() : 0;
        if (applied.textures[place] != texture)
        {
            applied.textures[place] = texture;
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
            glBindTexture(GL_TEXTURE_2D, texture);
        }
        if (applied.samplers[place] != sampler)
        {
            applied.samplers[place] = sampler;
            glBindSampler(static_cast<GLuint>(unit), sampler);
        }
    }
}

void GlBackend::SendData(GlProgram::Data& data, const Pass& pass, ByteRange range)
{
    size_t length = std::min(range.length, data.length);
    const std::byte* bytes = pass.bytes.data() + range.start;
    if (data.location < 0 || length == 0 ||
        (data.sent.size() == length && std::memcmp(data.sent.data(), bytes, length) == 0))
        return;
    data.sent.assign(bytes, bytes + length);
    glUniform4fv(data.location, static_cast<GLsizei>(length / 16), reinterpret_cast<const GLfloat*>(bytes));
}

}
