#pragma once

#include "engine/core/Event.h"
#include "engine/core/Rectangle.h"

#include <string>

namespace Tavrel
{
// A stretch of a text, in characters. An empty one from start to start is a caret.
struct TextRange
{
    int start = 0;
    int end = 0;

    int Length() const { return end - start; }
    bool operator==(const TextRange&) const = default;
};

enum class KeyboardType
{
    Text,
    Number,
    EmailAddress,
    Url
};

// The text of a field, as the field and the keyboard share it.
class KeyboardTextTarget
{
public:
    KeyboardTextTarget() = default;
    KeyboardTextTarget(const KeyboardTextTarget&) = delete;
    KeyboardTextTarget& operator=(const KeyboardTextTarget&) = delete;
    ~KeyboardTextTarget() { Deactivate(); }

    Event<> textChanged;  // by either side
    Event<> keyboardDone; // the player pressed return

    const std::string& GetText() const { return text; }
    void SetText(const std::string& newText); // and the caret to its end
    TextRange GetSelectionRange() const { return selection; }
    void SetSelectionRange(TextRange range);
    void SetSelection(int position) { SetSelectionRange({position, position}); }
    TextRange GetComposition() const { return composition; } // empty when nothing is being composed

    KeyboardType GetKeyboardType() const { return keyboardType; }
    void SetKeyboardType(KeyboardType type) { keyboardType = type; }
    const IntRectangle& GetScreenRect() const { return screenRect; }
    void SetScreenRect(const IntRectangle& pixels) { screenRect = pixels; }

    // While it is active, what the player types goes here. One target is active at most.
    void Activate();
    void Deactivate();
    bool IsActive() const;

    // For the keyboard
    void OnTextFromKeyboard(const std::string& newText, TextRange newSelection, TextRange newComposition);
    void OnKeyboardDone() { keyboardDone(); }

private:
    std::string text;
    TextRange selection;
    TextRange composition;
    KeyboardType keyboardType = KeyboardType::Text;
    IntRectangle screenRect;
};
}
