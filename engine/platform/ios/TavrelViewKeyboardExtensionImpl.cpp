/*
 * Edits a line of text as a keyboard or an input method asks, and keeps the selection and the
 * composed range in step with it. Text arrives as UTF-8 and is held as code points, so positions
 * don't count bytes. Each operation that can change the text opens an Edit first, and the listener
 * runs when the outermost one closes. Replace changes a part of the text and marks it as edited,
 * but its callers must move both ranges.
 */
#include "engine/platform/ios/TavrelViewKeyboardExtensionImpl.h"

#include "engine/core/Utf8.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
bool IsLineEnd(char32_t c) { return c == '\n' || c == '\r'; }

// In ASCII, everything but letters and digits breaks a word, even an apostrophe. Beyond it only
// the no-break space and two ranges of punctuation do, so accented letters stay within their word.
bool IsWordBreak(char32_t c)
{
    const bool isAsciiWord = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    const bool isPunctuation = (c >= 0x2000 && c <= 0x206F) || (c >= 0x3000 && c <= 0x3003);
    return c < 0x80 ? !isAsciiWord : c == 0xA0 || isPunctuation;
}

// Turns a text into a single line.
std::u32string FixInputString(std::string_view text, bool& hasLineEnd)
{
    std::u32string characters = ToCodePoints(text);
    // Line ends are dropped, not turned into spaces: "a\r\nb" becomes "ab".
    hasLineEnd = std::erase_if(characters, IsLineEnd) > 0;
    return characters;
}
}

// The listener is called when the outermost edit is complete.
class TavrelViewKeyboardExtensionImpl::Edit
{
public:
    explicit Edit(TavrelViewKeyboardExtensionImpl& edited) : owner(edited) { ++owner.openEdits; }
    Edit(const Edit&) = delete;
    Edit& operator=(const Edit&) = delete;
    // An edit made by the listener opens at depth 2, so it only sets wasEdited, and this loop
    // calls the listener again. The loop ends after a call that changes nothing.
    ~Edit()
    {
        // The listener may edit the text, too: some fields limit its length.
        while (owner.openEdits == 1 && std::exchange(owner.wasEdited, false))
            owner.edited();
        --owner.openEdits;
    }

private:
    TavrelViewKeyboardExtensionImpl& owner;
};

std::string TavrelViewKeyboardExtensionImpl::GetText() const { return ToUtf8(textBuilder); }

bool TavrelViewKeyboardExtensionImpl::setKeyboardText(std::string_view text)
{
    const Edit edit(*this);
    bool hasLineEnd = false;
    textBuilder = FixInputString(text, hasLineEnd);
    composeRange.reset();
    selectRange = {int(textBuilder.size()), int(textBuilder.size())};
    wasEdited = true;
    return hasLineEnd;
}

// Opens no Edit, so a change of the selection alone isn't reported. A reversed range becomes
// empty: {4, 2} turns into {4, 4}.
void TavrelViewKeyboardExtensionImpl::setSelection(TextRange range)
{
    const int length = int(textBuilder.size());
    selectRange.start = std::clamp(range.start, 0, length);
    selectRange.end = std::clamp(range.end, selectRange.start, length);
}

void TavrelViewKeyboardExtensionImpl::insertText(std::string_view text)
{
    const Edit edit(*this);
    // Typing extends the composed word only if it goes on right at its end; elsewhere a new word
    // begins.
    if (!composeRange || composeRange->Length() == 0 || composeRange->end != selectRange.start)
        composeRange = TextRange{selectRange.start, selectRange.start};

    const std::u32string characters = FixInputString(text, hasSubmitted);
    const int caret = selectRange.start + int(characters.size());
    Replace(selectRange, characters);
    selectRange = {caret, caret};
    composeRange->end = caret;

    // Only the last word stays composed: "ab" and then "c d" give "abc d" with the range {4, 5}.
    // If the text ends with a break, nothing is composed.
    if (const std::optional<int> word = FindLastWordStart(*composeRange))
    {
        if (*word < caret)
            composeRange->start = *word;
        else
            composeRange.reset();
    }
}

