#pragma once

#include "engine/core/Vector.h"

namespace Tavrel
{
// The vertex format of everything that is drawn in two dimensions: twelve floats.
struct Vertex
{
    Vector3 position;
    Vector2 texCoords;
    Vector4 colour{255, 255, 255, 255}; // red, green, blue, alpha, each 0 to 255
    Vector3 normal{0, 0, 1};

    // Interpolates all values between this vertex (0) and another (1).
    Vertex Towards(const Vertex& other, float part) const
    {
        const auto mix = [part](auto a, auto b) { return a + (b - a) * part; };
        return {mix(position, other.position), mix(texCoords, other.texCoords), mix(colour, other.colour),
                mix(normal, other.normal)};
    }
};
static_assert(sizeof(Vertex) == 12 * sizeof(float));
}
