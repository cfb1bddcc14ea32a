#pragma once

#include "engine/core/Rectangle.h"
#include "engine/core/TaggedMatrix.h"
#include "engine/entity/DataSource.h"
#include "engine/entity/GameCoreEntity.h"
#include "engine/ui/core/ClipRegion.h"
#include "engine/ui/core/ComponentEvent.h"
#include "engine/ui/core/DrawList.h"
#include "engine/ui/core/TouchInfo.h"

#include <map>
#include <optional>

namespace Tavrel
{
class ComponentDefinition;
class ComponentInstantiationDefinition;
class ComponentScreen;
class UIAnimation;
class UIAnimationInstance;
class ComponentDrawing;
struct ComponentStateLoadedData;

// How an animation is to be played.
struct AnimationRequest
{
    AsciiString name;
    bool withChildren = true;
    uint32_t delayMilliseconds = 0;
    std::optional<int> loopCount;                  // overrides the animation's own; negative: endless
    Delegate<void(const AsciiString&)> onFinished; // called for each component that plays it, after the first end
};

// Base of all elements of the user interface: screens, pictures, texts, buttons, triggers.
//
// Components that don't change cost nothing. A component is updated only while it is awake: after its properties or its
// position have changed, while an animation runs, and for one more frame each time Update calls Wake. What it draws is
// kept and drawn again until something changes. Property changes are noticed automatically; for other changes, call one
// of the Mark functions.
class Component : public GameCore::GameCoreEntity
{
    friend class ComponentEventBase;
    ComponentEventBase* lastEvent = nullptr; // the events below register themselves here
    std::unique_ptr<ComponentEventBase::Handlers> eventHandlers;

public:
    Component();
    ~Component() override;

    // Properties, which can be set by files, styles, scripts, animations and code
    Property<bool> visible{this, "visible", true};
    Property<bool> updating{this, "updating", true}; // false: neither updated nor drawn
    Property<bool> inputEnabled{this, "inputEnabled", false};
    Property<bool> ignoreSingleInput{this, "ignoreSingleInput", false}; // ignores input restrictions
    Property<int32_t> layer{this, "layer", -1};                         // draw layer; -1: the parent's
    Property<int32_t> layerOffset{this, "layerOffset", 0};              // added to the parent's layer
    Property<AsciiString> layerName{this, "layerName"};                 // kept in sync with `layer`
    Property<int32_t> resolvedLayer{this, "resolvedLayer", -1};
    Property<AsciiString> resolvedLayerName{this, "resolvedLayerName"};
    Property<int32_t> updateMask{this, "updateMask", -1}; // -1: the parent's
    Property<int32_t> animationUpdateMask{this, "animationUpdateMask", -1};
    Property<AsciiString> userData{this, "userData"};

    // Events. Listeners to touches and keys set the flag if they have handled them.
    ComponentEvent<UIPropertyMapEntryGeneric&> propertyChangedEvent{this, "OnPropertyChangedEvent"};
    ComponentEvent<const AsciiString&> animationFinishedEvent{this, "OnAnimationFinishedEvent"};
    ComponentEvent<> finishedLoadingEvent{this, "OnFinishedLoadingEvent"};
    ComponentEvent<> beforeResetEvent{this, "OnBeforeResetEvent"};
    ComponentEvent<> resetEvent{this, "OnResetEvent"};
    ComponentEvent<Vector2, bool&> touchDownEvent{this, "OnTouchDownEvent"};
    ComponentEvent<Vector2, bool&> touchDownObscuredEvent{this, "OnTouchDownObscuredEvent"};
    ComponentEvent<Vector2, bool&> touchDownOutsideEvent{this, "OnTouchDownOutsideEvent"};
    ComponentEvent<Vector2, bool&> touchUpEvent{this, "OnTouchUpEvent"};
    ComponentEvent<Vector2, bool&> touchUpHeldOutsideEvent{this, "OnTouchUpHeldOutsideEvent"};
    ComponentEvent<Vector2, bool&> touchMovedEvent{this, "OnTouchMovedEvent"};
    ComponentEvent<Vector2, bool&> touchMovedOutsideEvent{this, "OnTouchMovedOutsideEvent"};
    ComponentEvent<> focusLostEvent{this, "OnFocusLostEvent"};
    ComponentEvent<> focusGainedEvent{this, "OnFocusGainedEvent"};
    ComponentEvent<> firstUpdateEvent{this, "OnFirstUpdate"};
    ComponentEvent<> enabledFirstUpdateEvent{this, "OnEnabledFirstUpdate"};
    ComponentEvent<const UITouchInfo&, bool&> multiTouchDownEvent{this, "OnMultiTouchDownEvent"};
    ComponentEvent<const UITouchInfo&, bool&> multiTouchMovedEvent{this, "OnMultiTouchMovedEvent"};
    ComponentEvent<const UITouchInfo&, bool&> multiTouchUpEvent{this, "OnMultiTouchUpEvent"};
    ComponentEvent<int, bool&> keyEvent{this, ""}; // only for code

