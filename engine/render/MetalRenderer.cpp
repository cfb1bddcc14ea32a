/*
 * Records each frame's commands and hands out what draws need. setup_view comes first, then
 * initialise, then pairs of beginFrame and endFrame; draws ask for the current encoder, which is
 * that of the innermost texture pass if one is open, else the window's. Vertex memory comes from
 * three pools that take turns as frames are presented. Samplers and pipelines are made on first
 * use and kept until destroy. Their getters return references into growing vectors, which the next
 * new entry can make invalid.
 */
#include "engine/render/MetalRenderer.h"

#include "engine/core/Log.h"
#include "engine/render/DrawingDevice.h"
#include "engine/render/IRenderer.h"
#include "engine/render/MetalShaderProgram.h"

#include <algorithm>
#include <cstring>

namespace Tavrel
{
namespace
{
Gpu::VertexFormat FormatOf(const VertexAttribute& attribute)
{
    const int type = attribute.type & 0xFFF;
    if (type == VertexAttribute::Byte)
        return Gpu::VertexFormat::UChar4Normalized;
    if (type != VertexAttribute::Float || attribute.count < 2 || attribute.count > 4)
        return Gpu::VertexFormat::Invalid;
    // Counts on Float2, Float3 and Float4 being consecutive: a count of 3 gives Float2 + 1.
    return Gpu::VertexFormat(int(Gpu::VertexFormat::Float2) + attribute.count - 2);
}

Gpu::VertexLayout ToGpuLayout(const VertexLayout& layout)
{
    Gpu::VertexLayout result;
    result.stride = size_t(layout.GetStride());
    for (const VertexAttribute& attribute : layout.attributes)
        result.elements.push_back({FormatOf(attribute), size_t(attribute.offset)});
    return result;
}
}

MetalRenderer& MetalRenderer::instance()
{
    static auto* renderer = new MetalRenderer; // never destroyed: textures of static objects need it until the end
    return *renderer;
}

void MetalRenderer::setup_view(Gpu::View& shownView) { view = &shownView; }

const std::shared_ptr<Gpu::Device>& MetalRenderer::device() const { return GetDrawingDevice(); }

void MetalRenderer::initialise()
{
    // device() reads what this sets, so it must come before the lines below.
    SetDrawingDevice(view->GetDevice());
    commandQueue = device()->NewCommandQueue();
    blank = device()->NewTexture({Gpu::PixelFormat::Bgra8, 4, 4, false});
    const std::array<uint32_t, 16> white = {~0u, ~0u, ~0u, ~0u, ~0u, ~0u, ~0u, ~0u,
                                            ~0u, ~0u, ~0u, ~0u, ~0u, ~0u, ~0u, ~0u};
    // A row is 4 pixels of 4 bytes, so 16 bytes.
    blank->Replace(std::as_bytes(std::span(white)), 16);
}

// The view stays, so initialise can be called again without setup_view. Until then there is no
// queue, and beginFrame and captureFrameStart do nothing.
void MetalRenderer::destroy()
{
    captures.clear();
    renderCommandEncoder = nullptr;
    commandBuffer.reset();
    commandQueue.reset();
    captureDepth.reset();
    blank.reset();
    samplers.clear();
    pipelines.clear();
    pools = {};
    clearColour = {};
    SetDrawingDevice(nullptr);
}

void MetalRenderer::beginFrame(const std::array<double, 4>& windowColour)
{
    const bool isReady = view && commandQueue && view->GetDevice() == device();
    std::optional<Gpu::PassDescriptor> pass = isReady ? view->CurrentPass() : std::nullopt;
    // The encoder stays null, so endFrame returns early, too, and neither the frame number nor the
    // pool moves on.
    if (!pass)
        return;
    pass->clearColour = windowColour;
    commandBuffer = commandQueue->NewCommandBuffer();
    renderCommandEncoder = &commandBuffer->NewRenderEncoder(*pass);
}

void MetalRenderer::endFrame()
{
    if (!renderCommandEncoder)
        return;
    // Metal demands this order: the encoder ends before the commit, and presenting is scheduled
    // before it, too.
    renderCommandEncoder->End();
    renderCommandEncoder = nullptr;
    commandBuffer->Present(*view);
    commandBuffer->Commit();
    commandBuffer.reset();

    ++frameNumber;
    currentPool = (currentPool + 1) % pools.size();
    // This pool was last filled two frames before the one just committed. Ranges taken from it are
    // no longer valid.
    pools[currentPool].Reset();
}

Gpu::RenderEncoder* MetalRenderer::getCurrentRenderCommandEncoder() const
{
    return captures.empty() ? renderCommandEncoder : &captures.back().getCommandEncoder();
}

bool MetalRenderer::captureFrameStart(const std::shared_ptr<Gpu::Texture>& texture)
{
    if (!texture || !texture->IsRenderTarget() || !commandQueue)
        return false;
    // The pass gets the queue and not the frame's command buffer, so it doesn't need an open
    // frame. It clears to the colour of setClearColour, not the window's.
    captures.emplace_back(*commandQueue,
                          Gpu::PassDescriptor{texture, depthTextureFor(*texture), Gpu::LoadAction::Clear, clearColour});
    return true;
}

void MetalRenderer::captureFrameEnd()
{
    if (captures.empty())
        return;
    captures.back().finish();
    captures.pop_back();
}

// Passes are played one after the other, and each clears depth first, so all of them can share it.
const std::shared_ptr<Gpu::Texture>& MetalRenderer::depthTextureFor(const Gpu::Texture& target)
{
    const int width = captureDepth ? captureDepth->Width() : 0;
    const int height = captureDepth ? captureDepth->Height() : 0;
    // Grows in each direction separately: after targets of 512 x 256 and 256 x 512 it is 512 x
    // 512.
    if (width < target.Width() || height < target.Height())
        captureDepth = device()->NewTexture(
            {Gpu::PixelFormat::Depth32, std::max(width, target.Width()), std::max(height, target.Height()), true});
    return captureDepth;
}

BufferRange MetalRenderer::newBufferWithBytes(std::span<const std::byte> bytes)
{
    const BufferRange range = newBufferWithLength(bytes.size());
    std::memcpy(range.GetContents(), bytes.data(), bytes.size());
    return range;
}

BufferRange MetalRenderer::newBufferWithLength(size_t length) { return pools[currentPool].Allocate(*device(), length); }

const std::shared_ptr<Gpu::Sampler>& MetalRenderer::getSamplerDescriptor(TextureFilter minFilter,
                                                                         TextureFilter magFilter,
                                                                         TextureWrap horizontal, TextureWrap vertical)
{
    // ResolveFilterLinear would replace Default with the default for minifying, so it is settled
    // here.
    if (magFilter == TextureFilter::Default)
        magFilter = IRenderer::GetDefaultMagFilter();
    const auto filter = [](TextureFilter code)
    { return GetRenderer().ResolveFilterLinear(code) ? Gpu::Filter::Linear : Gpu::Filter::Nearest; };
    const auto wrap = [](TextureWrap code)
    { return code == TextureWrap::Clamp ? Gpu::AddressMode::ClampToEdge : Gpu::AddressMode::Repeat; };
    const Gpu::SamplerDescriptor wanted{filter(minFilter), filter(magFilter), wrap(horizontal), wrap(vertical)};

    // Each of the four fields has two possible values, so there are at most 16 entries to search.
    for (const SamplerCacheEntry& entry : samplers)
        if (entry.descriptor == wanted)
            return entry.sampler;
    return samplers.emplace_back(SamplerCacheEntry{wanted, device()->NewSampler(wanted)}).sampler;
}

const std::shared_ptr<Gpu::Pipeline>&
MetalRenderer::getRenderPipeline(const VertexLayout* layout, const MetalShaderProgram& program, BlendKey blend)
{
    const VertexLayout& wanted = layout ? *layout : GetBatchVertexLayout();
    // Compared by serial, since a new program could get the address of a deleted one. Recompiling
    // keeps the serial.
    for (const PipelineCacheEntry& entry : pipelines)
        if (entry.program == program.GetSerial() && entry.blend == blend && entry.layout == wanted)
            return entry.pipeline;

    std::string error;
    std::shared_ptr<Gpu::Pipeline> pipeline = device()->NewPipeline(
        {program.GetVertexFunction(), program.GetFragmentFunction(), ToGpuLayout(wanted), BlendingOf(blend)}, error);
    if (!pipeline)
        Log("{0}: {1}", program.GetPath(), error);
    // Failures are cached, too, so that they are reported once and not with every draw.
    return pipelines.emplace_back(PipelineCacheEntry{wanted, program.GetSerial(), blend, std::move(pipeline)}).pipeline;
}
}
