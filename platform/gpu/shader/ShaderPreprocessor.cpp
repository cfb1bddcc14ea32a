/*
 * Turns the text of a shader into a flat list of tokens without comments, directives or macros.
 * Run blanks the comments, joins continued lines and hands each whole line to ReadLine, which
 * either obeys a directive or expands macros into the output. A stack of open #if blocks decides
 * whether a line counts, and a small expression reader calculates the conditions. Reading stops at
 * the first error. Each token carries a line number, which later messages and the translated text
 * refer to.
 */
#include "platform/gpu/shader/ShaderTokens.h"

#include <array>
#include <cstdlib>
#include <map>
#include <set>

namespace Gpu
{

namespace
{

// Replaces comments by blanks, so that line numbers stay the same.
std::string WithoutComments(std::string_view source)
{
    std::string text(source);
    for (size_t i = 0; i + 1 < text.size(); ++i)
    {
        if (text[i] != '/')
            continue;
        // The search for the end starts behind the opening, so that its star can't serve the
        // closing too. A block comment that never ends gives npos, and min(npos, size - 2) + 2 is
        // the size of the text, so everything is blanked.
        size_t end = i;
        if (text[i + 1] == '/')
            end = text.find('\n', i);
        else if (text[i + 1] == '*')
            end = std::min(text.find("*/", i + 2), text.size() - 2) + 2;
        else
            continue;
        for (; i < std::min(end, text.size()); ++i)
        {
            if (text[i] != '\n')
                text[i] = ' ';
        }
        --i;
    }
    return text;
}

// The value of an #if condition; unknown names count as 0.
class Condition
{
public:
    Condition(const std::vector<ShaderToken>& conditionTokens, int conditionLine, ShaderError& conditionError)
        : tokens(conditionTokens), line(conditionLine), error(conditionError)
    {
    }

    bool IsTrue()
    {
        long value = Binary(0);
        if (at != tokens.size())
            error.Set(line, "the condition can't be read");
        return value != 0;
    }

private:
    struct Operator
    {
        std::string_view text;
        int precedence;
        long (*apply)(long, long);
    };

    // Both sides of an operator are calculated, even for && and ||, so division needs a value for
    // every divisor: with N undefined, "N && 4 / N" takes 4 / 0 as 0. Dividing by -1 negates in
    // unsigned arithmetic, because the smallest long has no positive counterpart and would
    // overflow.
    static constexpr std::array<Operator, 13> Operators = {{
        {"||", 1, [](long a, long b) -> long { return a || b; }},
        {"&&", 2, [](long a, long b) -> long { return a && b; }},
        {"==", 3, [](long a, long b) -> long { return a == b; }},
        {"!=", 3, [](long a, long b) -> long { return a != b; }},
        {"<", 4, [](long a, long b) -> long { return a < b; }},
        {">", 4, [](long a, long b) -> long { return a > b; }},
        {"<=", 4, [](long a, long b) -> long { return a <= b; }},
        {">=", 4, [](long a, long b) -> long { return a >= b; }},
        {"+", 5, [](long a, long b) { return a + b; }},
        {"-", 5, [](long a, long b) { return a - b; }},
        {"*", 6, [](long a, long b) { return a * b; }},
        {"/", 6, [](long a, long b) { return b == 0    ? 0
                                             : b == -1 ? long(0 - static_cast<unsigned long>(a))
                                                       : a / b; }},
        {"%", 6, [](long a, long b) { return b == 0 || b == -1 ? 0 : a % b; }},
    }};

    const Operator* NextOperator() const
    {
        for (const Operator& candidate : Operators)
        {
            if (at < tokens.size() && tokens[at].Is(candidate.text))
                return &candidate;
        }
        return nullptr;
    }

    // Takes operators that bind tighter than the given level and reads each right side with the
    // operator's own level as the limit. In "1 + 2 * 3" the right side of + includes the *, giving
    // 1 + 6. In "8 - 4 - 2" it ends at the second -, giving 4 - 2.
    long Binary(int lowestPrecedence)
    {
        long value = Single();
        for (const Operator* next = NextOperator(); next && next->precedence > lowestPrecedence; next = NextOperator())
        {
            ++at;
            value = next->apply(value, Binary(next->precedence));
        }
        return value;
    }