void TavrelViewKeyboardExtensionImpl::deleteBackward()
{
    const Edit edit(*this);
    // Without a selection, the character before the caret is selected and removed; at position 0
    // the range stays empty.
    if (selectRange.Length() == 0)
        selectRange.start = std::max(selectRange.start - 1, 0);
    Replace(selectRange, {});
    selectRange.end = selectRange.start;

    const std::optional<int> word = FindLastWordStart({0, selectRange.start});
    if (word && *word < int(textBuilder.size()))
        composeRange = TextRange{*word, selectRange.start};
    else
        composeRange.reset();
}

void TavrelViewKeyboardExtensionImpl::replaceRange(TextRange range, std::string_view text)
{
    const Edit edit(*this);
    const int length = int(textBuilder.size());
    range.start = std::clamp(range.start, 0, length);
    range.end = std::clamp(range.end, range.start, length);

    bool hasLineEnd = false;
    const std::u32string characters = FixInputString(text, hasLineEnd);
    Replace(range, characters);
    selectRange = adjustRange(selectRange, range, int(characters.size()));
    if (composeRange)
        composeRange = adjustRange(*composeRange, range, int(characters.size()));
}

void TavrelViewKeyboardExtensionImpl::moveCaret(int characters)
{
    const Edit edit(*this);
    // A selection is left from the side of the movement: from {2, 5}, -1 leads to 1 and +1 to 6.
    const int from = characters < 0 ? selectRange.start : selectRange.end;
    const int caret = std::clamp(from + characters, 0, int(textBuilder.size()));
    selectRange = {caret, caret};
    composeRange.reset();
    wasEdited = true;
}

void TavrelViewKeyboardExtensionImpl::setMarkedText(std::string_view text, TextRange selected)
{
    const Edit edit(*this);
    if (!composeRange || composeRange->Length() == 0)
        composeRange = TextRange{selectRange.end, selectRange.end};
    const std::u32string characters = ToCodePoints(text);
    Replace(*composeRange, characters);
    const int start = composeRange->start;
    composeRange->end = start + int(characters.size());
    // The selection is relative to the marked text. It must be set after Replace, because it is
    // clamped to the new length.
    setSelection({start + selected.start, start + selected.end});
}

void TavrelViewKeyboardExtensionImpl::unmarkText()
{
    const Edit edit(*this);
    wasEdited |= composeRange.has_value();
    composeRange.reset();
}

// The range must lie within the text. If nothing is replaced by nothing, wasEdited stays as it is.
void TavrelViewKeyboardExtensionImpl::Replace(TextRange range, std::u32string_view text)
{
    if (range.Length() == 0 && text.empty())
        return;
    textBuilder.replace(size_t(range.start), size_t(range.Length()), text);
    wasEdited = true;
}

// The position after the last character in the range that ends a word
std::optional<int> TavrelViewKeyboardExtensionImpl::FindLastWordStart(TextRange range) const
{
    for (int i = range.end; i > range.start; --i)
        if (IsWordBreak(textBuilder[size_t(i) - 1]))
            return i;
    return {};
}

TextRange TavrelViewKeyboardExtensionImpl::adjustRange(TextRange range, TextRange modified, int newLength)
{
    // Ranges behind the change move by the growth: {5, 8} becomes {7, 10} when {1, 3} gets 4
    // characters. One that is cut at its end closes after the new text: {2, 6} becomes {2, 5} when
    // {4, 8} gets 1.
    const int growth = newLength - modified.Length();
    TextRange adjusted;
    adjusted.start = modified.end < range.start ? range.start + growth : std::min(range.start, modified.start);
    if (modified.end < range.end)
        adjusted.end = range.end + growth;
    else
        adjusted.end = modified.start < range.end ? modified.start + newLength : range.end;
    return adjusted;
}
}
