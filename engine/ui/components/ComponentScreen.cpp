/*
 * Runs a screen with its tree of components: it fits a design size into the viewport, lays out the
 * children, moves the screen in and out, and keeps the font sizes and callbacks that they share.
 * Many changes just set a dirty flag; Update then advances the transition, rebuilds the transform
 * and performs the layout, in that order. Setting the enabled property starts the way in, and the
 * end of the way out clears it. The manager and the listeners are told at these points and may
 * call back into the screen.
 */
#include "engine/ui/components/ComponentScreen.h"

#include "engine/core/LerpModes.h"
#include "engine/core/Log.h"
#include "engine/core/MathHelpers.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/animation/UIScreen.h"
#include "engine/ui/components/ComponentDataSource.h"
#include "engine/ui/components/Docking.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentScreen, Component> registration("ComponentScreen", {.isDrawn = TakesPart::No});
const RegisterComponentType<ComponentScreenDialog, ComponentScreen> dialogRegistration("ComponentScreenDialog",
                                                                                       {.isDrawn = TakesPart::No});

// The index is cast to an enumeration by the callers, so their names must be in the order of its
// values. An unknown text gives -1, which is none of the names.
template <size_t Count>
int IndexOf(const char* const (&names)[Count], const AsciiString& text)
{
    for (size_t i = 0; i < Count; ++i)
        if (text.EqualsNoCase(std::string_view(names[i])))
            return int(i);
    return -1;
}

// Writes sizes as a list such as "12, 18", the form that ParseAllowedFontSizes reads.
AsciiString ListSizes(const std::vector<float>& sizes)
{
    AsciiString text;
    for (const float size : sizes)
        text.Append(text.IsEmpty() ? "" : ", ").AppendFloat(size);
    return text;
}

// Has the form of a Completion, so that TransitionOut can remove the screen when it has finished.
void RemoveScreen(ComponentScreen& screen) { UserInterfaceManager::GetInstance().RemoveScreenByName(screen.GetName()); }
}

ComponentScreen::ComponentScreen() = default;

ComponentScreen::~ComponentScreen()
{
    if (uiScreen)
        uiScreen->OnScreenDestroyed(*this);
}

// An unknown name gives a value that BeginTransition treats like None.
ComponentScreen::Movement ComponentScreen::ParseMovement(const AsciiString& text)
{
    return Movement(IndexOf({"None", "Zoom", "SweepLeft"}, text));
}

// An unknown name ends up in the default case of GetViewportScale and so acts like Scale.
ComponentScreen::Scaling ComponentScreen::ParseScaling(const AsciiString& text)
{
    return Scaling(IndexOf({"None", "KeepAspect", "ScaleX", "ScaleY", "Scale"}, text));
}

// Geometry

void ComponentScreen::SetDesignSize(Vector2 size)
{
    if (size == designSize)
        return;
    designSize = size;
    isTransformDirty = true;
    Wake();
}

Rectangle ComponentScreen::GetArea() const
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    return ignoreSafeZoning ? manager.GetScreenRegion().GetBounds() : manager.GetViewportRect();
}

// Screen pixels per design unit. A design of 1280 by 720 in an area of 1920 by 1200 gives 1.5 and
// 1.67: KeepAspect uses 1.5 for both directions, ScaleY uses 1.67 for both. Without a design size
// the scale is 1.
Vector2 ComponentScreen::GetViewportScale() const
{
    const Vector2 area = GetArea().Size();
    if (designSize.x <= 0 || designSize.y <= 0)
        return Vector2::One;
    const Vector2 scale = {area.x / designSize.x, area.y / designSize.y};
    switch (ParseScaling(scaleToViewportMode))
    {
    case Scaling::None: return Vector2::One;
    case Scaling::KeepAspect: return Vector2::One * std::min(scale.x, scale.y);
    case Scaling::ScaleX: return {scale.x, scale.x};
    case Scaling::ScaleY: return {scale.y, scale.y};
    default: return scale;
    }
}

