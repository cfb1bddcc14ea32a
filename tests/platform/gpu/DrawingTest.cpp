/*
 * Draws small rectangles through command buffers and encoders and compares the pixels read back,
 * covering orientation, culling, depth, pixel formats, blending and refused input. The fixture
 * builds one shader pair, a pipeline, a sampler and a white texture, plus a 4 by 4 target and
 * depth texture for passes to draw into. A drawing test opens an encoder on a new command buffer,
 * calls Prepare, overrides the state it examines, records rectangles with Quad, commits and only
 * then reads pixels. The last test uses a recording device instead and looks at the draws it
 * reports.
 */
#include "tests/platform/gpu/GpuFixture.h"

#include <cstring>

using namespace Gpu;

namespace
{

// The result is vertex colour times tint times texel. With a tint of ones, a white texture
// therefore shows the vertex colour, and a white vertex colour shows the texel. The uniforms use
// buffer index 1 because the vertices are bound at index 0.
constexpr std::string_view Shader = R"(
struct In { float3 position [[attribute(0)]]; float2 uv [[attribute(1)]]; float4 colour [[attribute(2)]]; };
struct Out { float4 position [[position]]; float2 uv; float4 colour; };
struct Uniforms { float4 tint; };
vertex Out quad_v(In in [[stage_in]], constant Uniforms& u [[buffer(1)]])
{
    Out out;
    out.position = float4(in.position, 1.0);
    out.uv = in.uv;
    out.colour = in.colour * u.tint;
    return out;
}
fragment float4 quad_f(Out in [[stage_in]], texture2d<float> map [[texture(0)]], sampler s [[sampler(0)]])
{
    return in.colour * map.sample(s, in.uv);
}
)";

// The layout in memory must agree with the offsets in MakePipeline: five floats take 20 bytes, so
// the colour starts at byte 20 and a whole vertex takes 24.
struct Vertex
{
    float x, y, z, u, v;
    uint8_t colour[4];
};

constexpr uint32_t Red = 0xFF0000FF; // as bytes in memory: red, green, blue, alpha
constexpr uint32_t Green = 0xFF00FF00;
constexpr uint32_t Blue = 0xFFFF0000;
constexpr uint32_t White = 0xFFFFFFFF;
constexpr uint32_t Black = 0xFF000000;

}

class DrawingTest : public GpuFixture
{
protected:
    void SetUp() override
    {
        GpuFixture::SetUp();
        std::string messages;
        std::shared_ptr<Library> library = device->NewLibrary(Shader, "quad.metal", messages);
        ASSERT_TRUE(library) << messages;
        // MakePipeline reads this pair, so it has to be filled before the first pipeline is made.
        // The vertex function comes first.
        functions = {library->FindFunction("quad_v"), library->FindFunction("quad_f")};
        pipeline = MakePipeline({});
        sampler = device->NewSampler({});
        // All four channels are equal, so the channel order of the format makes no difference
        // here.
        white = MakeTexture(PixelFormat::Bgra8, 1, 1, {White});
        target = device->NewTexture({PixelFormat::Bgra8, 4, 4, true});
        depth = device->NewTexture({PixelFormat::Depth32, 4, 4, true});
    }

    // Pipelines made here differ only in their blending. The entries of the layout stand in the
    // order of the attribute indices 0, 1 and 2 in the shader, so a change to Vertex or to In must
    // be repeated here.
    std::shared_ptr<Pipeline> MakePipeline(const Blending& blending)
    {
        VertexLayout layout{
            {{VertexFormat::Float3, 0}, {VertexFormat::Float2, 12}, {VertexFormat::UChar4Normalized, 20}},
            sizeof(Vertex)};
        std::string error;
        return device->NewPipeline({functions.first, functions.second, layout, blending}, error);
    }

    // Each element supplies four bytes whatever the format is. A single A8 pixel therefore comes
    // with three bytes to spare, which Replace has to accept; only the row length follows the
    // format.
    std::shared_ptr<Texture> MakeTexture(PixelFormat format, int width, int height, const std::vector<uint32_t>& pixels)
    {
        std::shared_ptr<Texture> texture = device->NewTexture({format, width, height, false});
        EXPECT_TRUE(texture->Replace(BytesOf(pixels), LayoutOf(format).RowLength(width)));
        return texture;
    }

    // Binds everything a draw needs except the vertex buffer, which Quad binds itself. Call it
    // before Quad, and set a different texture or pipeline after it, or it will overwrite them.
    void Prepare(RenderEncoder& encoder)
    {
        encoder.SetPipeline(pipeline);
        encoder.SetFragmentSampler(sampler);
        encoder.SetFragmentTexture(white, 0);
        const float tint[] = {1, 1, 1, 1};
        encoder.SetVertexBytes(BytesOf(tint));
    }

