/*
 * Strings chunks of scenery together ahead of the camera, drops them behind it and leads from one
 * background to the next. A step moves the layers by parallax, adds chunks at the right edge, then
 * removes those that have left on the left. Changes run through the phase: a request waits until
 * Recycle lets the old background leave, its floor lays an outgoing chunk, pending becomes
 * current, and the new floor lays an incoming one. Meanwhile both backgrounds exist as scenes in a
 * list, oldest first, and a scene's entrance is the door that parts its layers from those of the
 * scene before.
 */
#include "game/gameplay/background/ScrollingBackground.h"

#include "engine/core/Random.h"
#include "engine/render/IRenderer.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/background/BackgroundRow.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The layer with the floor, whose chunks decide when backgrounds change.
bool IsFloor(const DefBackgroundLayer& layer) { return layer.parallax == 0; }

// Whether it stays at its height on the screen.
bool IsPinned(const DefBackgroundLayer& layer)
{
    using Anchor = DefBackgroundLayer::ScrollAnchor;
    return layer.scrollAnchor == Anchor::Vertical || layer.scrollAnchor == Anchor::Both;
}

constexpr float Endless = 1e9f;

// How much of the camera's movement a layer follows: far layers most of it; foreground layers move against it.
float GetShare(float parallax) { return parallax > 0 ? -10 * parallax : -parallax; }

int GetRenderLayer(const DefBackgroundLayer& layer)
{
    return std::max(GetDefs<DefRenderLayer>().IndexOf(layer.renderLayer.Get()), 0);
}
}

void ScrollingBackground::Clear()
{
    scenes.clear();
    pictures.Clear();
    current = pending = nullptr;
    lab = nullptr;
    previousCamera = {};
    lastId = 0;
    lastCategory = -1;
    phase = Phase::Steady;
}

void ScrollingBackground::StartLab(const DefLab* newLab)
{
    scenes.clear();
    lab = newLab;
    current = GetIntro();
    pending = GetDefault(newLab);
    lastCategory = -1;
    // Without this the first step would shift the layers by the camera's whole position instead of
    // by its movement.
    previousCamera = world.GetView().GetCamera();
    // With an intro, its floor lays one outgoing chunk before the default background takes over.
    // Without one, current is null and Stream takes pending at once.
    phase = current && current != pending ? Phase::Intro : Phase::Entering;
}

const DefBackground* ScrollingBackground::GetIntro() const
{
    if (world.GetGameMode())
        return nullptr;
    if (world.GetKind() == RunKind::BossRush)
        return GetDefs<DefBossRushBoss>().backgroundIntro.Get();
    return lab ? lab->backgroundIntro.Get() : nullptr;
}

const DefBackground* ScrollingBackground::GetDefault(const DefLab* from) const
{
    if (const DefGameMode* gameMode = world.GetGameMode())
        return gameMode->world.backgroundDefault.Get();
    if (world.GetKind() == RunKind::BossRush)
    {
        const DefBossRushBoss* boss = world.GetWaves().GetBossRush().GetBoss();
        const bool hasOwn = boss && boss->backgroundTransitionIn;
        return (hasOwn ? boss->backgroundTransitionIn : GetDefs<DefBossRushBoss>().backgroundDefault).Get();
    }
    return from ? from->backgroundDefault.Get() : nullptr;
}

const DefBackground* ScrollingBackground::GetFront() const
{
    // Searches from the newest scene back and skips scenes without chunks. A requested background
    // therefore becomes the front when its first chunk is laid, not when it is requested.
    const auto front = std::find_if(scenes.rbegin(), scenes.rend(),
                                    [](const Scene& scene)
                                    {
                                        return std::any_of(scene.layers.begin(), scene.layers.end(),
                                                           [](const Layer& layer) { return !layer.chunks.empty(); });
                                    });
    return front == scenes.rend() ? nullptr : front->definition.Get();
}

// Changing

