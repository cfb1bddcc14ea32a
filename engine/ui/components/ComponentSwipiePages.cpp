#include "engine/core/Format.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentSwipieDotsContainer.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

// The swipie's pages, dots and scrollbar.
namespace Tavrel
{
const ComponentTypeDescriptor& ComponentSwipie::GetPageType() const
{
    return ComponentTypeDescriptor::Of<ComponentSwipiePage>();
}

ComponentSwipiePage* ComponentSwipie::GetPage(int page)
{
    return static_cast<ComponentSwipiePage*>(ComponentGenericPageArray::GetPage(page));
}

Component* ComponentSwipie::GetIndexedChild(const AsciiString& key)
{
    const bool isCurrent = key.EqualsNoCase(std::string_view("current"));
    return GetPage(isCurrent || key.EqualsNoCase(std::string_view("highlighted")) ? *currentPage : key.ToInt());
}

bool ComponentSwipie::ScrollToPageComponent(const ComponentGenericPage& page)
{
    targetPage = *page.dataSourceIndex;
    return true;
}

void ComponentSwipie::OnPagesChanged(int formerCount)
{
    isJumpPending |= formerCount == 0;
    if (Component* templates = FindChild("ContentTemplates"))
    {
        templates->SetEnabled(false);
        templates->enabled.SaveLoadedValue();
    }

    std::vector<Component*> strays; // pages from the file without a number, or with one that is too high
    for (Component* child = GetPageRoot().GetFirstChild(); child; child = child->GetNextSibling())
        if (std::none_of(pages.begin(), pages.end(), [child](const auto& page) { return page.Get() == child; }))
            strays.push_back(child);
    for (Component* stray : strays)
        UserInterfaceManager::GetInstance().RemoveComponent(stray);
    pageArrayChangedEvent(*this);
}

// Later children are drawn on top: the current page goes above its neighbours, these above theirs.
void ComponentSwipie::SortPages()
{
    const int current = currentPage;
    if (current < 0 || current >= CountPages())
        return;
    for (int page = 0; page < current; ++page)
        GetPageRoot().MoveChild(At(page), page);
    for (int page = CountPages() - 1; page >= current; --page)
        GetPageRoot().MoveChild(At(page), -1);
    UserInterfaceManager::GetInstance().MarkDrawListsDirty();
}

void ComponentSwipie::OnPageExpanded(const ComponentSwipiePage& expanded)
{
    if (!pageExclusiveMode)
        return;
    for (int page = 0; page < CountPages(); ++page)
        At(page).SetExpanded(&At(page) == &expanded);
}

void ComponentSwipie::PerformLayout()
{
    ComponentGenericPageArray::PerformLayout();
    const int across = 1 - axis;
    float offset = 0;
    Vector2 size{width, height};
    const float lateral = size[across];
    for (int i = 0; i < CountPages(); ++i)
    {
        ComponentSwipiePage& page = At(i);
        if (!page.enabled)
            continue;
        if (page.sizeToPane)
        {
            page.width = width;
            page.height = height;
        }
        page.FitContent();
        const Vector2 pageScale = page.scale.GetLiveValue().XY();
        if (pagesFillLaterally && pageScale[across] != 0)
            (axis == 0 ? page.height : page.width) = lateral / pageScale[across];
        const Vector2 origin = page.GetOriginOffset() * pageScale;
        page.position = Vector3{origin.x + (axis == 0 ? offset : 0), origin.y + (axis == 0 ? 0 : offset), 0};
        offset += GetPageLength(page);
        const bool followsSpace = axis == 0 ? page.percentageSizeEnabledY : page.percentageSizeEnabledX;
        if (!followsSpace)
            size[across] = std::max(size[across], (Vector2{page.width, page.height} * pageScale)[across]);
    }
    size[axis] = offset;
    GetScrollableSpace().width = size.x;
    GetScrollableSpace().height = size.y;
    isSightChanged = true;
    if (state == State::Idle && snapToPages && movesAtRest == GetMoveCount() && !pages.empty())
        RestAtPage();
}

// Switches off pages that are out of sight, and loads the visible ones at once.
void ComponentSwipie::CullPages()
{
    Rectangle sight = GetVisibleContent();
    if (sight.IsEmpty()) // it hasn't been drawn yet
        sight = GetLocalRect().Moved(-GetScrollableSpace().position->XY());
    const float first = sight.Position()[axis];
    const float last = first + sight.Size()[axis];
    for (int i = 0; i < CountPages(); ++i)
    {
        ComponentSwipiePage& page = At(i);
        const float start = GetPageStart(page);
        const bool isInSight = i == shownPage || (start <= last && start + GetPageLength(page) >= first);
        page.SetCulling(isInSight || !autoCullingEnabled ? ComponentSwipiePage::Culling::None : culling);
        if (isInSight && page.enabled)
            LoadPage(page);
    }
}

// Content templates

std::vector<AsciiString> ComponentSwipie::GetContentTemplateNames() const
{
    std::vector<AsciiString> names;
    const Component* templates = multiTemplate ? FindChild("ContentTemplates") : nullptr;
    for (const Component* child = templates ? templates->GetFirstChild() : nullptr; child;
         child = child->GetNextSibling())
        if (child->IsKindOf<ComponentVisual>())
            names.push_back(child->GetName());
    return names;
}

void ComponentSwipie::LoadPage(ComponentSwipiePage& page)
{
    if (page.isContentReady)
        return;
    if (multiTemplate)
        pageLoadingEvent(*this, page);
    page.isContentReady = true;
    const ComponentVisual* content = page.GetContent();
    const AsciiString name = page.contentTemplate;
    if (multiTemplate && !name.IsEmpty() && !(content && content->GetName() == name))
    {
        const Component* templates = FindChild("ContentTemplates");
        const auto* model = templates ? GameCore::Cast<ComponentVisual>(templates->FindChild(name)) : nullptr;
        const SmartPtr<ComponentVisual> copy = model ? StaticCast<ComponentVisual>(model->Clone()) : nullptr;
        page.SetContent(copy);
    }
    pageLoadedEvent(*this, page);
}

// Loads a few of the other pages in each frame
void ComponentSwipie::LoadPages()
{
    int left = lazyLoadPagesPerFrame;
    for (int i = 0; i < CountPages() && left > 0; ++i)
        if (!At(i).isContentReady)
        {
            LoadPage(At(i));
            --left;
            Wake();
        }
}

// Decorations

void ComponentSwipie::DimPages(std::optional<float> seconds) // no value: at once
{
    if (!pageDimmingEnabled)
        return;
    for (int i = 0; i < CountPages(); ++i)
    {
        const auto distance = float(std::abs(i - currentPage));
        const float dimmed = pageDimmingRange < 0 ? 1 : std::min(distance / float(pageDimmingRange + 1), 1.0f);
        const Colour target =
            i == currentPage ? *highlightedColour : maxDimmedColour->BlendedWith(minDimmedColour, 1 - dimmed);
        const float rate = i == currentPage ? pageHighlightingRate : pageDimmingRate;
        Property<Colour>& shown = At(i).colour;
        const Colour next = seconds ? Approach(*shown, target, rate, *seconds) : target;
        if (next != shown)
            Wake();
        shown = next;
    }
}

void ComponentSwipie::UpdateDots()
{
    Component* dots = FindChild("dots");
    if (!dots && swipieDotsEnabled)
    {
        constexpr float Size = 25;
        dots = UserInterfaceManager::GetInstance().CreateComponentOfType(this, "ComponentSwipieDotsContainer", "dots");
        if (auto* row = GameCore::Cast<ComponentSwipieDotsContainer>(dots))
        {
            row->width = row->height = Size;
            row->dock = "Bottom";
            row->inputEnabled = true;
            row->GetPropertyMap().SaveLoadedValues();
        }
    }
    if (dots)
        dots->SetEnabled(swipieDotsEnabled);
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (child->IsKindOf<ComponentSwipieDotsContainer>()) // its name doesn't matter
            child->Wake();
}

void ComponentSwipie::UpdateScrollbar(float seconds)
{
    const ComponentVisual* track = this;
    auto* bar = GameCore::Cast<ComponentVisual>(FindChild("scrollbar"));
    if (!bar)
    {
        track = GameCore::Cast<ComponentVisual>(FindChild("scrollbarContainer"));
        bar = track ? GameCore::Cast<ComponentVisual>(track->FindChild("scrollbar")) : nullptr;
    }
    if (!bar)
        return;

    const auto [low, high] = GetLimits();
    const float length = GetLength(*track);
    const float thickness = axis == 0 ? bar->height : bar->width;
    const float content = GetLength(GetScrollableSpace());
    const float visiblePart = content > 0 ? Clamp(GetLength(*this) / content, minScrollbarPercentageSize, 1) : 1;
    const float scrolledPart = low == high ? 0.5f : (GetScroll() - high) / (low - high);
    const float start = length * scrolledPart * (1 - visiblePart);
    const float from = Clamp(start, 0, std::max(length - thickness, 0.0f));
    const float to = Clamp(start + length * visiblePart, thickness, std::max(length, thickness));
    (axis == 0 ? bar->width : bar->height) = to - from;
    Vector3 place = bar->position;
    place[axis] = track->GetLocalRect().Position()[axis] + from + bar->GetOriginOffset()[axis];
    bar->position = place;

    if (scrollbarFadeOutRate == 0)
        scrollbarAlpha = 1;
    else if (state != State::Idle && visiblePart < 1 && low != high)
    {
        scrollbarWait = scrollbarFadeOutWait;
        scrollbarAlpha = std::min(scrollbarAlpha + scrollbarFadeInRate * seconds, 1.0f);
    }
    else if (scrollbarWait > 0)
        scrollbarWait -= seconds;
    else
        scrollbarAlpha = std::max(scrollbarAlpha - scrollbarFadeOutRate * seconds, 0.0f);
    if (scrollbarAlpha > 0 && scrollbarFadeOutRate != 0)
        Wake();

    const Colour colour = bar->colour;
    const auto alpha = uint8_t(Clamp(scrollbarAlpha * scrollbarBaseAlpha, 0, 255));
    bar->colour = Colour::FromBytes(colour.Red(), colour.Green(), colour.Blue(), alpha);
}
}
