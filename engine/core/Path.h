#pragma once

#include "engine/core/AsciiString.h"

#include <span>
#include <vector>

namespace Tavrel
{
// Paths are written with slashes or backslashes; these return slashes.
std::span<const AsciiString> PathSeparators();

std::vector<AsciiString> Tokenize(const AsciiString& text, std::span<const AsciiString> separators, bool keepEmpty);
AsciiString PathFromTokens(std::span<const AsciiString> tokens, size_t first = 0, size_t count = SIZE_MAX);
AsciiString PathNormalize(const AsciiString& path); // without "." and empty parts; ".." only at its start
AsciiString PathGetParent(const AsciiString& path); // empty for a name alone

// Where the file's name and its extension start in the path; (0, 0) for a name that is an extension only.
struct PathElements
{
    size_t name = 0;
    size_t extension = 0;
};
PathElements PathGetElements(const AsciiString& path);
}
