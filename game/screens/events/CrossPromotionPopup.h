#pragma once

namespace Tavrel
{
class DefEvent;

struct CrossPromotionRequest
{
    const DefEvent* event = nullptr; // which brings the other game
};
}
