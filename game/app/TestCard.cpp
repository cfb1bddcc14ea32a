/*
 * Draws the same card twice, straight into the left half of the window and through two nested
 * textures into the right half. Init has to succeed first: it makes the textures, the pipeline and
 * the one buffer that holds the vertices and indices of all quads. Render then works through
 * SetPlace and DrawQuad. SetPlace must come first on each encoder, because it gives it the
 * pipeline, the sampler and the place that DrawQuad relies on.
 */
#include "game/app/TestCard.h"

#include "engine/core/Log.h"
#include "engine/render/MetalRenderer.h"

#include <cstring>
#include <span>

namespace Tavrel
{
namespace
{
// MakePipeline finds the two functions by name, and the attributes 0 to 2 follow the order of its
// vertex layout. The vertex function scales a quad by the size of the place and then moves it to
// the centre.
constexpr std::string_view ShaderSource = R"(
struct Vertex { float2 position [[attribute(0)]]; float2 uv [[attribute(1)]]; float4 colour [[attribute(2)]]; };
struct Point { float4 position [[position]]; float2 uv; float4 colour; };
struct Place { float2 size; float2 centre; };
vertex Point card_v(Vertex in [[stage_in]], constant Place& place [[buffer(1)]])
{
    Point out;
    out.position = float4(in.position * place.size + place.centre, 0.0, 1.0);
    out.uv = in.uv;
    out.colour = in.colour;
    return out;
}
fragment float4 card_f(Point in [[stage_in]], texture2d<float> map [[texture(0)]], sampler s [[sampler(0)]])
{
    return in.colour * map.sample(s, in.uv);
}
)";

// MakePipeline repeats the offsets of these fields: position at 0, texture coordinates at 8,
// colour at 16. A vertex takes 20 bytes.
struct Vertex
{
    float x, y, u, v;
    uint8_t colour[4];
};

// Coordinates are from -1 to 1, upwards.
struct Quad
{
    float left, top, right, bottom;
    uint8_t colour[4];
};

// The values are indices into Quads and thereby into the vertex buffer, so both must keep this
// order, with QuadCount last.
enum QuadName
{
    Everything,
    Letter,
    Veil,
    QuadCount
};

// The veil's alpha of 128 is about one half. It covers the letter's lower right part, from -0.1 to
// 0.6 across and from 0.1 down to -0.6, so mistakes in blending show there.
constexpr Quad Quads[QuadCount] = {
    {-1, 1, 1, -1, {255, 255, 255, 255}},
    {-0.8f, 0.8f, 0.6f, -0.6f, {255, 255, 255, 255}},
    {-0.1f, 0.1f, 0.8f, -0.8f, {255, 160, 0, 128}},
};

constexpr int LetterSize = 8;
// The first row is the top one, as MakeQuads puts v = 0 at the upper edge. The dots become black
// and form the letter, and the coloured corners reveal a flipped picture or swapped colour
// channels.
constexpr std::string_view LetterPixels = "rrrrgggg"
                                          "r.....gg"
                                          "r.rrgggg"
                                          "r...gggg"
                                          "b.bbwwww"
                                          "b.bbwwww"
                                          "bbbbwwww"
                                          "bbbbwwww";

constexpr int TargetSize = 512;

// Red is in the lowest byte, which comes first in memory on a little-endian device, as Rgba8
// expects. The highest byte is the alpha, so all these colours are opaque.
uint32_t ColourOf(char pixel)
{
    switch (pixel)
    {
    case 'r': return 0xFF0000FF;
    case 'g': return 0xFF00FF00;
    case 'b': return 0xFFFF0000;
    case 'w': return 0xFFFFFFFF;
    default: return 0xFF000000;
    }
}

// There must be size * size characters, because Replace is given a row length of size * 4 bytes:
// 32 for the letter, 4 for the single white pixel.
std::shared_ptr<Gpu::Texture> MakeTexture(Gpu::Device& device, int size, std::string_view pixels)
{
    std::vector<uint32_t> colours;
    for (const char pixel : pixels)
        colours.push_back(ColourOf(pixel));
    std::shared_ptr<Gpu::Texture> texture = device.NewTexture({Gpu::PixelFormat::Rgba8, size, size, false});
    texture->Replace(std::as_bytes(std::span(colours)), size_t(size) * 4);
    return texture;
}
}

// Where the quads are drawn within a target, for the shader
struct TestCard::Place
{
    // The shader reads these bytes as its own Place, the size and then the centre, so the order
    // and the types must agree.
    float width, height, x, y;
};

constexpr TestCard::Place TestCard::WholeTarget{1, 1, 0, 0};
// Halves the width and moves the centre: x = -1 becomes -0.5 - 0.5 = -1, and x = 1 becomes 0.5 -
// 0.5 = 0.
constexpr TestCard::Place TestCard::LeftHalf{0.5f, 1, -0.5f, 0};
constexpr TestCard::Place TestCard::RightHalf{0.5f, 1, 0.5f, 0};

bool TestCard::Init()
{
    MetalRenderer::instance().initialise();
    Gpu::Device& device = *MetalRenderer::instance().device();
    sampler = device.NewSampler({});
    letter = MakeTexture(device, LetterSize, LetterPixels);
    // Sampling this pixel gives 1 in each channel, so the veil appears in its own vertex colour
    // through the same shader.
    white = MakeTexture(device, 1, "w");
    inner = device.NewTexture({Gpu::PixelFormat::Bgra8, TargetSize, TargetSize, true});
    outer = device.NewTexture({Gpu::PixelFormat::Bgra8, TargetSize, TargetSize, true});
    MakeQuads();
    return MakePipeline();
}

