// 20,000 textured quads that move in every frame: filled, batched, encoded and uploaded. Then the same without
// movement.
#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/render/VertBatch.h"
#include "tests/benchmarks/Graphics.h"

#include <benchmark/benchmark.h>

#include <array>
#include <cstring>
#include <functional>

using namespace Tavrel;

namespace
{
constexpr int SpriteCount = 20000;
// Must divide SpriteCount without remainder, because subspan may not reach past the end: 20,000 /
// 5,000 gives four full batches.
constexpr int SpritesInBatch = 5000; // the size of the interface's batches
constexpr float Width = 1280;
constexpr float Height = 720;

struct Sprite
{
    float x, y, vx, vy;
};

std::vector<Sprite> MakeSprites()
{
    // The fixed seed gives the same sprites in each run, so that results can be compared.
    uint32_t x = 1;
    const auto random = [&x]
    {
        x = x * 1664525 + 1013904223;
        // The upper 24 bits fit into a float without rounding, so the result is at least 0 and
        // always below 1.
        return float(x >> 8) / float(1 << 24);
    };
    std::vector<Sprite> sprites(SpriteCount);
    for (Sprite& sprite : sprites)
    {
        sprite.x = random() * Width;
        sprite.y = random() * Height;
        // From -4 up to, but not including, 4 pixels per frame.
        sprite.vx = random() * 8 - 4;
        sprite.vy = random() * 8 - 4;
    }
    return sprites;
}

void Move(std::vector<Sprite>& sprites)
{
    // One correction is enough because a step is never longer than 4 pixels, far less than either
    // size. At a width of 1280, 1282 becomes 2 and -1 becomes 1279.
    const auto wrapped = [](float value, float size) {
        return value < 0 ? value + size : value >= size ? value - size : value;
    };
    for (Sprite& sprite : sprites)
    {
        sprite.x = wrapped(sprite.x + sprite.vx, Width);
        sprite.y = wrapped(sprite.y + sprite.vy, Height);
    }
}

class Stage
{
public:
    Stage()
    {
        benchmark::DoNotOptimize(StartGraphics());
        // All 64 cells are regions of this one texture, in a grid of 8 by 8. Cell 10 has i % 8 = 2
        // and i / 8 = 1, so it begins at u = 0.25 and v = 0.125.
        const SmartPtr<Texture2D> texture = CreateRenderTarget(256, 256);
        for (int i = 0; i < 64; ++i)
        {
            const float u = float(i % 8) / 8;
            const float v = float(i / 8) / 8;
            cells.push_back(MakeSmart<BatchTexture>(TextureRegion{texture, {u, v, u + 0.125f, v + 0.125f}, 32, 32}));
        }
    }

    std::unique_ptr<VertBatch> MakeBatch() const
    {
        // Four vertices for each sprite, so a full batch holds 20,000.
        auto batch = std::make_unique<VertBatch>(SpritesInBatch * 4);
        batch->SetLayerCount(1);
        return batch;
    }

    // Replaces the batch's content. The texture coordinates of the corners are the same for all
    // sprites and are set once; only the positions change in the loop.
    void Fill(VertBatch& batch, std::span<const Sprite> sprites) const
    {
        batch.Clear();
        std::array<Vertex, 4> quad;
        quad[1].texCoords = {1, 0};
        quad[2].texCoords = {1, 1};
        quad[3].texCoords = {0, 1};
        for (size_t i = 0; i < sprites.size(); ++i)
        {
            const float x = sprites[i].x;
            const float y = sprites[i].y;
            quad[0].position = {x, y, 0};
            quad[1].position = {x + 32, y, 0};
            quad[2].position = {x + 32, y + 32, 0};
            quad[3].position = {x, y + 32, 0};
            batch.GetLayer(0)->AddTriangleFan(quad, cells[i % 64].Get());
        }
    }

    // The callback has to draw between BeginFrame and EndFrame, so both benchmarks pass their work
    // in here instead of calling the renderer themselves.
    static void DrawFrame(const std::function<void()>& draw)
    {
        GetRenderer().BeginFrame();
        draw();
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
    }

private:
    std::vector<SmartPtr<BatchTexture>> cells;
};

void MovingSprites(benchmark::State& state)
{
    const Stage stage;
    // One batch serves all four parts of a frame: each part has to be drawn before the next Fill
    // clears it.
    const std::unique_ptr<VertBatch> batch = stage.MakeBatch();
    std::vector<Sprite> sprites = MakeSprites();
    for (auto _ : state)
        Stage::DrawFrame(
            [&]
            {
                Move(sprites);
                for (size_t first = 0; first < sprites.size(); first += SpritesInBatch)
                {
                    stage.Fill(*batch, std::span(sprites).subspan(first, SpritesInBatch));
                    batch->GetLayer(0)->Draw(false);
                }
            });
}
BENCHMARK(MovingSprites)->Unit(benchmark::kMicrosecond);

void SpritesAtRest(benchmark::State& state)
{
    const Stage stage;
    const std::vector<Sprite> sprites = MakeSprites();
    // Here each part has its own batch, filled before the timing starts, so that the loop measures
    // drawing alone.
    std::vector<std::unique_ptr<VertBatch>> batches;
    for (size_t first = 0; first < sprites.size(); first += SpritesInBatch)
    {
        batches.push_back(stage.MakeBatch());
        stage.Fill(*batches.back(), std::span(sprites).subspan(first, SpritesInBatch));
    }
    for (auto _ : state)
        Stage::DrawFrame(
            [&]
            {
                for (const std::unique_ptr<VertBatch>& batch : batches)
                    batch->GetLayer(0)->Draw(false);
            });
}
BENCHMARK(SpritesAtRest)->Unit(benchmark::kMicrosecond);

// The physical limit: a single copy of vertices with 20 bytes each.
void PlainCopy(benchmark::State& state)
{
    // 20,000 sprites with 4 vertices of 20 bytes make 1,600,000 bytes.
    std::vector<std::byte> source(SpriteCount * 4 * 20, std::byte{1});
    std::vector<std::byte> target(source.size());
    for (auto _ : state)
    {
        std::memcpy(target.data(), source.data(), source.size());
        // Makes the compiler treat the target as read; otherwise it could drop the copy.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(PlainCopy)->Unit(benchmark::kMicrosecond);
}
