#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// What a pane scrolls: all its content lies below it.
class ComponentScrollableSpace : public ComponentVisual
{
public:
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
};

// Base of components that scroll their content. It moves nothing by itself.
class ComponentGenericScrollingPane : public ComponentVisual
{
public:
    ComponentEvent<> scrollStartedEvent{this, "OnScrollStartedEvent"};
    ComponentEvent<> scrollStoppedEvent{this, "OnScrollStoppedEvent"};

    Vector2 GetScrollPosition(); // of the content's corner from the pane's
    void SetScrollPosition(Vector2 scrollPosition);
    Rectangle GetVisibleContent(); // what can be seen of it, in its own coordinates; empty if nothing can
    virtual bool IsDragging() const { return false; }

    void OnCreated() override;
    void OnLoaded() override;

protected:
    ComponentScrollableSpace& GetScrollableSpace(); // makes it when there is none yet
    uint32_t GetMoveCount() const { return moveCount; }
    bool IsNestedPaneDragging() const; // a pane in this one has the finger, and moves its content

private:
    friend class ComponentScrollableSpace;

    SmartPtr<ComponentScrollableSpace> space;
    uint32_t moveCount = 0; // how often the content has changed its place
};
}
