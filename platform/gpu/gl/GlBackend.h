#pragma once

#include "platform/gpu/Backend.h"

#include <EGL/egl.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl32.h>

#include <optional>

namespace Gpu
{

// A linked program, with the locations of its uniforms and their present values
class GlProgram final : public Resource
{
public:
    struct Data
    {
        GLint location = -1;
        uint32_t length = 0;
        uint64_t sentInPass = 0;         // number of the pass that last set it
        const std::byte* sent = nullptr; // its values, in the bytes of that pass
    };

    GlProgram(std::shared_ptr<Backend> owner, GLuint program, const Function& vertex, const Function& fragment);

    Data vertexData;
    Data fragmentData;
    std::vector<int> textures; // units that the fragment function reads

    uint32_t vertexName;
    uint32_t fragmentName;
};

class GlBackend final : public Backend
{
public:
    explicit GlBackend(Surface& target) : surface(target) {}

    bool Start(std::string& error);

    uint32_t NewBuffer(size_t length, std::span<const std::byte> fixedBytes, std::byte*& shared) override;
    uint32_t NewTexture(const TextureDescriptor& descriptor, int levelCount) override;
    void ReplaceTexture(const Texture& texture, int level, Rectangle area, const std::byte* pixels,
                        size_t bytesPerRow) override;
    std::vector<std::byte> ReadTexture(const Texture& texture) override;
    uint32_t NewSampler(const SamplerDescriptor& descriptor) override;
    bool Supports(PixelFormat format) const override;
    int MaxTextureSize() const override { return maxTextureSize; }

    std::shared_ptr<Resource> Compile(const Function& function, std::string& messages) override;
    std::shared_ptr<Resource> Link(const Function& vertex, const Function& fragment, std::string& messages) override;

    void BeginCommit() override;
    void Play(const Pass& pass) override;
    void Show(const Texture& picture, Surface& window) override;
    void FinishFrame() override;

private:
    struct Framebuffer
    {
        GLuint name;
        GLuint colour;
        GLuint depth;
    };

    // The context's state, so that only changes are sent. Empty means unknown.
    struct AppliedState
    {
        uint64_t pipeline = 0; // serial number
        const GlProgram* program = nullptr;
        const Buffer* vertices = nullptr;
        const Buffer* indices = nullptr;
        uint64_t layout = 0; // serial number of the pipeline that set it
        size_t vertexOffset = 0;
        size_t enabledAttributes = 0;
        std::array<GLuint, MaxTextures> textures = {};
        std::array<GLuint, MaxTextures> samplers = {};
        std::optional<Blending> blending;
        std::optional<DepthState> depth;
        std::optional<CullMode> cullMode;
        std::optional<Winding> frontFacing;
    };

    void Activate();
    void DeleteDiscarded();
    void Delete(DiscardedObject object);
    GLuint FindFramebuffer(const Texture& colour, const Texture* depth);

    void BeginPass(const PassDescriptor& target);
    void UploadBuffer(const Buffer& buffer);
    void ApplyPipeline(const Pipeline& pipeline);
    void ApplyBlending(const Blending& blending);
    void ApplyDepthAndCulling(const DrawState& state);
    void ApplyVertices(const DrawState& state, size_t offset);
    void ApplyTextures(const DrawState& state);
    void SendData(GlProgram::Data& data, const Pass& pass, ByteRange range) const;

    Surface& surface;
    EGLContext context = EGL_NO_CONTEXT; // the surface's context
    PFNGLBUFFERSTORAGEEXTPROC bufferStorage = nullptr;
    bool hasAstc = false;
    int maxTextureSize = 0;

    AppliedState applied;
    std::vector<Framebuffer> framebuffers;
    std::vector<std::weak_ptr<GlProgram>> programs;
    uint64_t passNumber = 0;             // number of the pass that is being played
    std::vector<const Buffer*> uploaded; // by the commit that is being played
    std::vector<std::byte> converted;
    std::array<GLsync, 3> frames = {};
    size_t frame = 0;
};

}
