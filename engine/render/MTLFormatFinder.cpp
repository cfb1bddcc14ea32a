#include "engine/render/MTLFormatFinder.h"

#include <algorithm>

namespace Tavrel::iPhone
{
namespace
{
constexpr uint8_t X = uint8_t(ChannelId::X);
constexpr uint8_t A = uint8_t(ChannelId::A);
constexpr uint8_t R = uint8_t(ChannelId::R);
constexpr uint8_t G = uint8_t(ChannelId::G);
constexpr uint8_t B = uint8_t(ChannelId::B);

bool IsBefore(const PixelFormat& a, const PixelFormat& b) { return ComparePixelFormats(a, b) < 0; }
}

const MTLFormatFinder& MTLFormatFinder::GetInstance()
{
    static const MTLFormatFinder instance;
    return instance;
}

MTLFormatFinder::MTLFormatFinder()
{
    const uint8_t words = MakeEndianByte(2, 1);
    entries = {
        {Gpu::PixelFormat::Rgba8, PixelFormatRgba8},
        {Gpu::PixelFormat::A8, PixelFormatA8},
        {Gpu::PixelFormat::Etc2Rgba, {CompressionKind::Etc2Rgba, 0, 0, 0, {{{8, R}, {8, G}, {8, B}, {8, A}}}}},
        {Gpu::PixelFormat::Etc2Rgb, {CompressionKind::Etc2Rgb, 0, 0, 0, {{{8, R}, {8, G}, {8, B}, {0, X}}}}},
        {Gpu::PixelFormat::Astc4x4, {CompressionKind::Astc, 0, 0, 0, {{{8, R}, {8, G}, {8, B}, {8, A}}}}},
        {Gpu::PixelFormat::Rgb565, PixelFormatRgb565},
        {Gpu::PixelFormat::Rgb5A1, {CompressionKind::Raw, 0, 0, words, {{{5, R}, {5, G}, {5, B}, {1, A}}}}},
        {Gpu::PixelFormat::Rgba4, PixelFormatRgba4},
    };
    std::sort(entries.begin(), entries.end(),
              [](const Entry& a, const Entry& b) { return IsBefore(a.pixelFormat, b.pixelFormat); });
}

const MTLFormatFinder::Entry* MTLFormatFinder::Find(const PixelFormat& format) const
{
    const auto exact =
        std::lower_bound(entries.begin(), entries.end(), format,
                         [](const Entry& entry, const PixelFormat& key) { return IsBefore(entry.pixelFormat, key); });
    if (exact != entries.end() && exact->pixelFormat == format)
        return &*exact;

    const Entry* nearest = nullptr;
    uint32_t smallest = UINT32_MAX;
    for (const Entry& entry : entries)
    {
        if (entry.pixelFormat.IsCompressed())
            continue;
        const uint32_t distance = FormatDistance(format, entry.pixelFormat);
        if (!nearest || distance < smallest)
        {
            nearest = &entry;
            smallest = distance;
        }
    }
    return nearest;
}
}
