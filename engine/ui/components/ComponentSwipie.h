#pragma once

#include "engine/ui/components/ComponentGenericPageArray.h"
#include "engine/ui/components/ComponentSwipiePage.h"

namespace Tavrel
{
// A row or a column of pages that a finger drags and flicks. It comes to rest with a page at its notch: the current
// one.
//
// With multiTemplate each page gets a copy of the child of "ContentTemplates" that its contentTemplate names. A child
// "scrollbar" shows how far it is scrolled.
class ComponentSwipie : public ComponentGenericPageArray
{
public:
    // Pages
    Property<int32_t> currentPage{this, "currentPage", 0}; // set it to go there
    Property<int32_t> targetPage{this, "targetPage", -1};  // the same after a delay; -1 once it is on its way
    Property<float> targetPageDelay{this, "targetPageDelay", 0};
    Property<bool> multiTemplate{this, "multiTemplate", false};
    Property<int32_t> lazyLoadPagesPerFrame{this, "lazyLoadPagesPerFrame", 2}; // of those out of sight
    Property<bool> pageExclusiveMode{this, "pageExclusiveMode", false};        // items that expand close each other
    // The nearer to the current page, the higher they lie from the start.
    Property<bool> sortPagesOnInit{this, "sortPagesOnInit", true};
    // Pages out of sight are switched off: as if disabled, or with "SetUpdating" and "SetVisible" less than that.
    Property<bool> autoCullingEnabled{this, "autoCullingEnabled", true};
    Property<AsciiString> autoCullingMode{this, "autoCullingMode", "SetEnabled"};

    // Layout, in parts of a length along the axis
    Property<float> detentNotchParent{this, "detentNotchParent", 0.5f};   // where pages stop
    Property<float> detentNotchContent{this, "detentNotchContent", 0.5f}; // the point of a page that stops there
    Property<bool> pagesFillLaterally{this, "pagesFillLaterally", false};
    Property<int32_t> scrollableSpaceMarginsTop{this, "scrollableSpaceMarginsTop", 0}; // room before the first page
    Property<int32_t> scrollableSpaceMarginsBottom{this, "scrollableSpaceMarginsBottom", 0};
    Property<bool> clampAllRowsVisible{this, "clampAllRowsVisible", false}; // the content's ends are the limits
    Property<bool> necLock{this, "necLock", false};                         // content that fits can't be moved
    Property<float> necAlign{this, "necAlign", 0.5f};

    // Movement
    Property<bool> snapToPages{this, "snapToPages", true};
    Property<float> snapToPagesDelta{this, "snapToPagesDelta", 0.4f};
    Property<AsciiString> snapToPagesLerpMode{this, "snapToPagesLerpMode", "EaseOutSine"};
    Property<float> scrollToDelta{this, "scrollToDelta", 0.25f};
    Property<float> startMovementThreshold{this, "startMovementThreshold", 3.5f};
    Property<float> stopMovementThreshold{this, "stopMovementThreshold", 0.0001f};
    Property<bool> allowSwipieFlick{this, "allowSwipieFlick", true}; // a short flick turns the page, too
    Property<bool> scrollToTappedPage{this, "scrollToTappedPage", false};
    Property<int32_t> highlightedPagePadding{this, "highlightedPagePadding", 5};

    // Pages get darker with their distance from the current one
    Property<bool> pageDimmingEnabled{this, "pageDimmingEnabled", false};
    Property<int32_t> pageDimmingRange{this, "pageDimmingRange", 5};
    Property<Colour> minDimmedColour{this, "minDimmedColour", Colour::FromBytes(63, 63, 63)};
    Property<Colour> maxDimmedColour{this, "maxDimmedColour", Colour::FromBytes(191, 191, 191)};
    Property<Colour> highlightedColour{this, "highlightedColour", ColourWhite};
    Property<float> pageDimmingRate{this, "pageDimmingRate", 0.15f};
    Property<float> pageHighlightingRate{this, "pageHighlightingRate", 0.55f};

    Property<bool> swipieDotsEnabled{this, "swipieDotsEnabled", false}; // the child "dots" shows the pages

    // Scrollbar
    Property<float> scrollbarFadeInRate{this, "scrollbarFadeInRate", 2};
    Property<float> scrollbarFadeOutRate{this, "scrollbarFadeOutRate", 2}; // 0: it stays
    Property<float> scrollbarFadeOutWait{this, "scrollbarFadeOutWait", 0.5f};
    Property<float> scrollbarBaseAlpha{this, "scrollbarBaseAlpha", 255};
    Property<float> minScrollbarPercentageSize{this, "minScrollbarPercentageSize", 0.05f};

    // Nothing here reads these; the second is for editors, which leave the pages out of the file.
    Property<bool> deferScrollingTillDragged{this, "deferScrollingTillDragged", false};
    Property<bool> excludePagesFromSave{this, "excludePagesFromSave", false};