    // The tree
    Component* GetUIParent() const { return uiParent; }
    Component* GetFirstChild() const { return static_cast<Component*>(GameCoreEntity::GetFirstChild()); }
    Component* GetNextSibling() const { return static_cast<Component*>(GameCoreEntity::GetNextSibling()); }
    Component* GetNextInTree(const Component* root) const { return static_cast<Component*>(NextInSubtree(root)); }
    Component* FindChild(const AsciiString& name) const;
    Component* FindDescendant(const AsciiString& name) const; // returns the nearest one
    // Finds a component by path: "a.b" is a child of a, "a@b" is anywhere below a, ":b" is a child of the screen, "^b"
    // is the nearest ancestor of that name, "a[key]" is an indexed child such as a page. "this", "parent" and
    // "parentscreen" also work. Returns null if any part of the path is missing.
    Component* FindComponent(std::string_view path) const;
    template <typename T>
    T* FindComponent(std::string_view path) const
    {
        return GameCore::Cast<T>(FindComponent(path));
    }
    bool IsDescendantOf(const Component* other) const;
    ComponentScreen* FindParentScreen() const; // may return itself
    virtual Component* GetIndexedChild(const AsciiString& /*key*/) { return nullptr; }
    bool FireCodeTrigger(const AsciiString& id, Component* invoker); // fires the screen's trigger "triggers.code.ID"

    // State, which also depends on all ancestors
    bool IsVisible() const { return isParentVisible && visible; }
    bool IsUpdating() const { return isParentUpdating && updating; }
    bool IsInputEnabled() const { return isParentInputEnabled && inputEnabled; }
    bool IsShown() const { return IsEnabled() && IsVisible() && IsUpdating(); }
    bool IsAttachedToRoot() const;
    int GetEffectiveUpdateMask() const;
    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override; // 1: enabled, 2: visible, 3: inputEnabled

    // Frames
    void Wake(); // updates it in the next frame
    virtual void Update(float seconds);
    virtual void OnFirstUpdate() {}
    virtual void OnEnabledFirstUpdate() {} // the first update after each change of "enabled"
    float GetTimeScale() const;            // 1: normal speed
    void SetAnimationSpeed(float speed) { animationSpeed = speed; }
    void Reset(); // restores the loaded properties, here and in everything below

    // Geometry. Components without a position of their own return their parent's.
    virtual TaggedMatrix GetLocalTransform() const { return {}; }
    virtual const TaggedMatrix& GetWorldTransform() const;        // to screen coordinates
    virtual const TaggedMatrix* GetInverseWorldTransform() const; // null if there is none
    virtual Rectangle GetScreenRect() const { return {}; }
    virtual Rectangle GetLocalRect() const { return {}; }
    virtual Rectangle GetTexCoordRect() const { return {0, 0, 1, 1}; }
    virtual Rectangle GetContentRect() const;        // the area for its children
    virtual Rectangle GetLayoutMargins() const;      // distance that the layout keeps from its edges
    virtual const ClipRegion& GetClipRegion() const; // the area in which its children are visible
    virtual Colour GetDerivedColour() const;         // combined with the ancestors' colours
    Vector2 LocalToScreen(Vector2 point) const { return GetWorldTransform().TransformPoint(point); }
    Vector2 ScreenToLocal(Vector2 point) const; // far away if there is no inverse transform

