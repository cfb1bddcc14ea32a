#pragma once

namespace Json
{
class Value;
}

namespace Tavrel
{
struct PixelFormat;
struct TextureDescriptor;

// Describe a picture for people and tools. Both add members to an object.
void WritePixelFormatJson(const PixelFormat& format, Json::Value& node);
void WriteTextureDescriptorJson(const TextureDescriptor& descriptor, Json::Value& node);
}
