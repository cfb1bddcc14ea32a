#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
AsciiString DescribeForSupport(); // what the support needs to know, for players who write their own mail

// Opens a mail to the support in the player's own mail program, filled with what the support needs to know. Nothing is
// sent without him.
void WriteSupportMail();
void WriteShortSupportMail(); // only the product and the version
}