    // Layout and drawing
    void MoveChild(GameCoreEntity& child, int index) override;
    virtual void InvalidateLayout();      // updates its children's layout in the next frame
    virtual void ApplyPercentageLayout(); // calculates its size and position from the parent's
    virtual void ApplyAnchors();
    void MarkTransformDirty() { MarkDirty(TransformDirty | ClipDirty | DrawingDirty); }
    void MarkClipDirty() { MarkDirty(ClipDirty | LooksDirty | DrawingDirty); } // for the outline and the picture on it
    void MarkColourDirty() { MarkDirty(ColourDirty | DrawingDirty); }
    void MarkDrawingDirty() { MarkDirty(LooksDirty | DrawingDirty); }
    void RefreshDerivedState();                                 // now instead of at the end of the update
    virtual void Render(DrawList&) {}                           // draws itself; only called when something has changed
    virtual bool IsDrawnInWholePixels() const { return false; } // at any position
    virtual bool IsStrictSortChildren() const;
    virtual bool IsStrictlySorted() const { return true; } // false: may change places with components that it overlaps
    virtual void FinishDeferredLoading() {}                // loads texts and pictures before they are first visible
    virtual int GetLayerForChildren(int ownLayer) const { return ownLayer; } // for those on their parent's

    // Input. Points are in the component's own coordinates.
    bool CanReceiveInput() const;
    virtual bool IsMultiTouchEnabled() const { return false; }
    virtual bool HandlesKey(int /*key*/) const { return false; }
    virtual bool BlocksInputFromGame() const { return false; } // touches reach nothing behind it, not even the game
    bool IsPointInside(Vector2 screenPoint) const;
    bool IsInputBlockedAt(Vector2 screenPoint) const; // by this component or one below it
    // Removes the parts of the rectangle that are covered by components above the target. Returns false if nothing is
    // left.
    bool ClipToUnoccluded(Rectangle& rectangle, const Component& target, bool& isPassed) const;
    bool HasFocus() const;
    bool IsFocusInSubtree() const;
    void RequestFocus();
    void ReleaseFocus();
    virtual void OnTouchDown(Vector2 point, bool& handled) { touchDownEvent(*this, point, handled); }
    virtual void OnTouchDownObscured(Vector2 point, bool& handled) { touchDownObscuredEvent(*this, point, handled); }
    virtual void OnTouchDownOutside(Vector2 point, bool& handled) { touchDownOutsideEvent(*this, point, handled); }
    virtual void OnTouchUp(Vector2 point, bool& handled) { touchUpEvent(*this, point, handled); }
    virtual void OnTouchUpHeldOutside(Vector2 point, bool& handled) { touchUpHeldOutsideEvent(*this, point, handled); }
    virtual void OnTouchMoved(Vector2 point, bool& handled) { touchMovedEvent(*this, point, handled); }
    virtual void OnTouchMovedOutside(Vector2 point, bool& handled) { touchMovedOutsideEvent(*this, point, handled); }
    virtual void OnMultiTouchDown(const UITouchInfo&, bool& /*handled*/) {}
    virtual void OnMultiTouchMoved(const UITouchInfo&, bool& /*handled*/) {}
    virtual void OnMultiTouchUp(const UITouchInfo&, bool& /*handled*/) {}
    virtual void OnKeyEvent(int key, bool& handled) { keyEvent(*this, key, handled); }
    bool receivesObscuredTouches = false; // including those that a component above has already handled
    bool receivesOthersMoves = false;     // even while another component has the focus or the touch
    bool receivesHandledKeys = false;

