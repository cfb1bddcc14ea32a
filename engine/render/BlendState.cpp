#include "engine/render/BlendState.h"

#include <array>

namespace Tavrel
{
Gpu::Blending BlendingOf(BlendKey key)
{
    const auto factor = [key](int shift)
    {
        const int code = key >> shift & 0xF;
        const bool isKnown = code >= int(BlendFactor::Zero) && code <= int(BlendFactor::OneMinusDestinationColour);
        return isKnown ? Gpu::BlendFactor(code - 1) : Gpu::BlendFactor::One; // the GPU counts them from 0
    };
    Gpu::Blending blending{key != OpaqueBlendKey, factor(0), factor(4), factor(8), factor(12)};

    // Content asks for alpha * alpha + the old value. In a render target that would make soft edges too thin, so alpha
    // is blended correctly here. The window doesn't show its alpha anyway.
    if (blending.sourceAlpha == Gpu::BlendFactor::SourceAlpha && blending.destinationAlpha == Gpu::BlendFactor::One)
    {
        blending.sourceAlpha = Gpu::BlendFactor::One;
        blending.destinationAlpha = Gpu::BlendFactor::OneMinusSourceAlpha;
    }
    return blending;
}

BlendKey BlendKeyOf(BlendMode mode)
{
    using enum BlendFactor;
    // Colours are multiplied by their alpha: in pictures when they are compiled, from vertices by the shaders.
    constexpr BlendKey Over = MakeBlendKey(One, OneMinusSourceAlpha, SourceAlpha, One);
    static constexpr std::array<BlendKey, 4> Keys = {
        MakeBlendKey(One, One, Zero, One),
        Over,
        OpaqueBlendKey,
        Over,
    };
    const size_t index = size_t(mode);
    return index < Keys.size() ? Keys[index] : BlendKey(0);
}
}