std::optional<int> ScrollingBackground::Request(const DefBackground* next)
{
    if (!next)
        return std::nullopt;
    // Asking again for the background that is already on its way must not throw the phase back, or
    // a change in progress would start anew. A different one does set ChangeRequested, and Recycle
    // decides when to leave.
    if (pending != next || phase == Phase::Steady)
    {
        pending = next;
        phase = Phase::ChangeRequested;
    }
    return world.GetGameMode() ? 1 : next->wavesDuration;
}

std::optional<int> ScrollingBackground::ChangeTo(const DefLab* from, bool isBoss, const DefWowSkin* ride)
{
    const DefBackground* front = GetFront();
    const DefBackground* usual = GetDefault(from);
    const bool hasRideBackground = ride && ride->background;
    if (hasRideBackground || (isBoss && from))
    {
        const DefBackground* special = hasRideBackground ? ride->background.Get() : from->bossBackground.Get();
        return special == front ? std::nullopt : Request(special);
    }
    // Changes alternate between the usual background and another. With A as the usual one and B
    // and C as others, A is followed by B or C, and either of these by A. While GetWowMoment gives
    // something, A stays.
    if (front != usual || world.GetWaves().GetWowMoment())
        return front == usual ? std::nullopt : Request(usual);

    const DefGameMode* gameMode = world.GetGameMode();
    std::vector<const DefBackground*> others;
    if (gameMode || from)
        for (const DefRef<DefBackground>& each : gameMode ? gameMode->world.backgrounds : from->backgrounds)
            if (each && each != front)
                others.push_back(each.Get());
    return others.empty() ? std::nullopt : Request(others[Random::GetGlobal().NextBelow(uint32_t(others.size()))]);
}

std::optional<int> ScrollingBackground::ChangeToBoss(const DefBossRushBoss& boss)
{
    const DefBackground* front = GetFront();
    const DefBackground* usual = GetDefault(nullptr);
    // With A as the usual background and B as the boss's, A leads to B, B stays, and another front
    // goes to A first.
    const DefBackground* next = boss.background && front == usual ? boss.background.Get() : usual;
    if (front == next || front == boss.background)
        return std::nullopt;
    Request(next);
    return 1;
}

void ScrollingBackground::OpenHoles()
{
    for (Scene& scene : scenes)
        if (scene.definition == GetIntro())
            for (Layer& layer : scene.layers)
                for (const auto& chunk : layer.chunks)
                    chunk->OpenHoles();
}

// Streaming

void ScrollingBackground::Update(float seconds)
{
    // The order matters: chunks must stand where this camera position puts them before Stream
    // compares their ends with the right edge, and Recycle can change entrances that
    // HideFiguresBehindDoors then reads.
    ApplyParallax();
    Stream(seconds);
    Recycle();
    HideFiguresBehindDoors();
}

// How far a layer moves when the camera does.
Vector2 ScrollingBackground::GetShift(const Layer& layer, Vector2 movement)
{
    using Anchor = DefBackgroundLayer::ScrollAnchor;
    if (!layer.definition)
        return {};
    const Anchor anchor = layer.definition->scrollAnchor;
    const bool isCarried = anchor == Anchor::Horizontal || anchor == Anchor::Both;
    // A camera movement of 10 moves a layer with parallax -0.8 by 8, so it slides by 2 on the
    // screen, and one with 0.05 by -5. The floor stays in the world unless it is carried. Pinned
    // layers get no vertical shift, since ApplyParallax sets their height directly.
    return {isCarried ? movement.x : movement.x * GetShare(layer.definition->parallax),
            IsPinned(*layer.definition) ? 0 : movement.y * GetShare(layer.definition->parallaxY)};
}

void ScrollingBackground::ApplyParallax()
{
    const Vector2 camera = world.GetView().GetCamera();
    const Vector2 movement = camera - std::exchange(previousCamera, camera);
    for (Scene& scene : scenes)
        for (Layer& layer : scene.layers)
        {
            if (!layer.definition)
                continue;
            const Vector2 shift = GetShift(layer, movement);
            layer.shift += shift;
            for (const auto& chunk : layer.chunks)
            {
                chunk->Move(shift);
                if (IsPinned(*layer.definition))
                    chunk->MoveTo(camera.y);
            }
        }
}

