#pragma once

#include <cstdint>

namespace Tavrel
{
class DefGameMode;
class DefLab;

// The rules of a run, besides those of its game mode.
enum class RunKind
{
    Story = 1, // one laboratory up to its boss
    Endless,
    BossRush
};

// What to play.
struct RunRequest
{
    bool IsStoryRun() const { return !gameMode && kind == RunKind::Story; }
    bool IsInLab() const { return !gameMode && kind != RunKind::BossRush; } // in the story or an endless run

    const DefLab* lab = nullptr;           // null: the player's place in the story
    const DefGameMode* gameMode = nullptr; // for arcade games and challenges, which have no laboratory
    RunKind kind = RunKind::Story;
    bool isMiniEvent = false; // counts for the event that offered it
    uint32_t seed = 0;        // the same seed gives the same run; 0: random
};
}
