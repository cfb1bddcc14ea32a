// 20,000 textured quads that move every frame, filled, batched, encoded and uploaded; and the same when nothing moves.
#include "engine/render/IRenderer.h"
#include "engine/render/MetalRenderer.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "engine/render/VertBatch.h"
#include "tests/benchmarks/Graphics.h"

#include <benchmark/benchmark.h>

#include <array>

using namespace Tavrel;

namespace
{
constexpr int SpriteCount = 20000;
constexpr int SpritesInBatch = VertBatch::MostVertices / 4;
constexpr float Width = 1280;
constexpr float Height = 720;

struct Sprite
{
    float x, y, vx, vy;
};

std::vector<Sprite> MakeSprites()
{
    uint32_t x = 1;
    const auto random = [&x]
    {
        x = x * 1664525 + 1013904223;
        return float(x >> 8) / float(1 << 24);
    };
    std::vector<Sprite> sprites(SpriteCount);
    for (Sprite& sprite : sprites)
    {
        sprite.x = random() * Width;
        sprite.y = random() * Height;
        sprite.vx = random() * 8 - 4;
        sprite.vy = random() * 8 - 4;
    }
    return sprites;
}

void Move(std::vector<Sprite>& sprites)
{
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
        const SmartPtr<Texture2D> texture = CreateRenderTarget(256, 256);
        for (int i = 0; i < 64; ++i)
        {
            const float u = float(i % 8) / 8;
            const float v = float(i / 8) / 8;
            cells.push_back(
                MakeSmart<AtlasBatchTexture>(TextureRegion{texture, {u, v, u + 0.125f, v + 0.125f}, 32, 32}));
            cells.back()->SetBlendMode(BlendMode::Premultiplied);
        }
        for (VertBatch& batch : batches)
            batch.SetLayerCount(1);
    }

    void Fill(const std::vector<Sprite>& sprites)
    {
        for (VertBatch& batch : batches)
            batch.Clear();
        std::array<DefaultVertex, 4> quad;
        quad[1].uv = {1, 0};
        quad[2].uv = {1, 1};
        quad[3].uv = {0, 1};
        for (size_t i = 0; i < sprites.size(); ++i)
        {
            const float x = sprites[i].x;
            const float y = sprites[i].y;
            quad[0].position = {x, y, 0};
            quad[1].position = {x + 32, y, 0};
            quad[2].position = {x + 32, y + 32, 0};
            quad[3].position = {x, y + 32, 0};
            batches[i / SpritesInBatch].GetLayer(0)->AddTriangleFan(quad, cells[i % 64].Get());
        }
    }

    void Draw()
    {
        GetRenderer().BeginFrame();
        for (VertBatch& batch : batches)
            batch.GetLayer(0)->Draw(false);
        GetRenderer().EndFrame();
        GetRenderer().Unlock();
    }

private:
    std::vector<SmartPtr<AtlasBatchTexture>> cells;
    std::array<VertBatch, 2> batches = {VertBatch(VertBatch::MostVertices), VertBatch(VertBatch::MostVertices)};
};

void MovingSprites(benchmark::State& state)
{
    Stage stage;
    std::vector<Sprite> sprites = MakeSprites();
    for (auto _ : state)
    {
        Move(sprites);
        stage.Fill(sprites);
        stage.Draw();
    }
}
BENCHMARK(MovingSprites)->Unit(benchmark::kMicrosecond);

void SpritesAtRest(benchmark::State& state)
{
    Stage stage;
    stage.Fill(MakeSprites());
    for (auto _ : state)
        stage.Draw();
}
BENCHMARK(SpritesAtRest)->Unit(benchmark::kMicrosecond);

void EmptyFrame(benchmark::State& state)
{
    Stage stage;
    for (auto _ : state)
        stage.Draw();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMicrosecond);
}
