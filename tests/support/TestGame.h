#pragma once

#include "game/defs/GameContent.h"
#include "game/profile/ICloudSave.h"
#include "game/profile/PlayerProfile.h"
#include "tests/support/TestDevice.h"

// Loads the project's records and tables.
std::unique_ptr<Tavrel::GameContent> LoadProjectContent();

// What most tests of the game need: the project's content, and a new player who owns nothing yet.
struct TestGame
{
    TestDevice device;
    const std::unique_ptr<Tavrel::GameContent> content = LoadProjectContent();
    Tavrel::PlayersCloud cloud;
    Tavrel::PlayedGame game;
};
