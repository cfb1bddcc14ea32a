#pragma once

#include "engine/core/Mutex.h"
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
class ComponentStyleCache;
class StringTable;
class TextureAtlas;
struct VelloUIProjectConfiguration;

// Everything that is shown in two dimensions: it loads screens, updates and draws them, and brings them what the player
// does. The game calls BeginInputFrame, HandleInputEvent, Update and the drawing functions once a frame, in this order.
//
// Screens may be loaded by workers; everything else belongs to the main thread.
class UserInterfaceManager
{
public:
    static UserInterfaceManager& GetInstance();
    static bool Exists(); // until Shutdown

    void Initialise(const VelloUIProjectConfiguration& project, const AsciiString& sku);
    void Shutdown();
    bool IsInitialised() const { return root != nullptr; }
    const VelloUIProjectConfiguration& GetProjectInfo() const { return *project; }
    Component* GetRoot() const { return root.Get(); } // holds the screens, the highest one last

    // Frames
    void Update(float seconds);                      // once for each frame of the clock
    void QueueCall(Delegate<void()> call);           // at the end of the next update; from any thread
    void BringToFront(Component& component);         // of its siblings, after the update
    void SetUpdateMask(int mask) { updateMask = mask; }
    int GetUpdateMask() const { return updateMask; }
    void SetPhase(uint32_t newPhase); // 1: the game runs; 2: the layers for notices over everything
    uint32_t GetPhase() const { return phase; }

    // Drawing, from the lowest layer to the highest
    void DrawLayer(int number);
    void DrawAllLayers();
    void DrawMenuLayers() { DrawLayers([](const UserInterfaceLayer&) { return true; }); }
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
    const Rectangle& GetViewportRect() const { return viewport; } // what of the screen is safe to use
    void SetViewportInsets(float left, float top, float right, float bottom); // as parts of the screen
    Vector2 GetLayoutSize() const;  // for which screens are designed, unless they tell another
    Vector2 GetLayoutScale() const; // from there to the screen
    float GetUniformLayoutScale() const;
    const ClipRegion& GetScreenRegion() const { return screenRegion; }
    void SetScreenSize(Vector2 size);

    // Screens, by their file's name without folder and extension
    ScreenEntry* LoadScreen(const AsciiString& name, bool isShownWhenLoaded, bool inBackground,
                            ScreenEntry::Listener onLoaded = {}, ScreenEntry::Listener onTransitionIn = {});
    ComponentScreen* LoadScreenNow(const AsciiString& name);     // hidden; nothing when it can't be loaded
    ComponentScreen* LoadAndShowScreen(const AsciiString& name);
    ComponentScreen* ShowScreen(const AsciiString& name);        // an empty one when there is no file
    ComponentScreen* FindScreen(const AsciiString& name) const;  // loaded ones
    ScreenEntry* FindScreenEntry(const AsciiString& name) const;
    AsciiString GetScreenPath(const AsciiString& name) const;
    bool ScreenFileExists(const AsciiString& name) const;
    bool RemoveScreenByName(const AsciiString& name);            // at the next safe moment while scripts or updates run
    void QueueRemoveScreen(const AsciiString& name);             // in the next update
    void RemoveComponent(Component* component);
    bool IsScreenActive(const ComponentScreen& screen) const;

    Event<ComponentScreen&> screenAdded; // it has joined the tree
    Event<ComponentScreen&> screenRemoved;
    Event<ComponentScreen&> screenLoaded;
    Event<ComponentScreen&> screenDisplayed;
    Event<ComponentScreen&> screenEnabled;
    Event<ComponentScreen&> screenDisabled;
    Event<Component&> buttonPressed;
    Event<Component&, Component*> triggerFired; // with its invoker, if it has one

    // Components
    SmartPtr<Component> CreateComponent(const AsciiString& typeName); // with its type's own children
    SmartPtr<Component> Instantiate(const ComponentInstantiationDefinition& description);
    Component* CreateComponentOfType(Component* parent, const AsciiString& typeName, const AsciiString& name);
    Component* ResolvePath(Component& from, const AsciiString& path) const; // with "parentRoot"
    Component* FindComponentByPath(const AsciiString& path) const;          // from the root

    // Styles: values that components take when they have none themselves
    const ComponentInstantiationDefinition* GetStyle(const AsciiString& name);
    void RequestStyleOverrideFile(const AsciiString& path); // replaces styles in the next update; empty: none
    void ReloadStyle(const AsciiString& name);

    // Texts
    StringTable* GetStringTable(const AsciiString& name); // loads it; nothing when that fails
    StringTable* GetDefaultStringTable() const { return defaultStringTable; }

    // Scripts
    ScriptResult ExecuteCallback(Component& self, EventCommandId function, UICallback::Arguments arguments);
    bool BroadcastMessage(const UIMessage& message); // false when a listener has aborted it
    UIMessageListeners& GetMessageListeners() { return messageListeners; }

    // Input
    void BeginInputFrame();
    bool HandleInputEvent(const UIInputEvent& event); // whether the interface took it; otherwise the game may have it
    void SetInputBlocked(bool value) { isInputBlocked = value; }
    void SetFocus(Component* component, bool isLocked = false); // a locked focus stays until it is cleared
    void ClearFocus(const Component* component);                // when it has the focus
    Component* GetFocus() const { return focus.Get(); }
    void SetInputRestriction(Component* component); // only it takes touches, and those that ignore restrictions
    Component* GetInputRestriction() const { return inputRestriction.Get(); }
    bool CaptureTouch(uint32_t touchId, Component& component); // false when another one has it
    void ReleaseTouch(uint32_t touchId, const Component& component);
    const UITouchInfo* GetTouch(uint32_t touchId) const;
    Vector2 GetPointerPosition() const { return pointer.position; }

    // What no component took; the flag tells that the game did
    struct InputDelegates
    {
        Delegate<void(int key, bool& handled)> keyDown, keyUp;
        Delegate<void(const UITouchInfo&, bool& handled)> touchPressed, touchMoved, touchReleased, tap;
        Delegate<void(const std::string&, bool& handled)> text;
    };
    InputDelegates inputDelegates;

    // Shared resources
    SmartPtr<Texture2D> GetTexture(const AsciiString& name, RescaleMode rescale, bool noMipMaps, bool wraps);
    SmartPtr<TextureAtlas> GetTextureAtlas(const AsciiString& name);
    SmartPtr<Texture2D> GetDefaultTexture(int index) const; // 0 the picture, 1 the box, 2 plain white
    void OnFileChanged(const AsciiString& path);            // textures, atlases and styles are loaded again
    Event<const AsciiString&> textureReloaded;
    Event<const AsciiString&> atlasReloaded;
    void PlaySound(const AsciiString& name);
    void StopSound(const AsciiString& name, bool all);
    float PlayAnimationOnScreens(const AsciiString& name);

    // Radio groups: of their members one is selected at any time
    void AddRadioMember(const AsciiString& group, Component& button);
    void RemoveRadioMember(const AsciiString& group, const Component& button);
    void SelectRadioMember(const AsciiString& group, Component& button);

    void OnComponentDestroyed(const Component& component);
    void MarkDrawListsDirty() { areDrawListsDirty = true; } // what is shown, or on which layer, has changed

private:
    friend class Component;

    UserInterfaceManager();
    ~UserInterfaceManager();
};
}
