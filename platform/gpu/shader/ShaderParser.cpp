/*
 * Turns the tokens of a shader into its structs, constants and functions by recursive descent,
 * with one token of lookahead in most places. ReadDeclaration decides from the leading words which
 * reader takes over, and the readers share the position at and append to source. Function bodies
 * and values of constants are not analysed but kept as tokens. Errors do not unwind the calls: the
 * readers run on to their ends, so the caller must check the error before using the result.
 */
#include "platform/gpu/shader/ShaderSource.h"

#include <cstdlib>

namespace Gpu
{

// Returns the first match or null. The pointer leads into structs, so it is good only until that
// vector changes.
const ShaderStruct* ShaderSource::FindStruct(std::string_view name) const
{
    for (const ShaderStruct& candidate : structs)
    {
        if (candidate.name == name)
            return &candidate;
    }
    return nullptr;
}

namespace
{

// After an error every token reads as the end of the file, which ends all loops.
class Parser
{
public:
    Parser(ShaderTokens sourceTokens, ShaderError& firstError) : tokens(std::move(sourceTokens)), error(firstError)
    {
        // Stands in for a token in messages, as in "';' expected before 'the end of the file'",
        // and carries the last real line so that they point somewhere useful.
        endToken.text = "the end of the file";
        endToken.line = tokens.empty() ? 1 : tokens.back().line;
    }

    ShaderSource Run()
    {
        while (Peek().kind != ShaderToken::Kind::End)
            ReadDeclaration();
        // Moves the result out, so a parser can run only once.
        return std::move(source);
    }

private:
    const ShaderToken& Peek(size_t ahead = 0) const
    {
        return error.IsSet() || at + ahead >= tokens.size() ? endToken : tokens[at + ahead];
    }

    // The reference stays good after at moves on, and even after an error is set, because tokens
    // is never changed while parsing.
    const ShaderToken& Take()
    {
        const ShaderToken& token = Peek();
        ++at;
        return token;
    }

    bool TakeIf(std::string_view text)
    {
        bool isNext = Peek().Is(text);
        // Adds 1 on a match and 0 otherwise, so a token that does not match stays for the next
        // test.
        at += isNext;
        return isNext;
    }

    // Takes the token even if it is the wrong one. Callers carry on after an error, so later calls
    // report again, now with endToken's text.
    void Expect(std::string_view text)
    {
        const ShaderToken& token = Take();
        if (!token.Is(text))
            error.Set(token.line, "'" + std::string(text) + "' expected before '" + token.text + "'");
    }

    std::string TakeName()
    {
        const ShaderToken& token = Take();
        if (!token.IsIdentifier())
            error.Set(token.line, "a name was expected before '" + token.text + "'");
        return token.text;
    }

    int TakeNumber()
    {
        const ShaderToken& token = Take();
        if (token.kind != ShaderToken::Kind::Number)
            error.Set(token.line, "a number was expected before '" + token.text + "'");
        // After an error the text is not a number, and atoi then gives 0.
        return std::atoi(token.text.c_str());
    }

    void ReadDeclaration()
    {
        if (TakeIf(";"))
            return;
        if (TakeIf("using"))
        {
            while (Peek().kind != ShaderToken::Kind::End && !TakeIf(";"))
                ++at;
            return;
        }
        // Structs are told apart first; what remains starts with qualifiers in any order, such as
        // "static constexpr constant". A single constant qualifier is enough to choose
        // ReadConstant.
        if (TakeIf("struct"))
            return ReadStruct();

        std::optional<Stage> stage;
        bool isConstant = false;
        for (bool isQualifier = true; isQualifier;)
        {
            if (TakeIf("vertex"))
                stage = Stage::Vertex;
            else if (TakeIf("fragment"))
                stage = Stage::Fragment;
            else if (TakeIf("constant") || TakeIf("constexpr") || TakeIf("const"))
                isConstant = true;
            else
                isQualifier = TakeIf("static") || TakeIf("inline");
        }
        if (isConstant)
            ReadConstant();
        else
            ReadFunction(stage);
    }

    // Reduces a type to its bare name: "metal::float4" becomes "float4" and "texture2d<float>"
    // becomes "texture2d".
    std::string ReadType()
    {
        if (Peek().Is("metal") && Peek(1).Is("::"))
            at += 2;
        std::string type = TakeName();
        if (TakeIf("<"))
        {
            while (Peek().kind != ShaderToken::Kind::End && !TakeIf(">"))
                ++at;
        }
        return type;
    }

