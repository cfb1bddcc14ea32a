#include "engine/core/Colour.h"

namespace Tavrel
{
namespace
{
uint8_t ToByte(float value) { return value >= 255 ? 255 : value >= 1 ? uint8_t(value) : 0; }
}

Colour Colour::FromFloats(float red, float green, float blue, float alpha)
{
    return FromBytes(ToByte(red), ToByte(green), ToByte(blue), ToByte(alpha));
}

Colour Colour::BlendedWith(Colour other, float amountOfThis) const
{
    const Vector4 a = ToFloats();
    const Vector4 b = other.ToFloats();
    const Vector4 mixed = b + (a - b) * amountOfThis;
    return FromBytes(uint8_t(int(mixed.x)), uint8_t(int(mixed.y)), uint8_t(int(mixed.z)), uint8_t(int(mixed.w)));
}

Colour Colour::Darkened() const
{
    const auto darker = [](uint8_t byte) { return uint8_t(float(byte) * 0.75f + 0.5f); };
    return FromBytes(darker(Red()), darker(Green()), darker(Blue()), Alpha());
}
}
