#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
class UICallback;

namespace VelloUI
{
class UIScreen;
}

// The root of a screen. It scales the screen's design size to the display, lays out its children, and provides what all
// its components share: string table, font sizes, data sources and script functions.
class ComponentScreen : public Component
{
public:
    ComponentScreen();
    ~ComponentScreen() override;

    Property<int32_t> screenPriority{this, "screenPriority", 0}; // screens with a higher priority are on top
    Property<AsciiString> stringTable{this, "stringtable"};
    Property<bool> blocksInputFromGame{this, "blocksinputfromgame", false};
    Property<bool> maintainViewportHeight{this, "maintainViewportHeight", false};
    Property<bool> maintainViewportWidth{this, "maintainViewportWidth", false};
    Property<bool> autoFinalLoad{this, "autoFinalLoad", false}; // loads all texts and pictures in the first update
    Property<AsciiString> fontDisplayGroup{this, "fontDisplayGroup"};
    Property<AsciiString> transitionIn{this, "transitionIn", "none"}; // "None", "Zoom" or "SweepLeft"
    Property<float> transitionInTime{this, "transitionInTime", 0};
    Property<AsciiString> transitionInLerp{this, "transitionInLerp", "EaseOutEaseIn"};
    Property<AsciiString> transitionInAnimation{this, "transitionInAnimation", "TransitionIn"};
    Property<AsciiString> transitionOut{this, "transitionOut", "none"};
    Property<float> transitionOutTime{this, "transitionOutTime", 0};
    Property<AsciiString> transitionOutLerp{this, "transitionOutLerp", "EaseOutEaseIn"};
    Property<AsciiString> transitionOutAnimation{this, "transitionOutAnimation", "TransitionOut"};
    Property<AsciiString> scaleToViewportMode{this, "scaleToViewportMode", "Scale"};
    Property<bool> ignoreSafeZoning{this, "ignoreSafeZoning", false};
    Property<AsciiString> gameTask{this, "gameTask"};
    Property<AsciiString> allowedFontSizes{this, "allowedFontSizes"};
    Property<AsciiString> allowedFontSizesMaster{this, "allowedFontSizesMaster"};
    Property<AsciiString> resolvedAllowedFontSizes{this, "resolvedAllowedFontSizes"};
    Property<bool> originFromCenter{this, "originFromCenter", false};

    ComponentEvent<> screenLoadedEvent{this, "OnScreenLoaded"};
    ComponentEvent<> screenDisplayedEvent{this, "OnScreenDisplayed"}; // when it is enabled for the first time
    ComponentEvent<> screenRemovedEvent{this, "OnScreenRemoved"};
    ComponentEvent<> screenEnabledEvent{this, "OnScreenEnabled"};
    ComponentEvent<> screenDisabledEvent{this, "OnScreenDisabled"};
    ComponentEvent<> transitionOutBeginEvent{this, "OnScreenTransitionOutBegin"};
    ComponentEvent<> transitionInCompleteEvent{this, "OnScreenTransitionInComplete"};

    // Showing and hiding. If a transition is reversed, it continues from its current position and drops the old
    // callback.
    using Completion = Delegate<void(ComponentScreen&)>;
    void Show(); // also if it is just leaving
    void TransitionIn(Completion onComplete = {});
    void TransitionOut(Completion onComplete = {}); // disables the screen when it has ended
    void TransitionOut(bool removeWhenFinished);
    bool IsTransitioningIn() const { return phase == Phase::In; }
    bool IsTransitioningOut() const { return phase == Phase::Out; }

    void SetDesignSize(Vector2 size);
    const std::vector<float>& GetResolvedAllowedFontSizes() const { return resolvedFontSizes; } // empty: any

    // Script functions for this screen only
    void AddScreenCallback(const UICallback* callback); // the first one added under a name wins
    void RemoveScreenCallback(const UICallback* callback);
    const UICallback* FindScreenCallback(EventCommandId name) const;
    void SetUIScreen(VelloUI::UIScreen* screen) { uiScreen = screen; } // the code behind the screen
    VelloUI::UIScreen* GetUIScreen() const { return uiScreen; }

    TaggedMatrix GetLocalTransform() const override { return screenTransform; }
    const TaggedMatrix& GetWorldTransform() const override { return screenTransform; }
    const TaggedMatrix* GetInverseWorldTransform() const override { return hasInverse ? &inverseTransform : nullptr; }
    Rectangle GetLocalRect() const override;
    Rectangle GetContentRect() const override { return GetLocalRect(); }
    const ClipRegion& GetClipRegion() const override;
    bool BlocksInputFromGame() const override { return blocksInputFromGame; }
    void InvalidateLayout() override;

    VelloUI::DataSourceProvider* FindDataSource(const AsciiString& source) const override;
    std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> GetDataSources() const override;
    void GetReservedAnimationNames(std::vector<AsciiString>& names) const override;

    void Update(float seconds) override;
    void OnFirstUpdate() override;
    void OnEnabledFirstUpdate() override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    Rectangle GetTouchBounds() const override;

private:
    enum class Phase
    {
        Steady,
        In,
        Out
    };
    enum class Movement
    {
        Invalid = -1,
        None,
        Zoom,
        SweepLeft
    };
    enum class Scaling
    {
        Invalid = -1,
        None,
        KeepAspect,
        ScaleX,
        ScaleY,
        Scale
    };

    struct Transition
    {
        Completion onComplete;
        float elapsed = 0;
        float begin = 0; // value of `elapsed` at the start
        float end = 0;   // when it is complete
        Vector3 startOffset, endOffset;
        Vector3 startScale = Vector3::One, endScale = Vector3::One;
    };

    static Movement ParseMovement(const AsciiString& text);
    static Scaling ParseScaling(const AsciiString& text);
    Rectangle GetArea() const; // the area that the screen fills
    Vector2 GetViewportScale() const;
    void UpdateScreenTransform();
    void BeginTransition(Phase newPhase, Completion onComplete);
    void AdvanceTransition(float seconds);
    void CompleteTransitionIn();
    void CompleteTransitionOut();
    void ApplyEnabledState();
    void PerformScreenLayout();
    void ParseAllowedFontSizes();
    template <typename Function>
    void ForEachInTree(Function function);

    TaggedMatrix screenTransform;
    TaggedMatrix inverseTransform;
    Rectangle screenArea{-1, -1, -1, -1};
    Vector2 designSize{-1, -1};
    Transition transition;
    Vector3 currentOffset;
    Vector3 currentScale = Vector3::One;
    std::vector<float> resolvedFontSizes;
    std::map<AsciiString, const UICallback*> callbacks;
    VelloUI::UIScreen* uiScreen = nullptr;
    Phase phase = Phase::Steady;
    bool hasInverse = false;
    bool isTransformDirty = true;
    bool isLayoutValid = false;
    bool isFirstDisplayPending = true;
};

// A dialog. While it is shown, the screens below it are paused and take no input.
class ComponentScreenDialog : public ComponentScreen
{
};
}
