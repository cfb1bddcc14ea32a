#include "engine/render/GeometryBuffers.h"

#include "engine/render/IRenderer.h"
#include "tests/engine/render/RendererFixture.h"

#include <cstring>

using namespace Tavrel;

class GeometryBuffersTest : public RendererFixture
{
};

struct ScreenVertex
{
    Vector3 position;
    Vector2 uv;
    uint32_t light;
    uint32_t dark;
};

// A square that covers one half of the window, in screen coordinates.
static std::array<ScreenVertex, 4> Half(float left, uint32_t light, uint32_t dark = 0)
{
    return {{{{left, 1, 0}, {0, 0}, light, dark},
             {{left + 1, 1, 0}, {1, 0}, light, dark},
             {{left + 1, -1, 0}, {1, 1}, light, dark},
             {{left, -1, 0}, {0, 1}, light, dark}}};
}

TEST_F(GeometryBuffersTest, DrawsOwnTrianglesWithTheRenderersState)
{
    const VertexLayout layout{{0, 3, VertexAttribute::Float, 0},
                              {4, 2, VertexAttribute::Float, 12},
                              {8, 4, VertexAttribute::Byte, 20},
                              {10, 4, VertexAttribute::Byte, 24}};
    EXPECT_EQ(layout.GetStride(), int(sizeof(ScreenVertex)));
    const std::array<uint16_t, 6> indices = {0, 1, 2, 0, 2, 3};
    const SmartPtr<ShaderInstance> shader = FindOrAddNamedEntry("fast_vertex_unlit");
    const SmartPtr<Texture2D> white = MakeTexture(1, 1, {~0u});
    const SmartPtr<Texture2D> black = MakeTexture(1, 1, {0xFF000000u});
    const std::array<ScreenVertex, 4> right = Half(0, ~0u, 0xFF0000FF); // its black becomes red
    const StaticBuffer rightVertices = CreateStaticBuffer(std::as_bytes(std::span(right)));
    const StaticBuffer rightIndices = CreateStaticBuffer(std::as_bytes(std::span(indices)));
    EXPECT_FALSE(CreateStaticBuffer({}));

    const std::vector<Gpu::Pass> passes = DrawFrame(
        [&]
        {
            GetRenderer().SetBlendEnable(true);
            GetRenderer().SetBlendFunc(BlendFactor::One, BlendFactor::One);
            SetCurrentShader(*shader);
            const TransientBuffer vertices = AllocTransientVertices(4, layout);
            const TransientBuffer transientIndices = AllocTransientIndices(6);
            EXPECT_EQ(vertices.length, 112u);
            BindTransientVertices(vertices, layout);
            SetTransientIndices(transientIndices);
            DrawIndexedTriangles(6); // without a texture

            white->Bind(0);
            DrawIndexedTriangles(3, 3);
            DrawIndexedTriangles(6);
            DrawIndexedTriangles(6);
            const std::array<ScreenVertex, 4> left = Half(-1, 0xFF004000);
            std::memcpy(vertices.data, left.data(), vertices.length);
            std::memcpy(transientIndices.data, indices.data(), transientIndices.length);

            black->Bind(0);
            BindStaticVertices(rightVertices, layout);
            SetStaticIndices(rightIndices);
            DrawIndexedTriangles(6);
            Texture2D::Unbind(0);
        });
    ASSERT_EQ(passes[0].draws.size(), 4u);
    EXPECT_EQ(passes[0].draws[0].indexOffset, passes[0].draws[1].indexOffset + 6);
    EXPECT_EQ(Pixel(20, 5), 0xFF008000u); // twice a quarter of green
    EXPECT_EQ(Pixel(40, 20), 0xFFFF0000u);
}
