#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// The part of a pane that scrolls; it holds all the content.
class ComponentScrollableSpace : public ComponentVisual
{
public:
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};

// Base of components that scroll their content. Derived classes do the actual scrolling.
class ComponentGenericScrollingPane : public ComponentVisual
{
public:
    ComponentEvent<> scrollStartedEvent{this, "OnScrollStartedEvent"};
    ComponentEvent<> scrollStoppedEvent{this, "OnScrollStoppedEvent"};

    Vector2 GetScrollPosition(); // top left corner of the content, relative to the pane
    void SetScrollPosition(Vector2 scrollPosition);
    Rectangle GetVisibleContent(); // in the content's coordinates; empty if nothing is visible
    virtual bool IsDragging() const { return false; }
    virtual bool TurnWheel(Vector2 /*notches*/) { return false; } // false if it can't be scrolled in this direction

    void OnCreated() override;
    void OnLoaded() override;

protected:
    ComponentScrollableSpace& GetScrollableSpace(); // creates it if necessary
    uint32_t GetMoveCount() const { return moveCount; }
    bool IsNestedPaneDragging() const; // a pane inside this one is being dragged

private:
    friend class ComponentScrollableSpace;

    SmartPtr<ComponentScrollableSpace> space;
    uint32_t moveCount = 0; // how often the content has moved
};
}
