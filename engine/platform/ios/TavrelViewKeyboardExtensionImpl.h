#pragma once

#include "engine/core/Delegate.h"
#include "engine/platform/ios/KeyboardTextTarget.h"

#include <optional>
#include <string>

namespace Tavrel
{
// The text that is being typed: one line, with a selection and the stretch that is being composed. Positions count
// characters.
class TavrelViewKeyboardExtensionImpl
{
public:
    // Each edit reaches the listener once, when it is complete.
    explicit TavrelViewKeyboardExtensionImpl(Delegate<void()> listener) : edited(std::move(listener)) {}

    std::string GetText() const;
    TextRange GetSelection() const { return selectRange; }
    TextRange GetComposition() const { return composeRange.value_or(TextRange()); }
    bool getHasSubmitted() const { return hasSubmitted; } // return was pressed; the text is complete

    void showKeyboard() { hasSubmitted = false; }
    bool setKeyboardText(std::string_view text); // true when it held a line end, which closes the keyboard
    void setSelection(TextRange range);

    void insertText(std::string_view text);
    void deleteBackward();
    void replaceRange(TextRange range, std::string_view text);
    void moveCaret(int characters);

    // What an input method shows before it settles on a text.
    void setMarkedText(std::string_view text, TextRange selected);
    void unmarkText();

    // Where a range lies after another one was replaced by so many characters.
    static TextRange adjustRange(TextRange range, TextRange modified, int newLength);

private:
    class Edit;

    void Replace(TextRange range, std::u32string_view text);
    std::optional<int> FindLastWordStart(TextRange range) const;

    std::u32string textBuilder;
    std::optional<TextRange> composeRange;
    TextRange selectRange;
    bool hasSubmitted = false;

    Delegate<void()> edited;
    int openEdits = 0;
    bool wasEdited = false;
};
}
