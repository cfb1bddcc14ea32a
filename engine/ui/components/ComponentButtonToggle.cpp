#include "engine/ui/components/ComponentButtonToggle.h"

#include "engine/ui/core/RegisteredVar.h"

namespace Tavrel
{
namespace
{
constexpr const char* OnPicture = "enabledTexture";
constexpr const char* OffPicture = "disabledTexture";

const RegisterComponentType<ComponentButtonToggle, ComponentVisual> registration("ComponentButtonToggle");
}

ComponentButtonToggle::ComponentButtonToggle()
{
    focusLostEvent.Add([this](Component&) { SetPressed(false); });
}

void ComponentButtonToggle::OnLoaded()
{
    ComponentVisual::OnLoaded();
    FollowSize(OnPicture);
    FollowSize(OffPicture);
    ShowState();
    ReadInitStateVar();
    if (fireToggleEventOnLoad)
        (checked ? toggleOnEvent : toggleOffEvent)(*this);
}

void ComponentButtonToggle::FollowSize(const char* childName)
{
    Component* child = FindChild(childName);
    for (const char* shared : {"width", "height", "originFromCenter", "drawNinePatch"})
    {
        UIPropertyMapEntryGeneric* follower = child ? child->FindProperty(shared) : nullptr;
        UIPropertyMapEntryGeneric* own = FindProperty(shared);
        if (follower && own && !follower->GetAliasTarget())
            follower->SetAliasTarget(own);
    }
}

void ComponentButtonToggle::ReadInitStateVar()
{
    if (const RegisteredVar* variable = RegisteredVar::Find(initStateVar))
        checked = variable->ToBool();
}

void ComponentButtonToggle::ShowState()
{
    if (Component* picture = FindChild(OnPicture))
        picture->SetEnabled(checked);
    if (Component* picture = FindChild(OffPicture))
        picture->SetEnabled(!checked);
}

void ComponentButtonToggle::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    ShowState(); // its pictures may have been reset
}

void ComponentButtonToggle::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &enabled && enabled)
        ReadInitStateVar();
    if (&property != &checked)
        return;
    const bool value = checked;
    bool changed = value;
    checkChangedEvent(*this, changed);
    checkChangedEventEx(*this, !value, changed);
    if (changed == value)
        (checked ? toggleOnEvent : toggleOffEvent)(*this);
}

bool ComponentButtonToggle::AcceptsStyleProperty(const AsciiString& name) const
{
    return ComponentVisual::AcceptsStyleProperty(name) || name.EqualsNoCase(std::string_view("NormalStateColour")) ||
           name.EqualsNoCase(std::string_view("PressedStateColour"));
}

void ComponentButtonToggle::SetPressed(bool value)
{
    if (isPressed == value)
        return;
    isPressed = value;
    const char* animation = value ? "ButtonPressed" : "ButtonReleased";
    if (FindAnimation(animation))
        PlayAnimation(animation);
    else
        colour = value ? *pressedStateColour : *normalStateColour;
}

void ComponentButtonToggle::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchDown(point, handled);
    SetPressed(true);
    RequestFocus();
    handled = true;
}

void ComponentButtonToggle::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchUp(point, handled);
    handled = true;
    const bool isTap = isPressed && HasFocus();
    SetPressed(false);
    ReleaseFocus();
    if (isTap)
        checked = !checked;
}

void ComponentButtonToggle::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchUpHeldOutside(point, handled);
    handled = true;
    SetPressed(false);
    ReleaseFocus();
}

void ComponentButtonToggle::OnTouchMovedOutside(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchMovedOutside(point, handled);
    handled = true;
    SetPressed(false);
}
}
