#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// A ticker: the components in its child "content" pass by in an endless row. What has left on one side comes in again
// on the other.
class ComponentMarquee : public ComponentVisual
{
public:
    Property<int32_t> marqueeSpacing{this, "marqueeSpacing", 5};              // between two of the row
    Property<Vector2> marqueeScrollSpeed{this, "marqueeScrollSpeed", {5, 0}}; // in a second
    Property<bool> autoLayoutOnLoad{this, "autoLayoutOnLoad", false};         // and after each reset
    Property<bool> performAutoLayout{this, "performAutoLayout", false};       // set it to build the row
    Property<bool> resetMarqueeContent{this, "resetMarqueeContent", false};   // set it to start over
    Property<bool> resetMarqueeContentOnLoad{this, "resetMarqueeContentOnLoad", false};

    void OnLoaded() override;
    void Update(float seconds) override;

private:
    void ResetContent();
    void BuildRow();
    void WrapRow();

    GameCore::GameCoreEntityWeakPtr<ComponentVisual> content;
    Vector2 wrappedPosition; // of the content, when it was last looked at
};
}
