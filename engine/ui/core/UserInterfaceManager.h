#pragma once

#include "engine/core/Mutex.h"
#include "engine/core/Singleton.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/InputEvent.h"
#include "engine/ui/core/ScreenEntry.h"
#include "engine/ui/core/UIMessage.h"
#include "engine/ui/core/UserInterfaceLayer.h"

#include <functional>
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

// Everything that is shown in two dimensions: it loads screens, updates and draws them, and brings them what the player
// does. The game calls HandleInputEvent, Update and the drawing functions in this order.
//
// Screens may be loaded by workers; everything else belongs to the main thread.
class UserInterfaceManager : public Singleton<UserInterfaceManager>
{
public:
    UserInterfaceManager(const VelloUIProjectConfiguration& project, const AsciiString& sku);
    ~UserInterfaceManager();
    static bool Exists(); // until its end begins

    const VelloUIProjectConfiguration& GetProjectInfo() const { return *project; }
    Component* GetRoot() const { return root.Get(); } // holds the screens, the highest one last

    // Frames
    void Update(float seconds);              // once for each frame of the clock
    void QueueCall(Delegate<void()> call);   // at the end of the next update; from any thread
    void BringToFront(Component& component); // of its siblings, after the update
    void SetUpdateMask(int mask) { updateMask = mask; }
    int GetUpdateMask() const { return updateMask; }
    void SetPhase(uint32_t newPhase); // 1: the game runs; 2: the layers for notices over everything
    uint32_t GetPhase() const { return phase; }

    // Drawing, from the lowest layer to the highest
    void DrawLayer(int number);
    void DrawAllLayers();
    void DrawLayers(const std::function<bool(const UserInterfaceLayer&)>& isWanted);

    // Layers
    const std::vector<std::unique_ptr<UserInterfaceLayer>>& GetLayers() const { return layers; }
    UserInterfaceLayer* FindLayer(int number) const;
    int GetLayerIndex(const AsciiString& name) const; // -1 when there is none
    AsciiString GetLayerName(int number) const;
    int GetLayerOffset(int number, int count) const; // so many layers above it, or below; -1 when there is none
    int GetDefaultLayer() const;
    static const AsciiString& GetLayerNameUseParent(); // "< use parent >"

    // Geometry, in pixels
    Vector2 GetScreenSize() const { return screenSize; }
    const Rectangle& GetViewportRect() const { return viewport; }             // what of the screen is safe to use
    void SetViewportInsets(float left, float top, float right, float bottom); // as parts of the screen
    Vector2 GetLayoutSize() const;  // for which screens are designed, unless they tell another
    Vector2 GetLayoutScale() const; // from there to the screen
    float GetUniformLayoutScale() const;
    const ClipRegion& GetScreenRegion() const { return screenRegion; }
    void SetScreenSize(Vector2 size);

    // Screens, by their file's name without folder and extension
    ScreenEntry* LoadScreen(const AsciiString& name, bool isShownWhenLoaded, bool inBackground,
                            ScreenEntry::Listener onLoaded = {}, ScreenEntry::Listener onTransitionIn = {});
    ComponentScreen* LoadScreenNow(const AsciiString& name); // hidden; null if it can't be loaded
    ComponentScreen* LoadAndShowScreen(const AsciiString& name);
    ComponentScreen* ShowScreen(const AsciiString& name);       // an empty one if there is no file
    ComponentScreen* FindScreen(const AsciiString& name) const; // loaded ones
    ScreenEntry* FindScreenEntry(const AsciiString& name) const;
    AsciiString GetScreenPath(const AsciiString& name) const;
    bool ScreenFileExists(const AsciiString& name) const;
    bool RemoveScreenByName(const AsciiString& name); // at the next safe moment while scripts or updates run
    void QueueRemoveScreen(const AsciiString& name);  // in the next update
    void RemoveComponent(Component* component);
    bool IsScreenActive(const Component& screen) const; // it is enabled, and its layer is drawn in this phase

