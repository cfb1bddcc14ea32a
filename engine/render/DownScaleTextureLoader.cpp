/*
 * Supplies textures at a fraction of their size and keeps the results on disk. MakeTextureSource
 * wraps the file's loader, and CreateImage then digests the original file, looks for a reduced
 * picture stored with the same digest, and otherwise reduces the original and saves the result.
 * The image handed out belongs either to `cached` or to `reduced`, and DestroyImage depends on
 * that to give it back to the right owner.
 */
#include "engine/render/DownScaleTextureLoader.h"

#include "engine/core/Digest.h"
#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/render/PixelConversion.h"
#include "engine/render/TextureLoader.h"
#include "engine/render/TextureWriter.h"

namespace Tavrel
{
namespace
{
// Pictures narrower or lower than this are not reduced: 4 x 64 is refused, while 5 x 5 with
// divisor 2 becomes 2 x 2.
constexpr int SmallestSize = 5;

FileSystem::RootId GetCacheRoot() { return HashName("engine"); }

// The mean of a square of pixels in bit order
uint64_t GetMean(const PixelLayout& layout, std::span<const std::byte> pixels, size_t rowSize, size_t first, int side)
{
    std::array<uint64_t, 4> sums{};
    for (size_t y = 0; y < size_t(side); ++y)
        for (size_t x = 0; x < size_t(side); ++x)
        {
            const uint64_t pixel = layout.Load(&pixels[first + y * rowSize + x * layout.Size()]);
            for (size_t i = 0; i < sums.size(); ++i)
                sums[i] += layout.Channels()[i].bits ? layout.Channels()[i].Get(pixel) : 0;
        }
    uint64_t mean = 0;
    // The mean is rounded down before it is shifted into place: 10, 11, 11 and 13 sum to 45, and
    // 45 / 4 gives 11. It can't exceed the largest value of its channel, so it doesn't spill into
    // neighbouring bits.
    for (size_t i = 0; i < sums.size(); ++i)
        if (layout.Channels()[i].bits)
            mean |= sums[i] / uint64_t(side * side) << layout.Channels()[i].shift;
    return mean;
}

// True if the channels are 8 bits wide or absent and together fill the pixel, so that bytes can be
// averaged without knowing which channel they hold. A 5-6-5 layout fails at its first channel;
// three 8-bit channels in a 4-byte pixel fail at the sum.
bool HasWholeBytes(const PixelLayout& layout)
{
    size_t bytes = 0;
    for (const PixelLayout::Channel& channel : layout.Channels())
    {
        if (channel.bits != 0 && channel.bits != 8)
            return false;
        bytes += channel.bits / 8;
    }
    return bytes == layout.Size();
}

// The usual case: each byte is the mean of four neighbours.
template <size_t PixelSize>
void HalveBytes(std::span<const std::byte> from, size_t fromRow, std::span<std::byte> to, size_t width, size_t height)
{
    for (size_t y = 0; y < height; ++y)
    {
        // The source row has its own size because an odd width leaves a column over: 5 pixels
        // become 2, and source column 4 is not used.
        const auto* above = reinterpret_cast<const uint8_t*>(&from[2 * y * fromRow]);
        const uint8_t* below = above + fromRow;
        auto* target = reinterpret_cast<uint8_t*>(&to[y * width * PixelSize]);
        // The source pointers move two pixels for each target pixel. The sum is an int, so 4 * 255
        // = 1020 fits before the division.
        for (size_t x = 0; x < width; ++x, above += 2 * PixelSize, below += 2 * PixelSize, target += PixelSize)
            for (size_t i = 0; i < PixelSize; ++i)
                target[i] = uint8_t((above[i] + above[i + PixelSize] + below[i] + below[i + PixelSize]) / 4);
    }
}
}

std::unique_ptr<TextureImage> ReducePicture(const TextureImage& original, int divisor)
{
    const TextureDescriptor& from = original.descriptor;
    const PixelLayout layout(from.pixelFormat);
    if (from.pixelFormat.IsCompressed() || !layout.IsValid() || from.width < SmallestSize ||
        from.height < SmallestSize || divisor < 2 || from.width < divisor || from.height < divisor)
        return nullptr;

    const std::span<const std::byte> stored = original.GetImage(0, 0);
    auto result = std::make_unique<AllocatedTextureImage>(from);
    result->descriptor.width = uint16_t(from.width / divisor);
    result->descriptor.height = uint16_t(from.height / divisor);
    result->descriptor.layers = 1;
    result->descriptor.mipmaps = 1;
    result->Allocate();
    const size_t rowSize = layout.Size() * from.width;
    std::span<std::byte> to = result->GetPixels();
    // This path needs no byte swapping: each byte is averaged with those at the same position in
    // other pixels and written to that position again.
    if (divisor == 2 && HasWholeBytes(layout))
    {
        const auto halve = layout.Size() == 4   ? HalveBytes<4>
                           : layout.Size() == 3 ? HalveBytes<3>
                           : layout.Size() == 2 ? HalveBytes<2>
                                                : HalveBytes<1>;
        halve(stored, rowSize, to, result->descriptor.width, result->descriptor.height);
        return result;
    }
    // Channels may cross byte borders here, so the means are taken from a swapped copy, and the
    // result is swapped back in place at the end.
    std::vector<std::byte> pixels(stored.size());
    SwapEndianGroups(pixels, stored, from.pixelFormat);
    // The square for a target pixel starts at its coordinates times the divisor: with divisor 4,
    // target (2, 1) reads from source (8, 4). Target sizes are rounded down, so the squares stay
    // inside the source.
    for (size_t y = 0; y < result->descriptor.height; ++y)
        for (size_t x = 0; x < result->descriptor.width; ++x)
            layout.Store(
                &to[(y * result->descriptor.width + x) * layout.Size()],
                GetMean(layout, pixels, rowSize, (y * rowSize + x * layout.Size()) * size_t(divisor), divisor));
    SwapEndianGroups(to, to, from.pixelFormat);
    return result;
}

DownScaleTextureLoader::DownScaleTextureLoader(SmartPtr<TextureSource> original, const AsciiString& path, int divisor)
    : original(std::move(original)), path(path), cachePath(GetReducedPath(path, divisor)), divisor(divisor)
{
}

AsciiString DownScaleTextureLoader::GetReducedPath(const AsciiString& path, int divisor)
{
    // The divisor is part of the path so that sizes don't overwrite each other: "a/b.png" with
    // divisor 2 gives "downscaled_textures_2/a/b.png".
    return Format("downscaled_textures_{0}/{1}", divisor, path);
}

// A picture counts only if its stored digest equals that of the current original. On success
// `cached` keeps the source that the image must be released to.
TextureImage* DownScaleTextureLoader::FindReduced(std::span<const std::byte> digest)
{
    const FileSystem& files = FileSystem::GetInstance();
    for (const FileSystem::RootId root : {FileSystem::AnyRoot, GetCacheRoot()})
        if (const auto known = files.Load(cachePath + ".hash", root); known && std::ranges::equal(*known, digest))
            if (cached = CreateTextureLoaderFromFile(cachePath, root); cached)
                if (TextureImage* kept = cached->AcquireImage())
                    return kept;
    // The last try may have left a loader that gave no image. DestroyImage would take it for the
    // owner of a newly reduced one.
    cached.Reset();
    return nullptr;
}

TextureImage* DownScaleTextureLoader::CreateImage()
{
    FileSystem& files = FileSystem::GetInstance();
    const std::optional<FileBytes> file = files.Load(path);
    if (!file)
        return nullptr;
    const Sha256Digest::Value digest = Sha256Digest::Of(*file);
    if (TextureImage* kept = FindReduced(digest))
        return kept;

    const AcquiredImage image(original);
    if (!image)
        return nullptr;
    reduced = ReducePicture(*image.Get(), divisor);
    // A picture that can't be reduced is used in full size, with the original as the source to
    // release it to.
    if (!reduced)
    {
        cached = original;
        return cached->AcquireImage();
    }
    // The digest is written last, and only if the picture was saved, so a new digest never vouches
    // for a picture that failed to save. The image is returned even if saving fails.
    if (files.Save(cachePath, TextureWriter::WriteTex3Format(*reduced), GetCacheRoot()))
        files.Save(cachePath + ".hash", digest, GetCacheRoot());
    return reduced.get();
}

void DownScaleTextureLoader::DestroyImage(TextureImage* image)
{
    // The image must go back before the reference to its source is dropped.
    if (cached)
        cached->ReleaseImage(image);
    cached.Reset();
    reduced.reset();
}

SmartPtr<TextureSource> MakeTextureSource(const AsciiString& path, bool mayDownScale, int divisor)
{
    SmartPtr<TextureSource> original = CreateTextureLoaderFromFile(path);
    if (!original || !mayDownScale || divisor < 2)
        return original;
    return MakeSmart<DownScaleTextureLoader>(std::move(original), path, divisor);
}
}
