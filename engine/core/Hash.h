#pragma once

#include <cstdint>
#include <string_view>

namespace Tavrel
{
// The engine's two text hashes. Files hold their values, so they never change.
// Both ignore the case of A to Z.
uint32_t HashName(std::string_view text); // 0 for a text that is empty or begins with NUL
uint32_t HashPath(std::string_view path); // a backslash counts as a slash
}
