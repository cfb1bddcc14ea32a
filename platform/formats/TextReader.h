#pragma once

#include <string>
#include <string_view>

namespace Formats
{

// Walks through the words of a text, line by line. A # begins a comment, and commas, colons and = stand as words of
// their own. After a failure every word is empty and every number 0, so callers may ask for the error at the end of a
// line.
class TextReader
{
public:
    explicit TextReader(std::string_view newText) : text(newText) {}

    bool NextLine(); // the next that holds a word; false at the end
    bool IsIndented() const { return isIndented; }
    std::string_view Peek() const;    // empty at the end of the line
    std::string_view Word();          // fails at the end of the line
    bool Take(std::string_view word); // the next word, if it is this one
    bool IsNumberNext() const;
    float Number();
    std::string_view RestOfLine();
    void ExpectLineEnd();

    void Fail(std::string_view reason); // the first reason stays
    bool HasFailed() const { return !error.empty(); }
    const std::string& GetError() const { return error; } // begins with the line

private:
    std::string_view text;
    std::string_view line;
    int lineNumber = 0;
    bool isIndented = false;
    std::string error;
};

}
