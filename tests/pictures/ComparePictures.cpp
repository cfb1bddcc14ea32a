// compare_pictures EXPECTED FOUND: prints a line and returns 1 if the second picture looks different from the first.

#include "engine/core/FileSystem.h"
#include "engine/render/TextureConverter.h"
#include "engine/render/decoders/ImageDecoders.h"
#include "tests/support/PictureDifference.h"

#include <cstdio>
#include <fstream>

using namespace Tavrel;

namespace
{
std::unique_ptr<TextureImage> Read(const char* path)
{
    // A file that can't be opened gives an empty text, which goes to the decoder like any other
    // content.
    std::ifstream file(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    std::unique_ptr<TextureImage> picture = DecodeImage(std::as_bytes(std::span(text)));
    if (!picture)
        std::fprintf(stderr, "%s: there is no picture here\n", path);
    return picture;
}
}

int main(int count, char** arguments)
{
    constexpr double MaxMean = 2; // each graphics driver smooths edges differently
    constexpr double MaxWorst = 48;
    // Both pictures are read before either is checked, so two bad files are reported in one call.
    // A missing argument becomes an empty path.
    const auto expected = Read(count > 1 ? arguments[1] : "");
    const auto found = Read(count > 2 ? arguments[2] : "");
    if (!expected || !found)
        return 1;
    // The comparison below gets only one width for both pictures, so they must have the same size.
    if (expected->descriptor.width != found->descriptor.width ||
        expected->descriptor.height != found->descriptor.height)
    {
        std::fprintf(stderr, "%s: the picture has another size than %s\n", arguments[2], arguments[1]);
        return 1;
    }
    const PictureDifference difference =
        ComparePictures(expected->GetImage(0, 0), found->GetImage(0, 0), int(expected->descriptor.width));
    std::printf("%s: %.2f apart from %s, %.2f at the worst place\n", arguments[2], difference.mean, arguments[1],
                difference.worst);
    // Either limit is enough: a mean of 1.5 with a worst place of 60 returns 1. Values exactly at
    // the limits still pass.
    return difference.mean > MaxMean || difference.worst > MaxWorst;
}
