#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentSwipieDotsContainer.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

// The swipie's pages and what it shows about them.
namespace Tavrel
{
ComponentSwipiePage* ComponentSwipie::GetPage(int page)
{
    UpdatePages();
    return page >= 0 && page < int(pages.size()) ? pages[size_t(page)].Get() : nullptr;
}

Component* ComponentSwipie::GetIndexedChild(const AsciiString& key)
{
    const bool isCurrent = key.EqualsNoCase(std::string_view("current"));
    return GetPage(isCurrent || key.EqualsNoCase(std::string_view("highlighted")) ? *currentPage : key.ToInt());
}

// Pages keep their names, so that those in a file, and those that stay, keep their content.
void ComponentSwipie::UpdatePages()
{
    const auto count = size_t(GetPageCount());
    if (pages.size() == count)
        return;

    const ComponentTypeDescriptor& pageType = ComponentTypeDescriptor::Of<ComponentSwipiePage>();
    const AsciiString rootName = "SwipiePagesRoot";
    const AsciiString templateName = "SwipiePageTemplate";
    ComponentScrollableSpace& space = GetScrollableSpace();
    auto* root = static_cast<Component*>(space.FindChild(rootName));
    if (!root)
    {
        root = static_cast<Component*>(space.GetOrCreateChild(rootName, ComponentTypeDescriptor::Of<Component>()));
        root->inputEnabled = true;
    }
    Component* model = FindDescendant(templateName);
    if (!model)
    {
        model = static_cast<Component*>(GetOrCreateChild(templateName, pageType));
        model->inputEnabled = true;
    }
    model->SetEnabled(false);
    if (Component* templates = FindChild("ContentTemplates"))
        templates->SetEnabled(false);

    isJumpPending |= pages.empty();
    pages.clear();
    for (size_t i = 0; i < count; ++i)
    {
        const AsciiString name = Format("SwipiePage_{0}", i);
        const bool isNew = !root->FindChild(name);
        auto* page = static_cast<ComponentSwipiePage*>(root->GetOrCreateChild(name, pageType, model));
        if (!page)
        {
            LogOnce("{0}: \"{1}\" or its template is no ComponentSwipiePage", GetFullPath(), name);
            break;
        }
        if (isNew)
        {
            page->SetEnabled(true);
            page->enabled.SaveLoadedValue();
            if (IsLoaded())
                page->Load(true);
        }
        pages.emplace_back(page);
    }

    std::vector<Component*> others;
    for (Component* child = root->GetFirstChild(); child; child = child->GetNextSibling())
        if (std::none_of(pages.begin(), pages.end(), [child](const auto& page) { return page.Get() == child; }))
            others.push_back(child);
    for (Component* other : others)
        UserInterfaceManager::GetInstance().RemoveComponent(other);

    InvalidateLayout();
    pageArrayChangedEvent(*this);
}

void ComponentSwipie::PerformLayout()
{
    ComponentGenericScrollingPane::PerformLayout();
    const int across = 1 - axis;
    float offset = 0;
    Vector2 size{width, height};
    const float lateral = size[across];
    for (const auto& page : pages)
    {
        if (!page->enabled)
            continue;
        if (page->sizeToPane)
        {
            page->width = width;
            page->height = height;
        }
        page->FitContent();
        const Vector2 pageScale = page->scale->XY();
        if (pagesFillLaterally && pageScale[across] != 0)
            (axis == 0 ? page->height : page->width) = lateral / pageScale[across];
        const Vector2 origin = page->GetOriginOffset() * pageScale;
        page->position = Vector3{origin.x + (axis == 0 ? offset : 0), origin.y + (axis == 0 ? 0 : offset), 0};
        offset += GetPageLength(*page);
        const Vector2 pageSize = Vector2{page->width, page->height} * pageScale;
        size[across] = std::max(size[across], pageSize[across]);
    }
    size[axis] = offset;
    GetScrollableSpace().width = size.x;
    GetScrollableSpace().height = size.y;
}

// Content templates

void ComponentSwipie::LoadPage(ComponentSwipiePage& page)
{
    if (page.isContentReady)
        return;
    page.isContentReady = true;
    const ComponentVisual* content = page.GetContent();
    const AsciiString name = page.contentTemplate;
    if (multiTemplate && !name.IsEmpty() && !(content && content->GetName() == name))
    {
        Component* templates = FindChild("ContentTemplates");
        const auto* model = templates ? GameCore::Cast<ComponentVisual>(templates->FindChild(name)) : nullptr;
        const SmartPtr<ComponentVisual> copy = model ? StaticCast<ComponentVisual>(model->Clone()) : nullptr;
        if (copy)
            copy->SetEnabled(true);
        page.SetContent(copy);
    }
    pageLoadedEvent(*this, page);
}

// Those in sight at once, the others a few in each frame
void ComponentSwipie::LoadPages()
{
    int left = lazyLoadPagesPerFrame;
    const float scroll = GetScroll();
    for (const auto& page : pages)
    {
        if (page->isContentReady)
            continue;
        const float start = GetPageStart(*page) + scroll;
        const bool isInSight = start < GetLength(*this) && start + GetPageLength(*page) > 0;
        if (isInSight || left-- > 0)
            LoadPage(*page);
        else if (lazyLoadPagesPerFrame > 0)
            return Wake();
    }
}

// Decorations

void ComponentSwipie::DimPages(float seconds)
{
    if (!pageDimmingEnabled)
        return;
    for (int i = 0; i < int(pages.size()); ++i)
    {
        const auto distance = float(std::abs(i - currentPage));
        const float dimmed = pageDimmingRange < 0 ? 1 : std::min(distance / float(pageDimmingRange + 1), 1.0f);
        const Colour target =
            i == currentPage ? *highlightedColour : maxDimmedColour->BlendedWith(minDimmedColour, 1 - dimmed);
        Property<Colour>& shown = pages[size_t(i)]->colour;
        const Colour next =
            Approach(*shown, target, i == currentPage ? pageHighlightingRate : pageDimmingRate, seconds);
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
        }
    }
    if (!dots)
        return;
    dots->SetEnabled(swipieDotsEnabled);
    dots->Wake();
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
    Vector3 place = bar->position;
    place[axis] = from;
    bar->position = place;
    (axis == 0 ? bar->width : bar->height) = to - from;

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