    // A rectangle from (left, top) to (right, bottom), in coordinates from -1 to 1 with y up. Its first triangle is
    // clockwise.
    void Quad(RenderEncoder& encoder, float left, float top, float right, float bottom, uint32_t colour, float z = 0)
    {
        // The texture coordinate (0, 0) belongs to the top left corner, so the first row of a
        // texture is expected at the top of the rectangle.
        Vertex vertices[] = {{left, top, z, 0, 0, {}},
                             {right, top, z, 1, 0, {}},
                             {right, bottom, z, 1, 1, {}},
                             {left, bottom, z, 0, 1, {}}};
        // The colour is copied as raw bytes, so Red becomes FF 00 00 FF in memory on a
        // little-endian machine, in the channel order the shader reads.
        for (Vertex& vertex : vertices)
            std::memcpy(vertex.colour, &colour, 4);
        const uint16_t indices[] = {0, 1, 2, 0, 2, 3};

        // One buffer holds both parts: 4 vertices of 24 bytes, then 6 indices of 2 bytes from
        // offset 96 on, 108 bytes in all.
        std::shared_ptr<Buffer> buffer = device->NewBuffer(sizeof(vertices) + sizeof(indices));
        encoder.SetVertexBuffer(buffer, 0);
        encoder.DrawIndexed(Primitive::Triangles, 6, buffer, sizeof(vertices));
        // The contents are written after the draw has been recorded. The tests thus rely on draws
        // reading their buffers later than DrawIndexed, and on the recorded draw keeping the
        // buffer alive once this function returns.
        std::memcpy(buffer->Contents(), vertices, sizeof(vertices));
        std::memcpy(buffer->Contents() + sizeof(vertices), indices, sizeof(indices));
    }

    // Takes four bytes per pixel whatever the texture's own format is, because ReadPixels delivers
    // red, green, blue and alpha bytes even for A8 or Bgra8.
    static std::vector<uint32_t> Pixels(const Texture& texture)
    {
        std::vector<std::byte> bytes = texture.ReadPixels();
        std::vector<uint32_t> pixels(bytes.size() / 4);
        std::memcpy(pixels.data(), bytes.data(), bytes.size());
        return pixels;
    }

    // Row 0 is the top row. Every call reads the whole texture back, which is acceptable only
    // because the textures are tiny.
    static uint32_t Pixel(const Texture& texture, int x, int y)
    {
        return Pixels(texture)[static_cast<size_t>(y * texture.Width() + x)];
    }

    std::pair<std::shared_ptr<const Function>, std::shared_ptr<const Function>> functions;
    std::shared_ptr<Pipeline> pipeline;
    std::shared_ptr<Sampler> sampler;
    std::shared_ptr<Texture> white;
    std::shared_ptr<Texture> target;
    std::shared_ptr<Texture> depth;
};

TEST_F(DrawingTest, TexturesTargetsAndTheWindowHaveTheirFirstRowAtTheTop)
{
    std::shared_ptr<Texture> picture = MakeTexture(PixelFormat::Rgba8, 2, 2, {Red, Green, Blue, White});
    View view(*device, *surface);
    std::shared_ptr<CommandBuffer> frame = queue->NewCommandBuffer();
    // This encoder stays in use while a second command buffer is recorded and committed below, so
    // its state must not be disturbed by the other pass.
    RenderEncoder& window = frame->NewRenderEncoder(*view.CurrentPass());
    Prepare(window);

    // The inner pass is recorded, committed and finished while the window's pass is still open.
    std::shared_ptr<CommandBuffer> inner = queue->NewCommandBuffer();
    RenderEncoder& encoder = inner->NewRenderEncoder({target, depth, LoadAction::Clear, {}});
    Prepare(encoder);
    encoder.SetFragmentTexture(picture, 0);
    Quad(encoder, -1, 1, 1, -1, White);
    encoder.End();
    inner->Commit();

    // The inner commit has already filled the target, and the window's draw runs only when frame
    // is committed, so it samples the finished picture.
    window.SetFragmentTexture(target, 0);
    // On the 64 by 32 surface this covers columns 0 to 31 and rows 0 to 15, a quarter of the
    // window at its top left.
    Quad(window, -1, 1, 0, 0, White);
    window.End();
    frame->Present(view);
    frame->Commit();

    const Texture* drawn[] = {picture.get(), target.get()};
    for (const Texture* texture : drawn)
    {
        // Both textures are square, so the same number serves as last column and last row: 1 for
        // the picture and 3 for the target.
        int last = texture->Width() - 1;
        EXPECT_EQ(Pixel(*texture, 0, 0), Red);
        EXPECT_EQ(Pixel(*texture, last, 0), Green);
        EXPECT_EQ(Pixel(*texture, 0, last), Blue);
    }
    EXPECT_EQ(Pixel(*view.Picture(), 0, 0), Red);
    EXPECT_EQ(Pixel(*view.Picture(), 31, 0), Green);
    EXPECT_EQ(Pixel(*view.Picture(), 0, 15), Blue);
    // Row 16 is the first one below the rectangle and must still show the background.
    EXPECT_EQ(Pixel(*view.Picture(), 0, 16), Black);
}

