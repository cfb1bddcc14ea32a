/*
 * Ties a page of a swipie to the one component that it shows as its content. The content comes
 * from a loaded child or through SetContent; either way FollowContent resets its transform and
 * listens to its events. Size passes both ways: FitContent gives the page the content's size where
 * the page may take it, then stretches the content over the page. Changes that affect the page's
 * place or size make the swipie lay out its pages again. The expanded state is kept equal in the
 * page and an expanding item.
 */
#include "engine/ui/components/ComponentSwipiePage.h"

#include "engine/ui/components/ComponentExpandingItem.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSwipiePage, ComponentGenericPage> registration("ComponentSwipiePage",
                                                                                    {.isDrawn = TakesPart::No});
}

// Null if the page isn't in a swipie, so callers check the result.
ComponentSwipie* ComponentSwipiePage::GetOwnerSwipie() const { return GameCore::Cast<ComponentSwipie>(GetPageArray()); }

// Content

void ComponentSwipiePage::OnLoaded()
{
    ComponentGenericPage::OnLoaded();
    // Content that was set before loading has priority over the child that contentId names.
    if (!content && !contentId->IsEmpty())
        content = GameCore::Cast<ComponentVisual>(FindChild(*contentId));
    FollowContent();
}

void ComponentSwipiePage::SetContent(SmartPtr<ComponentVisual> newContent)
{
    if (newContent.Get() == GetContent())
        return;
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    if (ComponentVisual* former = GetContent())
        manager.RemoveComponent(former);
    // This has to precede the change of contentId below, because OnPropertyChanged sets contentId
    // back to the name of whatever content the page holds at that time.
    content = newContent.Get();
    if (newContent)
    {
        // OnLoaded finds the content by name alone, so no other child may keep the same name.
        if (Component* namesake = FindChild(newContent->GetName()); namesake != newContent.Get())
            manager.RemoveComponent(namesake);
        FollowContent();
        AddChild(newContent);
        if (IsLoaded())
            newContent->Load(true);
    }
    contentId = newContent ? newContent->GetName() : AsciiString();
    if (ComponentSwipie* swipie = GetOwnerSwipie())
        swipie->InvalidateLayout();
}

void ComponentSwipiePage::FollowContent()
{
    ComponentVisual* shown = GetContent();
    if (!shown)
        return;
    // The page itself carries the rotation, scale and on/off states, so the content gets neutral
    // ones. Docking would compete with the rectangle that FitContent sets.
    shown->rotation = Rotation();
    shown->scale = Vector3::One;
    shown->dock = "None";
    for (Property<bool>* state : {&shown->enabled, &shown->visible, &shown->updating})
        *state = true;
    const auto listen = [](auto& event, auto* listener)
    {
        // Removing first leaves a single subscription when the same content is followed twice, for
        // example by SetContent before loading and then by OnLoaded.
        event.Remove(listener);
        event.Add(listener);
    };
    listen(shown->propertyChangedEvent, &ComponentSwipiePage::OnContentChanged);
    if (auto* item = GameCore::Cast<ComponentExpandingItem>(shown))
    {
        listen(item->expandingStartedEvent, &ComponentSwipiePage::OnContentExpanding);
        listen(item->contractingStartedEvent, &ComponentSwipiePage::OnContentContracting);
        // Set directly rather than through SetExpanded, so taking over content that is already
        // open isn't reported to the swipie.
        isExpanded = item->isExpanded || item->isExpandedDesired;
    }
}

ComponentSwipiePage* ComponentSwipiePage::FindPageOf(const Component& content)
{
    // The listeners receive only the content, so the page is found through its parent. The result
    // is null once the page shows something else.
    auto* page = GameCore::Cast<ComponentSwipiePage>(content.GetUIParent());
    return page && page->GetContent() == &content ? page : nullptr;
}

// Moves the other pages at once, because they are drawn in the same frame.
void ComponentSwipiePage::OnContentChanged(Component& changed, UIPropertyMapEntryGeneric& property)
{
    const auto& shown = static_cast<const ComponentVisual&>(changed);
    const ComponentSwipiePage* page = FindPageOf(changed);
    // Size changes made by FitContent itself are ignored; otherwise they would start another
    // layout in the middle of fitting.
    ComponentSwipie* swipie = page && !page->isFitting ? page->GetOwnerSwipie() : nullptr;
    if (swipie && swipie->IsLoaded() && (&property == &shown.width || &property == &shown.height))
        swipie->PerformLayout();
}

