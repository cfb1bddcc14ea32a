#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// For popups about new content: a laboratory, an album, or a set of challenges
struct NewsRequest
{
    Picture picture{};
    AsciiString name{}; // a key; only for laboratories
};

// For the note from the game's makers
struct NoteRequest
{
    AsciiString picture; // a file in art/notes
    AsciiString text;    // the key of what stands below it
};
}
