#pragma once

#include "game/gameplay/skeleton/SpineInstance.h"

#include <span>

namespace Tavrel
{
// Batches the triangles of all skeletons in a frame, and draws them whenever page or blend mode change. Draw between
// BeginSpineDrawing and FlushSpineBatch. Main thread.

// From skeleton units to screen coordinates from -1 to 1, y up.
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
void SetSpineBlendMode(Skeletal::BlendMode mode); // flushes the batch first

// Adds other triangles between the skeletons, with one colour or one per vertex. Colours are from 0 to 1. Ignored if
// they don't fit into an empty batch.
void AddSpineVertices(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                      std::span<const Skeletal::Point> coordinates, const Skeletal::Colour& colour,
                      const Skeletal::Colour& dark, const SpineTransform& transform, const SpineTexture& texture);
void AddSpineVerticesPerVertexColour(std::span<const Skeletal::Point> positions, std::span<const uint16_t> indices,
                                     std::span<const Skeletal::Point> coordinates,
                                     std::span<const Skeletal::Colour> colours, const Skeletal::Colour& dark,
                                     const SpineTransform& transform, const SpineTexture& texture);

int GetSpineDrawCount(); // draws since BeginSpineDrawing
}
