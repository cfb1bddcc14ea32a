/*
 * Cuts a line into names, numbers and symbols for the preprocessor, and keeps the first error for
 * all stages of the translation. The first character decides the kind of a token, then a helper
 * measures its length. A length of 0 means that no token can start there, which ends the splitting
 * with an error.
 */
#include "platform/gpu/shader/ShaderTokens.h"

#include <array>
#include <cctype>

namespace Gpu
{

void ShaderError::Set(int atLine, std::string message)
{
    if (!IsSet())
    {
        line = atLine;
        text = std::move(message);
    }
}

static bool IsNameCharacter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Includes suffixes and signed exponents: "1e-5f" is one number. In hexadecimal numbers e is a
// digit, so "0x1e-1" is split into "0x1e", "-" and "1".
static size_t LengthOfNumber(std::string_view text)
{
    size_t length = 0;
    while (length < text.size())
    {
        bool isExponentSign = (text[length] == '+' || text[length] == '-') && length > 0 &&
                              (text[length - 1] == 'e' || text[length - 1] == 'E') && text.substr(0, 2) != "0x";
        if (!IsNameCharacter(text[length]) && text[length] != '.' && !isExponentSign)
            break;
        ++length;
    }
    return length;
}

static size_t LengthOfSymbol(std::string_view text)
{
    // These are tried before the single characters, or "<=" would become "<" and "=". "]]" isn't
    // among them, because "a[b[0]]" ends in two separate brackets.
    static constexpr std::array<std::string_view, 18> LongSymbols = {
        "[[", "==", "!=", "<=", ">=", "&&", "||", "++", "--", "+=", "-=", "*=", "/=", "::", "<<", ">>", "->", "%="};
    for (std::string_view symbol : LongSymbols)
    {
        if (text.starts_with(symbol))
            return symbol.size();
    }
    return std::string_view("{}()[]<>;,.=+-*/%&|^!~?:#").find(text.front()) == std::string_view::npos ? 0 : 1;
}

std::vector<ShaderToken> SplitIntoTokens(std::string_view line, int lineNumber, ShaderError& error)
{
    std::vector<ShaderToken> tokens;
    while (!line.empty())
    {
        char first = line.front();
        // The cast is needed because isspace is undefined for negative values of char.
        if (std::isspace(static_cast<unsigned char>(first)))
        {
            line.remove_prefix(1);
            continue;
        }

        ShaderToken::Kind kind = ShaderToken::Kind::Symbol;
        size_t length = 0;
        bool startsNumber = std::isdigit(static_cast<unsigned char>(first)) ||
                            (first == '.' && line.size() > 1 && std::isdigit(static_cast<unsigned char>(line[1])));
        if (startsNumber)
        {
            kind = ShaderToken::Kind::Number;
            length = LengthOfNumber(line);
        }
        else if (IsNameCharacter(first))
        {
            kind = ShaderToken::Kind::Identifier;
            while (length < line.size() && IsNameCharacter(line[length]))
                ++length;
        }
        else
        {
            length = LengthOfSymbol(line);
        }

        if (length == 0)
        {
            error.Set(lineNumber, std::string("unexpected character '") + first + "'");
            return tokens;
        }
        tokens.push_back({kind, std::string(line.substr(0, length)), lineNumber});
        line.remove_prefix(length);
    }
    return tokens;
}

}
