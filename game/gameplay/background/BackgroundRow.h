#pragma once

#include "game/gameplay/background/BackgroundPicture.h"
#include "game/gameplay/skeleton/SpineInstance.h"

#include <vector>

namespace Tavrel
{
class BackgroundChunk;
class DefBackgroundChunk;

// Draws chunks edge to edge, from the newest to the oldest, so that rounding leaves no gaps. Neighbours that show the
// same picture are drawn together.
class BackgroundRow
{
public:
    BackgroundRow(const SpineView& view, Stretch seen, float depth);

    void Draw(std::vector<const BackgroundChunk*>& chunks); // at least one; sorts them

private:
    void AddChunk(const BackgroundChunk& chunk);
    void AddPicture(const BackgroundPicture& picture, BackgroundPicture::Place place);
    void DrawWaiting();

    const SpineView& view;
    const Stretch seen;
    const float depth;
    Stretch visible;   // what is seen and on the screen
    float leftEnd = 0; // of the chunks so far

    const BackgroundPicture* waiting = nullptr; // drawn together with the next one if that is the same
    BackgroundPicture::Place waitingPlace{};
};
}
