/*
 * Drives a screen from loading to closing. Activation and RequestState only note the wanted state;
 * Update applies it while the screen is shown, calls the exit and enter hooks, and then lets time
 * pass. ProcessEvents sorts the layout's events into OnBack and OnEvent, and drops most triggers
 * while they are locked. Close sets that lock, and entering Running lifts it. The animation speed
 * is shared by all screens, while each remembers for itself whether it asked for fast mode.
 */
#include "game/screens/base/ScreenBase.h"

#include "engine/core/Log.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/base/ScreenStatistics.h"
#include "game/screens/base/ScreenTable.h"

namespace Tavrel
{
namespace
{
float uiSpeedFactor = 1;
}

ScreenBase::ScreenBase(ScreenId id) : id(id) {}

ScreenBase::~ScreenBase()
{
    // Only what Load has loaded is given back.
    if (isLoaded)
        flow.Unload(id);
}

void ScreenBase::Load()
{
    if (!isLoaded)
        flow.Load(id);
    isLoaded = true;
}

void ScreenBase::SetShown(bool value)
{
    if (value != isShown)
        flow.Show(id, value);
    isShown = value;
}

void ScreenBase::SetActive(bool value)
{
    if (value == isActive)
        return;
    isActive = value;
    if (isActive)
    {
        // A screen that is kept starts over here each time. OnEnterOpening isn't called yet: that
        // happens in the next Update that finds the screen shown.
        stateTime = 0;
        state = State::None;
        requested = State::Opening;
    }
    else
        ExitState();
    OnActiveChanged(isActive);
}

void ScreenBase::EnterAgain(std::any newRequest)
{
    SetRequest(std::move(newRequest));
    // A screen that isn't running yet only stores the request, and finds it when it gets there.
    if (state == State::Running)
        RequestState(State::Running);
}

void ScreenBase::LogWrongRequest() const
{
    LogOnce("{0} was opened with a request that is for another screen", id.GetLayoutName());
}

void ScreenBase::Update(float seconds)
{
    constexpr int MaxChanges = 4; // per frame: a screen may request the next state while it enters one
    // A fresh screen usually takes two passes, Opening and then Running, within one frame. The
    // limit stops screens that keep requesting states from hanging the game.
    for (int changes = 0; isShown && requested != State::None && changes < MaxChanges; ++changes)
        ApplyPendingState();
    // If a request is left over after the limit, no time passes for the screen until a later frame
    // has applied it.
    if (!isShown || requested != State::None)
        return;
    stateTime += seconds;
    if (state == State::Opening)
        OnUpdateOpening(seconds, stateTime);
    else if (state == State::Running)
        OnUpdateRunning(seconds, stateTime);
}

void ScreenBase::ApplyPendingState()
{
    ExitState();
    state = requested;
    // Cleared before the enter hook runs, so that a state requested in there survives for the next
    // pass.
    requested = State::None;
    stateTime = 0;
    if (state == State::Opening)
        OnEnterOpening();
    else if (state == State::Running)
        OnEnterRunning();
}

void ScreenBase::ExitState()
{
    if (state == State::Opening)
        OnExitOpening();
    else if (state == State::Running)
        OnExitRunning();
    state = State::None;
}

void ScreenBase::ProcessEvents()
{
    if (!isShown)
        return;
    for (const ScreenEvent& event : flow.GetEvents(id))
    {
        const bool isPress =
            event.kind == ScreenEvent::Kind::Trigger && event.name.View().find("_pressed") != std::string_view::npos;
        if (isPress && CanvasManager::GetInstance().IsWaitingForScreen())
            continue; // otherwise a second quick tap would open another screen below or above
        CountPress(id, event);
        // Events that aren't triggers get through even when triggers are locked, and so does
        // close_pressed. The end of a transition is WatchTransition's business and isn't passed
        // on.
        if (event.kind != ScreenEvent::Kind::Trigger)
            OnEvent(event);
        else if (event.name == "close_pressed")
            OnBack();
        else if (event.name != "transition_finished" && !areTriggersLocked)
            OnEvent(event);
    }
}

void ScreenBase::WatchTransition()
{
    // Once seen, the end stays noted until StartTransition clears it.
    for (const ScreenEvent& event : flow.GetEvents(id))
        isTransitionDone |= event.Is("transition_finished");
}

void ScreenBase::StartTransition(bool isIn, const AsciiString& otherLayout)
{
    isTransitionDone = false;
    flow.PlayTransition(id, isIn, otherLayout);
}

void ScreenBase::Close()
{
    CanvasManager::GetInstance().Close(id);
    LockTriggers();
}

void ScreenBase::OnBack()
{
    if (GetScreenKind(id) == ScreenKind::Canvas)
        return; // the bar on top leads back instead
    if (GameSoundManager* sound = GameSoundManager::GetInstance())
        sound->PlaySound("uiBack");
    Close();
}

bool ScreenBase::LockTriggers() { return !std::exchange(areTriggersLocked, true); }

void ScreenBase::OnEnterRunning()
{
    // An override that doesn't call this version leaves the triggers locked after a Close, and the
    // screen would open without reacting to its buttons.
    areTriggersLocked = false;
    focusTarget.reset();
    focusDelay = 1;
    flow.FireReset(id);
}

float ScreenBase::GetUiSpeedFactor() { return uiSpeedFactor; }

void ScreenBase::SetFastMode(bool isItFast)
{
    if (isItFast == isFast)
        return;
    isFast = isItFast;
    uiSpeedFactor = isFast ? 10.0f : 1.0f;
    if (Component* root = UserInterfaceManager::GetInstance().GetRoot())
        root->SetAnimationSpeed(uiSpeedFactor);
    // The bars undo the root's speed: 10 times 0.1 is 1 again.
    for (const ScreenId bar : {BarMessage, BarMain})
        if (Component* shown = flow.GetLayout(bar))
            shown->SetAnimationSpeed(1 / uiSpeedFactor); // at their own pace: nobody hurries them
}

void ScreenBase::SetFocusTarget(const Element& element, int frames)
{
    focusTarget = element;
    focusDelay = frames;
}

void ScreenBase::UpdateFocus()
{
    // With a delay of 1, the first call only counts down and the second sets the focus. The
    // returns below keep the target, so it's tried again on later calls.
    if (!focusTarget || focusDelay-- > 0)
        return;
    if (GetScreenKind(id) == ScreenKind::Canvas && CanvasManager::GetInstance().HasOpen(ScreenKind::Popup))
        return; // the popup has the focus
    if (UserInterfaceManager::GetInstance().GetPointerId() != 0)
        return; // a finger that is still down from before would press the button
    focusTarget->Change(
        [](Component& found)
        {
            found.RequestFocus();
            if (auto* visual = GameCore::Cast<ComponentVisual>(&found)) // for keys and controllers
                UserInterfaceManager::GetInstance().GetDpadFocus().Request(*visual, false);
        });
    // The focus is given once; after that the player can move it freely.
    focusTarget.reset();
}

bool ScreenBase::IsSteeredByController()
{
    return UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent() != nullptr;
}
}
