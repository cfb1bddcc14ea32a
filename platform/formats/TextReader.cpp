/*
 * Cuts a text into words without copying it. `text` holds the lines still to come and `line` the
 * unread rest of the current one, without its comment and leading blanks. The returned words point
 * into the caller's text, which has to outlive them. Once `error` is set, Peek returns nothing,
 * and the other reading methods follow from that.
 */
#include "platform/formats/TextReader.h"

#include <charconv>
#include <cmath>

namespace Formats
{

namespace
{

constexpr std::string_view Blanks = " \t\r";
constexpr std::string_view Marks = ",:=";

// If there are only blanks, the search returns npos, and the minimum removes the whole line.
void SkipBlanks(std::string_view& line) { line.remove_prefix(std::min(line.find_first_not_of(Blanks), line.size())); }

std::string_view FirstWord(std::string_view line)
{
    if (line.empty())
        return line;
    if (Marks.find(line.front()) != std::string_view::npos)
        return line.substr(0, 1);
    // A mark ends a word even without blanks: "a=b" gives "a", "=" and "b".
    return line.substr(0, line.find_first_of(" \t\r,:="));
}

bool ReadNumber(std::string_view word, float& value)
{
    // from_chars doesn't accept a plus sign.
    if (word.starts_with('+'))
        word.remove_prefix(1);
    const auto [end, fault] = std::from_chars(word.data(), word.data() + word.size(), value);
    return fault == std::errc() && end == word.data() + word.size() && std::isfinite(value);
}

}

bool TextReader::NextLine()
{
    while (!text.empty() && !HasFailed())
    {
        line = text.substr(0, text.find('\n'));
        // The extra 1 is the line break, which the last line may lack.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        // Empty lines and comments count as well, so that messages give the line an editor shows.
        ++lineNumber;
        line = line.substr(0, line.find('#'));
        // This has to be found out before SkipBlanks removes the blanks.
        isIndented = !line.empty() && Blanks.find(line.front()) != std::string_view::npos;
        SkipBlanks(line);
        if (!line.empty())
            return true;
    }
    line = {};
    return false;
}

std::string_view TextReader::Peek() const { return HasFailed() ? std::string_view() : FirstWord(line); }

std::string_view TextReader::Word()
{
    const std::string_view word = Peek();
    if (word.empty())
        Fail("the line ends too early");
    line.remove_prefix(word.size());
    SkipBlanks(line);
    return word;
}

bool TextReader::Take(std::string_view word)
{
    // At the end of a line Peek is empty too, so an empty `word` would match there.
    if (Peek() != word || word.empty())
        return false;
    Word();
    return true;
}

bool TextReader::IsNumberNext() const
{
    float value = 0;
    return ReadNumber(Peek(), value);
}

float TextReader::Number()
{
    const std::string_view word = Word();
    float value = 0;
    if (!HasFailed() && !ReadNumber(word, value))
        Fail("expected a number, found \"" + std::string(word) + '"');
    return HasFailed() ? 0 : value;
}

std::string_view TextReader::RestOfLine()
{
    std::string_view rest = HasFailed() ? std::string_view() : line;
    // If nothing but blanks is left, npos + 1 is 0 and the rest becomes empty.
    rest = rest.substr(0, rest.find_last_not_of(Blanks) + 1);
    line = {};
    return rest;
}

void TextReader::ExpectLineEnd()
{
    if (!Peek().empty())
        Fail("expected the end of the line, found \"" + std::string(Peek()) + '"');
}

void TextReader::Fail(std::string_view reason)
{
    if (!HasFailed())
        error = "line " + std::to_string(lineNumber) + ": " + std::string(reason);
}

}
