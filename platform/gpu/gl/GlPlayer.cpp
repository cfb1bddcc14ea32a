/*
 * Plays the draws of a pass on the OpenGL context while sending as few state changes as it can.
 * Play binds and clears the target, brings pipeline, depth, culling, textures and vertex arrays up
 * to date for its draws, sends the uniform data and draws. The Apply methods compare the wanted
 * state with the record in applied and update both together, so a GL call that changes such state
 * elsewhere must also correct or clear that record. Pipelines come before textures and uniforms,
 * because those two read the program that ApplyPipeline stores.
 */
#include "platform/gpu/gl/GlBackend.h"

#include <algorithm>
#include <cstring>

namespace Gpu
{

// Relies on CompareFunction listing its values in the order of the GL constants, which run without
// gaps from GL_NEVER to GL_ALWAYS.
static GLenum ToGl(CompareFunction function) { return GL_NEVER + static_cast<GLenum>(function); }

static GLenum ToGl(BlendFactor factor)
{
    // The numeric value of BlendFactor is the index, so both lists must keep the same order: a
    // factor of value 4 gives GL_SRC_ALPHA.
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
    // The first pass has number 1, so the 0 in a new GlProgram::Data never matches and its first
    // values are sent.
    ++passNumber;
    BeginPass(pass.target);
    const DrawState* state = nullptr;
    for (const DrawCall& draw : pass.draws)
    {
        // Neighbouring draws with the same state index skip these steps. The null start makes the
        // first draw run them, so applied.program is that draw's program when it is dereferenced
        // below.
        if (state != &pass.states[draw.state])
        {
            state = &pass.states[draw.state];
            ApplyPipeline(*state->pipeline);
            ApplyDepthAndCulling(*state);
            ApplyTextures(*state);
        }
        // Runs for every draw, since the vertex offset belongs to the draw and not to the state.
        ApplyVertices(*state, draw.vertexOffset);

        // Only this class links programs, so the type is known.
        auto& program = const_cast<GlProgram&>(*applied.program);
        SendData(program.vertexData, pass, draw.vertexBytes);
        SendData(program.fragmentData, pass, draw.fragmentBytes);

        // indexOffset counts bytes from the start of the bound index buffer, not indices: skipping
        // 6 indices of 16 bits takes an offset of 12.
        glDrawElements(draw.primitive == Primitive::Lines ? GL_LINES : GL_TRIANGLES,
                       static_cast<GLsizei>(draw.indexCount), GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(draw.indexOffset));
    }
    // BeginPass clears an attached depth texture at the start of every pass, so its contents are
    // of no use now. Dropping them spares tiled GPUs from writing them to memory.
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
        glDepthMask(GL_TRUE); // glClear obeys the mask
        glClearBufferfv(GL_DEPTH, 0, &farthest);
        // The mask was changed without going through the record, so the record becomes unknown and
        // the next ApplyDepthAndCulling sends the whole depth state again.
        applied.depth.reset();
    }
}

// Sends a buffer at most once per commit, even if several passes use it. Binding to
// GL_COPY_WRITE_BUFFER leaves the vertex and index bindings alone.
void GlBackend::UploadBuffer(const Buffer& buffer)
{
    if (!buffer.NeedsUpload() || std::find(uploaded.begin(), uploaded.end(), &buffer) != uploaded.end())
        return;
    glBindBuffer(GL_COPY_WRITE_BUFFER, buffer.Name());
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(buffer.Length()), buffer.Contents(), GL_STREAM_DRAW);
    uploaded.push_back(&buffer);
}

// Pipelines can share a program, because Link returns the same one for the same pair of shaders. A
// new serial number therefore does not always need glUseProgram.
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

