#pragma once

#include "engine/core/Event.h"
#include "engine/core/Rectangle.h"

#include <string>

namespace Tavrel
{
// A range of a text, in characters. An empty one is a caret.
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

// The text of a field, shared by the field and the keyboard.
class KeyboardTextTarget
{
public:
    KeyboardTextTarget() = default;
    KeyboardTextTarget(const KeyboardTextTarget&) = delete;
    KeyboardTextTarget& operator=(const KeyboardTextTarget&) = delete;
    ~KeyboardTextTarget() { Deactivate(); }

    Event<> textChanged;  // by the field or the keyboard
    Event<> keyboardDone; // the player pressed return

    const std::string& GetText() const { return text; }
    void SetText(const std::string& newText); // also moves the caret to the end
    TextRange GetSelectionRange() const { return selection; }
    void SetSelectionRange(TextRange range);
    void SetSelection(int position) { SetSelectionRange({position, position}); }
    TextRange GetComposition() const { return composition; } // empty if nothing is being composed

    KeyboardType GetKeyboardType() const { return keyboardType; }
    void SetKeyboardType(KeyboardType type) { keyboardType = type; }
    const IntRectangle& GetScreenRect() const { return screenRect; }
    void SetScreenRect(const IntRectangle& pixels) { screenRect = pixels; }

    // While it is active, it gets what the player types. At most one target is active.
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
