#pragma once

#include "engine/ui/components/ComponentGenericPageArray.h"
#include "engine/ui/components/ComponentSwipiePage.h"

namespace Tavrel
{
// A row or a column of pages that can be dragged and flicked. It stops with a page at the notch: the current page. With
// multiTemplate each page gets a copy of the child of "ContentTemplates" that its contentTemplate names. The child
// "scrollbar" shows the scroll position.
class ComponentSwipie : public ComponentGenericPageArray
{
public:
    // Pages
    Property<int32_t> currentPage{this, "currentPage", 0}; // set it to scroll to that page
    Property<int32_t> targetPage{this, "targetPage", -1};  // the same after a delay; -1 once it scrolls there
    Property<float> targetPageDelay{this, "targetPageDelay", 0};
    Property<bool> multiTemplate{this, "multiTemplate", false};
    Property<int32_t> lazyLoadPagesPerFrame{this, "lazyLoadPagesPerFrame", 2}; // for pages out of sight
    Property<bool> pageExclusiveMode{this, "pageExclusiveMode", false}; // only one expanding item can be open at a time
    // Pages nearer to the current one are drawn on top.
    Property<bool> sortPagesOnInit{this, "sortPagesOnInit", true};
    // Pages out of sight are disabled; with "SetUpdating" or "SetVisible" they are only partly switched off.
    Property<bool> autoCullingEnabled{this, "autoCullingEnabled", true};
    Property<AsciiString> autoCullingMode{this, "autoCullingMode", "SetEnabled"};

    // Layout, as fractions of a length along the axis
    Property<float> detentNotchParent{this, "detentNotchParent", 0.5f};   // where the current page stops in the swipie
    Property<float> detentNotchContent{this, "detentNotchContent", 0.5f}; // the point of the page that stops there
    Property<bool> pagesFillLaterally{this, "pagesFillLaterally", false};
    Property<int32_t> scrollableSpaceMarginsTop{this, "scrollableSpaceMarginsTop", 0}; // space before the first page
    Property<int32_t> scrollableSpaceMarginsBottom{this, "scrollableSpaceMarginsBottom", 0};
    Property<bool> clampAllRowsVisible{this, "clampAllRowsVisible", false}; // scrolling stops at the content's ends
    Property<bool> necLock{this, "necLock", false};                         // content that fits can't be scrolled
    Property<float> necAlign{this, "necAlign", 0.5f};

    // Movement
    Property<bool> snapToPages{this, "snapToPages", true};
    Property<float> snapToPagesDelta{this, "snapToPagesDelta", 0.4f};
    Property<AsciiString> snapToPagesLerpMode{this, "snapToPagesLerpMode", "EaseOutSine"};
    Property<float> scrollToDelta{this, "scrollToDelta", 0.25f};
    Property<float> startMovementThreshold{this, "startMovementThreshold", 3.5f};
    Property<float> stopMovementThreshold{this, "stopMovementThreshold", 0.0001f};
    Property<bool> allowSwipieFlick{this, "allowSwipieFlick", true}; // a short flick also turns the page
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

    Property<bool> swipieDotsEnabled{this, "swipieDotsEnabled", false}; // shows the pages as dots in the child "dots"

    // Scrollbar
    Property<float> scrollbarFadeInRate{this, "scrollbarFadeInRate", 2};
    Property<float> scrollbarFadeOutRate{this, "scrollbarFadeOutRate", 2}; // 0: stays visible
    Property<float> scrollbarFadeOutWait{this, "scrollbarFadeOutWait", 0.5f};
    Property<float> scrollbarBaseAlpha{this, "scrollbarBaseAlpha", 255};
    Property<float> minScrollbarPercentageSize{this, "minScrollbarPercentageSize", 0.05f};

    // Not used here. excludePagesFromSave is for editors, which then don't save the pages.
    Property<bool> deferScrollingTillDragged{this, "deferScrollingTillDragged", false};
    Property<bool> excludePagesFromSave{this, "excludePagesFromSave", false};

