#pragma once

namespace Tavrel
{
class DefEvent;

struct CrossPromotionRequest
{
    const DefEvent* event = nullptr; // the one that advertises the other game
};
}
