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

// Owns what the program has on the GPU besides textures: the commands of the frame, the passes into textures that are
// open, the memory that vertices go through, and the states that draws ask for again and again. Main thread.
class MetalRenderer
{
public:
    static MetalRenderer& instance();

    void setup_view(Gpu::View& shownView); // before initialise; the view outlives the renderer's use
    void initialise();
    void destroy();
    const std::shared_ptr<Gpu::Device>& device() const; // none before initialise
    Gpu::Size getViewSize() const { return view ? view->PixelSize() : Gpu::Size(); }

    // A frame has no encoder while the window has no size; whoever draws asks for it first.
    void beginFrame(const std::array<double, 4>& windowColour);
    void endFrame();
    Gpu::RenderEncoder* getCurrentRenderCommandEncoder() const;
    bool isFrameSeen() const { return view && view->isSeen; } // else passes into textures can wait, too
    uint64_t getFrameNumber() const { return frameNumber; }   // of those that were presented

    // Passes into textures nest; also outside a frame.
    bool captureFrameStart(const std::shared_ptr<Gpu::Texture>& texture); // false without a texture to draw into
    void captureFrameEnd();
    void setClearOnCapture(bool isClearing) { clearOnCapture = isClearing; } // else the texture keeps its picture
    void setClearColour(const std::array<double, 4>& colour) { clearColour = colour; }

    // Memory for this frame's vertices and indices: with a copy of the bytes, or to be filled before the frame ends.
    BufferRange newBufferWithBytes(std::span<const std::byte> bytes);
    BufferRange newBufferWithLength(size_t length);

    const std::shared_ptr<Gpu::Sampler>& getSamplerDescriptor(TextureFilter minFilter, TextureFilter magFilter,
                                                              TextureWrap horizontal, TextureWrap vertical);

    // The interface's layout when none is given. None, with a line in the log, when the program can't read the layout.
    const std::shared_ptr<Gpu::Pipeline>& getRenderPipeline(const VertexLayout* layout,
                                                            const MetalShaderProgram& program, BlendKey blend);

    // 4 x 4 opaque white pixels, for draws that need a texture and have none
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
    std::shared_ptr<Gpu::CommandBuffer> commandBuffer; // of the frame; none outside it
    Gpu::RenderEncoder* renderCommandEncoder = nullptr;

    std::vector<RenderToTextureContainer> captures; // the innermost last
    std::shared_ptr<Gpu::Texture> captureDepth;     // as large as the largest that was needed
    bool clearOnCapture = true;
    std::array<double, 4> clearColour = {0, 0, 0, 0};

    // The GPU may read two frames behind, so a pool is filled again only in the third.
    std::array<FrameBufferPool, 3> pools;
    size_t currentPool = 0;
    uint64_t frameNumber = 1;

    std::vector<SamplerCacheEntry> samplers;
    std::vector<PipelineCacheEntry> pipelines;
    std::shared_ptr<Gpu::Texture> blank;
};
}
