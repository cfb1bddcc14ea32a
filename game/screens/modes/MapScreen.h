#pragma once

namespace Tavrel
{
struct MapRequest
{
    bool showsUnlock = false;      // shows how the latest laboratory opens
    bool isStoryCompleted = false; // then also shows the end of the story
};
}
