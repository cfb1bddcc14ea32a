/*
 * Keeps one dot for each page of the parent swipie, marks the dot of the highlighted page and
 * turns touches beside the current dot into page turns. Update matches the dots to the pages
 * first, then finds the highlighted page, then colours or animates the dots. A dot's index in the
 * list is its page number, so a page that isn't counted keeps a disabled dot, which layout leaves
 * out. Touches don't scroll directly: they set the swipie's targetPage.
 */
#include "engine/ui/components/ComponentSwipieDotsContainer.h"

#include "engine/core/Format.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/DpadFocusManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSwipieDotsContainer, ComponentVisual> registration("ComponentSwipieDotsContainer",
                                                                                        {.isDrawn = TakesPart::No});

ComponentVisual* MakeDotTemplate(ComponentSwipieDotsContainer& container)
{
    constexpr float SmallestDot = 15;
    constexpr float Margin = 5;

    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    auto* dot =
        GameCore::Cast<ComponentVisual>(manager.CreateComponentOfType(&container, "ComponentVisual", "dotTemplate"));
    if (!dot)
        return nullptr;
    // Dots are square and as high as the container, but at least 15: a height of 10 gives 15, a
    // height of 24 gives 24.
    dot->width = dot->height = std::max(*container.height, SmallestDot);
    dot->SetLayoutMargins(Margin, Margin, Margin, Margin);
    dot->GetPropertyMap().SaveLoadedValues();
    if (auto* quad = GameCore::Cast<ComponentQuad>(manager.CreateComponentOfType(dot, "ComponentQuad", "dotIconQuad")))
    {
        quad->dock = "Fill";
        quad->dock.SaveLoadedValue();
    }
    return dot;
}
}

void ComponentSwipieDotsContainer::UpdateDots(ComponentSwipie& swipie)
{
    const auto count = size_t(swipie.GetPageCount());
    // Dots are added or removed only when the number of pages differs. The loop at the end runs on
    // every call, because a page can start or stop being counted while that number stays the same.
    if (dots.size() != count)
    {
        auto* model = GameCore::Cast<ComponentVisual>(FindChild("dotTemplate"));
        if (!model)
            model = MakeDotTemplate(*this);
        if (!model)
            return;
        model->SetEnabled(false);
        model->enabled.SaveLoadedValue();
        while (dots.size() > count)
        {
            // The dot leaves the list before it is removed, as OnChildRemoved clears the whole
            // list if it still finds the child there. The smart pointer keeps the dot alive until
            // then.
            const SmartPtr<ComponentVisual> dot = dots.back();
            dots.pop_back();
            UserInterfaceManager::GetInstance().RemoveComponent(dot.Get());
        }
        while (dots.size() < count)
        {
            // With 3 dots and 5 pages this adds dot_3 and dot_4. If one can't be made, the counts
            // still differ and the next update tries again.
            auto* dot = static_cast<ComponentVisual*>(GetOrCreateChild(
                Format("dot_{0}", dots.size()), ComponentTypeDescriptor::Of<ComponentVisual>(), model));
            if (!dot)
                return;
            dot->Load(true);
            dots.emplace_back(dot);
        }
        InvalidateLayout();
    }
    for (size_t i = 0; i < dots.size(); ++i)
        if (const ComponentSwipiePage* page = swipie.GetPage(int(i)))
            dots[i]->SetEnabled(page->IsCountedPage());
}

void ComponentSwipieDotsContainer::OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason)
{
    ComponentVisual::OnChildRemoved(child, reason);
    if (std::any_of(dots.begin(), dots.end(), [&child](const auto& dot) { return dot.Get() == &child; }))
        dots.clear(); // the next update finds the remaining ones by name
}

