#pragma once

#include "engine/core/Vector.h"

#include <cstdint>

namespace Tavrel
{
// A colour as a word, 0xAARRGGBB. Files use the same form.
struct Colour
{
    uint32_t value = 0xFFFFFFFF;

    static constexpr Colour FromBytes(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255)
    {
        return {uint32_t(alpha) << 24 | uint32_t(red) << 16 | uint32_t(green) << 8 | blue};
    }
    static Colour FromFloats(float red, float green, float blue, float alpha); // from 0 to 255; others are clamped

    constexpr uint8_t Red() const { return uint8_t(value >> 16); }
    constexpr uint8_t Green() const { return uint8_t(value >> 8); }
    constexpr uint8_t Blue() const { return uint8_t(value); }
    constexpr uint8_t Alpha() const { return uint8_t(value >> 24); }
    constexpr Vector4 ToFloats() const { return {float(Red()), float(Green()), float(Blue()), float(Alpha())}; }

    Colour BlendedWith(Colour other, float amountOfThis) const; // 1 gives this colour, 0 the other
    Colour Darkened() const;                                    // three quarters as bright, with the same alpha

    bool operator==(const Colour&) const = default;
};

inline constexpr Colour ColourBlack{0xFF000000};
inline constexpr Colour ColourWhite{0xFFFFFFFF};
inline constexpr Colour ColourRed{0xFFFF0000};
inline constexpr Colour ColourGreen{0xFF00FF00};
inline constexpr Colour ColourBlue{0xFF0000FF};
inline constexpr Colour ColourYellow{0xFFFFFF00};
inline constexpr Colour ColourMagenta{0xFFFF00FF};
inline constexpr Colour ColourCyan{0xFF00FFFF};
}
