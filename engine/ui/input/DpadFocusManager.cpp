#include "engine/ui/input/DpadFocusManager.h"

#include "engine/ui/components/ComponentScreen.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/input/InputManager.h"

#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float FocusScale = 1.1f;
constexpr float FocusScaleSeconds = 0.1f;
constexpr float FirstRepeatSeconds = 0.4f;
constexpr float RepeatSeconds = 0.1f;
constexpr float TimeTolerance = 1e-4f; // frames don't add up to the exact time
constexpr float SearchGap = 5;         // between a component and its neighbours, in pixels

constexpr int DirectionKeys[] = {InputCode::Up, InputCode::Down, InputCode::Left, InputCode::Right};
constexpr int SelectCodes[] = {InputCode::PadA, InputCode::Space, InputCode::Return};

bool IsReady(const Component& component)
{
    return component.CanReceiveInput() && component.IsUpdating() && component.IsLoaded();
}

// What of the component can be seen and isn't covered by others
bool IsReachable(const ComponentVisual& component)
{
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    const Vector2 size = interface.GetScreenSize();
    Rectangle visible = component.GetScreenRect().Intersection({0, 0, size.x, size.y});
    bool isPassed = false;
    return !visible.IsEmpty() && interface.GetRoot()->ClipToUnoccluded(visible, component, isPassed);
}

bool IsAnyDown(std::span<const int> codes)
{
    return std::any_of(codes.begin(), codes.end(), [](int code) { return InputManager::GetInstance().IsDown(code); });
}
}

DpadFocusManager& DpadFocusManager::GetInstance()
{
    static DpadFocusManager& manager = *new DpadFocusManager;
    return manager;
}

void DpadFocusManager::Update(float seconds)
{
    for (Focusable& focusable : focusables)
        Animate(focusable, seconds);
    if (!IsInUse())
        return SetFocus(nullptr);

    RefreshFocusables();
    bool isTouched = false;
    ComponentVisual* chosen = ChooseFocus();
    if (ComponentVisual* requested = TakeRequest(isTouched))
        chosen = requested;
    if (isTouched)
        return;
    SetFocus(chosen);
    if (!focused)
        return;

    DpadStep step = ReadStep(seconds);
    focused->OnDpadQuery(step);
    if (!focused)
        return;
    const Focusable* current = Find(focused.Get());
    if (step.isSelectDown && current)
        return Touch(*current);
    if (ComponentVisual* target = FindTarget(*focused, step))
        SetFocus(target);
    else if (ComponentVisual* neighbour = current ? FindInDirection(*current, step) : nullptr)
        SetFocus(neighbour);
}

void DpadFocusManager::Reset()
{
    focusables.clear();
    focused = lastFocused = {};
    request = {};
    isKeyboardInUse = false;
}

bool DpadFocusManager::IsInUse()
{
    const InputManager& input = InputManager::GetInstance();
    const bool isKeyDown = IsAnyDown(DirectionKeys) || IsAnyDown(SelectCodes);
    isFirstKey = isKeyDown && !isKeyboardInUse;
    isKeyboardInUse = (isKeyboardInUse || isKeyDown) && !input.IsTouched();
    return isEnabled && (isKeyboardInUse || input.IsControllerActive());
}

// The focus

void DpadFocusManager::SetFocus(ComponentVisual* component)
{
    ComponentVisual* former = focused.Get();
    if (component == former)
        return;
    focused = component;
    if (component)
        lastFocused = component;
    for (Focusable& focusable : focusables)
        if (const bool isFocused = component && focusable.component.Get() == component;
            isFocused != focusable.isFocused)
        {
            focusable.wasFocused = focusable.isFocused;
            focusable.isFocused = isFocused;
            focusable.secondsSinceChange = 0;
        }
    if (former)
        former->OnDpadFocusLost();
    if (component)
    {
        component->OnDpadFocusGained();
        for (Component* around = component; around; around = around->GetUIParent())
            if (auto* visual = GameCore::Cast<ComponentVisual>(around))
                visual->OnDpadFocusInside(*component);
    }
    focusChanged(former, component);
}

bool DpadFocusManager::IsFocusedWithin(const Component& component) const
{
    const ComponentVisual* inside = focused.Get();
    return inside && inside->IsDescendantOf(&component);
}

float DpadFocusManager::Focusable::GetProgress() const
{
    const float progress = std::min(secondsSinceChange / FocusScaleSeconds, 1.0f);
    return isFocused ? progress : wasFocused ? 1 - progress : 0;
}

float DpadFocusManager::GetFocusAnimationProgress(const Component& component) const
{
    const Focusable* focusable = Find(&component);
    return focusable ? focusable->GetProgress() : 0;
}