// The whole area in design units, which can be larger than the design itself: 1920 by 1200 at a
// scale of 1.5 gives 1280 by 800. A scale of 0 gives an empty rectangle instead of a division by
// zero.
Rectangle ComponentScreen::GetLocalRect() const
{
    const Vector2 scale = GetViewportScale();
    const Vector2 area = GetArea().Size();
    if (scale.x == 0 || scale.y == 0)
        return {};
    const Vector2 size = {area.x / scale.x, area.y / scale.y};
    const Vector2 corner = originFromCenter ? size * -0.5f : Vector2::Zero;
    return Rectangle::FromSize(corner.x, corner.y, size.x, size.y);
}

const ClipRegion& ComponentScreen::GetClipRegion() const
{
    return UserInterfaceManager::GetInstance().GetScreenRegion();
}

Rectangle ComponentScreen::GetTouchBounds() const
{
    return blocksInputFromGame ? GetClipRegion().GetBounds() : Rectangle();
}

void ComponentScreen::UpdateScreenTransform()
{
    // Kept so that Update can notice when the area changes.
    screenArea = GetArea();
    const Vector2 corner = originFromCenter ? screenArea.Centre() : screenArea.Position();
    const Vector2 scale = GetViewportScale();
    screenTransform = TaggedMatrix::Compose({corner.x, corner.y, 0}, {scale.x, scale.y, 1}, 0);

    if (phase != Phase::Steady)
    {
        const Vector2 centre = screenArea.Centre();
        const auto moved = [](Vector2 by) { return TaggedMatrix::Compose({by.x, by.y, 0}, Vector3::One, 0); };
        // Scales and shifts around the middle of the area: the centre is moved to 0, 0, the
        // transition is applied, and the centre is moved back. Without this, a zoom would shrink
        // towards the corner at 0, 0.
        screenTransform =
            screenTransform * moved(-centre) * TaggedMatrix::Compose(currentOffset, currentScale, 0) * moved(centre);
    }
    hasInverse = screenTransform.Invert(inverseTransform);
    isTransformDirty = false;
    MarkTransformDirty();
}

// Layout

void ComponentScreen::InvalidateLayout()
{
    isLayoutValid = false;
    Wake();
}

void ComponentScreen::PerformScreenLayout()
{
    Component::ApplyPercentageLayout();
    Component::ApplyAnchors();
    DockChildren(*this);
    // Set after the passes, so an InvalidateLayout call that they cause doesn't lead to another
    // layout.
    isLayoutValid = true;
}

// Loading and properties

template <typename Function>
void ComponentScreen::ForEachInTree(Function function)
{
    // Begins with the screen itself. The next component is looked up after the call, so the
    // function must not destroy the one it is given.
    for (Component* component = this; component; component = component->GetNextInTree(this))
        function(*component);
}

void ComponentScreen::OnLoaded()
{
    Component::OnLoaded();
    const AsciiString master = ListSizes(UserInterfaceManager::GetInstance().fontSizesOfGroup({}));
    // Assigning an equal text might not count as a change, so the sizes are parsed directly in
    // that case.
    if (master == *allowedFontSizesMaster)
        ParseAllowedFontSizes();
    else
        allowedFontSizesMaster = master; // the master's change handler parses them
    UserInterfaceManager::GetInstance().screenLoaded(*this);
    screenLoadedEvent(*this);
    ApplyEnabledState();
}

// Tells the manager and the listeners about the new state. The first time that the screen is
// enabled, the displayed events come before the enabled ones. Enabling also starts the transition
// in.
void ComponentScreen::ApplyEnabledState()
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    if (!IsEnabled())
    {
        manager.screenDisabled(*this);
        screenDisabledEvent(*this);
        return;
    }
    if (std::exchange(isFirstDisplayPending, false))
    {
        manager.screenDisplayed(*this);
        screenDisplayedEvent(*this);
    }
    Completion unfinished;
    if (phase == Phase::In) // it was hidden on its way in, and begins again
    {
        // Back to Steady, or TransitionIn would take the old transition for a running one and not
        // begin again. Its completion is taken along to the new one.
        phase = Phase::Steady;
        unfinished = std::exchange(transition.onComplete, nullptr);
    }
    TransitionIn(std::move(unfinished));
    manager.screenEnabled(*this);
    screenEnabledEvent(*this);
}