void GlBackend::ApplyDepthAndCulling(const DrawState& state)
{
    if (applied.depth != state.depth)
    {
        applied.depth = state.depth;
        // GL writes depth only while the depth test is on, so Always with writing enabled still
        // needs the test. It goes off only when a draw neither compares nor writes.
        SetEnabled(GL_DEPTH_TEST, state.depth.isWriteEnabled || state.depth.compare != CompareFunction::Always);
        glDepthMask(state.depth.isWriteEnabled);
        glDepthFunc(ToGl(state.depth.compare));
    }
    if (applied.cullMode != state.cullMode)
    {
        applied.cullMode = state.cullMode;
        SetEnabled(GL_CULL_FACE, state.cullMode == CullMode::Back);
    }
    if (applied.frontFacing != state.frontFacing)
    {
        // Our top row is the driver's bottom row, so it sees every face mirrored.
        applied.frontFacing = state.frontFacing;
        glFrontFace(state.frontFacing == Winding::Clockwise ? GL_CCW : GL_CW);
    }
}

void GlBackend::ApplyVertices(const DrawState& state, size_t offset)
{
    if (applied.indices != state.indices)
    {
        UploadBuffer(*state.indices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state.indices->Name());
        applied.indices = state.indices;
    }

    uint64_t pipeline = state.pipeline->Serial();
    // GL stores each attribute pointer together with the buffer bound at that moment, so a change
    // of buffer, offset or pipeline layout means setting all of them again.
    if (applied.vertices == state.vertices && applied.vertexOffset == offset && applied.layout == pipeline)
        return;
    applied.vertices = state.vertices;
    applied.vertexOffset = offset;
    applied.layout = pipeline;

    const VertexLayout& layout = state.pipeline->Descriptor().layout;
    UploadBuffer(*state.vertices);
    glBindBuffer(GL_ARRAY_BUFFER, state.vertices->Name());
    for (GLuint i = 0; i < layout.elements.size(); ++i)
    {
        const VertexElement& element = layout.elements[i];
        bool isColour = element.format == VertexFormat::UChar4Normalized;
        // For float formats the enum's numeric value plus one is the number of components, so
        // value 2 means three floats. A colour is four bytes, which GL scales from 0..255 to 0..1.
        GLint count = isColour ? 4 : 1 + static_cast<GLint>(element.format);
        const void* start = reinterpret_cast<const void*>(offset + element.offset);
        if (element.format != VertexFormat::Invalid)
            glVertexAttribPointer(i, count, isColour ? GL_UNSIGNED_BYTE : GL_FLOAT, isColour,
                                  static_cast<GLsizei>(layout.stride), start);
    }
    // The enabled arrays are always those from 0 up to the count. Going from 2 elements to 4
    // enables 2 and 3; going back disables 3, then 2.
    for (; applied.enabledAttributes < layout.elements.size(); ++applied.enabledAttributes)
        glEnableVertexAttribArray(static_cast<GLuint>(applied.enabledAttributes));
    for (; applied.enabledAttributes > layout.elements.size(); --applied.enabledAttributes)
        glDisableVertexAttribArray(static_cast<GLuint>(applied.enabledAttributes - 1));
}

void GlBackend::ApplyTextures(const DrawState& state)
{
    GLuint sampler = state.sampler ? state.sampler->Name() : 0;
    // Units that the program does not read keep what they had, and the record still describes them
    // correctly for a later program.
    for (int unit : applied.program->textures)
    {
        size_t place = static_cast<size_t>(unit);
        GLuint texture = state.textures[place] ? state.textures[place]->Name() : 0;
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

void GlBackend::SendData(GlProgram::Data& data, const Pass& pass, ByteRange range) const
{
    const size_t length = std::min(range.length, data.length);
    const std::byte* bytes = pass.bytes.data() + range.start;
    if (data.location < 0 || length == 0)
        return;
    // The pass number is tested first because sent points into the bytes of the pass that set it,
    // and may be read only while that pass is being played.
    if (data.sentInPass == passNumber && (data.sent == bytes || std::memcmp(data.sent, bytes, length) == 0))
        return;
    data.sentInPass = passNumber;
    data.sent = bytes;
    // The uniform is an array of vectors of four floats, 16 bytes each, so 48 bytes are sent as
    // three vectors.
    glUniform4fv(data.location, static_cast<GLsizei>(length / 16), reinterpret_cast<const GLfloat*>(bytes));
}

}