void DpadFocusManager::Animate(Focusable& focusable, float seconds)
{
    ComponentVisual* component = focusable.component.Get();
    if (!component)
        return;
    // It grows around its origin, so that is where the rectangle without the growth shrinks to.
    const Vector2 origin = component->LocalToScreen({});
    const auto shrink = [&](Vector2 corner) { return origin + (corner - origin) / focusable.growth; };
    const Rectangle shown = component->GetScreenRect();
    const Vector2 topLeft = shrink(shown.Position());
    const Vector2 bottomRight = shrink({shown.right, shown.bottom});
    focusable.rectangle = {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};

    focusable.secondsSinceChange += seconds;
    focusable.growth = component->dpadOnFocusScaleEnabled ? 1 + (FocusScale - 1) * focusable.GetProgress() : 1;
    if (focusable.growth != 1)
        component->scale.SetFrameOverride(component->scale.GetLiveValue() * focusable.growth);
}

// What can have the focus

DpadFocusManager::Focusable* DpadFocusManager::Find(const Component* component)
{
    const auto found = std::find_if(focusables.begin(), focusables.end(),
                                    [=](const Focusable& known) { return known.component.Get() == component; });
    return component && found != focusables.end() ? &*found : nullptr;
}

const DpadFocusManager::Focusable* DpadFocusManager::Find(const Component* component) const
{
    return const_cast<DpadFocusManager*>(this)->Find(component);
}

void DpadFocusManager::RefreshFocusables()
{
    const UserInterfaceManager& interface = UserInterfaceManager::GetInstance();
    std::vector<Focusable> refreshed;
    for (Component* screen = interface.GetRoot()->GetFirstChild(); screen; screen = screen->GetNextSibling())
        if (interface.IsScreenActive(*screen) && interface.IsBelowNoDialog(*screen) && IsReady(*screen))
            CollectFocusables(*screen, refreshed);
    focusables = std::move(refreshed);
}

void DpadFocusManager::CollectFocusables(Component& parent, std::vector<Focusable>& collected)
{
    const Component* only = UserInterfaceManager::GetInstance().GetInputRestriction();
    for (Component* child = parent.GetFirstChild(); child; child = child->GetNextSibling())
    {
        if (!IsReady(*child))
            continue;
        auto* visual = GameCore::Cast<ComponentVisual>(child);
        if (visual && visual->allowDpadFocus && (!only || only == visual || visual->ignoreSingleInput) &&
            IsReachable(*visual))
        {
            const Focusable* known = Find(visual);
            collected.push_back(known ? *known : Focusable{.component = visual, .rectangle = visual->GetScreenRect()});
        }
        CollectFocusables(*child, collected);
    }
}

ComponentVisual* DpadFocusManager::ChooseFocus()
{
    for (const auto* former : {&focused, &lastFocused})
        if (Find(former->Get()))
            return former->Get();
    ComponentVisual* best = nullptr;
    for (const Focusable& focusable : focusables)
        if (ComponentVisual* component = focusable.component.Get();
            !best || component->dpadFocusPriority > best->dpadFocusPriority)
            best = component;
    return best;
}

ComponentVisual* DpadFocusManager::TakeRequest(bool& isTouched)
{
    const Request taken = std::exchange(request, {});
    const Focusable* wanted = Find(taken.component.Get());
    if (!wanted)
        return nullptr;
    isTouched = taken.isTouch;
    if (isTouched)
        Touch(*wanted);
    return taken.component.Get();
}

void DpadFocusManager::Touch(const Focusable& focusable)
{
    const Vector2 centre = focusable.rectangle.Centre();
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    InputManager::GetInstance().SetPointer({centre.x / size.x, centre.y / size.y});
}

// What the player wants

bool DpadFocusManager::IsSelectDown() { return IsAnyDown(SelectCodes); }

// A direction that is held steps again after a while, and then faster.
DpadStep DpadFocusManager::ReadStep(float seconds)
{
    DpadStep step;
    step.isSelectDown = IsSelectDown();
    const Direction direction = ReadHeldDirection();
    const bool isRepeated = direction == std::exchange(heldDirection, direction);
    if (direction == Direction::None || isFirstKey)
        return step;
    if (isRepeated)
    {
        secondsToRepeat -= seconds;
        if (secondsToRepeat > TimeTolerance)
            return step;
    }
    else
        repeats = 0;
    secondsToRepeat = repeats++ == 0 ? FirstRepeatSeconds : RepeatSeconds;
    step.up = direction == Direction::Up;
    step.down = direction == Direction::Down;
    step.left = direction == Direction::Left;
    step.right = direction == Direction::Right;
    return step;
}