    // Loads the files that a screen needs before it is built or shown. Called each frame until it returns true.
    Delegate<bool(const AsciiString& screen)> prepareScreen;

    Event<ComponentScreen&> screenAdded; // it has joined the tree
    Event<ComponentScreen&> screenRemoved;
    Event<ComponentScreen&> screenLoaded;
    Event<ComponentScreen&> screenDisplayed;
    Event<ComponentScreen&> screenEnabled;
    Event<ComponentScreen&> screenDisabled;
    Event<Component&> buttonPressed;
    Event<Component&> textEdited; // in a field
    Event<Component&> textEditFinished;
    Event<Component&, Component*> triggerFired; // and its invoker, if any

    // The console for people who work on screens, above everything else
    void SetDebuggerShown(bool isShown);
    bool IsDebuggerShown() const;

    // Components
    // With its type's own children. An unknown type gives a plain component and a line in the log.
    SmartPtr<Component> CreateComponent(ComponentTypeId type, const ComponentInstantiationDefinition* asker = nullptr);
    SmartPtr<Component> Instantiate(const ComponentInstantiationDefinition& description);
    Component* CreateComponentOfType(Component* parent, const AsciiString& typeName, const AsciiString& name);
    Component* ResolvePath(Component& from, const AsciiString& path) const;    // with "parentRoot"
    Component* FindComponentByPath(const AsciiString& path) const;             // from the root
    GameCore::GameCoreEntity* FindEntityByPath(const AsciiString& path) const; // also "$ROOT_Layer$.menu"

    // Styles: values that components take when they have none themselves
    const ComponentInstantiationDefinition* GetStyle(const AsciiString& name);
    void RequestStyleOverrideFile(const AsciiString& path); // replaces styles in the next update; empty: none
    void ReloadStyle(const AsciiString& name);

    // Texts
    StringTable* GetStringTable(const AsciiString& name); // loads it; null if that fails
    StringTable* GetDefaultStringTable() const { return defaultStringTable; }
    void ReloadStringTables(); // whose files have changed

    // Scripts
    ScriptResult ExecuteCallback(Component& self, EventCommandId function, UICallback::Arguments arguments);
    bool BroadcastMessage(const UIMessage& message); // false if a listener has aborted it
    UIMessageListeners& GetMessageListeners() { return messageListeners; }

    // Input
    bool HandleInputEvent(const UIInputEvent& event); // whether the interface took it; otherwise the game may have it
    void SetFocus(Component* component, bool isLocked = false); // a locked focus stays until it is cleared
    void ClearFocus(const Component* component);                // when it has the focus
    Component* GetFocus() const { return focus.Get(); }
    void SetInputRestriction(Component* component); // only it takes touches, and those that ignore restrictions
    Component* GetInputRestriction() const { return inputRestriction.Get(); }
    bool CaptureTouch(uint32_t touchId, Component& component); // false if another one has it
    void ReleaseTouch(uint32_t touchId, const Component& component);
    const UITouchInfo* GetTouch(uint32_t touchId) const;
    Vector2 GetPointerPosition() const { return pointer.position; }
    uint32_t GetPointerId() const { return pointer.id; } // 0: no finger is down

    DpadFocusManager& GetDpadFocus() { return *dpadFocus; }
    TouchHeatMaps* GetHeatMaps() const { return heatMaps.get(); } // null if the project doesn't use them

    // Input that no component has taken; the game sets the flag if it has
    struct InputDelegates
    {
        Delegate<void(int key, bool&handled)> keyDown, keyUp;
        Delegate<void(const UITouchInfo&, bool&handled)> touchPressed, touchMoved, touchReleased, tap;
        Delegate<void(const std::string&, bool& handled)> text;
    };
    InputDelegates inputDelegates;

