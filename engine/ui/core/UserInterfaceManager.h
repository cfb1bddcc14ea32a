#pragma once

#include "engine/core/Mutex.h"
#include "engine/core/Singleton.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/InputEvent.h"
#include "engine/ui/core/ScreenEntry.h"
#include "engine/ui/core/UIMessage.h"
#include "engine/ui/core/UserInterfaceLayers.h"

#include <span>
#include <unordered_map>

namespace Tavrel
{
class ComponentStyles;
class DpadFocusManager;
class InputManager;
class Prefabs;
class StringTable;
class TouchHeatMaps;
class UIDebuggerController;
class UITextures;
struct VelloUIProjectConfiguration;

// Everything that is shown in 2D: loads, updates and draws screens and passes the player's input to them. The game
// calls Update and then the drawing functions once a frame, and HandleInputEvent whenever the player does something.
//
// Workers may load screens; everything else runs on the main thread.
class UserInterfaceManager : public Singleton<UserInterfaceManager>
{
public:
    UserInterfaceManager(const VelloUIProjectConfiguration& project, const AsciiString& sku);
    ~UserInterfaceManager();
    static bool Exists(); // false as soon as its destruction begins

    const VelloUIProjectConfiguration& GetProjectInfo() const { return *project; }
    Component* GetRoot() const { return root.Get(); } // parent of all screens; the last one is on top

    // Frames
    void Update(float seconds);              // once per frame
    void QueueCall(Delegate<void()> call);   // runs at the end of the next update; can be called from any thread
    void BringToFront(Component& component); // moves it above its siblings after the update
    void SetUpdateMask(int mask) { updateMask = mask; }
    int GetUpdateMask() const { return updateMask; }
    void SetPhase(uint32_t newPhase); // 1: the running game; 2: the layers for notices above everything
    uint32_t GetPhase() const { return phase; }

    // Drawing, from the lowest layer to the highest
    void DrawLayer(int number);
    void DrawAllLayers();
    const UserInterfaceLayers& GetLayers() const { return *layers; }
    int GetDefaultLayer() const; // its number; for screens that don't choose one

    // Geometry, in pixels
    Vector2 GetScreenSize() const { return screenSize; }
    const Rectangle& GetViewportRect() const { return viewport; } // the part of the screen that is safe to use
    void SetViewportInsets(float left, float top, float right, float bottom); // as fractions of the screen
    Vector2 GetLayoutSize() const;  // the size that screens are designed for, unless they have their own
    Vector2 GetLayoutScale() const; // from layout size to pixels
    float GetUniformLayoutScale() const;
    const ClipRegion& GetScreenRegion() const { return screenRegion; }
    void SetScreenSize(Vector2 size);

    // Screens, by their file name without folder and extension
    ScreenEntry* LoadScreen(const AsciiString& name, bool isShownWhenLoaded, bool inBackground,
                            ScreenEntry::Listener onLoaded = {}, ScreenEntry::Listener onTransitionIn = {});
    ComponentScreen* LoadScreenNow(const AsciiString& name); // hidden at first; null if it can't be loaded
    ComponentScreen* LoadAndShowScreen(const AsciiString& name);
    ComponentScreen* ShowScreen(const AsciiString& name);       // creates an empty screen if there is no file
    ComponentScreen* FindScreen(const AsciiString& name) const; // null if it isn't loaded
    ScreenEntry* FindScreenEntry(const AsciiString& name) const;
    AsciiString GetScreenPath(const AsciiString& name) const;
    bool ScreenFileExists(const AsciiString& name) const;
    bool RemoveScreenByName(const AsciiString& name); // waits until scripts and updates have ended
    void QueueRemoveScreen(const AsciiString& name);  // in the next update
    void RemoveComponent(Component* component);
    bool IsScreenActive(const Component& screen) const; // is enabled, and its layer is drawn in the current phase

    // Loads the files that a screen needs before it is created or shown. Called in each frame until it returns true.
    Delegate<bool(const AsciiString& screen)> prepareScreen;

    Event<ComponentScreen&> screenAdded; // added to the tree
    Event<ComponentScreen&> screenRemoved;
    Event<ComponentScreen&> screenLoaded;
    Event<ComponentScreen&> screenDisplayed;
    Event<ComponentScreen&> screenEnabled;
    Event<ComponentScreen&> screenDisabled;
    Event<Component&> buttonPressed;
    Event<Component&> textEdited; // in a text field
    Event<Component&> textEditFinished;
    Event<Component&, Component*> triggerFired; // with the component that caused it, if any

