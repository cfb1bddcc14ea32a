#pragma once

#include "engine/core/Guid.h"

namespace Tavrel
{
// What this device remembers about the makers' patches, also after the program has ended.
void RefusePatch(const Guid& patch);   // it is faulty
void PostponePatch(const Guid& patch); // it couldn't be fetched or written; tomorrow it may work
bool IsPatchRefused(const Guid& patch);

// False if the makers have given a newer answer for this content: somebody repeats an old one.
bool IsCurrentAnswer(const Guid& content, int64_t date);
}