    // Pictures
    UITextures& GetTextures() { return *textures; }
    SmartPtr<EffectPropertyValues> CreateAddColourValues(Vector3 added); // nothing without the shader
    void OnFileChanged(const AsciiString& path); // textures, drawings and styles are loaded again
    float PlayAnimationOnScreens(const AsciiString& name);

    void OnComponentDestroyed(const Component& component);
    void MarkDrawListsDirty() { areDrawListsDirty = true; } // what is shown, or on which layer, has changed

    // The sizes that a font display group offers; empty means any.
    Delegate<std::vector<float>(const AsciiString& displayGroup)> fontSizesOfGroup;

private:
    friend class Component;
    friend class UIAnimationInstance;

    struct AnimationEvent
    {
        SmartPtr<Component> component;
        SmartPtr<VelloUI::UICallbackList> commands; // none: the animation of this name has ended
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
    void OnDrawingChanged(Component& component, bool looksDifferent); // or is only elsewhere
    void CreateLayers();

    // Screens
    ScreenEntry& FindOrAddScreenEntry(const AsciiString& name);
    void BeginLoading(ScreenEntry& entry, bool inBackground);
    void FinishPreparedScreens();
    void FinishLoading(const AsciiString& name, const ComponentInstantiationDefinition* description);
    void AttachScreen(SmartPtr<ComponentScreen> screen);
    void TellLoaded(ScreenEntry& entry);
    void RemoveScreen(ComponentScreen& screen);

    // Input
    void FinishInputFrame();
    void RecordTouches(float seconds);
    bool RouteEvent(const UIInputEvent& event);
    bool RouteKey(int key);
    bool RoutePress(UITouchInfo& touch);
    bool RouteMove(UITouchInfo& touch);
    bool RouteRelease(UITouchInfo& touch);
    bool TellGame(const UIInputEvent& event);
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
    GameCore::GameCoreEntityWeakPtr<ComponentScreenDialog> dialog; // the one that is over everything
    std::vector<GameCore::GameCoreEntityWeakPtr<Component>> toFront;
    std::vector<AnimationEvent> animationEvents;
    std::mutex queueLock;
    std::vector<Delegate<void()>> queuedCalls;
    UIMessageListeners messageListeners;
    std::vector<Component*> boundComponents; // that data sources fill
    uint32_t seenDataRevision = 0;

    // Layers and geometry
    std::vector<std::unique_ptr<UserInterfaceLayer>> layers; // by their numbers
    SmartPtr<GameCore::GameCoreEntity> layerRoot;            // over an entity for each of them
    bool areDrawListsDirty = true;
    Vector2 screenSize;
    Rectangle insets;
    Rectangle viewport;
    ClipRegion screenRegion;

    // Screens
    std::vector<std::unique_ptr<ScreenEntry>> screens;
    std::vector<AsciiString> screensToRemove;
    std::unique_ptr<UIDebuggerController> debugger;

    // Input
    GameCore::GameCoreEntityWeakPtr<Component> focus;
    GameCore::GameCoreEntityWeakPtr<Component> inputRestriction;
    std::unique_ptr<InputManager> input; // the devices
    std::unique_ptr<DpadFocusManager> dpadFocus;
    std::unique_ptr<TouchHeatMaps> heatMaps;
    std::vector<std::unique_ptr<UITouchInfo>> touches; // free places have no touch
    std::vector<Component*> targets;                   // of the event that is being told
    UITouchInfo pointer;                               // the first finger, as long as it is down
    bool isFocusLocked = false;

    // Shared resources
    std::unique_ptr<ComponentStyles> styles;
    std::map<AsciiString, std::unique_ptr<StringTable>> stringTables;
    StringTable* defaultStringTable = nullptr;
    bool areTextsOutdated = false; // the language or the glyphs have changed
    std::unique_ptr<UITextures> textures;
    SmartPtr<Effect> addColourEffect; // once it was asked for
};
}
