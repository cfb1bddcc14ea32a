#include "engine/core/Format.h"
#include "engine/ui/animation/UIAnimationInstance.h"
#include "engine/ui/core/Component.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
UIAnimationInstance* Component::FindAnimation(const AsciiString& name) const
{
    for (const auto& animation : animations)
        if (animation->GetName().EqualsNoCase(name))
            return animation.get();
    return nullptr;
}

UIAnimationInstance& Component::AddAnimation(SmartPtr<const UIAnimation> animation)
{
    if (UIAnimationInstance* known = FindAnimation(animation->name.Get()))
    {
        known->SetAnimation(std::move(animation));
        return *known;
    }
    animations.push_back(std::make_unique<UIAnimationInstance>(*this, std::move(animation)));
    return *animations.back();
}

void Component::CopyAnimationsFrom(const Component& source)
{
    for (const auto& animation : source.animations)
        AddAnimation(&animation->GetAnimation());
}

float Component::PlayAnimation(const AnimationRequest& request)
{
    if (!IsEnabled())
        return 0;
    float longest = 0;
    if (UIAnimationInstance* animation = FindAnimation(request.name))
    {
        if (request.onFinished)
            animationListeners.push_back({animation, request.onFinished});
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
    std::erase(runningAnimations, &animation);
    runningAnimations.push_back(&animation);
    Wake();
    OnAnimationStarted(animation);
}

void Component::AdvanceAnimations(float seconds)
{
    const std::vector<UIAnimationInstance*> running = runningAnimations; // they may start and stop each other
    for (UIAnimationInstance* animation : running)
        animation->Update(seconds);
    for (UIAnimationInstance* animation : running)
        if (animation->IsFinished())
            FinishAnimation(*animation);
        else if (!animation->IsPlaying())
            std::erase(runningAnimations, animation);
}

void Component::FinishAnimation(UIAnimationInstance& animation)
{
    const auto running = std::find(runningAnimations.begin(), runningAnimations.end(), &animation);
    if (running == runningAnimations.end())
        return;
    runningAnimations.erase(running);

    const AsciiString name = animation.GetName();
    UserInterfaceManager::GetInstance().PostAnimationFinished(*this, name);
    OnAnimationFinished(animation);

    std::vector<PlayedAnimation> waiting;
    for (const PlayedAnimation& played : animationListeners)
        if (played.animation == &animation)
            waiting.push_back(played);
    std::erase_if(animationListeners, [&](const PlayedAnimation& played) { return played.animation == &animation; });
    for (const PlayedAnimation& played : waiting)
        played.onFinished(name);

    if (const AsciiString& next = animation.GetAnimation().nextAnimation.Get(); !next.IsEmpty())
        PlayAnimation({next, false, 0, {}, {}});
}

void Component::AnnounceFinishedAnimation(const AsciiString& name)
{
    finishedAnimationName = name;
    animationFinishedEvent(*this, name);
    finishedAnimationName.Clear();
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
    for (UIAnimationInstance* animation : runningAnimations)
        animation->Stop();
    if (withChildren)
        for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
            child->StopAllAnimations(true);
}

bool Component::IsAnimationPlaying(const AsciiString& name, bool withChildren) const
{
    for (const UIAnimationInstance* animation : runningAnimations)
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
    for (const auto& animation : animations)
        text.Append(animation->IsPlaying() ? "  <running> " : "            ").Append(animation->GetName()).Append("\n");
    return text;
}
}
