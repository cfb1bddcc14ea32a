#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A switch. Shows its child "enabledTexture" while it is on and "disabledTexture" while it is off.
class ComponentButtonToggle : public ComponentVisual
{
public:
    ComponentButtonToggle();

    Property<bool> checked{this, "checked", false};
    Property<Colour> normalStateColour{this, "NormalStateColour", ColourWhite};
    Property<Colour> pressedStateColour{this, "PressedStateColour", Colour::FromBytes(127, 127, 127)};
    Property<bool> fireToggleEventOnLoad{this, "fireToggleEventOnLoad", true};

    Property<AsciiString> initStateVar{this, "initStateVar"};   // variable that sets its state when it is shown
    Property<bool> drawNinePatch{this, "drawNinePatch", false}; // its two pictures are frames that stretch

    // If a listener changes the value, the two toggle events aren't fired.
    ComponentEvent<bool&> checkChangedEvent{this, "OnCheckChangedEvent"};
    ComponentEvent<bool, bool&> checkChangedEventEx{this, "OnCheckChangedEventEx"}; // also gets the previous value
    ComponentEvent<> toggleOnEvent{this, "OnToggleOn"};
    ComponentEvent<> toggleOffEvent{this, "OnToggleOff"};

    bool AcceptsStyleProperty(const AsciiString& name) const override;
    void Update(float seconds) override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;
    void OnTouchMovedOutside(Vector2 point, bool& handled) override;

private:
    void SetPressed(bool value);
    void FollowSize(const char* childName);
    void ReadInitStateVar();
    void ShowState();

    bool isPressed = false;
};
}
