#pragma once

#include "engine/platform/ios/TavrelViewKeyboardExtensionImpl.h"
#include "platform/app/Key.h"

namespace Tavrel
{
// Passes what the player types to the text field that has asked for it.
class KeyboardIPhone
{
public:
    static KeyboardIPhone& GetInstance();

    // From any thread; takes effect at the end of the frame. Null ends the editing.
    void SetTarget(KeyboardTextTarget* newTarget);
    KeyboardTextTarget* GetTarget() const { return target; }
    bool IsShown() const { return isShown; }
    bool IsComposing() const { return isComposing; } // the player is still choosing the characters

    // The program has changed the target's text or selection
    void SetText(const std::string& text);
    void SetSelection(TextRange range) { extension.setSelection(range); }

    // From the window
    void InsertText(std::string_view text);
    void Compose(std::string_view text, TextRange selected);
    bool HandleKey(App::Key key); // true if the key was used to edit the text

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
