#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
class ComponentSwipie;

// A row of dots, one for each page of a swipie: copies of the child "dotTemplate". Tapping next to the highlighted dot
// turns the page.
class ComponentSwipieDotsContainer : public ComponentVisual
{
public:
    Property<Colour> dimmedColour{this, "dimmedColour", Colour::FromBytes(143, 143, 143)};
    Property<Colour> highlightedColour{this, "highlightedColour", ColourWhite};
    Property<float> dimmingRate{this, "dimmingRate", 0.35f};
    Property<float> highlightingRate{this, "highlightingRate", 0.45f};
    // Animations that replace a dot's colours
    Property<AsciiString> dotAnimationHighlighted{this, "dotAnimationHighlighted"};
    Property<AsciiString> dotAnimationNotHighlighted{this, "dotAnimationNotHighlighted"};

    void Update(float seconds) override;
    void PerformLayout() override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;

protected:
    void OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    void UpdateDots(ComponentSwipie& swipie);
    static int FindHighlightedPage(const ComponentSwipie& swipie);

    std::vector<SmartPtr<ComponentVisual>> dots;
    int highlighted = -1;
};
}
