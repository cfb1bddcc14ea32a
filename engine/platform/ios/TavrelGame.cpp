/*
 * Turns the dotted version into a padded text and a comparable number. Both split it anew from the
 * left, and a missing part counts as 0.
 */
#include "engine/platform/ios/TavrelGame.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace Tavrel
{
namespace
{
struct VersionParts
{
    int major = 0;
    int minor = 0;
    int patch = 0;
};

std::string TakePart(std::string_view& rest)
{
    // Without a dot the whole rest is the part. The step below is limited too, because
    // remove_prefix mustn't go beyond the text.
    const size_t dot = std::min(rest.find('.'), rest.size());
    const std::string part(rest.substr(0, dot));
    rest.remove_prefix(std::min(dot + 1, rest.size()));
    return part;
}

// Like decimals: 1.5 is 1.50.
int ReadFraction(const std::string& part) { return std::atoi(part.c_str()) * (part.size() == 1 ? 10 : 1); }

VersionParts ParseVersion(std::string_view text)
{
    VersionParts parts;
    parts.major = std::atoi(TakePart(text).c_str());
    parts.minor = ReadFraction(TakePart(text));
    parts.patch = ReadFraction(TakePart(text));
    return parts;
}
}

void TavrelGame::SetSafeArea(int left, int right, int top, int bottom) { safeArea = {left, right, top, bottom}; }

AsciiString TavrelGame::GetVersionText() const
{
    const VersionParts parts = ParseVersion(GetVersion());
    char text[48];
    std::snprintf(text, sizeof text, "%04i.%02i.%02i", parts.major, parts.minor, parts.patch);
    return text;
}

int TavrelGame::GetVersionNumber() const
{
    const VersionParts parts = ParseVersion(GetVersion());
    // Ordered like the versions as long as minor and patch stay below 100: 1.99.99 gives 19999,
    // just below 20000 for 2.0.0.
    return parts.major * 10000 + parts.minor * 100 + parts.patch;
}
}
