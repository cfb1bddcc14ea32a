/*
 * Builds the game's content while a local CompiledRecords object exists.
 */
#include "tests/support/TestGame.h"

#include "tests/support/CompiledRecords.h"

std::unique_ptr<Tavrel::GameContent> LoadProjectContent()
{
    const CompiledRecords records;
    return std::make_unique<Tavrel::GameContent>();
}
