/*
 * Runs the 2D interface frame by frame: Update moves the screens on, lays them out and sorts what
 * is visible into one list per layer, and the drawing functions then draw those lists. Within a
 * frame, bindings and screens come first, then queued moves and removals, the layout, the draw
 * lists and finally the queued calls, after which there is a short second round if they changed
 * what is shown. The flag areDrawListsDirty ties these steps together: it is set when something
 * listed is destroyed or the phase changes, and it makes Update rebuild the lists. Screen size,
 * insets and the current SKU determine the viewport and the scale from layout units to pixels.
 */
#include "engine/ui/core/UserInterfaceManager.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/entity/ComponentDeletion.h"
#include "engine/render/MetalShaderManager.h"
#include "engine/ui/core/ComponentStyles.h"
#include "engine/ui/core/Prefabs.h"
#include "engine/ui/core/ScreenProjection.h"
#include "engine/ui/core/UIDebuggerController.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "engine/ui/core/UITextures.h"
#include "engine/ui/files/ComponentDefinition.h"
#include "engine/ui/files/StringTable.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "engine/ui/input/InputManager.h"
#include "engine/ui/input/TouchHeatMaps.h"
#include "engine/ui/text/FontSystem.h"

#include <algorithm>
#include <unordered_set>

namespace Tavrel
{
namespace
{
// What is still queued after the last pass stays in its queue for the next frame, so a callback
// that keeps queueing itself can't hang the game.
constexpr int MaxPasses = 16; // for queues that refill themselves
}

bool UserInterfaceManager::Exists()
{
    const UserInterfaceManager* manager = FindInstance();
    return manager && !manager->isEnding;
}

UserInterfaceManager::UserInterfaceManager(const VelloUIProjectConfiguration& newProject, const AsciiString& sku)
    : project(std::make_unique<VelloUIProjectConfiguration>(newProject)), input(std::make_unique<InputManager>()),
      dpadFocus(std::make_unique<DpadFocusManager>()), textures(std::make_unique<UITextures>())
{
    // A provisional size, which stays until the renderer reports one above zero. There is no root
    // yet, so this sets the rectangles but leaves the fonts alone.
    SetScreenSize({480, 640});
    Skus::GetInstance().Use(project->skuDefinitions, sku, project->primarySku);
    ComponentDefinitions::GetInstance().SetFolder(project->rootPath);
    DSFontNames::Set(project->fonts, project->defaultFont);
    styles = std::make_unique<ComponentStyles>(project->rootPath);
    prefabs = std::make_unique<Prefabs>(project->rootPath);
    layers = std::make_unique<UserInterfaceLayers>(*project);
    LoadProjectStringTables();
    StartTexts();
    if (project->heatMapsEnabled)
    {
        heatMaps = std::make_unique<TouchHeatMaps>(project->heatMaps);
        if (project->saveFilePath.IsEmpty() || FileSystem::GetInstance().Exists(project->saveFilePath))
            heatMaps->Load(project->saveFilePath); // fails the first time, when there is no file yet
    }

    root = GameCore::MakeEntity<Component>();
    root->SetName("$ROOT_Screen$");
    root->SetRenamable(false);
    root->inputEnabled = true;
    root->Load(false);
    // With the root in place, a new size also reaches the font scale. That scale comes from the
    // current SKU, so the SKU has to be chosen before this.
    UpdateScreenSize();

    debugger = std::make_unique<UIDebuggerController>();

    for (const PropertyOverride& other : project->propertyOverrides)
        if (!ComponentDefinitions::GetInstance().OverrideDefault(other.componentType, other.property, other.value))
            LogOnce("The project overrides the property \"{0}\", which {1} doesn't have", other.property.Get(),
                    other.componentType.Get());
}

UserInterfaceManager::~UserInterfaceManager()
{
    // Goes first, while Exists still returns true.
    debugger.reset();
    isEnding = true; // components no longer need to unregister
    heatMaps.reset();
    // Events hold references to their components, so they are let go before the tree is deleted.
    animationEvents.clear();
    queuedCalls.clear();
    for (const auto& entry : screens)
        if (entry->job)
            entry->job->Cancel();
    screens.clear();
    prefabs.reset();
    ComponentDeletion::DeleteNow(root.Get());
    ComponentDeletion::FlushDeletions();
    ComponentDeletion::FlushUnloads();
    root.Reset();
    layers.reset();
    StopTexts();
    VelloUI::DataSource::ForgetAll();
    Skus::GetInstance().Reset();
}

// Frames

void UserInterfaceManager::Update(float seconds)
{
    const uint64_t frame = Timing::GetInstance().GetFrameNumber();
    // A second call in the same frame does nothing. lastFrame starts at UINT64_MAX, so frame 0
    // isn't mistaken for a repeat.
    if (!root || frame == lastFrame)
        return;
    lastFrame = frame;
    UIFrameStatistics::BeginFrame();
    // A listener that aborts the message skips the whole update, including removals and queued
    // calls. These wait for the next frame, as this one already counts as done.
    if (!messageListeners.IsEmpty() && !BroadcastMessage(UIMessage::MakeUpdate(seconds)))
        return;

    styles->ApplyRequestedOverride();
    UpdateScreenSize();
    UpdateTexts();
    UpdateDataBindings();
    dpadFocus->Update(seconds);
    UpdateScreens(seconds);

    // The list holds weak pointers, so components that have gone since are skipped. Each one moves
    // to the end of its siblings, so the last one requested ends up on top.
    for (const auto& waiting : std::exchange(toFront, {}))
        if (Component* component = waiting.Get(); component && component->GetUIParent())
            component->GetUIParent()->MoveChild(*component, -1);
    // Removing a screen may queue further removals. They land in the emptied member list and are
    // handled in the next pass.
    for (int pass = 0; pass < MaxPasses && !screensToRemove.empty(); ++pass)
        for (const AsciiString& name : std::exchange(screensToRemove, {}))
            RemoveScreenByName(name);
    ComponentDeletion::FlushDeletions();
    ComponentDeletion::FlushUnloads();

    root->RefreshTree(0);
    dpadFocus->placed();
    root->RefreshTree(0); // what surrounds the focus
    if (areDrawListsDirty)
        UpdateDrawLists();
    RecordTouches(seconds);
    FinishInputFrame();
    RunQueuedCalls();
    // If the calls left the lists valid, the second round is skipped. Otherwise a screen shown by
    // a call is updated, laid out and listed now instead of one frame late.
    if (!root || !areDrawListsDirty)
        return;
    BeginLateScreens(); // the calls may have shown other screens
    root->RefreshTree(0);
    UpdateDrawLists();
}

bool UserInterfaceManager::IsScreenActive(const Component& screen) const
{
    if (screen.IsDestroyed() || !screen.IsEnabled())
        return false;
    // A layer of -1 stands for the project's default layer. A screen whose layer doesn't exist is
    // never active.
    const UserInterfaceLayer* layer = layers->Find(screen.layer == -1 ? project->defaultLayer : int(screen.layer));
    return layer && layer->IsInPhase(phase);
}

static void WakeAll(Component& component)
{
    component.Wake();
    for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
        WakeAll(*child);
}

// Time stands still for screens below a dialog, but they are laid out.
void UserInterfaceManager::UpdateScreens(float seconds)
{
    const ComponentDeletion::Deferral deferral;
    const bool hadDialog = dialog.Get() != nullptr;
    dialog = {};
    // The last active dialog among the children wins, since later siblings are on top. It is
    // chosen before any screen is updated, so a dialog that opens during the updates stops the
    // others from the next frame on.
    for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
        if (screen->IsKindOf<ComponentScreenDialog>() && IsScreenActive(*screen))
            dialog = static_cast<ComponentScreenDialog*>(screen);

    if (hadDialog && !dialog.Get())
        WakeAll(*root); // what was moving goes on
    // Reads the children by index and asks for their count at each step, because an update may add
    // screens. With a dialog open, all other active screens get 0 seconds, even those above it:
    // for a frame of 0.016 the dialog gets 0.016 and the rest 0.
    for (size_t i = 0; i < root->GetChildren().size(); ++i)
        if (auto& screen = static_cast<Component&>(*root->GetChildren()[i]); IsScreenActive(screen))
            screen.UpdateTree(dialog.Get() && &screen != dialog.Get() ? 0 : seconds);
    // Finished screens and animation callbacks may enable further screens, so the late ones are
    // begun last.
    FinishPreparedScreens();
    DispatchAnimationEvents();
    BeginLateScreens();
}

// A screen that was enabled after its turn still gets its first update in this frame. Otherwise it would be drawn
// before its layout and its transition have started.
void UserInterfaceManager::BeginLateScreens()
{
    const ComponentDeletion::Deferral deferral;
    for (size_t i = 0; i < root->GetChildren().size(); ++i)
        if (auto& screen = static_cast<Component&>(*root->GetChildren()[i]);
            screen.isEnabledFirstUpdatePending && IsScreenActive(screen))
            screen.UpdateTree(0);
}

void UserInterfaceManager::PostAnimationEvent(Component& component, SmartPtr<VelloUI::UICallbackList> commands)
{
    // Commands are queued instead of run, because they could change the tree while UpdateScreens
    // is walking through it.
    animationEvents.push_back({&component, std::move(commands), {}});
}

void UserInterfaceManager::PostAnimationFinished(Component& component, const AsciiString& name)
{
    animationEvents.push_back({&component, nullptr, name});
}

void UserInterfaceManager::DispatchAnimationEvents()
{
    // Each pass takes the whole batch out of the member first. Events posted by a callback
    // therefore go into a fresh list and not into the one being iterated. A queued component stays
    // allocated through its reference but may have been destroyed meanwhile, hence the check.
    for (int pass = 0; pass < MaxPasses && !animationEvents.empty(); ++pass)
        for (const AnimationEvent& event : std::exchange(animationEvents, {}))
            if (event.component->IsDestroyed())
                continue;
            else if (event.commands)
                event.commands->Execute(*event.component);
            else
                event.component->AnnounceFinishedAnimation(event.finishedAnimation);
}

void UserInterfaceManager::QueueCall(Delegate<void()> call)
{
    const std::lock_guard guard(queueLock);
    queuedCalls.push_back(std::move(call));
}

void UserInterfaceManager::RunQueuedCalls()
{
    for (int pass = 0; pass < MaxPasses; ++pass)
    {
        std::vector<Delegate<void()>> calls;
        {
            // The lock covers just the swap. A call may use QueueCall itself, and locking the same
            // std::mutex again on this thread would be undefined behaviour, typically a deadlock.
            // What it queues runs in the next pass.
            const std::lock_guard guard(queueLock);
            if (queuedCalls.empty())
                return;
            calls.swap(queuedCalls);
        }
        for (const Delegate<void()>& call : calls)
            call();
    }
}

void UserInterfaceManager::BringToFront(Component& component) { toFront.emplace_back(&component); }

void UserInterfaceManager::SetPhase(uint32_t newPhase)
{
    // The phase decides which screens are active. Marking the lists lets a change made by a queued
    // call reach the second round of Update, where newly active screens get their first update.
    if (phase != newPhase)
        MarkDrawListsDirty();
    phase = newPhase;
}

void UserInterfaceManager::OnComponentDestroyed(const Component& component)
{
    // Layers, boundComponents and touches hold plain pointers, so each must let go of the
    // component here. UpdateDrawLists would otherwise write to the former components of a layer
    // after they are gone.
    if (component.isListed)
        for (const auto& layer : *layers)
            layer->ForgetComponents();
    areDrawListsDirty |= component.isListed;
    if (component.dataLinks)
        std::erase(boundComponents, &component);
    // The touch itself goes on without an owner.
    for (const auto& touch : touches)
        if (touch->owner == &component)
            touch->owner = nullptr;
}

// Updates data bindings when any data source or the component tree has changed.
void UserInterfaceManager::UpdateDataBindings()
{
    const uint32_t revision = VelloUI::DataSourceProvider::GetRevision();
    if (revision == seenDataRevision && !areDrawListsDirty)
        return;
    seenDataRevision = revision;
    const ComponentDeletion::Deferral deferral;
    // By index, since checking the links may create components that are added to this list.
    for (size_t i = 0; i < boundComponents.size(); ++i)
        boundComponents[i]->CheckDataLinks();
}

// Layers

GameCore::GameCoreEntity* UserInterfaceManager::FindEntityByPath(const AsciiString& path) const
{
    // Layers come first, so a path that matches in both trees gives the layer's entity.
    GameCore::GameCoreEntity* layer = layers->FindEntity(path);
    return layer ? layer : FindComponentByPath(path);
}

int UserInterfaceManager::GetDefaultLayer() const { return project->defaultLayer; }

void UserInterfaceManager::UpdateDrawLists()
{
    // Cleared before the work starts, so that a mark set during the rebuild isn't lost.
    areDrawListsDirty = false;
    std::map<int, std::vector<Component*>> lists;
    // Two rounds put dialogs behind all other screens in each layer's list. Children A, dialog D
    // and B are listed as A, B, D.
    for (const bool areDialogs : {false, true})
        for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
            if (screen->IsKindOf<ComponentScreenDialog>() == areDialogs)
                AddToDrawLists(*screen, project->defaultLayer, lists);

    // What has been hidden wasn't visited: closed screens have far more components than open ones.
    std::unordered_set<const Component*> listed;
    for (const auto& [number, components] : lists)
        listed.insert(components.begin(), components.end());
    // Clears the flag of components that dropped out, such as those below a hidden parent, which
    // AddToDrawLists doesn't reach. This has to happen before SetComponents replaces the former
    // lists.
    for (const auto& layer : *layers)
        for (Component* former : layer->GetComponents())
            former->isListed &= listed.contains(former);
    // Indexing the map creates an empty list for a layer with nothing to show, which empties that
    // layer. Lists whose number has no layer are dropped.
    for (const auto& layer : *layers)
        layer->SetComponents(std::move(lists[layer->GetNumber()]));
}

void UserInterfaceManager::AddToDrawLists(Component& component, int parentLayer,
                                          std::map<int, std::vector<Component*>>& lists)
{
    const bool isShown = !component.IsDestroyed() && component.IsShown();
    const bool wasListed = component.isListed;
    // A component that doesn't draw anything itself is left out of the lists, but its children are
    // still visited.
    component.isListed = isShown && component.GetTypeDescriptor().WantsDraw();
    if (component.drawing && !wasListed)
        component.drawing->isOutdated = true; // it wasn't updated while it was hidden
    if (!isShown)
        return;

    int number = component.layer;
    // Without a layer of its own, a component uses its parent's or one that lies some places away.
    // With layers 10, 20 and 40, a parent on 20 and an offset of 1 give 40. An offset that leads
    // past either end gives -1.
    if (number < 0)
        number = component.layerOffset == 0 ? parentLayer : layers->GetNumberBeside(parentLayer, component.layerOffset);
    component.drawLayer = number;
    if (component.isListed)
        lists[number].push_back(&component);

    // An offset moves just the component itself. In the example above it is drawn on 40, while its
    // children start from 20 again. A layer of its own, however, is handed down.
    const int layerBelow = component.GetLayerForChildren(component.layer < 0 ? parentLayer : number);
    for (Component* child = component.GetFirstChild(); child; child = child->GetNextSibling())
        AddToDrawLists(*child, layerBelow, lists);
}

void UserInterfaceManager::OnDrawingChanged(Component& component, bool looksDifferent)
{
    // A component that has only moved keeps its drawing, but its layer still has to hear about it,
    // as DrawLayerIntoTexture skips layers that haven't changed.
    if (component.drawing && looksDifferent)
        component.drawing->isOutdated = true;
    if (UserInterfaceLayer* layer = layers->Find(component.drawLayer))
        layer->OnDrawingChanged(component);
}

// Drawing

void UserInterfaceManager::DrawLayer(int number)
{
    UserInterfaceLayer* layer = layers->Find(number);
    if (!root || !layer || layer->IsEmpty() || !layer->IsInPhase(phase))
        return;
    // Listeners hear only of layers that have something to draw in this phase. If one aborts, the
    // layer is left out.
    if (!messageListeners.IsEmpty() && !BroadcastMessage(UIMessage::MakeDraw(number)))
        return;

    // Such a layer goes into its texture and not onto the screen. Components that show the texture
    // bring it there.
    if (layer->isRenderTarget)
        return DrawLayerIntoTexture(*layer);
    MetalShaderManager& matrices = MetalShaderManager::GetInstance();
    matrices.ResetMatrices();
    matrices.SetProjectionMatrix(MakeScreenProjection({0, 0, screenSize.x, screenSize.y}));
    DrawLayerContents(*layer);
}

void UserInterfaceManager::DrawLayerContents(UserInterfaceLayer& layer)
{
    IRenderer& renderer = GetRenderer();
    // Set for each layer, because depth testing is a choice of the layer. Depth is written only
    // where it is also tested.
    renderer.SetDepthTest(layer.isDepthTested);
    renderer.SetDepthWrite(layer.isDepthTested);
    renderer.SetCullMode(CullMode::None);
    renderer.Set2DDefaults();
    layer.Draw(screenRegion.GetBounds());
    UIFrameStatistics& statistics = UIFrameStatistics::current;
    statistics.draws += layer.GetDrawCount();
    statistics.highestLayer = std::max(statistics.highestLayer, layer.GetNumber());
}

// If the layer gets a new texture, components that show it reload it like a changed file.
void UserInterfaceManager::DrawLayerIntoTexture(UserInterfaceLayer& layer)
{
    if (!layer.HasChanged() && !layer.target.NeedsRedraw())
        return;
    // Holding a reference keeps the old texture allocated. Otherwise a new one could get the same
    // address, and the comparison below would miss the change.
    const SmartPtr<Texture2D> former = layer.target.GetTexture();
    layer.target.Render([&] { DrawLayerContents(layer); });
    if (layer.target.GetTexture() == former)
        return;
    textures->SetDrawnTexture(layer.GetName(), layer.target.GetTexture());
    // Components refer to the picture of a layer "Map" as "@Map". Drawing again into the same
    // texture needs no reload.
    OnFileChanged("@" + layer.GetName());
}

void UserInterfaceManager::DrawAllLayers()
{
    for (const auto& layer : *layers)
        DrawLayer(layer->GetNumber());
}

// Geometry

void UserInterfaceManager::UpdateScreenSize()
{
    const IRenderer& renderer = GetRenderer();
    const Vector2 size = {float(renderer.GetViewportWidth()), float(renderer.GetViewportHeight())};
    // A viewport without width or height is ignored, and the last usable size stays in force.
    if (size != screenSize && size.x > 0 && size.y > 0)
        SetScreenSize(size);
}

void UserInterfaceManager::SetScreenSize(Vector2 size)
{
    screenSize = size;
    screenRegion.SetRectangle({0, 0, size.x, size.y});
    // Insets are fractions, measured inwards from each edge. A screen of 1000 x 2000 with 0.1 on
    // the left and right and 0.05 at the top and bottom gives a viewport from (100, 100) to (900,
    // 1900).
    viewport = {insets.left * size.x, insets.top * size.y, (1 - insets.right) * size.x, (1 - insets.bottom) * size.y};
    if (!root)
        return;
    FontSystem::GetInstance().SetGlobalScaleAndRefresh(GetUniformLayoutScale());
    // The scale may have changed, so each screen is woken to be laid out again.
    for (Component* screen = root->GetFirstChild(); screen; screen = screen->GetNextSibling())
        screen->Wake();
    root->MarkTransformDirty();
}

void UserInterfaceManager::SetViewportInsets(float left, float top, float right, float bottom)
{
    insets = {left, top, right, bottom};
    // Called directly, because UpdateScreenSize does nothing while the size stays the same.
    SetScreenSize(screenSize);
}

Vector2 UserInterfaceManager::GetLayoutSize() const
{
    const SkuDefinition& sku = *Skus::GetInstance().GetCurrent();
    // Width and height fall back separately: an SKU with width 0 and height 1136 in a project of
    // 640 x 960 gives 640 x 1136.
    return {float(sku.workspaceWidth > 0 ? sku.workspaceWidth : project->workspaceWidth),
            float(sku.workspaceHeight > 0 ? sku.workspaceHeight : project->workspaceHeight)};
}

Vector2 UserInterfaceManager::GetLayoutScale() const
{
    const Vector2 layout = GetLayoutSize();
    // Uses the viewport and not the whole screen, so insets make the interface smaller. Both
    // layout sizes must be above zero.
    return {viewport.Width() / layout.x, viewport.Height() / layout.y};
}

float UserInterfaceManager::GetUniformLayoutScale() const
{
    const Vector2 scale = GetLayoutScale();
    // The smaller factor lets the design fit in both directions: a layout of 640 x 960 in a
    // viewport of 1280 x 2400 has the factors 2 and 2.5, which gives 2.
    return std::min(scale.x, scale.y);
}
}