TEST_F(DrawingTest, CullsAndTestsDepthAsRecorded)
{
    struct Case
    {
        Winding front;
        CullMode cull;
        DepthState depth;
        float secondDepth;
        uint32_t expected;
    };
    const DepthState test = {true, CompareFunction::LessEqual};
    // The first rectangle is red at depth 0.5. A green one at 0.4 passes LessEqual and replaces
    // it, one at 0.6 fails, and without the test the later one wins even at 0.6. When
    // counter-clockwise counts as front, both clockwise rectangles are back faces, so Back removes
    // them and the cleared 0 remains. At 1.1 the second one lies beyond the depth range and leaves
    // red in place.
    const Case cases[] = {
        {Winding::Clockwise, CullMode::Back, test, 0.4f, Green},
        {Winding::Clockwise, CullMode::Back, test, 0.6f, Red},
        {Winding::Clockwise, CullMode::Back, {}, 0.6f, Green},
        {Winding::CounterClockwise, CullMode::Back, test, 0.4f, 0},
        {Winding::CounterClockwise, CullMode::None, test, 0.4f, Green},
        {Winding::Clockwise, CullMode::None, test, 1.1f, Red},
    };
    for (const Case& wanted : cases)
    {
        std::shared_ptr<CommandBuffer> commands = queue->NewCommandBuffer();
        RenderEncoder& encoder = commands->NewRenderEncoder({target, depth, LoadAction::Clear, {}});
        Prepare(encoder);
        encoder.SetCullMode(wanted.cull);
        encoder.SetFrontFacing(wanted.front);
        encoder.SetDepthState(wanted.depth);
        Quad(encoder, -1, 1, 1, -1, Red, 0.5f);
        Quad(encoder, -1, 1, 1, -1, Green, wanted.secondDepth);
        // The encoder is not ended first, so Commit must also accept one that is still open.
        commands->Commit();
        EXPECT_EQ(Pixel(*target, 1, 1), wanted.expected) << "case " << &wanted - cases;
    }
}

TEST_F(DrawingTest, ReadsEveryPixelFormat)
{
    struct Case
    {
        PixelFormat format;
        uint32_t pixel;
        uint32_t expected;
    };
    // The 16-bit formats keep red in the highest bits: 0xF800 is five set bits of red, 0x07C1 is
    // five of green plus the alpha bit, and 0x00FF is four of blue and four of alpha. The bytes FF
    // 00 00 FF mean red as Rgba8 but blue as Bgra8.
    const Case cases[] = {
        {PixelFormat::A8, 0x80, 0x80000000}, {PixelFormat::Rgb565, 0xF800, Red}, {PixelFormat::Rgb5A1, 0x07C1, Green},
        {PixelFormat::Rgba4, 0x00FF, Blue},  {PixelFormat::Rgba8, Red, Red},     {PixelFormat::Bgra8, 0xFF0000FF, Blue},
    };
    for (const Case& wanted : cases)
    {
        std::shared_ptr<Texture> texture = MakeTexture(wanted.format, 1, 1, {wanted.pixel});
        std::shared_ptr<CommandBuffer> commands = queue->NewCommandBuffer();
        RenderEncoder& encoder = commands->NewRenderEncoder({target, nullptr, LoadAction::Clear, {}});
        Prepare(encoder);
        encoder.SetFragmentTexture(texture, 0);
        Quad(encoder, -1, 1, 1, -1, White);
        commands->Commit();
        EXPECT_EQ(Pixel(*target, 2, 2), wanted.expected) << "case " << &wanted - cases;
        // Reading the source texture directly must give the same colour as sampling it, so both
        // paths convert the format alike.
        EXPECT_EQ(Pixel(*texture, 0, 0), wanted.expected) << "case " << &wanted - cases;
    }
}