void ComponentScreen::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);

    const auto isAnyOf = [&property](const auto&... candidates) { return ((&property == &candidates) || ...); };
    // These count even before loading, as the flag just waits for the next Update. The changes
    // further down need the loaded tree.
    if (isAnyOf(maintainViewportHeight, maintainViewportWidth, scaleToViewportMode, ignoreSafeZoning, originFromCenter))
        isTransformDirty = true;
    if (!IsLoaded())
        return;
    if (&property == &enabled)
        ApplyEnabledState();
    else if (&property == &stringTable)
        ForEachInTree([](Component& component) { component.OnStringTableChanged(); });
    else if (isAnyOf(allowedFontSizes, allowedFontSizesMaster, fontDisplayGroup))
    {
        ParseAllowedFontSizes();
        ForEachInTree([](Component& component) { component.OnAllowedFontSizesChanged(); });
    }
}

void ComponentScreen::OnFirstUpdate()
{
    if (autoFinalLoad)
        ForEachInTree([](Component& component) { component.FinishDeferredLoading(); });
    isTransformDirty = true;
}

void ComponentScreen::OnEnabledFirstUpdate() { isTransformDirty = true; }

// Resolves the screen's own list against the master list of its font group. Own sizes 12, 18, 18,
// 40 with the master sizes 12, 18, 24 leave 12 and 18: the second 18 is a duplicate, and 40 isn't
// in the master list. Without valid sizes of its own the screen uses the master list; without a
// master list it uses its own sizes unchecked.
void ComponentScreen::ParseAllowedFontSizes()
{
    std::vector<float> sizes;
    std::string_view rest = allowedFontSizes->View();
    while (!rest.empty())
    {
        const size_t comma = rest.find(',');
        const AsciiString part = AsciiString(rest.substr(0, comma)).Trim();
        // Without another comma the rest becomes empty, which ends the loop.
        rest.remove_prefix(comma == rest.npos ? rest.size() : comma + 1);
        if (part.IsEmpty())
            continue;
        // Written as a negation so that NaN is discarded too.
        if (const float size = part.ToFloat(); !(size > 0))
            Log("ComponentScreen::ParseAllowedFontSizes> Font size {0} not valid. Discarded.", size);
        else if (std::find(sizes.begin(), sizes.end(), size) != sizes.end())
            Log("ComponentScreen::ParseAllowedFontSizes> Font size {0} duplicate. Discarded.", size);
        else
            sizes.push_back(size);
    }

    const std::vector<float> master = UserInterfaceManager::GetInstance().fontSizesOfGroup(fontDisplayGroup);
    resolvedFontSizes = sizes.empty() ? master : sizes;
    if (!master.empty() && !sizes.empty())
    {
        std::erase_if(resolvedFontSizes,
                      [&](float size) { return std::find(master.begin(), master.end(), size) == master.end(); });
        if (resolvedFontSizes.empty())
        {
            Log("ComponentScreen::ParseAllowedFontSizes> None of the allowed font sizes found in the master list.");
            resolvedFontSizes = master;
        }
    }

    resolvedAllowedFontSizes = ListSizes(resolvedFontSizes);
}

// Frames

void ComponentScreen::Update(float seconds)
{
    Component::Update(seconds);
    // The order matters: a transition can make the transform dirty, and a new transform makes the
    // layout invalid, so all three are up to date within the same frame.
    if (phase != Phase::Steady)
        AdvanceTransition(seconds);
    // The comparison catches a resized viewport, for which no property changes.
    if (isTransformDirty || screenArea != GetArea())
    {
        UpdateScreenTransform();
        InvalidateLayout();
    }
    if (!isLayoutValid)
        PerformScreenLayout();
    if (uiScreen)
    {
        uiScreen->Update(seconds);
        Wake();
    }
}

