#pragma once

namespace Tavrel
{
// Mails to the game's support, in the program that the player writes his mails with: nothing is sent without him. What
// the support needs to know stands in them already.
void WriteSupportMail();
void WriteShortSupportMail(); // which product, and which version
}
