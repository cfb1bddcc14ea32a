/*
 * Writes pixel formats and texture descriptors as members of a JSON node, with names for channels
 * and compression and plain numbers for the rest.
 */
#include "engine/render/TextureDescriptorJson.h"

#include "engine/render/TextureImage.h"

#include <json/value.h>

namespace Tavrel
{
namespace
{
// Indexed by the number of the CompressionKind, so the order must follow that enum.
constexpr const char* CompressionNames[] = {"Raw",    "DXT",     "PVR",      "ETC",       "Palette",
                                            "ATI TC", "ETC1_A8", "ETC2_RGB", "ETC2_RGBA", "ASTC"};
}

void WritePixelFormatJson(const PixelFormat& format, Json::Value& node)
{
    const auto kind = size_t(format.compression);
    node["Channels"] = DescribeChannels(format).CString();
    // A kind beyond the table, perhaps from a damaged file, is written as invalid instead of
    // reading past the end.
    node["Compression"][0] = kind < std::size(CompressionNames) ? CompressionNames[kind] : "<Invalid>";
    node["Compression"][1] = format.variant;
    node["EndianGroupCount"] = format.EndianGroupCount();
    node["EndianGroupSize"] = format.EndianGroupSize();
}

void WriteTextureDescriptorJson(const TextureDescriptor& descriptor, Json::Value& node)
{
    WritePixelFormatJson(descriptor.pixelFormat, node["PixelFormat"]);
    node["width"] = descriptor.width;
    node["height"] = descriptor.height;
    node["layers"] = descriptor.layers;
    node["mipmaps"] = descriptor.mipmaps;
}
}
