/*
 * Owns the program's single AdState; creating it again while it exists keeps the current values.
 */
#include "game/app/AdState.h"

#include <memory>

namespace Tavrel
{
namespace
{
std::unique_ptr<AdState> theState;
}

void CreateAdState()
{
    if (!theState)
        theState = std::make_unique<AdState>();
}

void DestroyAdState() { theState.reset(); }

AdState* GetAdState() { return theState.get(); }
}