void ScrollingBackground::Stream(float seconds)
{
    if (!current)
    {
        current = pending;
        phase = Phase::Entering;
    }
    if (!current)
        return;
    // Extending the floor can change current through Advance, so the step holds on to the
    // background it began with.
    const DefBackground& shown = *current;
    Scene& scene = FindOrAddScene(shown);
    const DefBackgroundChunk::Type next = GetNextType(); // the floor may begin the next phase before other layers
    // A foreground is faster than the floor, and would end before the door to the next background.
    for (auto old = scenes.begin(); &*old != &scene; ++old)
        if (std::next(old)->entrance > world.GetView().GetLeftEdge())
            for (Layer& layer : old->layers)
                if (layer.hasStarted && !IsFloor(*layer.definition))
                    ExtendLayer(layer, DefBackgroundChunk::Type::Default);
    for (Layer& layer : scene.layers)
    {
        if (layer.definition && layer.definition->startDelay <= layer.age)
            ExtendLayer(layer, next);
        layer.age += seconds;
        if (current != &shown)
            break; // the next layer starts with the next step
    }
}

ScrollingBackground::Scene& ScrollingBackground::FindOrAddScene(const DefBackground& definition)
{
    // Compares with the newest scene only: if A returns after B while an older A is still in view,
    // it gets a second scene with a door of its own.
    if (!scenes.empty() && scenes.back().definition == &definition)
        return scenes.back();
    // A later background begins where the floor laid so far ends, normally the right end of the
    // outgoing chunk.
    const float entrance = scenes.empty() ? -Endless : GetFloorEnd();
    Scene& scene = scenes.emplace_back();
    scene.entrance = entrance;
    scene.definition = &definition;
    for (const DefBackgroundLayer& layer : definition.layers)
        scene.layers.emplace_back().definition = &layer;
    return scene;
}

DefBackgroundChunk::Type ScrollingBackground::GetNextType() const
{
    using Type = DefBackgroundChunk::Type;
    return phase == Phase::Intro || phase == Phase::Leaving ? Type::TransitionOut
           : phase == Phase::Entering                       ? Type::TransitionIn
                                                            : Type::Default;
}

void ScrollingBackground::ExtendLayer(Layer& layer, DefBackgroundChunk::Type next)
{
    constexpr int MaxAtOnce = 8; // limits chunks without a width
    constexpr float Ahead = 20;  // a shaking camera sees a little more
    const float edge = world.GetView().GetRightEdge() + Ahead;
    // Chunks are added while the last one ends at or before the edge. One without a width ends
    // where it began, so only the limit stops the loop then.
    for (int i = 0; i < MaxAtOnce && (layer.chunks.empty() || layer.chunks.back()->GetEnd() <= edge); ++i)
    {
        const DefBackgroundChunk* chunk =
            ChooseChunk(*layer.definition, std::exchange(next, DefBackgroundChunk::Type::Default));
        if (!chunk)
            return;
        layer.hasStarted = true;
        AddChunk(layer, *chunk);
        lastCategory = chunk->category;
        // In a transition the floor gets one chunk per call. Going on here would lay default
        // chunks of the old background after its way out.
        if (IsFloor(*layer.definition) && phase != Phase::Steady && phase != Phase::ChangeRequested)
            return Advance();
    }
}

