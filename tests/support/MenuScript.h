#pragma once

#include "engine/ui/components/ComponentButton.h"
#include "game/screens/base/GameScreenManager.h"
#include "tests/support/GameRun.h"
#include "tests/support/MissingNames.h"

#include <map>

constexpr int FrameOfLoadedProfile = 20;
constexpr int FrameOfOpenMenu = 240;

// What happens in which frame, counted from the open menu
using MenuScript = std::map<int, std::function<void()>>;

inline void Play(const MenuScript& script)
{
    const FailForMissingNames check;
    GameRun().Play(FrameOfOpenMenu + script.rbegin()->first,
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

// The first button of this name that the player sees, whatever page it stands on
inline Tavrel::ComponentButton* FindVisibleButton(Tavrel::ScreenId screen, std::string_view name)
{
    using namespace Tavrel;
    const Component* layout = ScreenFlow::GetInstance().GetLayout(screen);
    for (Component* found = layout ? layout->GetFirstChild() : nullptr; found; found = found->GetNextInTree(layout))
        if (auto* button = GameCore::Cast<ComponentButton>(found);
            button && found->GetName().View() == name && found->IsShown())
            return button;
    return nullptr;
}