    // The debug console for screens, on top of everything
    void SetDebuggerShown(bool isShown);
    bool IsDebuggerShown() const;

    // Components
    // Also creates the children that belong to the type. An unknown type is logged and gives a plain component.
    SmartPtr<Component> CreateComponent(ComponentTypeId type, const ComponentInstantiationDefinition* asker = nullptr);
    SmartPtr<Component> Instantiate(const ComponentInstantiationDefinition& description);
    Component* CreateComponentOfType(Component* parent, const AsciiString& typeName, const AsciiString& name);
    Component* ResolvePath(Component& from, const AsciiString& path) const;    // also accepts "parentRoot"
    Component* FindComponentByPath(const AsciiString& path) const;             // starts at the root
    GameCore::GameCoreEntity* FindEntityByPath(const AsciiString& path) const; // also accepts "$ROOT_Layer$.menu"

    // Styles: values for properties that a component doesn't set itself
    const ComponentInstantiationDefinition* GetStyle(const AsciiString& name);
    void RequestStyleOverrideFile(const AsciiString& path); // in the next update; empty: restores the styles

    // Texts
    StringTable* GetStringTable(const AsciiString& name); // loads it if necessary; null if that fails
    StringTable* GetDefaultStringTable() const { return defaultStringTable; }

    // Scripts
    ScriptResult ExecuteCallback(Component& self, EventCommandId function, UICallback::Arguments arguments);
    bool BroadcastMessage(const UIMessage& message); // false if a listener aborted it
    UIMessageListeners& GetMessageListeners() { return messageListeners; }

    // Input
    bool HandleInputEvent(const UIInputEvent& event);           // true if handled; otherwise it is for the game
    void SetFocus(Component* component, bool isLocked = false); // a locked focus stays until it is cleared
    void ClearFocus(const Component* component);                // only if it has the focus
    Component* GetFocus() const { return focus.Get(); }
    void SetInputRestriction(Component* component); // others ignore touches unless their ignoreSingleInput is set
    Component* GetInputRestriction() const { return inputRestriction.Get(); }
    bool CaptureTouch(uint32_t touchId, Component& component); // false if another component has it
    void ReleaseTouch(uint32_t touchId, const Component& component);
    const UITouchInfo* GetTouch(uint32_t touchId) const;
    Component* FindButtonAt(Vector2 point) const;            // the one that a touch would press; null if there is none
    std::vector<Component*> GetDrawnAt(Vector2 point) const; // everything that can be seen there, topmost first
    Vector2 GetPointerPosition() const { return pointer.position; } // of the first finger or the mouse
    void TurnWheel(Vector2 point, int right, int down);             // scrolls what is there, by so many notches
    void MovePointer(Vector2 position);                             // for a mouse without a button
    uint32_t GetPointerId() const { return pointer.id; }            // 0: no finger is down

    DpadFocusManager& GetDpadFocus() { return *dpadFocus; }
    TouchHeatMaps* GetHeatMaps() const { return heatMaps.get(); } // null if the project doesn't use them

    // Input that no component has handled. The game sets the flag if it has handled it.
    struct InputDelegates
    {
        Delegate<void(int key, bool&handled)> keyDown, keyUp;
        Delegate<void(const UITouchInfo&, bool&handled)> touchPressed, touchMoved, touchReleased, tap;
        Delegate<void(const std::string&, bool& handled)> text;
    };
    InputDelegates inputDelegates;

    // Pictures
    UITextures& GetTextures() { return *textures; }
    SmartPtr<EffectPropertyValues> CreateAddColourValues(Vector4 added); // null if it adds nothing
    void OnFileChanged(const AsciiString& path);                         // reloads textures, drawings and styles
    float PlayAnimationOnScreens(const AsciiString& name);

    void OnComponentDestroyed(const Component& component);
    void MarkDrawListsDirty() { areDrawListsDirty = true; } // call it after changes of visibility or layer

    // The sizes in a font display group; empty: any size
    Delegate<std::vector<float>(const AsciiString& displayGroup)> fontSizesOfGroup;

private:
    friend class Component;
    friend class UIAnimationInstance;

    struct AnimationEvent
    {
        SmartPtr<Component> component;
        SmartPtr<VelloUI::UICallbackList> commands; // null: the animation has ended
        AsciiString finishedAnimation;
    };

