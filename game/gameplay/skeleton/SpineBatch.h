#pragma once

#include "game/gameplay/skeleton/SpineInstance.h"

#include <span>

namespace Tavrel
{
// All skeletons of a frame are drawn through one batch: triangles gather while page and blend mode stay the same, and
// are drawn together when either changes. Drawing goes between BeginSpineDrawing and FlushSpineBatch. Main thread.

// From units of a skeleton into the -1 to 1 of the screen, y up.
struct SpineTransform
{
    Vector2 scale{1, 1};
    Vector2 translation;
    Skeletal::Colour tint;
    float depth = 0;
    float sine = 0;
    float cosine = 1;
};

void BeginSpineDrawing();
void DrawSpineInstance(SpineInstance& instance, const SpineView& view, float depth);
void FlushSpineBatch();
void SetSpineBlendMode(Skeletal::BlendMode mode); // draws what has gathered first

// Triangles of any kind that belong among the skeletons, in one colour or one for each vertex. Colours are 0 to 1. More
// than a batch holds is left out.
void AddSpineVertices(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                      std::span<const Skeletal::Point> coordinates, const Skeletal::Colour& colour,
                      const Skeletal::Colour& dark, const SpineTransform& transform, const SpineTexture& texture);
void AddSpineVerticesPerVertexColour(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                                     std::span<const Skeletal::Point> coordinates,
                                     std::span<const Skeletal::Colour> colours, const Skeletal::Colour& dark,
                                     const SpineTransform& transform, const SpineTexture& texture);

void ClearSpineDerivedCaches(); // after the renderer lost its objects: the next draw prepares the batch again
int GetSpineDrawCount();        // draws since BeginSpineDrawing
}
