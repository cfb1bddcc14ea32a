#pragma once

#include "engine/platform/ios/TavrelViewKeyboardExtensionImpl.h"
#include "platform/app/Key.h"

namespace Tavrel
{
// Brings what the player types into the text field that asked for it.
class KeyboardIPhone
{
public:
    static KeyboardIPhone& GetInstance();

    // From any thread; the keyboard follows at the end of the frame. None ends the editing.
    void SetTarget(KeyboardTextTarget* newTarget);
    KeyboardTextTarget* GetTarget() const { return target; }
    bool IsShown() const { return isShown; }
    bool IsComposing() const { return isComposing; } // the player hasn't chosen the characters yet

    // The target's text or selection was changed by the program
    void SetText(const std::string& text);
    void SetSelection(TextRange range) { extension.setSelection(range); }

    // From the window
    void InsertText(std::string_view text);
    void Compose(std::string_view text, TextRange selected);
    bool HandleKey(App::Key key); // true when the key belongs to the text

private:
    KeyboardIPhone();

    void FollowTarget();
    void ShowForTarget();
    void Hide();
    void PushEdit();

    TavrelViewKeyboardExtensionImpl extension;
    KeyboardTextTarget* target = nullptr;
    bool isShown = false;
    bool isComposing = false;
};
}
