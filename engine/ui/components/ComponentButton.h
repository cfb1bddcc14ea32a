/*
 * A clickable window that keeps a pressed state, a set of key codes and a weak link to its label.
 * The touch overrides drive the state and can end in Click, while OnKeyEvent calls Click directly.
 * Click, SetStatePressed and SetStateReleased are virtual, so a derived button can change what a
 * press does without handling touches itself.
 */
#pragma once

#include "engine/ui/components/ComponentWindow.h"

#include <set>

namespace Tavrel
{
// A frame that can be pressed. A finger clicks it by going down and up on it; one of its keys clicks it at once. The
// child "btnText" is its label.
class ComponentButton : public ComponentWindow
{
public:
    ComponentButton();

    Property<AsciiString> text{this, "text"};
    Property<AsciiString> keyName{this, "KeyName"}; // keys that click it, separated by ";"
    Property<float> fontSize{this, "fontSize", 30};
    Property<Colour> textColour{this, "textColour", ColourWhite};
    Property<Colour> normalStateColour{this, "NormalStateColour", ColourWhite}; // without a "ButtonReleased" animation
    Property<Colour> pressedStateColour{this, "PressedStateColour", Colour::FromBytes(127, 127, 127)};
    Property<bool> localiseText{this, "localiseText", false};
    Property<AsciiString> stringTable{this, "stringtable", "< use parent screen >"};
    // When set, Click raises pressedLockedEvent instead of pressedEvent; the pressed look and the
    // state events stay the same.
    Property<bool> locked{this, "locked", false};

    ComponentEvent<bool&> pressedEvent{this, "OnButtonPressed"};
    ComponentEvent<bool&> pressedLockedEvent{this, "OnButtonPressedLocked"};
    // Raised when the state changes, so a finger that slides off and back on raises
    // stateReleasedEvent and then this one again.
    ComponentEvent<> statePressedEvent{this, "OnStatePressed"};
    ComponentEvent<> stateReleasedEvent{this, "OnStateReleased"};

    virtual void Click();
    virtual void SetStatePressed();
    virtual void SetStateReleased();
    // False while the finger is held outside, even though the button keeps the focus.
    bool IsPressed() const { return isPressed; }

    bool HandlesKey(int key) const override { return keys.contains(key); }
    void SetDataValue(const AsciiString& value) override { text = value; }
    AsciiString GetStringTableName() const override;
    void GetReservedAnimationNames(std::vector<AsciiString>& names) const override;
    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;

    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;
    void OnTouchMoved(Vector2 point, bool& handled) override;
    void OnTouchMovedOutside(Vector2 point, bool& handled) override;
    void OnKeyEvent(int key, bool& handled) override;

protected:
    void OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason) override;
    void OnFirstMultiTouchDown(const UITouchInfo& touch) override;
    void OnLastMultiTouchUp(const UITouchInfo& touch) override;

private:
    void AdoptLabel(Component& child);
    void ReadKeys();

    // Key codes read from keyName on loading and after later changes of it; 0 is never among them.
    std::set<int> keys;
    // May be empty: the button works without a label, and its uses check for that.
    GameCore::GameCoreEntityWeakPtr<Component> label;
    bool isPressed = false;
    bool looksPressed = false; // it was released while it couldn't show that
};
}
