/*
 * Draws the mask that every MaskedInt shares, on first use.
 */
#include "game/profile/MaskedInt.h"

#include "engine/core/Random.h"

namespace Tavrel
{
uint32_t MaskedInt::GetMask()
{
    static const uint32_t mask = Random().Next();
    return mask;
}
}