    // Returns 0 for a variable that is not an array, which is why a written length below 1 is
    // refused.
    int ReadArrayLength()
    {
        if (!TakeIf("["))
            return 0;
        int length = TakeNumber();
        if (length < 1)
            error.Set(Peek().line, "an array needs at least one element");
        Expect("]");
        return length;
    }

    // Reads a mark such as [[buffer(1)]], giving the name "buffer" and the index 1. Without one,
    // the default mark is returned and nothing is taken.
    ShaderMark ReadMark()
    {
        ShaderMark mark;
        if (!TakeIf("[["))
            return mark;
        mark.name = TakeName();
        if (TakeIf("("))
        {
            mark.index = TakeNumber();
            Expect(")");
        }
        // The opening brackets are one token but the closing ones are two, since "]]" can also end
        // a nested index such as a[b[0]].
        Expect("]");
        Expect("]");
        return mark;
    }

    void ReadStruct()
    {
        ShaderStruct result;
        result.line = Peek().line;
        result.name = TakeName();
        Expect("{");
        while (Peek().kind != ShaderToken::Kind::End && !TakeIf("}"))
        {
            ShaderVariable member;
            member.type = ReadType();
            // "float2 a, b;" gives two members of one type. Name, length and mark are assigned
            // anew each time, so nothing carries over from a to b.
            do
            {
                member.line = Peek().line;
                member.name = TakeName();
                member.arrayLength = ReadArrayLength();
                member.mark = ReadMark();
                result.members.push_back(member);
            } while (TakeIf(","));
            Expect(";");
        }
        Expect(";");
        source.structs.push_back(std::move(result));
    }

    void ReadConstant()
    {
        ShaderConstant result;
        TakeIf("constant");
        result.variable.type = ReadType();
        result.variable.line = Peek().line;
        result.variable.name = TakeName();
        result.variable.arrayLength = ReadArrayLength();
        Expect("=");
        // The closing semicolon is taken but does not become part of the value.
        while (Peek().kind != ShaderToken::Kind::End && !TakeIf(";"))
            result.value.push_back(Take());
        source.constants.push_back(std::move(result));
    }

    // An empty stage marks a function that is neither a vertex nor a fragment function.
    void ReadFunction(std::optional<Stage> stage)
    {
        ShaderFunction result;
        result.stage = stage;
        result.line = Peek().line;
        result.returnType = ReadType();
        result.name = TakeName();
        Expect("(");
        while (Peek().kind != ShaderToken::Kind::End && !TakeIf(")"))
        {
            result.parameters.push_back(ReadParameter());
            if (!Peek().Is(")"))
                Expect(",");
        }
        if (TakeIf(";"))
            return; // only a declaration
        ReadBody(result.body);
        source.functions.push_back(std::move(result));
    }

    ShaderVariable ReadParameter()
    {
        ShaderVariable parameter;
        bool isConstant = false;
        for (bool isQualifier = true; isQualifier;)
        {
            // Kept in its own variable so that TakeIf runs every time. Joined to isConstant with
            // ||, it would be skipped after the first match, and a second constant qualifier would
            // be left in the way of the type.
            bool isConstantQualifier = TakeIf("constant") || TakeIf("const");
            isConstant = isConstant || isConstantQualifier;
            isQualifier = isConstantQualifier || TakeIf("thread");
        }
        parameter.type = ReadType();
        // "thread float4& c" can be written to; "constant Data& d" and a plain "float x" cannot.
        parameter.isWritable = TakeIf("&") && !isConstant;
        parameter.line = Peek().line;
        parameter.name = TakeName();
        parameter.arrayLength = ReadArrayLength();
        parameter.mark = ReadMark();
        return parameter;
    }

    // Copies the body with its outer braces. For "{ a { b } }" the depth goes 1, 2, 1, 0, and the
    // brace that brings it to 0 is the last token copied.
    void ReadBody(ShaderTokens& body)
    {
        if (!Peek().Is("{"))
            return Expect("{");
        int depth = 0;
        do
        {
            if (Peek().kind == ShaderToken::Kind::End)
                return error.Set(endToken.line, "'}' is missing");
            depth += Peek().Is("{") - Peek().Is("}");
            body.push_back(Take());
        } while (depth > 0);
    }

    ShaderTokens tokens;
    ShaderError& error;
    ShaderToken endToken;
    ShaderSource source;
    // May run past the last token, because Take does not stop it; Peek checks the range instead.
    size_t at = 0;
};

}

// The error must be unset on entry, or the first Peek reads as the end and the result is empty.
ShaderSource ParseShader(ShaderTokens tokens, ShaderError& error) { return Parser(std::move(tokens), error).Run(); }

}
