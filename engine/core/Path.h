#pragma once

#include "engine/core/AsciiString.h"

#include <span>
#include <vector>

namespace Tavrel
{
// These take slashes and backslashes, and return slashes.
std::span<const AsciiString> PathSeparators();

std::vector<AsciiString> Tokenize(const AsciiString& text, std::span<const AsciiString> separators, bool keepEmpty);
AsciiString PathFromTokens(std::span<const AsciiString> tokens, size_t first = 0, size_t count = SIZE_MAX);
AsciiString PathNormalize(const AsciiString& path); // without "." and empty parts, and with ".." only at the start
AsciiString PathGetParent(const AsciiString& path); // empty for a file name alone

// Where the file name and its extension start; (0, 0) for a name that is only an extension.
struct PathElements
{
    size_t name = 0;
    size_t extension = 0;
};
PathElements PathGetElements(const AsciiString& path);
}
