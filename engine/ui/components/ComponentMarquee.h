#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A ticker: the components in its child "content" pass by in an endless row, leaving on one side and coming back on the
// other.
class ComponentMarquee : public ComponentVisual
{
public:
    Property<int32_t> marqueeSpacing{this, "marqueeSpacing", 5};              // gap between two components
    Property<Vector2> marqueeScrollSpeed{this, "marqueeScrollSpeed", {5, 0}}; // units per second
    Property<bool> autoLayoutOnLoad{this, "autoLayoutOnLoad", false};   // builds the row on loading and after a reset
    Property<bool> performAutoLayout{this, "performAutoLayout", false}; // set it to build the row
    Property<bool> resetMarqueeContent{this, "resetMarqueeContent", false}; // set it to start from the beginning
    Property<bool> resetMarqueeContentOnLoad{this, "resetMarqueeContentOnLoad", false};

    void OnLoaded() override;
    void Update(float seconds) override;

private:
    void ResetContent();
    void BuildRow();
    void WrapRow();

    GameCore::GameCoreEntityWeakPtr<ComponentVisual> content;
    Vector2 wrappedPosition; // the content's position in the last update
};
}
