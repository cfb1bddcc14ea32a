#pragma once

#include <string>
#include <string_view>

namespace Tavrel
{
enum class UrlPart
{
    Text, // a whole query: "&" and "=" stay as they are
    Value // a value in a query, in which they are encoded
};

// Encodes a text for a URL: all bytes but letters, digits and ! $ ' ( ) * , - . _ become "%" and two hexadecimal
// digits.
std::string UrlEncode(std::string_view text, UrlPart part = UrlPart::Value);
}
