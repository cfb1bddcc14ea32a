#pragma once

#include "engine/ui/components/ComponentWindow.h"

namespace Tavrel
{
// A list item that opens and closes with a tap. The child "Header" always shows, the child "Content" only while the
// item is open. Its height changes gradually.
class ComponentExpandingItem : public ComponentWindow
{
public:
    Property<float> contractedHeight{this, "contractedHeight", 100};
    Property<float> expandedHeight{this, "expandedHeight", 200};
    Property<float> expandDelay{this, "expandDelay", 0}; // in milliseconds, like the times below
    Property<float> expandTime{this, "expandTime", 300};
    Property<float> contractTime{this, "contractTime", -1};             // negative: same as expandTime
    Property<bool> isExpanded{this, "isExpanded", false};               // fully open; set it to skip the animation
    Property<bool> isExpandedDesired{this, "isExpandedDesired", false}; // set it to open or close the item
    Property<bool> canExpand{this, "canExpand", true};                  // false: ignores touches
    Property<bool> touchTogglesExpand{this, "touchTogglesExpand", true};
    Property<bool> autoExpandOnDpadFocus{this, "autoExpandOnDpadFocus", true}; // opens when it gets the focus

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
    float GetMovedPart() const; // progress of opening or closing; 1: finished
    void ShowState();

    State state = State::Contracted;
    float elapsed = 0; // milliseconds since it started to open or close
    bool isTellingState = false;
};
}
