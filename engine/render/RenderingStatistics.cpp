/*
 * Counts passes and draws through a callback on the device and publishes them on request. Without
 * a device at construction, both counts stay 0.
 */
#include "engine/render/RenderingStatistics.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/Texture.h"

#include <utility>

namespace Tavrel
{
RenderingStatistics::RenderingStatistics() : DiagnosticDataPublisher("RenderingStatisticData")
{
    if (const auto& device = MetalRenderer::instance().device())
        device->WatchPasses(
            [this](const Gpu::Pass& pass)
            {
                ++passes;
                draws += int(pass.draws.size());
            });
}

RenderingStatistics::~RenderingStatistics()
{
    // The callback holds this object's address, so it must be replaced before the object goes.
    if (const auto& device = MetalRenderer::instance().device())
        device->WatchPasses({});
}

void RenderingStatistics::PublishBuild()
{
    if (const auto& device = MetalRenderer::instance().device())
        Publish("BuildInfo", device->DriverName());
}

void RenderingStatistics::PublishValues()
{
    constexpr double Megabyte = 1024 * 1024;
    // The exchange restarts the count for the next interval, while the texture memory below is a
    // present total.
    Publish("passes", std::exchange(passes, 0));
    Publish("draws in all passes", std::exchange(draws, 0));
    Publish("megabytes of textures", double(Texture::GetTotalGPUMemory()) / Megabyte);
}
}
