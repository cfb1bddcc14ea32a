#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// What a pane scrolls: all its content lies below it.
class ComponentScrollableSpace : public ComponentVisual
{
};

// Base of components that scroll their content. It moves nothing by itself.
class ComponentGenericScrollingPane : public ComponentVisual
{
public:
    ComponentEvent<> scrollStartedEvent{this, "OnScrollStartedEvent"};
    ComponentEvent<> scrollStoppedEvent{this, "OnScrollStoppedEvent"};

    Vector2 GetScrollPosition(); // of the content's corner from the pane's
    void SetScrollPosition(Vector2 scrollPosition);
    virtual bool IsDragging() const { return false; }

    void OnLoaded() override;

protected:
    ComponentScrollableSpace& GetScrollableSpace(); // makes it when there is none yet

private:
    SmartPtr<ComponentScrollableSpace> space;
};
}
