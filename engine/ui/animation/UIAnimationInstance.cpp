/*
 * Moves one component through an animation. Play sets the start, the delay, the loops and an
 * optional end; Update then advances the time, posts the events passed on the way and lets the
 * tracks write their values into the owner's properties. The time is kept both in seconds and in
 * milliseconds, and SetTime keeps the two in step. Events have to run before the time is set,
 * because they are found by comparing the old time with the new one.
 */
#include "engine/ui/animation/UIAnimationInstance.h"

#include "engine/core/Format.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
UIAnimationInstance::UIAnimationInstance(Component& owner, SmartPtr<const UIAnimation> animation) : owner(owner)
{
    SetAnimation(std::move(animation));
}

void UIAnimationInstance::SetAnimation(SmartPtr<const UIAnimation> newAnimation)
{
    isPlaying = false;
    animation = std::move(newAnimation);
    tracks.clear();
    // Tracks are cloned because each remembers the property it found and its start value, which
    // belong to one component. The keyframes stay shared.
    for (const auto& track : animation->GetTracks())
        tracks.push_back(track->Clone());
}

uint32_t UIAnimationInstance::GetEnd() const
{
    // A limit can only shorten the animation: with a length of 300, a limit of 500 still gives
    // 300.
    return endLimit ? std::min(*endLimit, animation->GetLength()) : animation->GetLength();
}

void UIAnimationInstance::SetTime(float seconds)
{
    time = std::max(seconds, 0.0f);
    milliseconds = SecondsToMilliseconds(time);
}

void UIAnimationInstance::Play(uint32_t delay, std::optional<int> loopCount, float from, std::optional<float> to)
{
    isPlaying = true;
    SetTime(from);
    // Counts the repeats after the first run: 2 means three runs, 0 a single one, and a negative
    // number never ends.
    loopsLeft = loopCount.value_or(animation->loopCount);
    delayLeft = MillisecondsToSeconds(delay);
    endLimit = to ? std::optional(SecondsToMilliseconds(*to)) : std::nullopt;
    // With a delay this does nothing yet, so the component keeps its look until the delay is over.
    ApplyTracks();
    owner.OnAnimationPlays(*this);
}

void UIAnimationInstance::ApplyTracks()
{
    if (delayLeft > 0)
        return;
    for (const auto& track : tracks)
        if (!track->IsEmpty())
            track->Update(owner.GetPropertyMap(), milliseconds, animation->hasGhostFrame);
}

void UIAnimationInstance::Update(float seconds)
{
    if (!isPlaying || seconds == 0) // otherwise an event at the start would run in every frame while time is stopped
        return;
    if (delayLeft > 0)
    {
        // What is left of the step isn't carried over: with a delay of 0.1 and a step of 0.25, the
        // animation still begins at its start time.
        delayLeft = std::max(delayLeft - seconds, 0.0f);
        ApplyTracks(); // shows the first frame once the delay has ended
        return;
    }

    const float newTime = std::max(time + seconds, 0.0f);
    const uint32_t newMilliseconds = SecondsToMilliseconds(newTime);
    RunEvents(newMilliseconds);

    const uint32_t end = GetEnd();
    if (newMilliseconds < end)
        SetTime(newTime);
    else if (loopsLeft == 0)
    {
        // Stops exactly at the end, however far the step went beyond it, so that the tracks show
        // their final values.
        SetTime(MillisecondsToSeconds(end));
        isPlaying = false;
    }
    else if (newMilliseconds == end && end > 0)
        SetTime(MillisecondsToSeconds(end)); // shows the last frame before the next loop
    else
    {
        // Takes away 1 only from a positive count, so a negative one stays endless. The time
        // beyond the end is dropped: at 0.9 of 1 second, a step of 0.2 restarts at 0 and not at
        // 0.1.
        loopsLeft -= loopsLeft > 0;
        SetTime(0);
    }
    ApplyTracks();
}

void UIAnimationInstance::RunEvents(uint32_t until)
{
    // Nothing lies ahead if the time stands still or goes back. Time 0 is exempt, so that events
    // at the very start can run.
    if (milliseconds != 0 && milliseconds >= until)
        return;
    for (const EventKeyframe& keyframe : animation->GetEventKeyframes())
        if ((time == 0 && keyframe.time == 0) || (milliseconds < keyframe.time && keyframe.time <= until))
            UserInterfaceManager::GetInstance().PostAnimationEvent(owner, keyframe.commands);
}

void UIAnimationInstance::Seek(float seconds, bool runEvents)
{
    if (runEvents)
        RunEvents(SecondsToMilliseconds(seconds));
    // Limited by the animation's full length, not by the end passed to Play.
    SetTime(std::min(seconds, MillisecondsToSeconds(animation->GetLength())));
    ApplyTracks();
}

void UIAnimationInstance::Finish()
{
    if (!isPlaying)
        return;
    SetTime(GetEndTime());
    // Cleared before the owner is notified, so that it finds the animation stopped. Events between
    // the current time and the end are skipped.
    isPlaying = false;
    ApplyTracks();
    owner.FinishAnimation(*this);
}

// Lists the tracks first, then the event keyframes with their statements written as calls, such as
// Name(a, b).
AsciiString UIAnimationInstance::DumpToString() const
{
    AsciiString text = Format("UIAnimation({0})\nTrackCount : {1}\nTracks :\n{\n", GetName(), tracks.size());
    for (const auto& track : tracks)
        text.Append("  ").Append(track->GetDebugText()).Append("\n");
    FormatPlaceholders(text, "}\nEventsCount: {0}", animation->GetEventKeyframes().size());
    for (const EventKeyframe& keyframe : animation->GetEventKeyframes())
    {
        FormatPlaceholders(text, "EventKeyframe, time: {0}", keyframe.time);
        if (keyframe.commands->IsEmpty())
        {
            text.Append(" No Commands\n");
            continue;
        }
        text.Append("\n{\n");
        for (const VelloUI::EventCommand& command : keyframe.commands->GetStatements())
        {
            text.Append("    ").Append(command.name.Get()).Append("(");
            for (size_t i = 0; i < command.parameters.size(); ++i)
                text.Append(i ? ", " : "").Append(command.parameters[i].Get());
            text.Append(")\n");
        }
        text.Append("}\n");
    }
    return text;
}
}
