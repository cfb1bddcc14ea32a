/*
 * Turns touches and keys into clicks and shows the pressed look. The touch handlers go through
 * SetStatePressed and SetStateReleased, which ignore repeated calls, play an animation or set a
 * colour, and raise the state events. A touch keeps hold of the button through the focus: sliding
 * off releases the look but not the focus, and lifting the finger clicks if the button is still
 * pressed and focused. A key goes straight to Click without the pressed look. The child "btnText"
 * is adopted as the label and tied to the button's size.
 */
#include "engine/ui/components/ComponentButton.h"

#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputCodes.h"

#include <algorithm>
#include <limits>

namespace Tavrel
{
namespace
{
constexpr const char* PressedAnimation = "ButtonPressed";
constexpr const char* ReleasedAnimation = "ButtonReleased";

const RegisterComponentType<ComponentButton, ComponentWindow> registration("ComponentButton");
}

ComponentButton::ComponentButton()
{
    focusLostEvent.Add(
        [this](Component&)
        {
            if (!HasFocus()) // a finger that presses it only takes the focus of keys away
                SetStateReleased();
        });
}

// Looks

void ComponentButton::SetStatePressed()
{
    // OnTouchMoved calls this again while the finger moves on the button, but the event is raised
    // once per press.
    if (isPressed)
        return;
    StopAnimation(ReleasedAnimation, true);
    if (FindAnimation(PressedAnimation))
        PlayAnimation(PressedAnimation);
    else
        colour = *pressedStateColour;
    isPressed = true;
    statePressedEvent(*this);
}

void ComponentButton::SetStateReleased()
{
    if (!isPressed)
        return;
    isPressed = false;
    StopAnimation(PressedAnimation, true);
    if (!FindAnimation(ReleasedAnimation))
        colour = *normalStateColour;
    else if (IsEnabled())
        PlayAnimation(ReleasedAnimation);
    else
        looksPressed = true;
    Wake();
    stateReleasedEvent(*this);
}

void ComponentButton::Update(float seconds)
{
    ComponentWindow::Update(seconds);
    // A button released while disabled doesn't play the animation; this jumps to its end instead,
    // unless the button has been pressed again since.
    if (std::exchange(looksPressed, false) && !isPressed)
        SeekAnimation(ReleasedAnimation, true, std::numeric_limits<float>::max(), false);
}

void ComponentButton::Click()
{
    // The manager hears of the click before the button's own event, and also when the button is
    // locked.
    UserInterfaceManager::GetInstance().buttonPressed(*this);
    bool handled = false;
    (locked ? pressedLockedEvent : pressedEvent)(*this, handled);
}

// Fingers and keys

void ComponentButton::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentWindow::OnTouchDown(point, handled);
    SetStatePressed();
    RequestFocus();
    handled = true;
}

void ComponentButton::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentWindow::OnTouchUp(point, handled);
    handled = true;
    if (!isPressed)
        return;
    // Read before the state and the focus change below. Click comes last, so its handlers run when
    // the button is already released.
    const bool isClick = HasFocus(); // false if another component has taken it
    SetStateReleased();
    ReleaseFocus();
    if (isClick)
        Click();
}

void ComponentButton::OnTouchUpHeldOutside(Vector2 point, bool& handled)
{
    ComponentWindow::OnTouchUpHeldOutside(point, handled);
    handled = true;
    SetStateReleased();
    ReleaseFocus();
}

void ComponentButton::OnTouchMoved(Vector2 point, bool& handled)
{
    ComponentWindow::OnTouchMoved(point, handled);
    // Without the focus, a finger that went down elsewhere and slides onto the button doesn't
    // press it.
    if (!HasFocus())
        return;
    handled = true;
    SetStatePressed();
}

void ComponentButton::OnTouchMovedOutside(Vector2 point, bool& handled)
{
    ComponentWindow::OnTouchMovedOutside(point, handled);
    handled = true;
    SetStateReleased(); // keeps the focus, so that moving the finger back presses it again
}

// With multiTouchEnabled, it can be pressed while another finger holds something else. It doesn't take the focus then.

void ComponentButton::OnFirstMultiTouchDown(const UITouchInfo& touch)
{
    ComponentWindow::OnFirstMultiTouchDown(touch);
    SetStatePressed();
}

void ComponentButton::OnLastMultiTouchUp(const UITouchInfo& touch)
{
    ComponentWindow::OnLastMultiTouchUp(touch);
    // Must be worked out before SetStateReleased clears isPressed.
    const bool isClick = isPressed && IsPointInside(touch.position);
    SetStateReleased();
    if (isClick)
        Click();
}

void ComponentButton::OnKeyEvent(int key, bool& handled)
{
    ComponentWindow::OnKeyEvent(key, handled);
    if (!HandlesKey(key))
        return;
    handled = true;
    Click();
}

void ComponentButton::ReadKeys()
{
    keys.clear();
    std::string_view names = keyName->View();
    while (!names.empty())
    {
        // For "A;B", end is 1: "A" is looked up and two characters are removed. Then end is npos,
        // so "B" is taken whole and the view becomes empty. Names for which Find returns 0 are
        // left out.
        const size_t end = names.find(';');
        if (const int key = InputCode::Find(names.substr(0, end)))
            keys.insert(key);
        names.remove_prefix(end == names.npos ? names.size() : end + 1);
    }
}

// Label

void ComponentButton::OnLoaded()
{
    ComponentWindow::OnLoaded();
    // OnPropertyChanged ignores changes until the button is loaded, so the keys are first read
    // here.
    ReadKeys();
}

void ComponentButton::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentWindow::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &keyName)
        ReadKeys();
    else if (&property == &localiseText || &property == &stringTable)
        if (Component* text = label.Get())
            text->OnStringTableChanged();
}

void ComponentButton::OnChildAdded(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentWindow::OnChildAdded(child, reason);
    if (child.GetName().EqualsNoCase(std::string_view("btnText")) && child.IsKindOf<ComponentText>())
        AdoptLabel(static_cast<Component&>(child));
}

// The label covers the button and follows its size.
void ComponentButton::AdoptLabel(Component& child)
{
    label = &child;
    for (const char* shared : {"width", "height", "origin", "originFromCenter"})
    {
        UIPropertyMapEntryGeneric* own = child.FindProperty(shared);
        // The alias ties the label's property to the button's own, so later changes of size reach
        // it too. A property that already has an alias keeps it.
        if (own && !own->GetAliasTarget())
            own->SetAliasTarget(FindProperty(shared));
    }
    static_cast<ComponentVisual&>(child).position = Vector3::Zero;
}

AsciiString ComponentButton::GetStringTableName() const
{
    return localiseText ? ComponentText::ResolveStringTable(*this, stringTable) : AsciiString();
}

void ComponentButton::GetReservedAnimationNames(std::vector<AsciiString>& names) const
{
    names.emplace_back(PressedAnimation);
    names.emplace_back(ReleasedAnimation);
}

bool ComponentButton::AcceptsStyleProperty(const AsciiString& name) const
{
    constexpr std::string_view Names[] = {"fontSize", "textColour", "NormalStateColour", "PressedStateColour"};
    if (ComponentWindow::AcceptsStyleProperty(name) ||
        std::any_of(std::begin(Names), std::end(Names), [&](std::string_view own) { return name.EqualsNoCase(own); }))
        return true;
    // Names that the button itself doesn't accept are passed on to the label, if there is one.
    const Component* text = label.Get();
    return text && text->AcceptsStyleProperty(name);
}
}