// Prefers chunks of the type that differ from the last one, then any of the type, then any at all.
const DefBackgroundChunk* ScrollingBackground::ChooseChunk(const DefBackgroundLayer& layer,
                                                           DefBackgroundChunk::Type wanted) const
{
    // Category 0 doesn't count as a repetition. The last category is shared by the layers, as
    // ExtendLayer stores it after adding to any of them.
    std::vector<const DefBackgroundChunk*> candidates;
    for (int strictness = 2; strictness >= 0 && candidates.empty(); --strictness)
        for (const DefBackgroundChunk& chunk : layer.chunks)
            if (chunk.weight > 0 && (strictness < 1 || chunk.type == wanted) &&
                (strictness < 2 || chunk.category == 0 || chunk.category != lastCategory))
                candidates.push_back(&chunk);
    if (candidates.empty())
        return nullptr;
    if (phase == Phase::Intro || candidates.size() == 1) // without a random number: waves are the same on any screen
        return candidates.front();

    int total = 0;
    for (const DefBackgroundChunk* chunk : candidates)
        total += chunk->weight;
    // With weights 3 and 1 the number is 0 to 3: 0, 1 and 2 fall below zero at the first chunk, 3
    // at the second.
    int left = int(Random::GetGlobal().NextBelow(uint32_t(total)));
    for (const DefBackgroundChunk* chunk : candidates)
        if ((left -= chunk->weight) < 0)
            return chunk;
    return candidates.back();
}

const BackgroundChunk* ScrollingBackground::GetNewestChunk(int renderLayer) const
{
    const BackgroundChunk* newest = nullptr;
    for (const Scene& scene : scenes)
        for (const Layer& layer : scene.layers)
            if (!layer.chunks.empty() && layer.chunks.back()->GetLayer() == renderLayer &&
                (!newest || layer.chunks.back()->id > newest->id))
                newest = layer.chunks.back().get();
    return newest;
}

float ScrollingBackground::GetFloorEnd() const
{
    float end = -Endless;
    for (const Scene& scene : scenes)
        for (const Layer& layer : scene.layers)
            if (layer.definition && IsFloor(*layer.definition) && !layer.chunks.empty())
                end = std::max(end, layer.chunks.back()->GetEnd());
    return end;
}

// Layers before and behind the floor fill the view from the start, since they would come in too early or half a minute
// too late. They are only seen on their own side of the door.
void ScrollingBackground::AddChunk(Layer& layer, const DefBackgroundChunk& definition)
{
    const WorldView& view = world.GetView();
    const int renderLayer = GetRenderLayer(*layer.definition);
    // The floor goes on from the newest chunk in its render layer, whichever scene that belongs
    // to, so a new background's floor joins the old one. Other layers look at their own chunks
    // alone.
    const BackgroundChunk* before = IsFloor(*layer.definition) ? GetNewestChunk(renderLayer)
                                    : layer.chunks.empty()     ? nullptr
                                                               : layer.chunks.back().get();
    auto chunk = std::make_unique<BackgroundChunk>(world, pictures, definition, renderLayer);
    chunk->id = ++lastId;
    // The first chunk after Clear has the id 1 and starts at the left of the view even if its
    // layer has a delay. Later layers with a delay come in at the right edge, and their first
    // chunk is marked so that BackgroundRow doesn't repeat it to the left.
    const bool comesIn = lastId > 1 && layer.definition->startDelay > 0;
    const float start = comesIn ? view.GetRightEdge() : view.GetMiddle().x - view.GetSize().x / 2;
    chunk->isBeginning = !before && comesIn;
    const bool isAtCamera = layer.definition->isAnchoredToVerticalView;
    chunk->position = {before ? before->GetEnd() : start, isAtCamera ? 0 : layer.shift.y};
    chunk->PlaceElements(isAtCamera && !IsPinned(*layer.definition) ? view.GetCamera().y : 0);
    layer.chunks.push_back(std::move(chunk));
}

void ScrollingBackground::Advance()
{
    switch (phase)
    {
    case Phase::Intro:
    case Phase::Leaving:
        current = pending;
        phase = Phase::Entering;
        break;
    case Phase::Entering: phase = Phase::Steady; break;
    default: break;
    }
}

