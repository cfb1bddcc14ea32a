#pragma once

#include "engine/ui/components/ComponentWindow.h"

namespace Tavrel
{
// An item of a list that a tap opens and closes: a frame with the child "Header", which always shows, and the child
// "Content", which shows while the item isn't closed. Its height changes with a movement.
class ComponentExpandingItem : public ComponentWindow
{
public:
    Property<float> contractedHeight{this, "contractedHeight", 100};
    Property<float> expandedHeight{this, "expandedHeight", 200};
    Property<float> expandDelay{this, "expandDelay", 0}; // times in milliseconds
    Property<float> expandTime{this, "expandTime", 300};
    Property<float> contractTime{this, "contractTime", -1};             // negative: like expandTime
    Property<bool> isExpanded{this, "isExpanded", false};               // quite open; set it to have that at once
    Property<bool> isExpandedDesired{this, "isExpandedDesired", false}; // set it to open or close it
    Property<bool> canExpand{this, "canExpand", true};                  // false: it takes no touches
    Property<bool> touchTogglesExpand{this, "touchTogglesExpand", true};
    Property<bool> autoExpandOnDpadFocus{this, "autoExpandOnDpadFocus", true}; // opens when the focus gets there

    ComponentEvent<> expandedEvent{this, "OnExpanded"};
    ComponentEvent<> contractedEvent{this, "OnContracted"};
    ComponentEvent<> expandingStartedEvent{this, "OnExpandingStarted"};
    ComponentEvent<> contractingStartedEvent{this, "OnContractingStarted"};
    ComponentEvent<> clickedEvent{this, "OnClicked"};
    ComponentEvent<> clickedExpandEvent{this, "OnClickedExpand"};
    ComponentEvent<> clickedContractEvent{this, "OnClickedContract"};

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;

private:
    enum class State
    {
        Contracted,
        Expanded,
        Contracting,
        Expanding
    };

    bool IsMoving() const { return state == State::Contracting || state == State::Expanding; }
    void Request(bool isOpen);
    void SetState(State newState);
    float GetMovedPart() const; // of its way; 1 when it rests
    void ShowState();

    State state = State::Contracted;
    float elapsed = 0; // since it began to move, in milliseconds
    bool isTellingState = false;
};
}
