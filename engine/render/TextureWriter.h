#pragma once

#include "engine/core/FileSystem.h"
#include "engine/render/TextureSource.h"

namespace Tavrel
{
// Writes the engine's own texture files, which need no decoding.
class TextureWriter
{
public:
    static constexpr uint32_t Magic = 0x01584554;        // "TEX" and 1
    static constexpr uint32_t CompactMagic = 0x01435854; // "TXC" and 1

    static FileBytes WriteTex3Format(const TextureImage& image);

    // The same with lossless compression; drawings with few colours shrink to a hundredth. The magic number is followed
    // by the packed size, the unpacked size and a 0.
    static FileBytes WriteCompactFormat(const TextureImage& image);

    // False if the source has no picture or the file can't be written.
    static bool Save(const AsciiString& path, FileSystem::RootId root, const SmartPtr<TextureSource>& source);
};
}
