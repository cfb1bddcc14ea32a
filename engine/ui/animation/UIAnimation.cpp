/*
 * Adds a keyframe with its own list of script commands and lengthens the animation if the keyframe
 * lies beyond its present end.
 */
#include "engine/ui/animation/UIAnimation.h"

#include <algorithm>

namespace Tavrel
{
void UIAnimation::AddEventKeyframe(uint32_t time, const std::vector<VelloUI::EventCommand>& commands)
{
    EventKeyframe& keyframe = eventKeyframes.emplace_back();
    keyframe.time = time;
    keyframe.commands = MakeSmart<VelloUI::UICallbackList>();
    keyframe.commands->Add(commands);
    length = std::max(length, time);
}
}
