#pragma once

#include "platform/gpu/Surface.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>

namespace Gpu
{

class Texture;

// All textures start with the top row: loaded ones, render targets and the window.
enum class PixelFormat
{
    A8, // reads as (0, 0, 0, alpha)
    Rgb565,
    Rgb5A1,
    Rgba4,
    Rgba8,
    Bgra8, // what windows and render targets use
    Etc2Rgb,
    Etc2Rgba,
    Astc4x4,
    Depth32
};

struct TextureDescriptor
{
    PixelFormat format = PixelFormat::Rgba8;
    int width = 0;
    int height = 0;
    bool isRenderTarget = false;
};

enum class Filter : uint8_t
{
    Nearest,
    Linear
};
enum class AddressMode : uint8_t
{
    Repeat,
    ClampToEdge
};

struct SamplerDescriptor
{
    Filter minFilter = Filter::Nearest;
    Filter magFilter = Filter::Nearest;
    AddressMode horizontal = AddressMode::Repeat;
    AddressMode vertical = AddressMode::Repeat;

    bool operator==(const SamplerDescriptor&) const = default;
};

enum class CompareFunction : uint8_t
{
    Never,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always
};

struct DepthState
{
    bool isWriteEnabled = false;
    CompareFunction compare = CompareFunction::Always;

    bool operator==(const DepthState&) const = default;
};

enum class CullMode : uint8_t
{
    None,
    Back
};
enum class Winding : uint8_t
{
    Clockwise,
    CounterClockwise
}; // as seen on the screen
enum class Primitive : uint8_t
{
    Triangles,
    Lines
};

enum class BlendFactor : uint8_t
{
    Zero,
    One,
    SourceColour,
    OneMinusSourceColour,
    SourceAlpha,
    OneMinusSourceAlpha,
    DestinationAlpha,
    OneMinusDestinationAlpha,
    DestinationColour,
    OneMinusDestinationColour
};

struct Blending
{
    bool isEnabled = false;
    BlendFactor sourceColour = BlendFactor::One;
    BlendFactor destinationColour = BlendFactor::Zero;
    BlendFactor sourceAlpha = BlendFactor::One;
    BlendFactor destinationAlpha = BlendFactor::Zero;

    bool operator==(const Blending&) const = default;
};

enum class LoadAction : uint8_t
{
    Clear,
    Load
};

// What an encoder draws into. Each pass starts with a depth of 1 everywhere; depth isn't kept afterwards.
struct PassDescriptor
{
    std::shared_ptr<Texture> colour;
    std::shared_ptr<Texture> depth; // null: depth is neither tested nor written
    LoadAction loadAction = LoadAction::Clear;
    std::array<double, 4> clearColour = {0, 0, 0, 0}; // red, green, blue, alpha
};

}