    // Animations
    UIAnimationInstance* FindAnimation(const AsciiString& name) const;
    UIAnimationInstance& AddAnimation(SmartPtr<const UIAnimation> animation); // replaces one of the same name
    float PlayAnimation(const AnimationRequest& request); // returns the seconds until the end, including children
    float PlayAnimation(const AsciiString& name) { return PlayAnimation(AnimationRequest{name, true, 0, {}, {}}); }
    void StopAnimation(const AsciiString& name, bool withChildren);
    void StopAllAnimations(bool withChildren);
    bool IsAnimationPlaying(const AsciiString& name, bool withChildren) const; // empty name: any animation
    bool HasAnimation(const AsciiString& name, bool withChildren) const;
    void SeekAnimation(const AsciiString& name, bool withChildren, float seconds, bool runEvents);
    const AsciiString& GetFinishedAnimationName() const; // only set while listeners are notified of its end
    virtual void OnAnimationStarted(UIAnimationInstance&) {}
    virtual void OnAnimationFinished(UIAnimationInstance&) {}
    virtual void GetReservedAnimationNames(std::vector<AsciiString>&) const {}

    // States are named sets of property values for this component and everything below it. "~default" is the state
    // without changes.
    bool SetState(const AsciiString& name); // false if no component has such a state
    virtual bool AcceptsStyleProperty(const AsciiString& /*name*/) const { return false; } // whether styles can set it

    // Data. A binding sets a property from a path in a data source whenever the data changes.
    virtual VelloUI::DataSourceProvider* FindDataSource(const AsciiString& source) const; // searches upwards from here
    virtual std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> GetDataSources() const;
    void BindProperty(const AsciiString& property, const VelloUI::DataSourcePath& path);
    virtual void RefreshDataBindings();
    // Refreshes the bindings whenever the source's version changes. If there is no source, it logs the name.
    void WatchDataSource(const AsciiString& name, VelloUI::DataSourceProvider* source);
    void MarkDataBindingsDirty();
    void SetPropertyFromData(const AsciiString& property, const Json::Value& value);
    virtual void SetDataValue(const AsciiString& text); // sets its main content, such as the text or the picture
    virtual AsciiString GetStringTableName() const { return {}; }
    virtual void OnFileChanged(const AsciiString& /*path*/) {} // only while content is being edited
    virtual void OnStringTableChanged() {}
    virtual void OnAllowedFontSizesChanged() {}
    virtual bool GetDropDownValues(const AsciiString& /*key*/, std::vector<AsciiString>&) const { return false; }

    // Creation from files
    void ApplyDefinition(const ComponentDefinition& definition);
    void ApplyDescription(const ComponentInstantiationDefinition& description);
    void ApplyStyle(); // call it again after the style has changed
    void TakeBackStyle(const ComponentInstantiationDefinition& style, const Component& fresh); // one of its type
    DefaultId GetStyleName() const { return styleName; }
    virtual void OnCreated() {} // called when its properties and children are set, before it is loaded
    const ComponentDefinition* GetDefinition() const { return definition; }
    SmartPtr<GameCoreEntity> Clone() const override;
    void CopyBehaviourFrom(const Component& source); // copies states, animations, scripts and bindings
    ComponentEventBase* FindEvent(const AsciiString& name) const;

    // For debugging: describes the component, its properties and everything below it
    AsciiString DumpToString() const;
    AsciiString DescribeAnimations(const AsciiString& name) const;

    // Derived classes call the base class first.
    void OnLoaded() override;
    void OnLoadComplete() override { RefreshDataBindings(); }
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    bool CanBeChildOf(const GameCoreEntity& newParent) const override;

protected:
    enum Dirt : uint8_t
    {
        TransformDirty = 1, // its position, rotation or scale
        ClipDirty = 2,      // its outline on the screen
        ColourDirty = 4,
        DrawingDirty = 8, // what it draws, or where
        LooksDirty = 16,  // what it draws, wherever it is
        AllDirty = 31
    };
    void MarkDirty(int dirt);
    int GetDirt() const { return dirt; }

