#pragma once

#include <string>

namespace Tavrel
{
// Shows a web page, or starts a mail, in the program that the player uses for it. Doesn't wait for the outcome; false
// for any other kind of link.
bool OpenURL(const std::string& url);
}
