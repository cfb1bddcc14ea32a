#pragma once

#include "game/defs/GameContent.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/TestDevice.h"

// The project's records and tables.
std::unique_ptr<Tavrel::GameContent> LoadProjectContent();

// What most tests of the game need of it: the project's content, and a new player who has nothing yet.
struct TestGame
{
    TestDevice device;
    const std::unique_ptr<Tavrel::GameContent> content = LoadProjectContent();
    Tavrel::PlayersCloud cloud;
    Tavrel::PlayedGame game;
};
