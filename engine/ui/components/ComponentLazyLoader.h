#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
struct ScreenEntry;

// Shows the content of another screen's file, which is loaded only while this component is visible.
class ComponentLazyLoader : public ComponentVisual
{
public:
    Property<AsciiString> screenName{this, "screenName"};
    Property<AsciiString> transitionInAnimation{this, "transitionInAnimation", "loadedTransitionIn"};
    Property<AsciiString> transitionOutAnimation{this, "transitionOutAnimation", "unloadTransitionOut"};

    ComponentEvent<> loadingStarted{this, "OnLoadingStarted"};
    ComponentEvent<> loadingFailed{this, "OnLoadingFailed"};
    ComponentEvent<> loadingFinished{this, "OnLoadingFinished"};

    // Once the content is loaded, fires the trigger at this path on behalf of the invoker, if there is one.
    void SetContent(const AsciiString& screen, Component* invoker, const AsciiString& triggerPath);

    void Update(float seconds) override;

private:
    enum class State
    {
        Empty,
        Loading,
        TransitionIn,
        Shown,
        TransitionOut,
        Clearing
    };

    bool IsWithin(const AsciiString& screen) const;
    void BeginLoading();
    void CheckLoading();
    void TakeContent(const ScreenEntry& entry);
    void BeginTransition(State newState, const AsciiString& animation);
    void ClearContent();
    void Fail();
    void FireLoadedTrigger();

    State state = State::Empty;
    float secondsLeft = 0; // remaining time of the transition
    AsciiString loadedName;
    GameCore::GameCoreEntityWeakPtr<Component> triggerInvoker;
    AsciiString loadedTrigger;
};
}
