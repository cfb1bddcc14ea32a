#pragma once

namespace Tavrel
{
class DefEvent;

struct CrossPromotionRequest
{
    const DefEvent* event = nullptr; // the one that advertises the other game
};

bool HasMoreGames(); // the configuration has a page for at least one other game
}