// Removes chunks that have left the view. An old background's other layers go with its last piece of floor.
void ScrollingBackground::Recycle()
{
    const float edge = world.GetView().GetLeftEdge();
    bool hasFloorPassed = false;
    for (auto scene = scenes.begin(); scene != scenes.end(); ++scene)
    {
        const auto next = std::next(scene);
        // Once the door has left the view, the newer scene loses its left limit, and the older one
        // still counts as over in later steps. Its floor chunks stay until they have left the view
        // themselves.
        const bool isOver = next != scenes.end() && next->entrance <= edge;
        if (isOver)
            next->entrance = -Endless;
        for (Layer& layer : scene->layers)
            while (!layer.chunks.empty() && (layer.chunks.front()->GetEnd() <= edge ||
                                             (isOver && layer.definition && !IsFloor(*layer.definition))))
            {
                hasFloorPassed |= layer.definition && IsFloor(*layer.definition) && next == scenes.end();
                layer.chunks.pop_front();
            }
    }
    if (phase == Phase::ChangeRequested)
    {
        // A background with layers besides the floor may leave at once. One with nothing but a
        // floor waits until one of its floor chunks has left the view.
        const bool hasParallax =
            !scenes.empty() &&
            std::any_of(scenes.back().layers.begin(), scenes.back().layers.end(),
                        [](const Layer& layer) { return layer.definition && !IsFloor(*layer.definition); });
        if (hasFloorPassed || hasParallax)
            phase = Phase::Leaving;
    }
    scenes.remove_if(
        [this](const Scene& scene)
        {
            // The newest scene stays even without chunks, since FindOrAddScene would otherwise
            // make it anew and its layers' ages would start at 0 again.
            return &scene != &scenes.back() && std::all_of(scene.layers.begin(), scene.layers.end(),
                                                           [](const Layer& layer) { return layer.chunks.empty(); });
        });
}

// Figures in the scenery belong to their own background, as its pictures do.
void ScrollingBackground::HideFiguresBehindDoors()
{
    for (auto scene = scenes.begin(); scene != scenes.end(); ++scene)
    {
        const auto next = std::next(scene);
        // With a door at 500, the older scene shows its figures up to there and the newer one from
        // there on.
        const float exit = next == scenes.end() ? Endless : next->entrance;
        for (Layer& layer : scene->layers)
            if (layer.definition && !IsFloor(*layer.definition))
                for (const auto& chunk : layer.chunks)
                    chunk->ShowFiguresBetween(scene->entrance, exit);
    }
}

// Drawing

void ScrollingBackground::DrawLayer(int renderLayer, const SpineView& ofWorld, Vector2 ahead, float depth) const
{
    bool hasDrawn = false;
    Vector2 shift;
    const auto draw = [&](Stretch seen)
    {
        if (row.empty())
            return;
        if (!std::exchange(hasDrawn, true))
            FlushSpineBatch();
        SpineView view = ofWorld;
        // The chunks stay where they are and the camera moves back instead. With a shift of 1, a
        // chunk at 100 appears as if at 101. The seen range moves back too, so that the door keeps
        // its place on the screen.
        view.camera -= shift;
        BackgroundRow(view, {seen.left - shift.x, seen.right - shift.x}, depth).Draw(row);
        row.clear();
    };
    const auto collect = [&](const Scene& scene, bool areFloor)
    {
        for (const Layer& layer : scene.layers)
            for (const auto& chunk : layer.chunks)
                if (chunk->GetLayer() == renderLayer && layer.definition && IsFloor(*layer.definition) == areFloor)
                {
                    row.push_back(chunk.get());
                    shift = GetShift(layer, ahead);
                }
    };
    row.clear();
    for (auto scene = scenes.begin(); scene != scenes.end(); ++scene)
    {
        const auto next = std::next(scene);
        collect(*scene, false);
        draw({scene->entrance, next == scenes.end() ? Endless : next->entrance});
    }
    // The floors of all scenes share one row without limits, so they join without gaps and their
    // transition pictures can reach past the door.
    for (const Scene& scene : scenes)
        collect(scene, true);
    draw({-Endless, Endless});
    if (!hasDrawn)
        return;
    GetRenderer().SetBlendEnable(true); // for the figures drawn next
    SetSpineBlendMode(Skeletal::BlendMode::Normal);
}
}
