/*
 * Lays out a row of scenery chunks from right to left and draws the pictures that are in view. The
 * running left end of the row serves as the right end of whatever comes next, so neighbours share
 * the very same number. A picture isn't drawn at once: it waits until the next one shows whether
 * both fit into one call, so the last one has to be flushed at the end.
 */
#include "game/gameplay/background/BackgroundRow.h"

#include "game/gameplay/background/BackgroundChunk.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
BackgroundRow::BackgroundRow(const SpineView& view, Stretch seen, float depth) : view(view), seen(seen), depth(depth)
{
    const float halfWidth = view.height / 2 * view.screenSize.x / view.screenSize.y;
    visible = {std::max(view.camera.x - halfWidth, seen.left), std::min(view.camera.x + halfWidth, seen.right)};
}

void BackgroundRow::Draw(std::vector<const BackgroundChunk*>& chunks)
{
    constexpr int MostRepeated = 8; // limits chunks without a width
    std::sort(chunks.begin(), chunks.end(),
              [](const BackgroundChunk* a, const BackgroundChunk* b) { return a->position.x > b->position.x; });
    leftEnd = chunks.front()->GetEnd();
    for (const BackgroundChunk* chunk : chunks)
        AddChunk(*chunk);
    // A window that has grown shows places that are gone already.
    const BackgroundChunk& oldest = *chunks.back();
    // Lays the oldest chunk again to its own left until the view is covered, unless it is marked
    // as a beginning.
    for (int i = 0; i < MostRepeated && !oldest.isBeginning && leftEnd > visible.left; ++i)
        AddChunk(oldest);
    DrawWaiting();
}

void BackgroundRow::AddChunk(const BackgroundChunk& chunk)
{
    using Type = DefBackgroundChunk::Type;
    const DefBackgroundChunk* definition = chunk.GetDefinition();
    if (!definition)
        return;
    const float height = definition->textureHeight;
    const auto add = [&](const BackgroundPicture& picture, float left, float right, float y)
    {
        const bool isRepeated = definition->verticalTiling == DefBackgroundChunk::VerticalTiling::Repeat;
        AddPicture(picture, {left, right, y + definition->offsetY, height, isRepeated, 1, seen});
    };
    // An outgoing transition starts at the chunk's right end, an incoming one stops at its left
    // end. Neither moves leftEnd, so both overlap the neighbours and take no room in the row.
    const BackgroundPicture* transition = chunk.GetTransition();
    if (transition && definition->type == Type::TransitionOut)
        add(*transition, leftEnd, leftEnd + transition->GetWidth(height), 0);
    const auto& pictures = chunk.GetPictures();
    for (auto picture = pictures.rbegin(); picture != pictures.rend(); ++picture)
    {
        const float right = std::exchange(leftEnd, leftEnd - (*picture)->GetWidth(height));
        add(**picture, leftEnd, right, chunk.position.y);
    }
    if (pictures.empty())
        leftEnd -= definition->width;
    if (transition && definition->type == Type::TransitionIn)
        add(*transition, leftEnd - transition->GetWidth(height), leftEnd, 0);
}

void BackgroundRow::AddPicture(const BackgroundPicture& picture, BackgroundPicture::Place place)
{
    if (place.left >= visible.right || place.right <= visible.left)
        return;
    // Exact comparison works because both edges are copies of one leftEnd. With a limit of 2,
    // three equal pictures give a pair and a single: the third finds a count of 2, draws the pair
    // and waits alone.
    const bool isContinued = waiting == &picture && waitingPlace.left == place.right &&
                             waitingPlace.middle == place.middle && waitingPlace.height == place.height &&
                             !waitingPlace.isRepeated && !place.isRepeated &&
                             waitingPlace.count < BackgroundPicture::MaxSideBySide;
    if (isContinued)
        place.count += waitingPlace.count;
    else
        DrawWaiting();
    waiting = &picture;
    waitingPlace = place;
}

void BackgroundRow::DrawWaiting()
{
    if (waiting)
        waiting->Draw(waitingPlace, view, depth);
}
}