void ComponentSwipiePage::OnContentExpanding(Component& item)
{
    if (ComponentSwipiePage* page = FindPageOf(item))
        page->SetExpanded(true);
}

void ComponentSwipiePage::OnContentContracting(Component& item)
{
    if (ComponentSwipiePage* page = FindPageOf(item))
        page->SetExpanded(false);
}

void ComponentSwipiePage::FitContent()
{
    ComponentVisual* shown = GetContent();
    if (!shown || shown->GetRectInParent() == GetLocalRect())
        return;
    isFitting = true;
    const Vector2 size = shown->GetRectInParent().Size();
    const ComponentSwipie* swipie = GetOwnerSwipie();
    const bool fillsLaterally = swipie && swipie->pagesFillLaterally;
    // Without pagesFillLaterally the page takes both sides from the content, with it only the side
    // along the axis, and with sizeToPane neither. In a horizontal swipie with pagesFillLaterally,
    // content of 200 x 80 in a page 300 high makes the page 200 x 300, and the content is then
    // stretched to that.
    if (!sizeToPane && (!fillsLaterally || swipie->IsHorizontal()))
        width = size.x;
    if (!sizeToPane && (!fillsLaterally || !swipie->IsHorizontal()))
        height = size.y;
    shown->SetRectInParent(GetLocalRect());
    isFitting = false;
}

void ComponentSwipiePage::SetExpanded(bool value)
{
    // Ends the round trip with the item: its event calls this, which sets isExpandedDesired, and a
    // further event with the same state stops here.
    if (value == isExpanded)
        return;
    isExpanded = value;
    if (auto* item = GameCore::Cast<ComponentExpandingItem>(GetContent()))
        item->isExpandedDesired = value;
    if (ComponentSwipie* swipie = GetOwnerSwipie(); swipie && isExpanded)
        swipie->OnPageExpanded(*this);
}

bool ComponentSwipiePage::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    const ComponentSwipie* swipie = GetOwnerSwipie();
    if (!swipie || !key.EqualsNoCase(std::string_view("SwipiePageContentTemplate")))
        return ComponentGenericPage::GetDropDownValues(key, values);
    values = swipie->GetContentTemplateNames();
    return true;
}

void ComponentSwipiePage::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentGenericPage::OnPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &contentTemplate)
    {
        // Only drops the old content and marks the page as not ready; the new template isn't
        // loaded here.
        SetContent(nullptr);
        isContentReady = false;
    }
    else if (&property == &contentId) // only for reading
        contentId = GetContent() ? GetContent()->GetName() : AsciiString();
    else if (&property == &sizeToPane && !sizeToPane)
    {
        // Undoes the size that the page had while sizeToPane was on.
        width.RestoreLoadedValue();
        height.RestoreLoadedValue();
    }

    ComponentSwipie* swipie = GetOwnerSwipie();
    if (!swipie)
        return;
    // Properties are compared by address. One that moves or resizes a page has to be in this list,
    // or the swipie keeps its old layout.
    for (const UIPropertyMapEntryGeneric* placing : std::initializer_list<const UIPropertyMapEntryGeneric*>{
             &contentTemplate, &enabled, &position, &rotation, &scale, &width, &height, &origin, &originFromCenter,
             &allowStretchX, &allowStretchY, &sizeToPane, &isSeparator})
        if (&property == placing)
            swipie->InvalidateLayout();
}

// If a page has holdsInput, its taps don't reach the swipie.

void ComponentSwipiePage::OnTouchDown(Vector2 point, bool& handled)
{
    ComponentGenericPage::OnTouchDown(point, handled);
    const ComponentSwipie* swipie = GetOwnerSwipie();
    // With multiTouchEnabled in the swipie, the page doesn't take the touch even if it has
    // holdsInput.
    if (!holdsInput || (swipie && swipie->multiTouchEnabled))
        return;
    RequestFocus();
    handled = true;
}

void ComponentSwipiePage::OnTouchUp(Vector2 point, bool& handled)
{
    ComponentGenericPage::OnTouchUp(point, handled);
    if (!holdsInput)
        return;
    // Counts as a tap only if the page still has the focus and no drag is going on, so releasing a
    // dragged swipie over a page doesn't tap it. The focus is released afterwards because this
    // check needs it.
    if (ComponentSwipie* swipie = GetOwnerSwipie(); swipie && HasFocus() && !swipie->IsDragging())
        swipie->Tap(dataSourceIndex);
    ReleaseFocus();
    handled = true;
}
}