    // For classes that read data themselves: RefreshDataBindings is called even if no property is bound.
    void FollowDataSources() { GetDataLinks(); }

    // Hides or stops this component and everything below it, regardless of their properties. Containers use it for
    // content that is out of sight.
    void HoldBack(bool isHidden, bool isStopped);

    // Updates transform, outline and colour, as far as GetDirt says so. The ancestors are already up to date.
    virtual void UpdateDerivedState() {}
    // The part of the screen where touches can hit this component; empty if there is none.
    virtual Rectangle GetTouchBounds() const { return {}; }

    virtual bool IsPlacement(const UIPropertyMapEntryGeneric&) const { return false; } // true if it only moves it
    virtual AsciiString DumpHead() const { return {}; } // extra lines for the dump, before the properties
    virtual void OnDescendantAdded(Component&) {}       // at any depth
    virtual void OnDescendantRemoved(Component&) {}     // at any depth
    void OnAddedToParent(GameCoreEntity& newParent, GameCore::AttachReason reason) override;
    void OnChildRemoved(GameCoreEntity& child, GameCore::AttachReason reason) override;

private:
    friend class UIAnimationInstance;
    friend class UserInterfaceLayer;
    friend class UserInterfaceManager;

    struct Playback;
    struct DataLinks; // only few components have them

    // ComponentFrame.cpp
    void UpdateTree(float seconds);
    void RunFrame(float seconds);
    void BeginUpdates();
    void RefreshTree(int inheritedDirt);
    void MergeTouchBounds();
    int GetDirtForChildren() const;
    int GetEffectiveAnimationMask() const;
    void InheritState();

    // ComponentInput.cpp
    void CollectTouchTargets(Vector2 point, std::vector<Component*>& targets);
    void CollectKeyTargets(int key, std::vector<Component*>& targets);
    void InsertByLayer(std::vector<Component*>& targets);

    // ComponentAnimation.cpp
    void AdvanceAnimations(float seconds);
    void OnAnimationPlays(UIAnimationInstance& animation);
    void FinishAnimation(UIAnimationInstance& animation);
    void AnnounceFinishedAnimation(const AsciiString& name);
    void CopyAnimationsFrom(const Component& source);

    // ComponentBuild.cpp
    template <typename Function>
    void ForEachStyledProperty(const ComponentInstantiationDefinition& style, Function function);

    // ComponentData.cpp
    void ApplyState();
    void AddState(std::shared_ptr<const ComponentStateLoadedData> state);
    void AddDefinitionComponents();
    void ApplyDefinitionLinks();
    void ApplyDataBinding(const AsciiString& property, const VelloUI::DataSourcePath& path);
    void CheckDataLinks();
    DataLinks& GetDataLinks();
    void SyncLayerName(const UIPropertyMapEntryGeneric& changed);

    Component* uiParent = nullptr;
    const ComponentDefinition* definition = nullptr;
    std::unique_ptr<ComponentDrawing> drawing; // null until it is first drawn
    std::unique_ptr<DataLinks> dataLinks;
    std::unique_ptr<Playback> playback; // null if it has never had an animation
    std::vector<std::shared_ptr<const ComponentStateLoadedData>> states;
    const ComponentStateLoadedData* currentState = nullptr;
    DefaultId styleName;
    Rectangle touchBounds; // including everything below it
    float animationSpeed = 1;
    int drawLayer = -1;

    uint8_t dirt = AllDirty;
    bool hasDirtBelow = true;
    bool isAwake = true;
    bool isAwakeBelow = true;
    bool isParentVisible = true;
    bool isParentUpdating = true;
    bool isParentInputEnabled = true;
    bool isHeldHidden = false; // see HoldBack
    bool isHeldStopped = false;
    bool isFirstUpdatePending = true;
    bool isEnabledFirstUpdatePending = true;
    bool areBindingsDirty = false;
    bool blocksInputBelow = false; // this component or one below it blocks input
    bool isListed = false;         // is in its layer's draw list
    bool hasAnimatedProperties = false;
};
}
