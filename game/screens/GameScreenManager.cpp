/*
 * Creates screens from a table of functions, which the registration objects beside the screens'
 * code fill before main begins.
 */
#include "game/screens/GameScreenManager.h"

namespace Tavrel
{
namespace
{
using Creator = std::unique_ptr<ScreenBase> (*)();

std::array<Creator, ScreenCount>& GetCreators()
{
    // Built on first use, since registrations run in no fixed order across files.
    static std::array<Creator, ScreenCount> creators{};
    return creators;
}
}

void AddScreenClass(ScreenId id, Creator create) { GetCreators()[size_t(id)] = create; }

std::unique_ptr<ScreenBase> GameScreenManager::CreateScreen(ScreenId id)
{
    const Creator create = GetCreators()[size_t(id)];
    return create ? create() : nullptr;
}

bool GameScreenManager::IsKeptInHistory(ScreenId id) const
{
    return CanvasManager::IsKeptInHistory(id) && id != CanvasResults && id != CanvasAdResults && id != CanvasConsent;
}
}
