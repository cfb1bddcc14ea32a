/*
 * Describes a picture for export: the file extensions it accepts, the size read from the file, and
 * a fixed table of compression formats. ReadSourceSize opens the file at assetPath and copies the
 * size from its image descriptor into the properties.
 */
#include "engine/assets/EntityAssetTexture.h"

#include "engine/render/TextureLoader.h"

#include <algorithm>
#include <iterator>

namespace Tavrel::GameCore::MetaData
{
namespace
{
const RegisterComponentType<EntityAssetTexture, EntityAssetBase>
    registration("EntityAssetTexture", {.kinds = {"EntityAsset"}, .childKinds = {"EntityAsset"}});

// Each row holds name, otherName, code and description in this order. "AsIs" and "Raw" have no
// otherName, so code that reads the table has to check for null.
constexpr EntityAssetTexture::CompressionFormat CompressionFormats[] = {
    {"AsIs", nullptr, 0xff,
     "Leaves the file with the current compression format during export (although the channel details for 'Raw' "
     "textures may change depending on what the graphics API supports)"},
    {"Raw", nullptr, 0, "The texture will be uncompressed"},
    {"ETC1", "ETC", 0x103,
     "Erricson Texture Compression, only v1 is supported at the moment. Supported by most Android devices. Can be "
     "decoded at runtime."},
    {"ETC1_A8", "ETC_A8", 6,
     "ETC1 with a separate 8-bit alpha channel. If the alpha channel is all at '100%', then it will be excluded "
     "entirely and simply stored as 'ETC1'. If the alpha channel is included, it will be decoded on load."},
    {"ATC_RGB", "ATITC_RGB", 5,
     "ATI Texture compression, also known as DXT1   and S3 Texture Compression, supported on all windows PCs and "
     "nVidia powered android devices (can be decoded at runtime)"},
    {"ATC_RGBA_EXPLICIT", "ATITC_RGBA_EXPLICIT", 0x105,
     "ATI Texture compression, also known as DXT2/3 and S3 Texture Compression, supported on all windows PCs and "
     "nVidia powered android devices (can be decoded at runtime)"},
    {"ATC_RGBA_INTERPOLATED", "ATITC_RGBA_INTERPOLATED", 0x205,
     "ATI Texture compression, also known as DXT4/5 and S3 Texture Compression, supported on all windows PCs and "
     "nVidia powered android devices (can be decoded at runtime)"},
};

constexpr const char* Extensions[] = {".tga", ".jpg", ".png", ".tex"};
}

// Case doesn't matter but the dot does: ".PNG" is accepted, "png" is not.
bool EntityAssetTexture::IsSupportedExtension(const AsciiString& extension) const
{
    return std::any_of(std::begin(Extensions), std::end(Extensions),
                       [&](const char* supported) { return EqualsNoCase(extension, supported); });
}

// If the image can't be loaded, all four sizes keep their former values.
void EntityAssetTexture::ReadSourceSize()
{
    const AcquiredImage image(CreateTextureLoaderFromFile(assetPath->ReplaceChar('\\', '/')));
    if (!image)
        return;
    // Overwrites an export size chosen before: after reading a picture of 512 by 256, both pairs
    // hold 512 and 256.
    sourceWidth = width = image->descriptor.width;
    sourceHeight = height = image->descriptor.height;
}

std::span<const EntityAssetTexture::CompressionFormat> EntityAssetTexture::GetCompressionFormats()
{
    // The table is static, so the span stays valid for the whole run.
    return CompressionFormats;
}
}