bool TestCard::MakePipeline()
{
    Gpu::Device& device = *MetalRenderer::instance().device();
    std::string messages;
    // Both this step and NewPipeline write to the messages, so the log below explains whichever
    // one failed.
    const std::shared_ptr<Gpu::Library> library = device.NewLibrary(ShaderSource, "testcard", messages);
    if (library)
    {
        using Gpu::BlendFactor;
        const Gpu::VertexLayout layout{
            {{Gpu::VertexFormat::Float2, 0}, {Gpu::VertexFormat::Float2, 8}, {Gpu::VertexFormat::UChar4Normalized, 16}},
            sizeof(Vertex)};
        // Alpha has factors of its own, so that a texture stays opaque under the veil: 0.5 + 1 *
        // 0.5 = 1. With SourceAlpha it would be 0.25 + 0.5 = 0.75, and the right half would look
        // different once the texture is blended.
        const Gpu::Blending blending{true, BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha, BlendFactor::One,
                                     BlendFactor::OneMinusSourceAlpha};
        pipeline = device.NewPipeline(
            {library->FindFunction("card_v"), library->FindFunction("card_f"), layout, blending}, messages);
    }
    if (!pipeline)
        Log("The test card can't be drawn: {0}", messages);
    return pipeline != nullptr;
}

// Writes all vertices, then the indices, which are the same for each quad
void TestCard::MakeQuads()
{
    std::vector<Vertex> vertices;
    // The corners go round from the top left, so the indices 0, 1, 2 and 0, 2, 3 split each quad
    // along one diagonal.
    for (const Quad& quad : Quads)
        for (const auto& [x, y, u, v] : {std::array{quad.left, quad.top, 0.0f, 0.0f},
                                         {quad.right, quad.top, 1.0f, 0.0f},
                                         {quad.right, quad.bottom, 1.0f, 1.0f},
                                         {quad.left, quad.bottom, 0.0f, 1.0f}})
            vertices.push_back({x, y, u, v, {quad.colour[0], quad.colour[1], quad.colour[2], quad.colour[3]}});
    constexpr uint16_t Indices[] = {0, 1, 2, 0, 2, 3};

    // Three quads with four vertices of 20 bytes take 240 bytes, and the six indices of 2 bytes
    // another 12.
    std::vector<std::byte> bytes(vertices.size() * sizeof(Vertex) + sizeof Indices);
    std::memcpy(bytes.data(), vertices.data(), bytes.size() - sizeof Indices);
    std::memcpy(bytes.data() + bytes.size() - sizeof Indices, Indices, sizeof Indices);
    quads = MetalRenderer::instance().device()->NewBuffer(bytes);
}

void TestCard::SetPlace(Gpu::RenderEncoder& encoder, const Place& place) const
{
    encoder.SetPipeline(pipeline);
    encoder.SetFragmentSampler(sampler);
    encoder.SetVertexBytes(std::as_bytes(std::span(&place, 1)));
}

void TestCard::DrawQuad(Gpu::RenderEncoder& encoder, const std::shared_ptr<Gpu::Texture>& texture, int quad) const
{
    encoder.SetFragmentTexture(texture, 0);
    // Starts the vertices at this quad, so that the same six indices fit all of them: the veil
    // begins at 2 * 4 * 20 = 160. The indices follow the last quad, at byte 240.
    encoder.SetVertexBuffer(quads, size_t(quad) * 4 * sizeof(Vertex));
    encoder.DrawIndexed(Gpu::Primitive::Triangles, 6, quads, QuadCount * 4 * sizeof(Vertex));
}

void TestCard::DrawCard(Gpu::RenderEncoder& encoder, const Place& place) const
{
    SetPlace(encoder, place);
    // The order matters, as the veil has to blend with the letter beneath it.
    DrawQuad(encoder, letter, Letter);
    DrawQuad(encoder, white, Veil);
}

// Draws into both textures while the window's pass is still open.
void TestCard::DrawNestedTargets() const
{
    MetalRenderer& renderer = MetalRenderer::instance();
    // Set before the two passes begin. The alpha of 1 is what keeps the textures opaque when the
    // veil is blended.
    renderer.setClearColour({0, 0, 0, 1});
    renderer.captureFrameStart(outer);
    renderer.captureFrameStart(inner);
    DrawCard(*renderer.getCurrentRenderCommandEncoder(), WholeTarget);
    renderer.captureFrameEnd();
    // After the inner pass has ended, the current encoder is that of the outer texture. It must be
    // fetched again and needs its own pipeline, sampler and place.
    SetPlace(*renderer.getCurrentRenderCommandEncoder(), WholeTarget);
    DrawQuad(*renderer.getCurrentRenderCommandEncoder(), inner, Everything);
    renderer.captureFrameEnd();
}

void TestCard::Render()
{
    // Without an encoder for the window there is nothing to draw into, and the textures are
    // skipped too.
    Gpu::RenderEncoder* window = MetalRenderer::instance().getCurrentRenderCommandEncoder();
    if (!window)
        return;
    DrawCard(*window, LeftHalf);
    DrawNestedTargets();
    // The nested passes had encoders of their own, so the window's encoder still has the place of
    // the left half.
    SetPlace(*window, RightHalf);
    DrawQuad(*window, outer, Everything);
}
}
