#pragma once

#include <cstdint>

namespace Tavrel
{
class DefGameMode;
class DefLab;

// The rules that a run follows, beside those of its game mode.
enum class RunKind
{
    Story = 1, // one laboratory up to its boss
    Endless,
    BossRush
};

// What somebody wants to play.
struct RunRequest
{
    const DefLab* lab = nullptr;           // none: where the player's story has got to
    const DefGameMode* gameMode = nullptr; // of an arcade game or a challenge, which have no laboratory
    RunKind kind = RunKind::Story;
    bool isMiniEvent = false; // its results count for the event that offered it
    uint32_t seed = 0;        // the same one gives the same run; 0: chance
};
}
