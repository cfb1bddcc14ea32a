#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Gpu
{

struct ShaderToken
{
    enum class Kind : unsigned char
    {
        Identifier,
        Number,
        Symbol,
        End
    };

    Kind kind = Kind::End;
    std::string text;
    int line = 0;

    bool Is(std::string_view expected) const { return text == expected; }
    bool IsIdentifier() const { return kind == Kind::Identifier; }
};

// The first error in a source; later ones are usually caused by it.
struct ShaderError
{
    int line = 0;
    std::string text;

    bool IsSet() const { return !text.empty(); }
    void Set(int atLine, std::string message);
};

// Splits a line without comments into tokens
std::vector<ShaderToken> SplitIntoTokens(std::string_view line, int lineNumber, ShaderError& error);

// Removes comments, follows preprocessor directives and replaces macros, which take no parameters.
std::vector<ShaderToken> PreprocessShader(std::string_view source, ShaderError& error);

}
