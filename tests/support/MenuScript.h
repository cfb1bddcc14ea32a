#pragma once

#include "engine/platform/ios/TavrelAppDelegate.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/screens/base/GameScreenManager.h"
#include "tests/support/GameRun.h"
#include "tests/support/MissingNames.h"

#include <map>

constexpr int FrameOfLoadedProfile = 20;
constexpr int FrameOfOpenMenu = 240;

// Actions by frame, counted from the moment when the menu is open
using MenuScript = std::map<int, std::function<void()>>;

inline void Play(const MenuScript& script, GameRun&& run = {})
{
    const FailForMissingNames check;
    run.Play(FrameOfOpenMenu + script.rbegin()->first,
             [&script](int frame)
             {
                 if (const auto step = script.find(frame - FrameOfOpenMenu); step != script.end())
                     step->second();
             });
}

inline void Press(Tavrel::ScreenId screen, const char* button)
{
    using namespace Tavrel;
    auto* found = GameCore::Cast<ComponentButton>(ScreenFlow::GetInstance().FindElement(screen, button));
    ASSERT_TRUE(found) << button;
    found->Click();
}

// Sends a layout's event, even if no button can at this moment
inline void SendEvent(Tavrel::ScreenId screen, const char* event, const char* userData = "")
{
    Tavrel::ScreenFlow& flow = Tavrel::ScreenFlow::GetInstance();
    flow.PostEvent(
        {.layout = flow.GetLayout(screen), .name = event, .userData = userData, .inheritedUserData = userData});
}

// Touches the middle of an element, or a point some pixels next to it
inline void Touch(App::TouchPhase phase, const Tavrel::ComponentVisual& element, float right = 0)
{
    using namespace Tavrel;
    const Rectangle place = element.GetScreenRect();
    const Vector2 point = place.Position() + place.Size() / 2 + Vector2{right, 0};
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    TavrelAppDelegate::sharedInstance()->Touched(phase, {.id = 3, .x = point.x / size.x, .y = point.y / size.y});
}

inline void Touch(App::TouchPhase phase, Tavrel::ScreenId screen, const char* element, float right = 0)
{
    using namespace Tavrel;
    const auto* found = GameCore::Cast<ComponentVisual>(ScreenFlow::GetInstance().FindElement(screen, element));
    ASSERT_TRUE(found && found->IsShown()) << element;
    Touch(phase, *found, right);
}

inline void Tap(Tavrel::ScreenId screen, const char* element)
{
    Touch(App::TouchPhase::Began, screen, element);
    Touch(App::TouchPhase::Ended, screen, element);
}

// The first visible button with this name that takes touches, on any page
inline Tavrel::ComponentButton* FindVisibleButton(Tavrel::ScreenId screen, std::string_view name)
{
    using namespace Tavrel;
    const Component* layout = ScreenFlow::GetInstance().GetLayout(screen);
    for (Component* found = layout ? layout->GetFirstChild() : nullptr; found; found = found->GetNextInTree(layout))
        if (auto* button = GameCore::Cast<ComponentButton>(found);
            button && found->GetName().View() == name && found->IsShown() && found->IsInputEnabled())
            return button;
    return nullptr;
}

// Taps through the reward pages, if they are open.
inline void TakeRewards()
{
    for (const char* name : {"tap", "ok"})
        if (Tavrel::ComponentButton* button = FindVisibleButton(Tavrel::PopupReward, name))
            button->Click();
}

// Does so for a while
inline void TakeRewards(MenuScript& script, int firstFrame, int lastFrame)
{
    constexpr int Pause = 25;
    for (int frame = firstFrame; frame < lastFrame; frame += Pause)
        script[frame] = [] { TakeRewards(); };
}
