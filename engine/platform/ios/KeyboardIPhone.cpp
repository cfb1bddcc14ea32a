#include "engine/platform/ios/KeyboardIPhone.h"

#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/TavrelAppDelegate.h"

#include <climits>

namespace Tavrel
{
namespace
{
App::Window* GetWindow()
{
    TavrelAppDelegate* delegate = TavrelAppDelegate::sharedInstance();
    return delegate ? &delegate->application().GetWindow() : nullptr;
}
}

KeyboardIPhone& KeyboardIPhone::GetInstance()
{
    static KeyboardIPhone* const keyboard = new KeyboardIPhone; // never destroyed: text fields may live until the end
    return *keyboard;
}

KeyboardIPhone::KeyboardIPhone() : extension(Delegate<void()>(this, &KeyboardIPhone::PushEdit)) {}

void KeyboardIPhone::SetTarget(KeyboardTextTarget* newTarget)
{
    target = newTarget;
    MainThreadQueue::GetInstance().Post(Delegate<void()>(this, &KeyboardIPhone::FollowTarget));
}

// Uses the target at this moment: in the same frame, another field may have taken the keyboard.
void KeyboardIPhone::FollowTarget()
{
    if (target)
        ShowForTarget();
    else
        Hide();
}

void KeyboardIPhone::ShowForTarget()
{
    isShown = true;
    isComposing = false;
    if (App::Window* window = GetWindow())
    {
        const IntRectangle& field = target->GetScreenRect();
        window->BeginTextEntry(field.left, field.top, field.Width(), field.Height());
    }
    extension.showKeyboard();
    const TextRange selection = target->GetSelectionRange();
    SetText(target->GetText());
    extension.setSelection(selection);
    PushEdit();
}

void KeyboardIPhone::Hide()
{
    isShown = false;
    if (App::Window* window = GetWindow())
        window->EndTextEntry();
    if (KeyboardTextTarget* const finished = std::exchange(target, nullptr); finished && extension.getHasSubmitted())
        finished->OnKeyboardDone();
}

void KeyboardIPhone::SetText(const std::string& text)
{
    if (extension.setKeyboardText(text))
        Hide();
}

void KeyboardIPhone::InsertText(std::string_view text)
{
    if (!isShown)
        return;
    if (isComposing)
        Compose({}, {});
    extension.insertText(text);
    if (extension.getHasSubmitted())
        Hide();
}

void KeyboardIPhone::Compose(std::string_view text, TextRange selected)
{
    if (!isShown || (!isComposing && text.empty()))
        return;
    if (!isComposing)
        extension.unmarkText(); // doesn't change the word before the caret
    isComposing = !text.empty();
    extension.setMarkedText(text, selected);
}

bool KeyboardIPhone::HandleKey(App::Key key)
{
    const bool isForOthers = key == App::Key::Escape || key == App::Key::Up || key == App::Key::Down ||
                             key >= App::Key::LeftControl || (key >= App::Key::F1 && key <= App::Key::F12);
    if (!isShown || isForOthers)
        return false;
    switch (key)
    {
    case App::Key::Return:
    case App::Key::KeypadEnter: InsertText("\n"); break;
    case App::Key::Backspace: extension.deleteBackward(); break;
    case App::Key::Delete:
    {
        const TextRange selection = extension.GetSelection();
        extension.replaceRange({selection.start, std::max(selection.end, selection.start + 1)}, {});
        break;
    }
    case App::Key::Left: extension.moveCaret(-1); break;
    case App::Key::Right: extension.moveCaret(1); break;
    case App::Key::Home: extension.moveCaret(-INT_MAX / 2); break;
    case App::Key::End: extension.moveCaret(INT_MAX / 2); break;
    default: break; // other keys arrive as text
    }
    return true;
}

void KeyboardIPhone::PushEdit()
{
    if (target)
        target->OnTextFromKeyboard(extension.GetText(), extension.GetSelection(), extension.GetComposition());
}
}
