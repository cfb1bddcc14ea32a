#pragma once

namespace Tavrel
{
struct MapRequest
{
    bool showsUnlock = false;      // plays how the last laboratory has opened
    bool isStoryCompleted = false; // and goes on to the end of the story
};
}