    // Reads one operand. A sign belongs to the next operand alone, so "-1 + 2" is 1. The depth
    // limit keeps deeply nested brackets and signs from using up the stack.
    long Single()
    {
        if (at >= tokens.size() || depth > 50)
        {
            error.Set(line, "the condition can't be read");
            return 0;
        }
        const ShaderToken& token = tokens[at++];
        if (token.kind == ShaderToken::Kind::Number)
            return std::strtol(token.text.c_str(), nullptr, 0);
        if (token.IsIdentifier())
            return 0;

        ++depth;
        long value = 0;
        if (token.Is("!"))
            value = !Single();
        else if (token.Is("-"))
            value = -Single();
        else if (token.Is("("))
        {
            value = Binary(0);
            if (at >= tokens.size() || !tokens[at++].Is(")"))
                error.Set(line, "')' is missing in the condition");
        }
        else
            error.Set(line, "'" + token.text + "' doesn't belong into a condition");
        --depth;
        return value;
    }

    const std::vector<ShaderToken>& tokens;
    int line;
    ShaderError& error;
    size_t at = 0;
    int depth = 0;
};

class Preprocessor
{
public:
    explicit Preprocessor(ShaderError& firstError) : error(firstError) {}

    std::vector<ShaderToken> Run(std::string_view source)
    {
        std::string text = WithoutComments(source);
        size_t start = 0;
        for (int line = 1; start < text.size() && !error.IsSet(); ++line)
        {
            // A line that ends in a backslash is joined with the next, and the whole gets the
            // number of its first part. The counter still moves on for each part, so later lines
            // keep their numbers.
            int firstLine = line;
            std::string whole;
            bool isContinued = true;
            while (isContinued && start < text.size())
            {
                size_t end = std::min(text.find('\n', start), text.size());
                whole += text.substr(start, end - start);
                start = end + 1;
                isContinued = !whole.empty() && whole.back() == '\\';
                if (isContinued)
                {
                    whole.back() = ' ';
                    ++line;
                }
            }
            ReadLine(whole, firstLine + lineShift);
        }
        if (!blocks.empty())
            error.Set(blocks.back().line, "#endif is missing");
        return std::move(output);
    }

private:
    struct Block
    {
        int line;
        // Keeps branches off inside a skipped block, whatever their own conditions say. Thanks to
        // it, IsActive needs to look at the last block only.
        bool isEnclosingActive;
        bool isActive;
        bool wasTaken; // one of its branches has been active
    };

    bool IsActive() const { return blocks.empty() || blocks.back().isActive; }

    void ReadLine(std::string_view text, int line)
    {
        size_t first = text.find_first_not_of(" \t\r");
        if (first == std::string_view::npos)
            return;
        // Directives are read even in skipped blocks, because nested #if and #endif must be
        // matched there. Other skipped text isn't split, so strange characters in it are no error.
        if (text[first] == '#')
            Directive(text.substr(first + 1), line);
        else if (IsActive())
            Expand(SplitIntoTokens(text, line, error), {}, output);
    }

    void Directive(std::string_view text, int line)
    {
        ShaderError unreadable;
        std::vector<ShaderToken> tokens = SplitIntoTokens(text, line, unreadable);
        if (tokens.empty())
            return;
        std::string name = tokens.front().text;
        tokens.erase(tokens.begin());

        if (name == "if" || name == "ifdef" || name == "ifndef")
            return OpenBlock(name, tokens, line);
        if (name == "elif" || name == "else" || name == "endif")
            return ContinueBlock(name, tokens, line);
        if (!IsActive())
            return;

        if (name == "define" && !tokens.empty())
            Define(text, tokens, line);
        else if (name == "undef" && !tokens.empty())
            macros.erase(tokens.front().text);
        else if (name == "line" && !tokens.empty())
            lineShift += std::atoi(tokens.front().text.c_str()) - (line + 1);
        else if (name == "include" && text.find("<metal_") == std::string_view::npos)
            error.Set(line, "only the system's own headers can be included");
        else if (name == "error")
            error.Set(line, std::string(text));
        else if (name != "include" && name != "pragma")
            error.Set(line, "#" + name + " is unknown");
    }

