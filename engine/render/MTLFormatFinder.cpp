/*
 * Maps a picture's pixel format to one that the GPU can take. The table is filled and sorted once,
 * when the instance is first asked for, and is only read afterwards. A lookup first does a binary
 * search for the same format, then scans the uncompressed entries for the one that costs least.
 * Cost puts lost bits before distance.
 */
#include "engine/render/MTLFormatFinder.h"

#include <algorithm>

namespace Tavrel::iPhone
{
namespace
{
// By distance alone, pictures of 24 bits would get formats of 16.
bool KeepsAllBits(const PixelFormat& wanted, const PixelFormat& candidate)
{
    // Grey counts as held by red. R8G8B8 fits into Rgba8, but not into Rgb565, where red has 5
    // bits for 8.
    return std::ranges::all_of(wanted.channels,
                               [&](const PixelFormat::Channel& channel)
                               {
                                   const auto holds = [&](const PixelFormat::Channel& other)
                                   {
                                       const bool isGrey = channel.Id() == ChannelId::L && other.Id() == ChannelId::R;
                                       return (other.Id() == channel.Id() || isGrey) && other.bits >= channel.bits;
                                   };
                                   return channel.bits == 0 || channel.Id() == ChannelId::X ||
                                          std::ranges::any_of(candidate.channels, holds);
                               });
}

bool IsBefore(const PixelFormat& a, const PixelFormat& b) { return ComparePixelFormats(a, b) < 0; }
}

const MTLFormatFinder& MTLFormatFinder::GetInstance()
{
    static const MTLFormatFinder instance;
    return instance;
}

MTLFormatFinder::MTLFormatFinder()
{
    entries = {
        {Gpu::PixelFormat::Rgba8, PixelFormatRgba8},
        {Gpu::PixelFormat::A8, PixelFormatA8},
        {Gpu::PixelFormat::Etc2Rgba, MakePixelFormat("R8G8B8A8", 1, CompressionKind::Etc2Rgba)},
        {Gpu::PixelFormat::Etc2Rgb, MakePixelFormat("R8G8B8", 1, CompressionKind::Etc2Rgb)},
        {Gpu::PixelFormat::Astc4x4, MakePixelFormat("R8G8B8A8", 1, CompressionKind::Astc)},
        {Gpu::PixelFormat::Rgb565, PixelFormatRgb565},
        {Gpu::PixelFormat::Rgb5A1, MakePixelFormat("R5G5B5A1", 2)},
        {Gpu::PixelFormat::Rgba4, PixelFormatRgba4},
    };
    // The search in Find needs the order of this same comparison, so new entries can go anywhere
    // in the list above.
    std::sort(entries.begin(), entries.end(),
              [](const Entry& a, const Entry& b) { return IsBefore(a.pixelFormat, b.pixelFormat); });
}

const MTLFormatFinder::Entry* MTLFormatFinder::Find(const PixelFormat& format) const
{
    const auto exact =
        std::lower_bound(entries.begin(), entries.end(), format,
                         [](const Entry& entry, const PixelFormat& key) { return IsBefore(entry.pixelFormat, key); });
    // The search gives the first entry that isn't before the key, which can be another format or
    // the end.
    if (exact != entries.end() && exact->pixelFormat == format)
        return &*exact;

    const Entry* nearest = nullptr;
    std::pair<bool, uint32_t> smallest;
    for (const Entry& entry : entries)
    {
        if (entry.pixelFormat.IsCompressed())
            continue;
        // False sorts before true, so an entry that keeps all bits beats a nearer one that loses
        // some. Distance decides only among equals, and of two equal costs the first entry stays.
        const std::pair cost(!KeepsAllBits(format, entry.pixelFormat), FormatDistance(format, entry.pixelFormat));
        if (!nearest || cost < smallest)
        {
            nearest = &entry;
            smallest = cost;
        }
    }
    return nearest;
}
}
