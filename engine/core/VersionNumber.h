#pragma once

#include <compare>
#include <optional>
#include <string_view>

namespace Tavrel
{
// A version such as 1.2.3 (45); parts that aren't given are 0.
struct VersionNumber
{
    int major = 0;
    int minor = 0;
    int revision = 0;
    int build = 0;

    static std::optional<VersionNumber> Parse(std::string_view text);

    auto operator<=>(const VersionNumber&) const = default;
};
}