    ComponentEvent<> currentPageChangedEvent{this, "OnCurrentPageChangedEvent"};
    ComponentEvent<int, int> currentPageChangedEventEx{this, "OnCurrentPageChangedEventEx"}; // old page, new page
    ComponentEvent<int> pageTappedEvent{this, "OnPageTappedEvent"};
    ComponentEvent<> highlightedPageTappedEvent{this, "OnHighlightedPageTappedEvent"};
    ComponentEvent<> pageArrayChangedEvent{this, "OnPageArrayChangedEvent"};
    ComponentEvent<int, int> targetPageChangedEvent{this, "OnTargetPageChangedEvent"}; // old page, new page
    ComponentEvent<> dragStartedEvent{this, "OnDragStartedEvent"};
    ComponentEvent<> dragStoppedEvent{this, "OnDragStoppedEvent"};
    // For code only: a page is about to load its content and may still choose another one; a page has loaded it
    ComponentEvent<ComponentSwipiePage&> pageLoadingEvent{this, ""};
    ComponentEvent<ComponentSwipiePage&> pageLoadedEvent{this, ""};

    ComponentSwipie();

    ComponentSwipiePage* GetPage(int page);                      // null if there is no such page
    void LoadPage(ComponentSwipiePage& page);                    // loads the content that its template names
    std::vector<AsciiString> GetContentTemplateNames() const;    // names that pages can use
    void OnPageExpanded(const ComponentSwipiePage& page);        // called by pages
    Component* GetIndexedChild(const AsciiString& key) override; // by page number, or "current"

    struct Limits
    {
        float low, high;
    };
    Limits GetLimits();        // range of the scroll position
    void JumpToPage(int page); // without scrolling
    void LeafThrough();        // scrolls to the next page, or back after the last one
    bool ScrollToPageComponent(const ComponentGenericPage& page) override;

    void Tap(int page);                                        // handles a tap on a page
    void SetTouchLocked(bool value) { isTouchLocked = value; } // ignores touches
    bool IsDragging() const override { return state == State::Dragged; }
    bool TurnWheel(Vector2 notches) override;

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
        Snapping, // scrolls to a page in a fixed time
        Moving    // moves to a page without snapping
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
    // Modifiers and transitions only change what pages look like, not the space that they take up.
    float GetPageLength(const ComponentSwipiePage& page) const
    {
        return GetLength(page) * page.scale.GetLiveValue()[axis];
    }
    float GetPageNotch(const ComponentSwipiePage& page) const;
    float GetNotch() const { return GetLength(*this) * detentNotchParent; }
    float GetSnapPosition(int page) const;
    float GetSpareLength(); // free space after the content; negative if the content is too long
    bool IsLocked() { return necLock && GetSpareLength() > -0.001f; }
    int FindCountedPage(int from, int step) const; // -1 if there is none
    // -1 if there is none. With limits, by where each page would stop; the last ones may not reach the notch.
    int FindNearestPage(float scroll, std::optional<Limits> limits = {}) const;

    void StartMove(int page);
    void RestAtPage();
    float Drift(float sixtieths); // of a second
    void Scroll(float seconds);
    void UpdateCurrentPage();

    State state = State::Idle;
    ComponentSwipiePage::Culling culling = ComponentSwipiePage::Culling::Enabled;
    int shownPage = 0; // the one at the notch, which it has written to currentPage itself
    int formerPage = 0;
    int formerTarget = 0;
    bool isLeafingBack = false;
    int movePage = 0;
    float targetDelay = 0;
    float speed = 0; // in a sixtieth of a second
    float snapStart = 0;
    float snapElapsed = 0;
    float snapDuration = 0;
    float scrollbarAlpha = 0;
    float scrollbarWait = 0;

    uint32_t finger = 0; // id of the touch that drags it
    int tappedPage = -1;
    float fingerStart = 0;
    float fingerNow = 0;
    float scrollAtStart = 0;
    bool isFar = false; // the finger has moved away from where it went down

    uint32_t seenMoves = 0;
    uint32_t movesAtRest = UINT32_MAX; // the scroll position is at a page until the move count exceeds this
    bool isSightChanged = true;        // the set of visible pages may have changed although nothing has scrolled
    bool isJumpPending = true;
    bool isTouchLocked = false;
    bool wasIdle = true;
};
}
