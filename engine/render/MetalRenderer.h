#pragma once

#include "engine/render/BlendState.h"
#include "engine/render/FrameBufferPool.h"
#include "engine/render/RenderToTextureContainer.h"
#include "engine/render/Texture.h"
#include "engine/render/VertexLayout.h"
#include "platform/gpu/View.h"

#include <array>

namespace Tavrel
{
class MetalShaderProgram;

// Owns everything on the GPU but textures: the frame's commands, open passes into textures, memory for vertices, and
// cached pipelines and samplers. Main thread.
class MetalRenderer
{
public:
    static MetalRenderer& instance();

    void setup_view(Gpu::View& shownView); // before initialise; the view must outlive the renderer
    void initialise();
    void destroy();
    const std::shared_ptr<Gpu::Device>& device() const; // null before initialise
    Gpu::Size getViewSize() const { return view ? view->PixelSize() : Gpu::Size(); }

    // There is no encoder while the window has no size, so check it before drawing.
    void beginFrame(const std::array<double, 4>& windowColour);
    void endFrame();
    bool isCapturing() const { return !captures.empty(); } // draws go into a texture
    Gpu::RenderEncoder* getCurrentRenderCommandEncoder() const;
    bool isFrameSeen() const { return view && view->isSeen; } // if not, passes into textures can wait, too
    uint64_t getFrameNumber() const { return frameNumber; }   // counts presented frames

    // Passes into textures can be nested, and are possible outside a frame.
    bool captureFrameStart(const std::shared_ptr<Gpu::Texture>& texture); // false without a texture to draw into
    void captureFrameEnd();
    void setClearColour(const std::array<double, 4>& colour) { clearColour = colour; }

    // Memory for this frame's vertices and indices: a copy of the bytes, or to be filled before the frame ends.
    BufferRange newBufferWithBytes(std::span<const std::byte> bytes);
    BufferRange newBufferWithLength(size_t length);

    const std::shared_ptr<Gpu::Sampler>& getSamplerDescriptor(TextureFilter minFilter, TextureFilter magFilter,
                                                              TextureWrap horizontal, TextureWrap vertical);

    // Without a layout it is the interface's. Null, with a line in the log, if the program can't read the layout.
    const std::shared_ptr<Gpu::Pipeline>& getRenderPipeline(const VertexLayout* layout,
                                                            const MetalShaderProgram& program, BlendKey blend);

    // 4 x 4 white pixels, for draws without a texture of their own
    const std::shared_ptr<Gpu::Texture>& blankTexture() const { return blank; }

private:
    struct SamplerCacheEntry
    {
        Gpu::SamplerDescriptor descriptor;
        std::shared_ptr<Gpu::Sampler> sampler;
    };
    struct PipelineCacheEntry
    {
        VertexLayout layout;
        uint32_t program;
        BlendKey blend;
        std::shared_ptr<Gpu::Pipeline> pipeline;
    };

    MetalRenderer() = default;

    const std::shared_ptr<Gpu::Texture>& depthTextureFor(const Gpu::Texture& target);

    Gpu::View* view = nullptr;
    std::shared_ptr<Gpu::CommandQueue> commandQueue;
    std::shared_ptr<Gpu::CommandBuffer> commandBuffer; // commands of the frame; null outside a frame
    Gpu::RenderEncoder* renderCommandEncoder = nullptr;

    std::vector<RenderToTextureContainer> captures; // the innermost last
    std::shared_ptr<Gpu::Texture> captureDepth;     // as large as the largest one so far
    std::array<double, 4> clearColour = {0, 0, 0, 0};

    // The GPU may be two frames behind, so a pool is reused in the third.
    std::array<FrameBufferPool, 3> pools;
    size_t currentPool = 0;
    uint64_t frameNumber = 1;

    std::vector<SamplerCacheEntry> samplers;
    std::vector<PipelineCacheEntry> pipelines;
    std::shared_ptr<Gpu::Texture> blank;
};
}