    ComponentEvent<> currentPageChangedEvent{this, "OnCurrentPageChangedEvent"};
    ComponentEvent<int, int> currentPageChangedEventEx{this, "OnCurrentPageChangedEventEx"}; // from, to
    ComponentEvent<int> pageTappedEvent{this, "OnPageTappedEvent"};
    ComponentEvent<> highlightedPageTappedEvent{this, "OnHighlightedPageTappedEvent"};
    ComponentEvent<> pageArrayChangedEvent{this, "OnPageArrayChangedEvent"};
    ComponentEvent<int, int> targetPageChangedEvent{this, "OnTargetPageChangedEvent"}; // from, to
    ComponentEvent<> dragStartedEvent{this, "OnDragStartedEvent"};
    ComponentEvent<> dragStoppedEvent{this, "OnDragStoppedEvent"};
    // For code alone: a page is about to get its content, and may still choose another; it has got it
    ComponentEvent<ComponentSwipiePage&> pageLoadingEvent{this, ""};
    ComponentEvent<ComponentSwipiePage&> pageLoadedEvent{this, ""};

    ComponentSwipie();

    ComponentSwipiePage* GetPage(int page);                      // null if there is no such page
    void LoadPage(ComponentSwipiePage& page);                    // gives it the content that its template names
    std::vector<AsciiString> GetContentTemplateNames() const;    // that pages may name
    void OnPageExpanded(const ComponentSwipiePage& page);        // for pages
    Component* GetIndexedChild(const AsciiString& key) override; // "current", or a page's number

    struct Limits
    {
        float low, high;
    };
    Limits GetLimits();        // between which it scrolls
    void JumpToPage(int page); // without a movement
    bool ScrollToPageComponent(const ComponentGenericPage& page) override;

    void Tap(int page);                                        // as a finger does
    void SetTouchLocked(bool value) { isTouchLocked = value; } // fingers pass it by
    bool IsDragging() const override { return state == State::Dragged; }

    Json::Value ToJson() const override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;
    void PerformLayout() override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchDownObscured(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;
    void OnMultiTouchDown(const UITouchInfo& touch, bool& handled) override;
    void OnMultiTouchMoved(const UITouchInfo& touch, bool& handled) override;
    void OnMultiTouchUp(const UITouchInfo& touch, bool& handled) override;

protected:
    const ComponentTypeDescriptor& GetPageType() const override;
    void OnPagesChanged(int formerCount) override;
    void OnOutlineChanged() override;

private:
    enum class State
    {
        Idle,
        Dragged,
        Drifting,
        Snapping, // to a page, in a set time
        Moving    // to a page, without snapping
    };

    // ComponentSwipiePages.cpp
    ComponentSwipiePage& At(int page) const { return static_cast<ComponentSwipiePage&>(*pages[size_t(page)]); }
    int CountPages() const { return int(pages.size()); }
    void SortPages();
    void CullPages();
    void LoadPages();
    void DimPages(std::optional<float> seconds);
    void UpdateDots();
    void UpdateScrollbar(float seconds);

    // ComponentSwipieTouch.cpp
    void StartTracking(uint32_t touchId);
    void FollowFinger();
    void MoveFinger(const UITouchInfo& touch);
    void LiftFinger();
    void StopTracking();
    void ChooseTarget();

    // Along the axis
    float GetPageStart(const ComponentSwipiePage& page) const;
    float GetPageLength(const ComponentSwipiePage& page) const { return GetLength(page) * (*page.scale)[axis]; }
    float GetPageNotch(const ComponentSwipiePage& page) const;
    float GetNotch() const { return GetLength(*this) * detentNotchParent; }
    float GetSnapPosition(int page) const;
    float GetSpareLength(); // that the content leaves free; negative when it is longer
    bool IsLocked() { return necLock && GetSpareLength() > -0.001f; }
    int FindCountedPage(int from, int step) const; // -1 when there is none
    int FindNearestPage(float scroll) const;       // the same

    void StartMove(int page);
    void RestAtPage();
    void Scroll(float seconds);
    void UpdateCurrentPage();

    State state = State::Idle;
    ComponentSwipiePage::Culling culling = ComponentSwipiePage::Culling::Enabled;
    int shownPage = 0; // what it wrote to currentPage itself
    int formerPage = 0;
    int formerTarget = 0;
    int movePage = 0;
    float targetDelay = 0;
    float speed = 0; // what it moved in the last update
    float snapStart = 0;
    float snapElapsed = 0;
    float snapDuration = 0;
    float scrollbarAlpha = 0;
    float scrollbarWait = 0;

    uint32_t finger = 0; // the touch that it follows
    int tappedPage = -1;
    float fingerStart = 0;
    float fingerNow = 0;
    float scrollAtStart = 0;
    bool isFar = false; // from where it went down

    uint32_t seenMoves = 0;
    uint32_t movesAtRest = UINT32_MAX; // as long as there are no more, it rests at a page
    bool isSightChanged = true;        // other pages may be seen, although it hasn't moved
    bool isJumpPending = true;
    bool isTouchLocked = false;
    bool wasIdle = true;
};
}
