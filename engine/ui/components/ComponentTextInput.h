#pragma once

#include "engine/platform/ios/KeyboardTextTarget.h"
#include "engine/ui/components/ComponentText.h"

namespace Tavrel
{
// A field of one line for the player to type in. A finger gives it the focus, and brings the keyboard when it is
// lifted. The child named "caret" stands where the next letter comes; a text that is too long moves with it.
class ComponentTextInput : public ComponentText
{
public:
    ComponentTextInput();

    Property<bool> maskText{this, "maskText", false};      // shows a star for each character
    Property<float> scrollOffset{this, "scrollOffset", 0}; // for screen files
    Property<Colour> unfocusColour{this, "unfocusColour", ColourWhite};
    Property<Colour> focusColour{this, "focusColour", ColourWhite};
    Property<AsciiString> unfocusAlign{this, "unfocusAlign"}; // the alignment after editing; empty: as before
    Property<AsciiString> defaultText{this, "defaultText"};   // shown while it is empty
    Property<bool> useFocusColours{this, "useFocusColours", false};
    Property<bool> charsLimitEnabled{this, "charsLimitEnabled", false};
    Property<int32_t> charsLimit{this, "charsLimit", 0};                          // the largest number of characters
    Property<AsciiString> keyboardTypePreference{this, "KeyboardTypePreference"}; // "url", "emailaddress", "numberpad"

    ComponentEvent<> editedEvent{this, "OnTextInputEdited"};
    ComponentEvent<> finishedEditEvent{this, "OnTextInputFinishedEdit"};
    ComponentEvent<> submittedEvent{this, "OnTextInputSubmitted"};

    // May rewrite what is about to become the text.
    Event<ComponentTextInput&, const std::string& /*requested*/, std::string& /*text*/> textFilters;

    std::string GetText() const override { return field.GetText(); }
    std::string BuildDisplayText() const override;
    void SetText(const std::string& newText);
    void ClearText();
    void SetDataValue(const AsciiString& value) override { SetText(std::string(value.View())); }

    bool HandlesKey(int key) const override;
    void Update(float seconds) override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;
    void OnTouchMoved(Vector2 point, bool& handled) override;
    void OnTouchMovedOutside(Vector2 point, bool& handled) override;
    void OnKeyEvent(int key, bool& handled) override;
    void OnDpadFocusGained() override {} // only a tap begins the editing
    void OnDpadFocusLost() override {}
    void OnDpadQuery(DpadInput& input) override; // left and right are the caret's while it is edited

protected:
    Vector2 GetTextOffset() const override { return ComponentText::GetTextOffset() + Vector2{scroll, 0}; }

private:
    void BeginEditing();
    void EndEditing();
    void OnFieldChanged(); // by the keyboard
    void OnSubmitted();
    void OnTextEdited();
    void ApplyKeyboardType();

    void HoldTouch(Vector2 point);
    void PlaceCaretAt(Vector2 point);
    void BlinkCaret(float seconds);
    void MoveCaret(float seconds);
    void ScrollTowardsCaret(float part, float room, float seconds);

    KeyboardTextTarget field;
    GameCore::GameCoreEntityWeakPtr<ComponentVisual> caret;
    float blinkSeconds = 0;
    float scroll = 0; // of the text, to the right
    int lastCaretIndex = -1;
    bool isCaretVisible = false;
    bool isScrolling = false;
    bool isSettingText = false;
    bool isTouchHeld = false;
    Vector2 lastTouch;
};
}
