#pragma once

#include "engine/core/Delegate.h"
#include "engine/platform/ios/KeyboardTextTarget.h"

#include <optional>
#include <string>

namespace Tavrel
{
// The text that is being typed: one line, with a selection, and a range that is still being composed. Positions are in
// characters.
class TavrelViewKeyboardExtensionImpl
{
public:
    // The listener is called once for each complete edit.
    explicit TavrelViewKeyboardExtensionImpl(Delegate<void()> listener) : edited(std::move(listener)) {}

    std::string GetText() const;
    TextRange GetSelection() const { return selectRange; }
    TextRange GetComposition() const { return composeRange.value_or(TextRange()); }
    bool getHasSubmitted() const { return hasSubmitted; } // the player has pressed return

    void showKeyboard() { hasSubmitted = false; }
    bool setKeyboardText(std::string_view text); // true if it has a line end, which closes the keyboard
    void setSelection(TextRange range);

    void insertText(std::string_view text);
    void deleteBackward();
    void replaceRange(TextRange range, std::string_view text);
    void moveCaret(int characters);

    // What an input method shows until the text is chosen
    void setMarkedText(std::string_view text, TextRange selected);
    void unmarkText();

    // The position of a range after another one was replaced by this many characters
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