// The page with the controller's focus has priority over the current one.
int ComponentSwipieDotsContainer::FindHighlightedPage(const ComponentSwipie& swipie)
{
    const Component* focused = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
    // Walks up from the focused component, so focus on a button deep inside page 4 gives 4. The
    // owner check passes over pages of another swipie nested in this one.
    for (; focused && focused != &swipie; focused = focused->GetUIParent())
        if (const auto* page = GameCore::Cast<ComponentSwipiePage>(focused); page && page->GetOwnerSwipie() == &swipie)
            return page->dataSourceIndex;
    return swipie.currentPage;
}

void ComponentSwipieDotsContainer::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    auto* swipie = GameCore::Cast<ComponentSwipie>(GetUIParent());
    if (!swipie)
        return;
    UpdateDots(*swipie);

    // The former value is kept because animations start only when the highlight moves, while
    // colours need a step in every update.
    const int former = std::exchange(highlighted, FindHighlightedPage(*swipie));
    for (int i = 0; i < int(dots.size()); ++i)
    {
        ComponentVisual& dot = *dots[size_t(i)];
        const bool isHighlighted = i == highlighted;
        const AsciiString& animation = isHighlighted ? dotAnimationHighlighted : dotAnimationNotHighlighted;
        const AsciiString& other = isHighlighted ? dotAnimationNotHighlighted : dotAnimationHighlighted;
        // This is decided for each dot by its own state: with only dotAnimationHighlighted set,
        // the highlighted dot is animated and the others still fade by colour.
        if (animation.IsEmpty())
        {
            // The lower bound keeps a rate of 0 from stopping the fade altogether.
            const float rate = Clamp(isHighlighted ? highlightingRate : dimmingRate, 0.0001f, 1);
            const Colour next =
                Approach(*dot.colour, isHighlighted ? *highlightedColour : *dimmedColour, rate, seconds);
            if (next != dot.colour)
                Wake();
            dot.colour = next;
        }
        else if (highlighted != former)
        {
            if (!other.IsEmpty())
                dot.StopAnimation(other, true);
            dot.PlayAnimation(animation);
        }
    }
}

void ComponentSwipieDotsContainer::PerformLayout()
{
    ComponentVisual::PerformLayout();
    float all = 0;
    for (const auto& dot : dots)
        all += dot->enabled ? dot->GetRectInParent().Width() : 0;
    const Rectangle rect = GetLocalRect();
    // Centres the enabled dots: three of width 20 in a container 100 wide start 20 from its left
    // edge. A row wider than the container sticks out equally on both sides.
    float left = rect.left + (rect.Width() - all) / 2;
    for (const auto& dot : dots)
        if (dot->enabled)
        {
            dot->position = Vector3{left, rect.top, 0};
            left += dot->GetRectInParent().Width();
        }
}

void ComponentSwipieDotsContainer::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchDown(point, handled);
    if (dots.empty())
        return;
    handled = true;
    RequestFocus();
}

void ComponentSwipieDotsContainer::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentVisual::OnTouchUp(point, handled);
    auto* swipie = GameCore::Cast<ComponentSwipie>(GetUIParent());
    if (!swipie || dots.empty())
        return;
    handled = true;
    ReleaseFocus();
    const int current = swipie->currentPage;
    // The list may not match the pages until the next update, so the current page needs a range
    // check before it is used as an index.
    if (current < 0 || current >= int(dots.size()))
        return;
    const Rectangle dot = dots[size_t(current)]->GetRectInParent();
    // For a dot from 40 to 60, a touch at 75 gives 1, at 20 gives -1 and at 50 gives 0, which
    // turns no page.
    const int step = point.x >= dot.right ? 1 : point.x <= dot.left ? -1 : 0;
    // Pages that aren't counted are skipped: from page 2, with page 3 not counted, a step right
    // leads to 4. Past either end nothing happens.
    for (int page = current + step; step != 0 && page >= 0 && page < swipie->GetPageCount(); page += step)
        if (const ComponentSwipiePage* found = swipie->GetPage(page); found && found->IsCountedPage())
        {
            swipie->targetPage = page;
            return;
        }
}
}
