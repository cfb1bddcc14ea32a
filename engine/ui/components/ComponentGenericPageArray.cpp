/*
 * Keeps as many page components as numPages asks for and the limit allows. UpdatePages does this
 * on loading, when numPages changes and before a page is handed out; it reuses components that
 * already have the right name, copies the template for the others, and numbers each page so that
 * it finds its data. Derived classes choose the page type and hear of changes through
 * OnPagesChanged. The orientation is turned into an axis, which the scroll functions use as an
 * index into vectors.
 */
#include "engine/ui/components/ComponentGenericPageArray.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

// The pages themselves. ComponentGenericPageData.cpp fills them with data.
namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentGenericPageArray, ComponentGenericScrollingPane>
    registration("ComponentGenericPageArray", {.isDrawn = TakesPart::No});

const AsciiString RootName = "SwipiePagesRoot";
const AsciiString TemplateName = "SwipiePageTemplate";
}

ComponentGenericPage* ComponentGenericPageArray::GetPage(int page)
{
    UpdatePages();
    return page >= 0 && page < int(pages.size()) ? pages[size_t(page)].Get() : nullptr;
}

Component& ComponentGenericPageArray::GetPageRoot()
{
    ComponentScrollableSpace& space = GetScrollableSpace();
    // A root that came with the file keeps its own settings; only a new one gets input enabled.
    if (Component* root = space.FindChild(RootName))
        return *root;
    auto& root = static_cast<Component&>(*space.GetOrCreateChild(RootName, ComponentTypeDescriptor::Of<Component>()));
    root.inputEnabled = true;
    root.inputEnabled.SaveLoadedValue();
    return root;
}

ComponentGenericPage& ComponentGenericPageArray::GetTemplate()
{
    Component* found = FindDescendant(TemplateName);
    if (!found)
    {
        found = static_cast<Component*>(GetOrCreateChild(TemplateName, GetPageType()));
        found->inputEnabled = true;
        found->inputEnabled.SaveLoadedValue();
    }
    // The template is only a model, so it is disabled even if the file has it enabled.
    found->SetEnabled(false);
    found->enabled.SaveLoadedValue();
    return AsPage(*found);
}

// In a file, any component can represent a page. A real page then replaces it and takes over its content.
ComponentGenericPage& ComponentGenericPageArray::AsPage(Component& component)
{
    if (component.IsKindOf(GetPageType()))
        return static_cast<ComponentGenericPage&>(component);

    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    const SmartPtr<Component> page = manager.CreateComponent(GetPageType().GetId());
    page->GetPropertyMap().CopyFrom(component.GetPropertyMap());
    page->CopyBehaviourFrom(component);
    // AddChild has to take the child from its former parent, as the loop ends when the component
    // has no children left.
    while (Component* child = component.GetFirstChild())
        page->AddChild(child);

    Component& parent = *component.GetUIParent();
    const auto& siblings = parent.GetChildren();
    const auto place = std::find_if(siblings.begin(), siblings.end(),
                                    [&](const auto& sibling) { return sibling.Get() == &component; });
    // Place, parent, name and loaded state have to be read before the component is removed. The
    // page then goes to the same index, so the order of the siblings stays.
    const auto index = int(place - siblings.begin());
    const bool isLoaded = component.IsLoaded();
    page->SetName(component.GetName());
    manager.RemoveComponent(&component);
    parent.InsertChild(page, index);
    if (isLoaded)
        page->Load(true);
    return static_cast<ComponentGenericPage&>(*page);
}

void ComponentGenericPageArray::UpdatePages()
{
    const auto count = size_t(GetPageCount());
    // Only the number is compared. If it is unchanged, the pages stay as they are, even if their
    // data differs.
    if (pages.size() == count)
        return;

    if (numPages > MaxPages)
        LogOnce("{0}: expected at most {1} pages, found {2}", GetFullPath(), MaxPages, *numPages);
    const auto formerCount = int(pages.size());
    // Pages go from the end, so the others keep their index: from 5 to 3, pages 4 and 3 are
    // removed.
    for (; pages.size() > count; pages.pop_back())
        UserInterfaceManager::GetInstance().RemoveComponent(pages.back().Get());
    Component& root = GetPageRoot();
    const ComponentGenericPage& model = GetTemplate();
    while (pages.size() < count)
    {
        const auto number = int32_t(pages.size());
        const AsciiString name = Format("SwipiePage_{0}", number);
        Component* known = root.FindChild(name);
        auto& page = known ? AsPage(*known)
                           : static_cast<ComponentGenericPage&>(*root.GetOrCreateChild(name, GetPageType(), &model));
        page.dataSourceIndex = number;
        page.dataSourceIndex.SaveLoadedValue();
        // A copy takes over the template's disabled state and has to be enabled. A page that was
        // already there keeps its own state.
        if (!known)
        {
            page.SetEnabled(true);
            page.enabled.SaveLoadedValue();
        }
        pages.emplace_back(&page);
        // Before the array has loaded, new pages aren't loaded here either.
        if (!known && IsLoaded())
            page.Load(true);
    }
    InvalidateLayout();
    // Comes last, so that derived classes find the list of pages complete.
    OnPagesChanged(formerCount);
}

void ComponentGenericPageArray::SetScroll(float scroll)
{
    Vector2 place = GetScrollPosition();
    // Only the part along the axis is replaced; the other one stays.
    place[axis] = scroll;
    SetScrollPosition(place);
}

void ComponentGenericPageArray::ReadOrientation()
{
    const bool isHorizontal = orientation->EqualsNoCase(std::string_view("horizontal"));
    const bool isVertical = orientation->EqualsNoCase(std::string_view("vertical"));
    // Everything but "horizontal" in any case counts as vertical, even a text that then becomes
    // "unknown".
    if (const int newAxis = isHorizontal ? 0 : 1; newAxis != axis)
    {
        axis = newAxis;
        // Without this, the offset along the former axis would remain and shift the pages
        // sideways.
        SetScrollPosition({});
    }
    // The text written here leads to the same axis when it is read again.
    orientation = isHorizontal ? "Horizontal" : isVertical ? "Vertical" : "unknown";
}

void ComponentGenericPageArray::OnLoaded()
{
    ComponentGenericScrollingPane::OnLoaded();
    ReadOrientation();
    GetTemplate(); // hides it, even if there are no pages yet
    UpdatePages();
}

void ComponentGenericPageArray::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentGenericScrollingPane::OnPropertyChanged(property);
    // Comes before the check for loading, because the list's path must be parsed even while
    // properties are still being loaded.
    OnDataPropertyChanged(property);
    if (!IsLoaded())
        return;
    if (&property == &numPages)
        UpdatePages();
    else if (&property == &orientation)
    {
        ReadOrientation();
        InvalidateLayout();
    }
}
}
