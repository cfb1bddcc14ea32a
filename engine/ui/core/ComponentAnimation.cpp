/*
 * Keeps a component's named animations and runs them. Their state sits in playback, which
 * AddAnimation creates for the first animation, so lookups have to allow for a null one.
 * OnAnimationPlays puts an instance in the running list, AdvanceAnimations updates the listed
 * ones, and FinishAnimation takes out an ended one, tells those waiting for it and starts its
 * follower. Requests to play, stop, seek or query can also go down through the children.
 */
#include "engine/core/Format.h"
#include "engine/ui/core/ComponentPlayback.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
const AsciiString& Component::GetFinishedAnimationName() const
{
    return playback ? playback->finishedName : AsciiString::Empty();
}

UIAnimationInstance* Component::FindAnimation(const AsciiString& name) const
{
    if (!playback)
        return nullptr;
    for (const auto& animation : playback->animations)
        if (animation->GetName().EqualsNoCase(name))
            return animation.get();
    return nullptr;
}

// Names are compared without case, so adding "Open" after "open" gives the existing instance a new
// animation. The instance keeps its address, which the raw pointers in the running and waiting
// lists rely on.
UIAnimationInstance& Component::AddAnimation(SmartPtr<const UIAnimation> animation)
{
    if (UIAnimationInstance* known = FindAnimation(animation->name.Get()))
    {
        known->SetAnimation(std::move(animation));
        return *known;
    }
    if (!playback)
        playback = std::make_unique<Playback>();
    return *playback->animations.emplace_back(std::make_unique<UIAnimationInstance>(*this, std::move(animation)));
}

void Component::CopyAnimationsFrom(const Component& source)
{
    if (source.playback)
        for (const auto& animation : source.playback->animations)
            AddAnimation(&animation->GetAnimation());
}

// Returns the seconds until the last animation started here ends: an end time of 2 with a delay of
// 500 ms gives 2.5. A disabled component returns 0 and doesn't pass the request on, so its whole
// subtree stays still.
float Component::PlayAnimation(const AnimationRequest& request)
{
    if (!IsEnabled())
        return 0;
    float longest = 0;
    if (UIAnimationInstance* animation = FindAnimation(request.name))
    {
        // Children get the same request, so the callback is stored once for each component that
        // has the animation, and can run that many times.
        if (request.onFinished)
            playback->waiting.push_back({animation, request.onFinished});
        animation->Play(request.delayMilliseconds, request.loopCount);
        longest = animation->GetEndTime() + float(request.delayMilliseconds) * 0.001f;
    }
    if (request.withChildren)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            longest = std::max(longest, child->PlayAnimation(request));
    return longest;
}

void Component::OnAnimationPlays(UIAnimationInstance& animation)
{
    // Erasing first keeps one entry per instance, and a restarted animation moves to the end. The
    // instance must belong to this component, as playback isn't checked.
    std::erase(playback->running, &animation);
    playback->running.push_back(&animation);
    Wake();
    OnAnimationStarted(animation);
}

void Component::AdvanceAnimations(float seconds)
{
    const std::vector<UIAnimationInstance*> running = playback->running; // animations can start and stop others
    for (UIAnimationInstance* animation : running)
        animation->Update(seconds);
    // A second pass, so that every animation has moved on by the same time before any callback
    // runs. Stopped ones leave the running list here.
    for (UIAnimationInstance* animation : running)
        if (animation->IsFinished())
            FinishAnimation(*animation);
        else if (!animation->IsPlaying())
            std::erase(playback->running, animation);
}

void Component::FinishAnimation(UIAnimationInstance& animation)
{
    // An earlier callback in the same pass may already have finished this one; then nobody is told
    // twice.
    if (std::erase(playback->running, &animation) == 0)
        return;

    const AsciiString name = animation.GetName();
    UserInterfaceManager::GetInstance().PostAnimationFinished(*this, name);
    OnAnimationFinished(animation);

    const auto isItsOwn = [&animation](const Playback::Waiting& waiting) { return waiting.animation == &animation; };
    // The entries leave the waiting list before any is called. A callback can therefore play the
    // same animation again with a new callback, which then waits for the next finish.
    std::vector<Playback::Waiting> told;
    std::ranges::copy_if(playback->waiting, std::back_inserter(told), isItsOwn);
    std::erase_if(playback->waiting, isItsOwn);
    for (const Playback::Waiting& waiting : told)
        waiting.onFinished(name);

    // The follower plays on this component alone, without delay, and not at all if the component
    // has been disabled by now.
    if (const AsciiString& next = animation.GetAnimation().nextAnimation.Get(); !next.IsEmpty())
        PlayAnimation({next, false, 0, {}, {}});
}

// GetFinishedAnimationName returns the name only while the event's handlers run, and is empty
// again afterwards.
void Component::AnnounceFinishedAnimation(const AsciiString& name)
{
    playback->finishedName = name;
    animationFinishedEvent(*this, name);
    playback->finishedName.Clear();
}

void Component::StopAnimation(const AsciiString& name, bool withChildren)
{
    if (UIAnimationInstance* animation = FindAnimation(name))
        animation->Stop();
    if (withChildren)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->StopAnimation(name, true);
}

void Component::StopAllAnimations(bool withChildren)
{
    if (playback)
        for (UIAnimationInstance* animation : playback->running)
            animation->Stop();
    if (withChildren)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->StopAllAnimations(true);
}

bool Component::IsAnimationPlaying(const AsciiString& name, bool withChildren) const
{
    // An empty name matches any animation. A stopped one can stay listed until the next
    // AdvanceAnimations, hence the IsPlaying test.
    if (playback)
        for (const UIAnimationInstance* animation : playback->running)
            if (animation->IsPlaying() && (name.IsEmpty() || animation->GetName().EqualsNoCase(name)))
                return true;
    if (withChildren)
        for (const Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            if (child->IsAnimationPlaying(name, true))
                return true;
    return false;
}

bool Component::HasAnimation(const AsciiString& name, bool withChildren) const
{
    bool isFound = FindAnimation(name) != nullptr;
    for (const Component* child = GetFirstChild(); child && withChildren && !isFound; child = child->GetNextSibling())
        isFound = child->HasAnimation(name, true);
    return isFound;
}

void Component::SeekAnimation(const AsciiString& name, bool withChildren, float seconds, bool runEvents)
{
    if (!IsEnabled())
        return;
    if (UIAnimationInstance* animation = FindAnimation(name))
        animation->Seek(seconds, runEvents);
    if (withChildren)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->SeekAnimation(name, true, seconds, runEvents);
}

AsciiString Component::DescribeAnimations(const AsciiString& name) const
{
    if (!name.IsEmpty())
    {
        const UIAnimationInstance* animation = FindAnimation(name);
        return Format("Animation \"{0}\"\n{1}", name, animation ? animation->DumpToString() : "Not found.");
    }
    AsciiString text = "Animation List\n";
    for (size_t i = 0; playback && i < playback->animations.size(); ++i)
    {
        const UIAnimationInstance* animation = playback->animations[i].get();
        text.Append(animation->IsPlaying() ? "  <running> " : "            ").Append(animation->GetName()).Append("\n");
    }
    return text;
}
}
