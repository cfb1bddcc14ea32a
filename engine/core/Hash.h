#pragma once

#include <cstdint>
#include <string_view>

namespace Tavrel
{
// The engine's two text hashes. Both ignore the case of A to Z. Files contain their values, so they must never change.
uint32_t HashName(std::string_view text); // 0 for an empty text, or one that begins with NUL
uint32_t HashPath(std::string_view path); // treats backslashes as slashes
}