    // Frames
    void UpdateScreens(float seconds);
    void BeginLateScreens();
    void DispatchAnimationEvents();
    void PostAnimationEvent(Component& component, SmartPtr<VelloUI::UICallbackList> commands);
    void PostAnimationFinished(Component& component, const AsciiString& name);
    void RunQueuedCalls();
    void UpdateScreenSize();
    void UpdateDataBindings();
    void UpdateDrawLists();
    void DrawLayerContents(UserInterfaceLayer& layer);
    void DrawLayerIntoTexture(UserInterfaceLayer& layer);
    void AddToDrawLists(Component& component, int parentLayer, std::map<int, std::vector<Component*>>& lists);
    void OnDrawingChanged(Component& component, bool looksDifferent); // looksDifferent is false if it has only moved

    // Screens
    ScreenEntry& FindOrAddScreenEntry(const AsciiString& name);
    std::shared_ptr<const ComponentInstantiationDefinition> ReadDescription(const AsciiString& path);
    void BeginLoading(ScreenEntry& entry, bool inBackground);
    void FinishPreparedScreens();
    void FinishLoading(const AsciiString& name, const ComponentInstantiationDefinition* description);
    void AttachScreen(SmartPtr<ComponentScreen> screen);
    void NotifyLoaded(ScreenEntry& entry);
    void RemoveScreen(ComponentScreen& screen);

    // Input
    void FinishInputFrame();
    void RecordTouches(float seconds);
    bool RouteEvent(const UIInputEvent& event);
    bool RouteKey(int key);
    bool RoutePress(UITouchInfo& touch);
    bool RouteMove(UITouchInfo& touch);
    bool RouteRelease(UITouchInfo& touch);
    bool PassToGame(const UIInputEvent& event);
    UITouchInfo& GetOrAllocTouch(uint32_t touchId);
    void CollectTargets(Vector2 point);

    void LoadProjectStringTables();
    bool LoadStringTable(const AsciiString& name, StringTable& table) const;
    void StartTexts();
    void StopTexts();
    void UpdateTexts();
    void OnLanguageChanged(DeviceProperties::DevicePropertyName, const std::string&, const std::string&);
    void OnFontCacheRefreshed() { areTextsOutdated = true; }

    bool isEnding = false;
    const std::unique_ptr<VelloUIProjectConfiguration> project;
    std::unique_ptr<Prefabs> prefabs;
    SmartPtr<Component> root;

    // Frames
    uint64_t lastFrame = UINT64_MAX;
    uint32_t phase = UserInterfaceLayer::GamePhase;
    int updateMask = -1;
    GameCore::GameCoreEntityWeakPtr<ComponentScreenDialog> dialog; // the topmost dialog
    std::vector<GameCore::GameCoreEntityWeakPtr<Component>> toFront;
    std::vector<AnimationEvent> animationEvents;
    std::mutex queueLock;
    std::vector<Delegate<void()>> queuedCalls;
    UIMessageListeners messageListeners;
    std::vector<Component*> boundComponents; // components with data bindings
    uint32_t seenDataRevision = 0;

    // Layers and geometry
    std::unique_ptr<UserInterfaceLayers> layers;
    bool areDrawListsDirty = true;
    Vector2 screenSize;
    Rectangle insets;
    Rectangle viewport;
    ClipRegion screenRegion;

    // Screens
    std::vector<std::unique_ptr<ScreenEntry>> screens;
    std::vector<AsciiString> screensToRemove;
    // By path, for screens that have been removed: null until they come back, since they may well do so again
    std::map<AsciiString, std::shared_ptr<const ComponentInstantiationDefinition>> descriptions;
    std::unique_ptr<UIDebuggerController> debugger;

    // Input
    GameCore::GameCoreEntityWeakPtr<Component> focus;
    GameCore::GameCoreEntityWeakPtr<Component> inputRestriction;
    std::unique_ptr<InputManager> input; // keyboard, touches and controllers
    std::unique_ptr<DpadFocusManager> dpadFocus;
    std::unique_ptr<TouchHeatMaps> heatMaps;
    std::vector<std::unique_ptr<UITouchInfo>> touches; // lifted ones are reused
    std::vector<Component*> targets;                   // targets of the current event
    UITouchInfo pointer;                               // follows the first finger while it is down
    bool isFocusLocked = false;

    // Shared resources
    std::unique_ptr<ComponentStyles> styles;
    std::map<AsciiString, std::unique_ptr<StringTable>> stringTables;
    StringTable* defaultStringTable = nullptr;
    bool areTextsOutdated = false; // the language or the fonts have changed
    std::unique_ptr<UITextures> textures;
    SmartPtr<Effect> addColourEffect; // loaded when it is first needed
};
}
