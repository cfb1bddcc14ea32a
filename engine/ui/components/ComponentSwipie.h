#pragma once

#include "engine/ui/components/ComponentGenericScrollingPane.h"
#include "engine/ui/components/ComponentSwipiePage.h"

namespace Tavrel
{
// A row or a column of pages that a finger drags and flicks. It comes to rest with a page at its notch: the current
// one.
//
// Pages are copies of the child "SwipiePageTemplate". With multiTemplate each also gets the child of "ContentTemplates"
// that its contentTemplate names. A child "scrollbar" shows how far it is scrolled.
class ComponentSwipie : public ComponentGenericScrollingPane
{
public:
    // Pages
    Property<int32_t> numPages{this, "numPages", 0};
    Property<int32_t> currentPage{this, "currentPage", 0}; // set it to go there
    Property<int32_t> targetPage{this, "targetPage", -1};  // the same after a delay; -1 once it is on its way
    Property<float> targetPageDelay{this, "targetPageDelay", 0};
    Property<bool> multiTemplate{this, "multiTemplate", false};
    Property<int32_t> lazyLoadPagesPerFrame{this, "lazyLoadPagesPerFrame", 2}; // of those out of sight

    // Layout, in parts of a length along the axis
    Property<AsciiString> orientation{this, "orientation", "horizontal"}; // or "vertical"
    Property<float> detentNotchParent{this, "detentNotchParent", 0.5f};   // where pages stop
    Property<float> detentNotchContent{this, "detentNotchContent", 0.5f}; // the point of a page that stops there
    Property<bool> pagesFillLaterally{this, "pagesFillLaterally", false};
    Property<int32_t> scrollableSpaceMarginsTop{this, "scrollableSpaceMarginsTop", 0}; // room before the first page
    Property<int32_t> scrollableSpaceMarginsBottom{this, "scrollableSpaceMarginsBottom", 0};
    Property<bool> clampAllRowsVisible{this, "clampAllRowsVisible", false}; // the content's ends are the limits
    Property<bool> necLock{this, "necLock", false};                         // content that fits can't be moved
    Property<float> necAlign{this, "necAlign", 0.5f};

    // Movement. Deltas are the parts of a distance that are covered in an update.
    Property<bool> snapToPages{this, "snapToPages", true};
    Property<float> snapToPagesDelta{this, "snapToPagesDelta", 0.4f};
    Property<AsciiString> snapToPagesLerpMode{this, "snapToPagesLerpMode", "EaseOutSine"};
    Property<float> draggedMovementDelta{this, "draggedMovementDelta", 0.95f};
    Property<float> outOfBoundsMovementDraggedDelta{this, "outOfBoundsMovementDraggedDelta", 0.8f};
    Property<float> outOfBoundsMovementDriftDelta{this, "outOfBoundsMovementDriftDelta", 0.4f};
    Property<float> driftDelta{this, "driftDelta", 0.65f}; // what is left of the speed after an update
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

    ComponentEvent<> currentPageChangedEvent{this, "OnCurrentPageChangedEvent"};
    ComponentEvent<int, int> currentPageChangedEventEx{this, "OnCurrentPageChangedEventEx"}; // from, to
    ComponentEvent<int> pageTappedEvent{this, "OnPageTappedEvent"};
    ComponentEvent<> highlightedPageTappedEvent{this, "OnHighlightedPageTappedEvent"};
    ComponentEvent<> pageArrayChangedEvent{this, "OnPageArrayChangedEvent"};
    ComponentEvent<int, int> targetPageChangedEvent{this, "OnTargetPageChangedEvent"}; // from, to
    ComponentEvent<> dragStartedEvent{this, "OnDragStartedEvent"};
    ComponentEvent<> dragStoppedEvent{this, "OnDragStoppedEvent"};
    ComponentEvent<ComponentSwipiePage&> pageLoadedEvent{this, ""}; // it has its content; for code alone

    int GetPageCount() const { return std::max(*numPages, 0); }
    ComponentSwipiePage* GetPage(int page);   // nothing when there is no such page
    void LoadPage(ComponentSwipiePage& page); // gives it the content that its template names
    void JumpToPage(int page);                // without a movement
    bool IsHorizontal() const { return axis == 0; }
    bool IsDragging() const override { return state == State::Dragged; }
    Component* GetIndexedChild(const AsciiString& key) override; // "current", or a page's number

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void Update(float seconds) override;
    void PerformLayout() override;
    void OnTouchDown(Vector2 point, bool& handled) override;
    void OnTouchDownObscured(Vector2 point, bool& handled) override;
    void OnTouchUp(Vector2 point, bool& handled) override;
    void OnTouchUpHeldOutside(Vector2 point, bool& handled) override;

    ComponentSwipie() { receivesObscuredTouches = true; }

private:
    enum class State
    {
        Idle,
        Dragged,
        Drifting,
        Snapping, // to a page, in a set time
        Moving    // to a page, without snapping
    };
    struct Limits
    {
        float low, high;
    };

    // ComponentSwipiePages.cpp
    void UpdatePages();
    void LoadPages();
    void DimPages(float seconds);
    void UpdateDots();
    void UpdateScrollbar(float seconds);

    // Along the axis
    float GetLength(const ComponentVisual& component) const { return axis == 0 ? component.width : component.height; }
    float GetPageStart(const ComponentSwipiePage& page) const;
    float GetPageLength(const ComponentSwipiePage& page) const { return GetLength(page) * (*page.scale)[axis]; }
    float GetPageNotch(const ComponentSwipiePage& page) const;
    float GetNotch() const { return GetLength(*this) * detentNotchParent; }
    float GetSnapPosition(int page) const;
    float GetScroll() { return GetScrollPosition()[axis]; }
    void SetScroll(float scroll);
    Limits GetLimits();
    float GetSpareLength(); // that the content leaves free; negative when it is longer
    bool IsLocked() { return necLock && GetSpareLength() > -0.001f; }
    int FindCountedPage(int from, int step) const; // -1 when there is none
    int FindNearestPage(float scroll) const;       // the same

    void StartTracking();
    void FollowTouch();
    void StopTracking();
    void Tap(int page);
    void ChooseTarget();
    void StartMove(int page);
    void Scroll(float seconds);
    void UpdateCurrentPage();

    std::vector<SmartPtr<ComponentSwipiePage>> pages;
    State state = State::Idle;
    int axis = 0;
    int shownPage = 0; // what it wrote to currentPage itself
    int formerPage = 0;
    int formerTarget = 0;
    int movePage = 0;
    int tappedPage = -1;
    float targetDelay = 0;
    float speed = 0; // what it moved in the last update
    float touchStart = 0;
    float scrollAtTouch = 0;
    float snapStart = 0;
    float snapElapsed = 0;
    float snapDuration = 0;
    float scrollbarAlpha = 0;
    float scrollbarWait = 0;
    bool isTracking = false;
    bool isJumpPending = true;
    bool wasIdle = true;
};
}
