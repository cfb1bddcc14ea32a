#pragma once

#include <string>
#include <string_view>

namespace Tavrel
{
enum class UrlPart
{
    Text, // a whole query: "&" and "=" stay as they are
    Value // one value of a query, which may hold neither
};

// The text as it may stand in a URL. Letters, digits and ! $ ' ( ) * , - . _ stay, all other bytes become "%" and their
// number.
std::string UrlEncode(std::string_view text, UrlPart part = UrlPart::Value);
}
