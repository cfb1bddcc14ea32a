#pragma once

#include "engine/platform/ios/KeyboardTextTarget.h"
#include "engine/ui/components/ComponentText.h"

namespace Tavrel
{
// A single-line text field. A tap gives it the focus and shows the keyboard. The child "caret" marks the insertion
// point; long texts scroll with it.
class ComponentTextInput : public ComponentText
{
public:
    ComponentTextInput();

    Property<bool> maskText{this, "maskText", false};      // shows asterisks instead of the text
    Property<float> scrollOffset{this, "scrollOffset", 0}; // only for screen files
    Property<Colour> unfocusColour{this, "unfocusColour", ColourWhite};
    Property<Colour> focusColour{this, "focusColour", ColourWhite};
    Property<AsciiString> unfocusAlign{this, "unfocusAlign"}; // alignment while it isn't edited; empty: unchanged
    Property<AsciiString> defaultText{this, "defaultText"};   // shown while the field is empty
    Property<bool> useFocusColours{this, "useFocusColours", false};
    Property<bool> charsLimitEnabled{this, "charsLimitEnabled", false};
    Property<int32_t> charsLimit{this, "charsLimit", 0};                          // maximum number of characters
    Property<AsciiString> keyboardTypePreference{this, "KeyboardTypePreference"}; // "url", "emailaddress", "numberpad"

    ComponentEvent<> editedEvent{this, "OnTextInputEdited"};
    ComponentEvent<> finishedEditEvent{this, "OnTextInputFinishedEdit"};
    ComponentEvent<> submittedEvent{this, "OnTextInputSubmitted"};

    // Listeners can change the new text before it is set.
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
    void OnDpadFocusGained() override {} // only a tap starts editing
    void OnDpadFocusLost() override {}
    void OnDpadQuery(DpadInput& input) override; // left and right move the caret while editing

protected:
    Vector2 GetTextOffset() const override { return ComponentText::GetTextOffset() + Vector2{scroll, 0}; }

private:
    void BeginEditing();
    void EndEditing();
    void OnFieldChanged(); // called by the keyboard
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
    float scroll = 0; // how far the text is scrolled to the right
    int lastCaretIndex = -1;
    bool isCaretVisible = false;
    bool isScrolling = false;
    bool isSettingText = false;
    bool isTouchHeld = false;
    Vector2 lastTouch;
};
}