TEST_F(DrawingTest, BlendsAndKeepsWhatWasThereBefore)
{
    const Blending half = {true, BlendFactor::SourceAlpha, BlendFactor::OneMinusSourceAlpha, BlendFactor::SourceAlpha,
                           BlendFactor::One};
    // Clear has to come first, as it gives the target known contents; the Load pass then blends
    // onto the result of the first and must ignore its own clear colour.
    for (LoadAction action : {LoadAction::Clear, LoadAction::Load})
    {
        std::shared_ptr<CommandBuffer> commands = queue->NewCommandBuffer();
        RenderEncoder& encoder = commands->NewRenderEncoder({target, depth, action, {0, 0, 1, 1}});
        Prepare(encoder);
        encoder.SetPipeline(MakePipeline(half));
        Quad(encoder, -1, 1, 0, -1, 0x800000FF);
        commands->Commit();
    }
    // Column 3 lies outside the rectangle and keeps the clear colour through both passes.
    EXPECT_EQ(Pixel(*target, 3, 0), Blue);
    uint32_t mixed = Pixel(*target, 0, 0);
    // Alpha 0x80 is about one half. Red goes from 0 to 128 and then to about 191, while blue falls
    // from 255 to 127 and then to about 64. Had the second pass cleared again, both would be near
    // 128.
    EXPECT_NEAR(mixed & 0xFF, 191, 2);
    EXPECT_NEAR(mixed >> 16 & 0xFF, 64, 2);
}

TEST_F(DrawingTest, ContinuesAfterAnotherWindowHasClosed)
{
    std::string error;
    // The temporary surface becomes current and is destroyed at the end of this statement, so the
    // device can no longer count on its own surface being current when it makes the texture.
    CreateOffscreenSurface({8, 8}, error)->MakeCurrent();
    EXPECT_TRUE(device->NewTexture({PixelFormat::Rgba8, 4, 4, false}));
}

TEST_F(DrawingTest, RefusesPixelsThatDoNotFit)
{
    std::vector<uint32_t> pixels(4);
    std::shared_ptr<Texture> texture = MakeTexture(PixelFormat::Rgba8, 2, 2, pixels);
    // A row of the 2 by 2 texture takes 8 bytes and the whole 16. Refused are a region from column
    // 1 that is 2 wide and so ends at 3, data of 15 bytes, and a row length of 4. A single pixel
    // at (1, 1) still fits.
    EXPECT_FALSE(texture->Replace(1, 0, 2, 1, BytesOf(pixels), 8));
    EXPECT_FALSE(texture->Replace(BytesOf(pixels).first(15), 8));
    EXPECT_FALSE(texture->Replace(BytesOf(pixels), 4));
    EXPECT_TRUE(texture->Replace(1, 1, 1, 1, BytesOf(pixels), 4));
    EXPECT_FALSE(device->NewTexture({PixelFormat::Rgba8, device->MaxTextureSize() + 1, 1, false}));
}

TEST(RecordingDeviceTest, ShowsWhatWasRecorded)
{
    std::shared_ptr<Device> device = Device::CreateRecording();
    std::string messages;
    std::shared_ptr<Library> library = device->NewLibrary(Shader, "quad.metal", messages);
    // Here the colour is four floats, so a vertex takes 20 + 16 = 36 bytes, unlike the Vertex
    // struct above.
    VertexLayout layout{{{VertexFormat::Float3, 0}, {VertexFormat::Float2, 12}, {VertexFormat::Float4, 20}}, 36};
    std::shared_ptr<Pipeline> pipeline =
        device->NewPipeline({library->FindFunction("quad_v"), library->FindFunction("quad_f"), layout, {}}, messages);
    ASSERT_TRUE(pipeline) << messages;

    std::vector<uint32_t> counts;
    // The watcher has to be set before the commit, since the counts are compared directly after
    // it.
    device->WatchPasses(
        [&](const Pass& pass)
        {
            for (const DrawCall& draw : pass.draws)
                counts.push_back(draw.indexCount);
        });
    std::shared_ptr<CommandBuffer> commands = device->NewCommandQueue()->NewCommandBuffer();
    RenderEncoder& encoder = commands->NewRenderEncoder({});
    std::shared_ptr<Buffer> buffer = device->NewBuffer(16);
    encoder.DrawIndexed(Primitive::Triangles, 3, buffer, 0); // nothing is bound yet
    encoder.SetPipeline(pipeline);
    encoder.SetVertexBuffer(buffer, 0);
    encoder.DrawIndexed(Primitive::Triangles, 6, buffer, 0);
    encoder.DrawIndexed(Primitive::Lines, 4, buffer, 0);
    commands->Commit();
    // The draw of 3 indices came before a pipeline and vertex buffer were set and must be left
    // out; the other two appear in recorded order.
    EXPECT_EQ(counts, (std::vector<uint32_t>{6, 4}));
}
