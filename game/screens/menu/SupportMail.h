#pragma once

namespace Tavrel
{
// Opens a mail to the support in the player's own mail program, filled with what the support needs to know. Nothing is
// sent without him.
void WriteSupportMail();
void WriteShortSupportMail(); // only the product and the version
}