// Keys of the keyboard count in their first frame alone, so they don't repeat.
DpadFocusManager::Direction DpadFocusManager::ReadHeldDirection()
{
    constexpr struct
    {
        Direction direction;
        int key;
        int button;
    } Inputs[] = {
        {Direction::Up, InputCode::Up, InputCode::PadUp},
        {Direction::Down, InputCode::Down, InputCode::PadDown},
        {Direction::Left, InputCode::Left, InputCode::PadLeft},
        {Direction::Right, InputCode::Right, InputCode::PadRight},
    };
    const InputManager& input = InputManager::GetInstance();
    if (UserInterfaceManager::GetInstance().GetInputRestriction())
        return Direction::None;
    Direction held = Direction::None;
    for (const auto& known : Inputs)
        if (input.IsPressed(known.key))
            held = known.direction;
    if (!input.IsControllerActive())
        return held;

    const auto readAxis = [&](int left, int right)
    {
        const float a = input.GetController()->GetAxisValue(left);
        const float b = input.GetController()->GetAxisValue(right);
        return std::abs(b) > std::abs(a) ? b : a;
    };
    const float x = readAxis(InputCode::PadLeftX, InputCode::PadRightX);
    const float y = readAxis(InputCode::PadLeftY, InputCode::PadRightY);
    if (x != 0 && std::abs(x) > std::abs(y))
        held = x > 0 ? Direction::Right : Direction::Left;
    else if (y != 0)
        held = y > 0 ? Direction::Down : Direction::Up;
    for (const auto& known : Inputs)
        if (input.GetController()->IsButtonDown(known.button))
            held = known.direction;
    return held;
}

// Where a direction leads

ComponentVisual* DpadFocusManager::FindTarget(ComponentVisual& from, const DpadStep& step) const
{
    const std::pair<bool, const AsciiString&> targets[] = {{step.left, from.dpadTargetLeft},
                                                           {step.right, from.dpadTargetRight},
                                                           {step.up, from.dpadTargetUp},
                                                           {step.down, from.dpadTargetDown}};
    ComponentVisual* found = nullptr;
    for (const auto& [isWanted, path] : targets)
        if (isWanted && !path.IsEmpty())
            if (const Focusable* target = Find(UserInterfaceManager::GetInstance().ResolvePath(from, path)))
                found = target->component.Get();
    return found;
}

// First what lies in the beam that the component throws in that direction, then everything else on that side that isn't
// in one of its four beams. Of several the nearest.
ComponentVisual* DpadFocusManager::FindInDirection(const Focusable& from, const DpadStep& step) const
{
    const auto [left, top, right, bottom] = from.rectangle;
    const Vector2 centre = from.rectangle.Centre();
    const Vector2 size = UserInterfaceManager::GetInstance().GetScreenSize();
    const float far = std::max(size.x, size.y);
    const Rectangle beams[] = {{-far, top, centre.x, bottom},
                               {centre.x, top, far + size.x, bottom},
                               {left, -far, right, centre.y},
                               {left, centre.y, right, far + size.y}};
    const Rectangle sides[] = {{0, 0, left - SearchGap, size.y},
                               {right + SearchGap, 0, size.x, size.y},
                               {0, 0, size.x, top - SearchGap},
                               {0, bottom + SearchGap, size.x, size.y}};
    const bool wanted[] = {step.left, step.right, step.up, step.down};
    const auto index = size_t(std::find(std::begin(wanted), std::end(wanted), true) - std::begin(wanted));
    if (index == std::size(wanted))
        return nullptr;

    ComponentVisual* nearest = nullptr;
    bool isNearestInBeam = false;
    float nearestDistance = 0;
    for (const Focusable& other : focusables)
    {
        ComponentVisual* component = other.component.Get();
        if (!component || &other == &from || component->dpadFocusPriority < 0)
            continue;
        const bool isInBeam = other.rectangle.Intersects(beams[index]);
        const auto isHit = [&](const Rectangle& beam) { return other.rectangle.Intersects(beam); };
        if (!isInBeam && (component->directNavigationOnly || std::any_of(std::begin(beams), std::end(beams), isHit) ||
                          !other.rectangle.Intersects(sides[index])))
            continue;
        const float distance = (other.rectangle.Centre() - centre).Length();
        if (!nearest || isInBeam > isNearestInBeam || (isInBeam == isNearestInBeam && distance < nearestDistance))
        {
            nearest = component;
            isNearestInBeam = isInBeam;
            nearestDistance = distance;
        }
    }
    return nearest;
}
}
