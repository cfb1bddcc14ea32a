#pragma once

namespace Tavrel
{
class DefTrophy;

struct TrophiesRequest
{
    const DefTrophy* trophy = nullptr; // selected at first; by default the first one that the player has won
};
}