// Transitions

void ComponentScreen::Show()
{
    // On its way out the screen still counts as enabled, so SetEnabled alone wouldn't turn it
    // round.
    if (IsTransitioningOut())
        TransitionIn(); // it is still enabled
    SetEnabled(true);
}

void ComponentScreen::TransitionIn(Completion onComplete)
{
    // If this enables a loaded screen, the change handler has already begun the transition when
    // the next line runs. The completion is then added to that transition.
    enabled = true;
    if (phase != Phase::In)
        BeginTransition(Phase::In, std::move(onComplete));
    else if (onComplete)
        transition.onComplete = std::move(onComplete);
}

void ComponentScreen::TransitionOut(bool removeWhenFinished)
{
    TransitionOut(removeWhenFinished ? Completion(RemoveScreen) : Completion());
}

void ComponentScreen::TransitionOut(Completion onComplete)
{
    if (phase != Phase::Out)
    {
        BeginTransition(Phase::Out, std::move(onComplete));
        transitionOutBeginEvent(*this);
    }
    else if (onComplete)
        transition.onComplete = std::move(onComplete);
    // A disabled screen has nothing to show on its way out, so the completion and the listeners
    // are called at once.
    if (!IsEnabled())
        CompleteTransitionOut();
}

void ComponentScreen::BeginTransition(Phase newPhase, Completion onComplete)
{
    const bool isIn = newPhase == Phase::In;
    const bool turnsRound = phase != Phase::Steady;
    const float ownTime = isIn ? transitionInTime : transitionOutTime;
    const float otherTime = isIn ? transitionOutTime : transitionInTime;
    // The part of the interrupted transition that was done. If a way in of 1 second is turned
    // round after 0.25, done is 0.25, and a way out of 2 seconds begins at 1.5, which leaves 0.5
    // seconds.
    const float done = turnsRound && otherTime > 0 ? Clamp(transition.elapsed / otherTime, 0, 1) : 1;

    phase = newPhase;
    // Must come after done is calculated, which needs the old elapsed time. The completion of an
    // interrupted transition is dropped here.
    transition = {};
    transition.onComplete = std::move(onComplete);
    transition.begin = transition.elapsed = turnsRound ? ownTime * (1 - done) : 0;

    const Movement movement = ParseMovement(isIn ? transitionIn : transitionOut);
    const Vector3 aside = {-GetArea().Width(), 0, 0};
    if (movement == Movement::SweepLeft)
    {
        // Only a fresh way in starts beside the area, one width to the left. Other transitions
        // start at the current offset, so the screen doesn't jump.
        transition.startOffset = turnsRound || !isIn ? currentOffset : aside;
        transition.endOffset = isIn ? Vector3::Zero : aside;
    }
    else if (movement == Movement::Zoom)
    {
        transition.startScale = turnsRound || !isIn ? currentScale : Vector3::Zero;
        transition.endScale = isIn ? Vector3::One : Vector3::Zero;
    }
    const bool moves = movement == Movement::SweepLeft || movement == Movement::Zoom;
    const float animationTime = PlayAnimation(isIn ? transitionInAnimation : transitionOutAnimation);
    // The longer of the animation and the movement counts. The transition time has no effect on
    // the end if there is no movement.
    transition.end = std::max(animationTime, moves ? ownTime : 0);
    isTransformDirty = true;
    Wake();
}

