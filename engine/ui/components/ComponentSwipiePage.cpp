#include "engine/ui/components/ComponentSwipiePage.h"

#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSwipiePage, ComponentVisual> registration("ComponentSwipiePage",
                                                                               {.isDrawn = TakesPart::No});
}

// Pages lie in the pages' root, which lies in the scrollable space.
ComponentSwipie* ComponentSwipiePage::GetOwnerSwipie() const
{
    Component* ancestor = GetUIParent();
    for (int i = 0; i < 2 && ancestor; ++i)
        ancestor = ancestor->GetUIParent();
    return GameCore::Cast<ComponentSwipie>(ancestor);
}

ComponentVisual* ComponentSwipiePage::GetContent() const
{
    return contentId->IsEmpty() ? nullptr : GameCore::Cast<ComponentVisual>(FindChild(*contentId));
}

void ComponentSwipiePage::SetContent(SmartPtr<ComponentVisual> content)
{
    if (ComponentVisual* former = GetContent())
        UserInterfaceManager::GetInstance().RemoveComponent(former);
    if (content)
    {
        AddChild(content);
        if (IsLoaded())
            content->Load(true);
    }
    contentId = content ? content->GetName() : AsciiString();
    if (ComponentSwipie* swipie = GetOwnerSwipie())
        swipie->InvalidateLayout();
}

void ComponentSwipiePage::FitContent()
{
    ComponentVisual* content = GetContent();
    if (!content)
        return;
    const Vector2 size = content->GetRectInParent().Size();
    const ComponentSwipie* swipie = GetOwnerSwipie();
    const bool fillsLaterally = swipie && swipie->pagesFillLaterally;
    if (!sizeToPane && (!fillsLaterally || swipie->IsHorizontal()))
        width = size.x;
    if (!sizeToPane && (!fillsLaterally || !swipie->IsHorizontal()))
        height = size.y;
    content->SetRectInParent(GetLocalRect());
}

void ComponentSwipiePage::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    ComponentSwipie* swipie = IsLoaded() ? GetOwnerSwipie() : nullptr;
    if (!swipie)
        return;
    if (&property == &contentTemplate)
    {
        SetContent(nullptr);
        isContentReady = false;
    }
    for (const UIPropertyMapEntryGeneric* placing : std::initializer_list<const UIPropertyMapEntryGeneric*>{
             &enabled, &width, &height, &scale, &origin, &originFromCenter, &sizeToPane, &isSeparator})
        if (&property == placing)
            swipie->InvalidateLayout();
}
}
