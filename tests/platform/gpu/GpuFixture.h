/*
 * Gives each test its own 64 by 32 offscreen surface, a device created on it and a queue from that
 * device, made in this order because each needs the one before.
 */
#pragma once

#include "platform/gpu/OffscreenSurface.h"
#include "platform/gpu/View.h"

#include <gtest/gtest.h>

// A device without a window.
class GpuFixture : public testing::Test
{
protected:
    void SetUp() override
    {
        std::string error;
        surface = Gpu::CreateOffscreenSurface({64, 32}, error);
        ASSERT_TRUE(surface) << error;
        device = Gpu::Device::Create(*surface, error);
        ASSERT_TRUE(device) << error;
        queue = device->NewCommandQueue();
    }

    // Members are destroyed in reverse order, so the fixture releases its queue and device before
    // the surface.
    std::unique_ptr<Gpu::Surface> surface;
    std::shared_ptr<Gpu::Device> device;
    std::shared_ptr<Gpu::CommandQueue> queue;
};

// The result points into values and is valid only while they live.
template <typename T>
std::span<const std::byte> BytesOf(const T& values)
{
    return std::as_bytes(std::span(values));
}
