#include "engine/platform/ios/KeyboardTextTarget.h"

#include "engine/core/Utf8.h"
#include "engine/platform/ios/KeyboardIPhone.h"

namespace Tavrel
{
void KeyboardTextTarget::SetText(const std::string& newText)
{
    if (newText == text)
        return;
    text = newText;
    selection.start = selection.end = int(ToCodePoints(text).size());
    if (IsActive())
        KeyboardIPhone::GetInstance().SetText(text);
    textChanged();
}

void KeyboardTextTarget::SetSelectionRange(TextRange range)
{
    selection = range;
    if (IsActive())
        KeyboardIPhone::GetInstance().SetSelection(range);
}

void KeyboardTextTarget::Activate() { KeyboardIPhone::GetInstance().SetTarget(this); }

void KeyboardTextTarget::Deactivate()
{
    if (IsActive())
        KeyboardIPhone::GetInstance().SetTarget(nullptr);
}

bool KeyboardTextTarget::IsActive() const { return KeyboardIPhone::GetInstance().GetTarget() == this; }

void KeyboardTextTarget::OnTextFromKeyboard(const std::string& newText, TextRange newSelection,
                                            TextRange newComposition)
{
    selection = newSelection;
    composition = newComposition;
    if (newText == text)
        return;
    text = newText;
    textChanged();
}
}
