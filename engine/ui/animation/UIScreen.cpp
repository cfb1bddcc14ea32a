/*
 * Ties a named screen to the object that holds its code, in whichever order the two come into
 * being. The constructor subscribes to the manager's add and remove events and then looks for a
 * screen that is already there. SetScreen makes and undoes the link for both sides and hands over
 * the callbacks, which this object owns.
 */
#include "engine/ui/animation/UIScreen.h"

#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel::VelloUI
{
UIScreen::UIScreen(const AsciiString& screenName) : name(screenName)
{
    if (name.IsEmpty())
        return;
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    manager.screenAdded.Add({this, &UIScreen::OnScreenAdded});
    manager.screenRemoved.Add({this, &UIScreen::OnScreenRemoved});
    if (ComponentScreen* present = manager.FindScreen(name))
        SetScreen(present);
}

UIScreen::~UIScreen()
{
    // Comes first because the screen was given raw pointers to callbacks that are destroyed
    // together with this object.
    SetScreen(nullptr);
    if (name.IsEmpty() || !UserInterfaceManager::Exists())
        return;
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    manager.screenAdded.Remove({this, &UIScreen::OnScreenAdded});
    manager.screenRemoved.Remove({this, &UIScreen::OnScreenRemoved});
}

bool UIScreen::IsScreenEnabled() const { return screen && screen->IsEnabled(); }

void UIScreen::SetScreen(ComponentScreen* newScreen)
{
    if (screen)
    {
        for (const auto& callback : callbacks)
            screen->RemoveScreenCallback(callback.get());
        screen->SetUIScreen(nullptr);
    }
    screen = newScreen;
    if (screen)
    {
        screen->SetUIScreen(this);
        screen->Wake();
        for (const auto& callback : callbacks)
            screen->AddScreenCallback(callback.get());
    }
}

void UIScreen::OnScreenAdded(ComponentScreen& added)
{
    // While one screen is attached, another of the same name is ignored.
    if (screen || !added.GetName().EqualsNoCase(name))
        return;
    SetScreen(&added);
    OnScreenAttached();
}

void UIScreen::OnScreenRemoved(ComponentScreen& removed)
{
    if (screen != &removed)
        return;
    SetScreen(nullptr);
    OnScreenDetached();
}

void UIScreen::AddCallback(std::unique_ptr<UICallback> callback)
{
    if (screen)
        screen->AddScreenCallback(callback.get());
    callbacks.push_back(std::move(callback));
}
}
