#pragma once

#include "platform/gpu/Types.h"

namespace Tavrel
{
// Blend factors, numbered as in content files
enum class BlendFactor : uint8_t
{
    Zero = 1,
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

// Four factors in 16 bits: source colour, destination colour, source alpha, destination alpha from the lowest bit up.
using BlendKey = uint16_t;

constexpr BlendKey MakeBlendKey(BlendFactor source, BlendFactor destination, BlendFactor sourceAlpha,
                                BlendFactor destinationAlpha)
{
    return BlendKey(int(source) | int(destination) << 4 | int(sourceAlpha) << 8 | int(destinationAlpha) << 12);
}

inline constexpr BlendKey OpaqueBlendKey =
    MakeBlendKey(BlendFactor::One, BlendFactor::Zero, BlendFactor::One, BlendFactor::Zero);

Gpu::Blending BlendingOf(BlendKey key); // unknown factors count as One

// How a picture is combined with the picture below it
enum class BlendMode : int
{
    OfTexture = -1, // as textures are usually drawn: Alpha
    Additive,
    Alpha,
    Opaque,
    Premultiplied
};

BlendKey BlendKeyOf(BlendMode mode);
}