void ComponentScreen::AdvanceTransition(float seconds)
{
    const bool isIn = phase == Phase::In;
    const float length = isIn ? transitionInTime : transitionOutTime;
    transition.elapsed += seconds;

    const float left = length - transition.begin; // a reversed transition continues from its current position
    // Goes from 0 to 1 over the time that is left. With a length of 2 seconds and a begin of 1.5,
    // an elapsed time of 1.75 gives 0.5.
    const float part = left > 0 ? Clamp((transition.elapsed - transition.begin) / left, 0, 1) : 1;
    const float eased = LerpModes::Apply(LerpModes::FromName(isIn ? transitionInLerp : transitionOutLerp), part);
    constexpr float SmallestScale = 1e-4f; // above zero, so that the transform has an inverse
    currentOffset = transition.startOffset + (transition.endOffset - transition.startOffset) * eased;
    currentScale = transition.startScale + (transition.endScale - transition.startScale) * eased;
    currentScale = {std::max(currentScale.x, SmallestScale), std::max(currentScale.y, SmallestScale),
                    std::max(currentScale.z, SmallestScale)};
    // A transition that just plays an animation leaves the transform alone.
    if (transition.startOffset != transition.endOffset || transition.startScale != transition.endScale)
        isTransformDirty = true;
    Wake();

    if (transition.elapsed <= transition.end)
        return;
    if (isIn)
        CompleteTransitionIn();
    else
        CompleteTransitionOut();
}

void ComponentScreen::CompleteTransitionIn()
{
    // Steady before the calls below, so that a listener can begin another transition. From here on
    // the transform leaves out the offset and scale.
    phase = Phase::Steady;
    isTransformDirty = true;
    // The completion is taken out before it runs; one that it sets for a new transition is kept.
    std::exchange(transition.onComplete, nullptr)(*this);
    transitionInCompleteEvent(*this);
    if (ScreenEntry* entry = UserInterfaceManager::GetInstance().FindScreenEntry(GetName()))
        entry->NotifyOnce(&ScreenEntry::transitionInListeners);
}

void ComponentScreen::CompleteTransitionOut()
{
    const SmartPtr<ComponentScreen> kept(this); // a listener may remove the screen
    // Unlike on the way in, the listeners come before the completion.
    if (ScreenEntry* entry = UserInterfaceManager::GetInstance().FindScreenEntry(GetName()))
        entry->NotifyOnce(&ScreenEntry::transitionOutListeners);
    // If a listener has shown the screen again, the completion must not run: it could be the one
    // that removes the screen.
    if (phase == Phase::Out)
        std::exchange(transition.onComplete, nullptr)(*this);
    if (phase != Phase::Out) // a listener has shown it again
        return;
    phase = Phase::Steady;
    // The next way out starts from these values, so they must be those of a screen at rest.
    currentOffset = Vector3::Zero;
    currentScale = Vector3::One;
    // Comes last, because the change handler reports the screen as disabled and should find it at
    // rest.
    enabled = false;
}

// Data and functions that the screen's components share

void ComponentScreen::AddScreenCallback(const UICallback* callback)
{
    // The first callback with a name stays; emplace ignores later ones.
    callbacks.emplace(callback->GetName(), callback);
}

void ComponentScreen::RemoveScreenCallback(const UICallback* callback)
{
    const auto known = callbacks.find(callback->GetName());
    // Compares the pointer too, so that removing an ignored callback doesn't take out the one that
    // holds the name.
    if (known != callbacks.end() && known->second == callback)
        callbacks.erase(known);
}

const UICallback* ComponentScreen::FindScreenCallback(EventCommandId name) const
{
    const auto found = callbacks.find(name.Get());
    return found == callbacks.end() ? nullptr : found->second;
}

// Gives null for a child that isn't a data source, and may do so for a data source without a
// provider.
VelloUI::DataSourceProvider* ComponentScreen::FindDataSource(const AsciiString& source) const
{
    const auto* child = GameCore::Cast<VelloUI::ComponentDataSource>(FindChild(source));
    return child ? child->GetProvider() : nullptr;
}

std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> ComponentScreen::GetDataSources() const
{
    std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> sources;
    // Looks at direct children and leaves out data sources that have no provider yet.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (const auto* source = GameCore::Cast<VelloUI::ComponentDataSource>(child); source && source->GetProvider())
            sources.emplace_back(child->GetName(), source->GetProvider());
    return sources;
}

// Adds the animations that the transitions play to the end of the list; names already in it stay.
void ComponentScreen::GetReservedAnimationNames(std::vector<AsciiString>& names) const
{
    names.push_back(transitionInAnimation);
    names.push_back(transitionOutAnimation);
}
}
