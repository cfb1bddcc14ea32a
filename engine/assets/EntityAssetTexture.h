#pragma once

#include "engine/assets/EntityAssetBase.h"

#include <span>

namespace Tavrel::GameCore::MetaData
{
// A picture file and how to export it.
class EntityAssetTexture final : public EntityAssetBase
{
public:
    Property<int32_t> sourceWidth{this, "SourceWidth", 0};
    Property<int32_t> sourceHeight{this, "SourceHeight", 0};
    Property<int32_t> width{this, "Width", 0};
    Property<int32_t> height{this, "Height", 0};
    Property<bool> mipMaps{this, "MipMaps", true};
    Property<bool> wrapping{this, "Wrapping", false};
    Property<AsciiString> textureAtlas{this, "TextureAtlas"};
    Property<AsciiString> compression{this, "Compression"}; // the name of a format

    bool IsSupportedExtension(const AsciiString& extension) const override;
    void ReadSourceSize(); // from the file; also sets the size to export

    struct CompressionFormat
    {
        const char* name;
        const char* otherName; // may be null
        uint32_t code;
        const char* description;
    };
    static std::span<const CompressionFormat> GetCompressionFormats();
};
}
