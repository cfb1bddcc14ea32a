#pragma once

#include <string>

namespace Tavrel
{
// Opens a web page, or a new mail, in the player's own program, and doesn't wait for it. False for other links.
bool OpenURL(const std::string& url);
}
