#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// For the popups that tell what has opened: a laboratory, an album, a set of challenges
struct NewsRequest
{
    Picture picture{};
    AsciiString name{}; // a key of the texts; the endless laboratory's
};

// For the note from the makers of the game
struct NoteRequest
{
    AsciiString picture; // of art/notes
};
}
