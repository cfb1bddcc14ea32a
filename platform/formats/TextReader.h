#pragma once

#include <string>
#include <string_view>

namespace Formats
{

// Reads a text word by word, line by line. "#" starts a comment; commas, colons and "=" are separate words. After an
// error every word is empty and every number 0, so it is enough to check for errors at the end of a line.
class TextReader
{
public:
    explicit TextReader(std::string_view newText) : text(newText) {}

    bool NextLine();                                 // moves to the next line with words; false at the end
    int GetLineNumber() const { return lineNumber; } // from 1
    bool IsIndented() const { return isIndented; }
    std::string_view Peek() const;    // empty at the end of the line
    std::string_view Word();          // fails at the end of the line
    bool Take(std::string_view word); // skips the next word if it is this one
    bool IsNumberNext() const;
    float Number();
    std::string_view RestOfLine();
    void ExpectLineEnd();

    void Fail(std::string_view reason); // only the first reason is kept
    bool HasFailed() const { return !error.empty(); }
    const std::string& GetError() const { return error; } // starts with the line number

private:
    std::string_view text;
    std::string_view line;
    int lineNumber = 0;
    bool isIndented = false;
    std::string error;
};

}
