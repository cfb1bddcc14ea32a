/*
 * Splits paths at either kind of slash, works on the parts and joins them with "/". PathNormalize
 * and PathGetParent both drop empty parts in Tokenize before PathFromTokens joins the rest, so
 * leading, doubled and trailing separators vanish from their results. PathGetElements builds no
 * strings and returns offsets into the text.
 */
#include "engine/core/Path.h"

namespace Tavrel
{
namespace
{
bool IsSeparator(char c) { return c == '/' || c == '\\'; }

// Where the last part of the path starts
size_t NameStart(std::string_view text)
{
    const size_t separator = text.find_last_of("/\\");
    return separator == std::string_view::npos ? 0 : separator + 1;
}
}

std::span<const AsciiString> PathSeparators()
{
    static const AsciiString separators[] = {"\\", "/"};
    return separators;
}

std::vector<AsciiString> Tokenize(const AsciiString& text, std::span<const AsciiString> separators, bool keepEmpty)
{
    std::vector<AsciiString> tokens;
    const std::string_view all = text;
    size_t start = 0;
    size_t at = 0;
    const auto finish = [&](bool keep)
    {
        if (at > start || keep)
            tokens.emplace_back(all.substr(start, at - start));
    };
    while (at < all.size())
    {
        size_t length = 0;
        // The first match in the list wins, so a longer separator must come before one that it
        // starts with. An empty one has length 0 and never matches.
        for (const AsciiString& separator : separators)
            if (length == 0 && all.substr(at).starts_with(separator.View()))
                length = separator.GetLength();
        if (length == 0)
        {
            ++at;
            continue;
        }
        finish(keepEmpty);
        at += length;
        start = at;
    }
    // The last token has no separator after it. With keepEmpty, "a//" gives "a", "" and "", and an
    // empty text gives one empty token.
    finish(keepEmpty);
    return tokens;
}

AsciiString PathFromTokens(std::span<const AsciiString> tokens, size_t first, size_t count)
{
    AsciiString path;
    // Compares i - first, because first + count would wrap around for a count of SIZE_MAX.
    for (size_t i = first; i < tokens.size() && i - first < count; ++i)
    {
        if (i > first)
            path.AppendChar('/');
        path.Append(tokens[i]);
    }
    return path;
}

AsciiString PathNormalize(const AsciiString& path)
{
    std::vector<AsciiString> parts;
    for (AsciiString& part : Tokenize(path, PathSeparators(), false))
    {
        if (part == ".")
            continue;
        // "a/../../b" gives "../b": the first ".." removes "a", the second finds nothing to remove
        // and stays.
        if (part == ".." && !parts.empty() && parts.back() != "..")
            parts.pop_back();
        else
            parts.push_back(std::move(part));
    }
    return PathFromTokens(parts);
}

AsciiString PathGetParent(const AsciiString& path)
{
    const std::vector<AsciiString> parts = Tokenize(path, PathSeparators(), false);
    return parts.size() < 2 ? AsciiString() : PathFromTokens(parts, 0, parts.size() - 1);
}

PathElements PathGetElements(const AsciiString& path)
{
    const std::string_view text = path;
    // Searching backwards meets the separator before a dot in a folder's name: "a.b/file" gives
    // (4, 8), with the extension at the end of the text.
    for (size_t i = text.size(); i-- > 0;)
    {
        if (IsSeparator(text[i]))
            return {i + 1, text.size()};
        if (text[i] == '.')
            return i == 0 ? PathElements{} : PathElements{NameStart(text.substr(0, i)), i};
    }
    return {0, text.size()};
}
}