    void Define(std::string_view text, std::vector<ShaderToken>& tokens, int line)
    {
        std::string name = tokens.front().text;
        // Tokens don't show blanks, so the text decides: "F(x)" has parameters, "F (x)" is a plain
        // macro with the value (x). The search starts behind the word define, which itself
        // contains short names like "e".
        size_t afterName = text.find(name, text.find("define") + 6) + name.size();
        if (afterName < text.size() && text[afterName] == '(')
            return error.Set(line, "macros with parameters can't be used: " + name);
        tokens.erase(tokens.begin());
        macros[name] = std::move(tokens);
    }

    bool Evaluate(const std::string& name, std::vector<ShaderToken>& tokens, int line)
    {
        if (name == "ifdef" || name == "ifndef")
        {
            if (tokens.empty())
                error.Set(line, "#" + name + " needs a name");
            return !tokens.empty() && macros.contains(tokens.front().text) == (name == "ifdef");
        }
        std::vector<ShaderToken> condition;
        // defined must be answered before macros are replaced. After "#define A 0", "defined(A)"
        // is 1, but expanding first would leave "defined(0)", which asks for a macro called 0.
        Expand(ReplaceDefined(tokens), {}, condition);
        return Condition(condition, line, error).IsTrue();
    }

    std::vector<ShaderToken> ReplaceDefined(const std::vector<ShaderToken>& tokens) const
    {
        std::vector<ShaderToken> result;
        for (size_t i = 0; i < tokens.size(); ++i)
        {
            if (!tokens[i].Is("defined") || i + 1 >= tokens.size())
            {
                result.push_back(tokens[i]);
                continue;
            }
            bool hasBrackets = tokens[i + 1].Is("(") && i + 3 < tokens.size();
            const std::string& macro = tokens[i + (hasBrackets ? 2 : 1)].text;
            result.push_back({ShaderToken::Kind::Number, macros.contains(macro) ? "1" : "0", tokens[i].line});
            i += hasBrackets ? 3 : 1;
        }
        return result;
    }

    void OpenBlock(const std::string& name, std::vector<ShaderToken>& tokens, int line)
    {
        bool isEnclosingActive = IsActive();
        bool isTrue = isEnclosingActive && Evaluate(name, tokens, line);
        blocks.push_back({line, isEnclosingActive, isTrue, isTrue});
    }

    void ContinueBlock(const std::string& name, std::vector<ShaderToken>& tokens, int line)
    {
        if (blocks.empty())
            return error.Set(line, "#" + name + " without #if");
        if (name == "endif")
            return blocks.pop_back();

        Block& block = blocks.back();
        // Only the first true branch becomes active. After it, the conditions of further #elif
        // lines aren't even evaluated, so they can't cause errors.
        bool mayStart = block.isEnclosingActive && !block.wasTaken;
        block.isActive = mayStart && (name == "else" || Evaluate("if", tokens, line));
        block.wasTaken = block.wasTaken || block.isActive;
    }

    static constexpr size_t MaxTokens = 1000000;

    // hidden holds the macros being replaced at the moment, whose names are left as they are. So
    // "#define A A + 1" turns A into "A + 1" and ends. MaxTokens is for macros that each use the
    // one before twice: thirty such levels would give 2^30 tokens.
    void Expand(const std::vector<ShaderToken>& tokens, const std::set<std::string>& hidden,
                std::vector<ShaderToken>& result) const
    {
        for (const ShaderToken& token : tokens)
        {
            auto macro = token.IsIdentifier() && !hidden.contains(token.text) ? macros.find(token.text) : macros.end();
            if (macro == macros.end())
            {
                result.push_back(token);
                continue;
            }
            if (result.size() > MaxTokens)
                return error.Set(token.line, "the macro " + token.text + " becomes too long");
            std::vector<ShaderToken> replacement = macro->second;
            // The tokens of a macro take the line of its use, not of its definition.
            for (ShaderToken& part : replacement)
                part.line = token.line;
            std::set<std::string> inner = hidden;
            inner.insert(token.text);
            Expand(replacement, inner, result);
        }
    }

    ShaderError& error;
    std::map<std::string, std::vector<ShaderToken>> macros;
    std::vector<Block> blocks;
    std::vector<ShaderToken> output;
    int lineShift = 0;
};

}

std::vector<ShaderToken> PreprocessShader(std::string_view source, ShaderError& error)
{
    return Preprocessor(error).Run(source);
}

}
