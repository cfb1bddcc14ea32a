/*
 * Moves a panel's hero between his own place and a rectangle on the display, and blends size and
 * place by one number, out. Update has to go on running after the panel closes, for the way back
 * is timed there: it notes the direction, advances out, and lets Place turn that into the
 * transform. The element is looked up anew in each call, so no pointer to it is kept.
 */
#include "game/screens/run/HudHero.h"

#include "engine/core/LerpModes.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/skeleton/ComponentSpine.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/screens/base/ScreenFlow.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
ComponentVisual* HudHero::Find() const
{
    auto* figure = GameCore::Cast<ComponentVisual>(ScreenFlow::GetInstance().FindElement(HudGame, element));
    return figure && figure->IsEnabled() ? figure : nullptr;
}

// He moves at once instead of by a command, since the world hides its hero in the same frame.
float HudHero::Update(const Rectangle& origin, const AsciiString& animation, bool isPanelOpen, float seconds)
{
    static const int arrivalCurve = LerpModes::FromName("EaseOutBack");
    static const int gentleCurve = LerpModes::FromName("EaseInOutSine");
    constexpr float Arrival = 0.25f;
    constexpr float Return = 0.13f; // while the panel fades
    constexpr float Back = 0.001f;  // as long as the panel would lie over the hero in the run

    ComponentVisual* figure = Find();
    if (!figure)
        return time = start = out = 0;
    if (std::exchange(isComing, isPanelOpen) != isPanelOpen)
    {
        // He turns round from wherever he is. If the panel closes at 0.6, the way back runs from
        // 0.6 to 0 and doesn't jump.
        start = out;
        time = 0;
    }
    ChangePose(*figure, animation);
    time += seconds;
    // He starts gently on both ways.
    const float part = LerpModes::Apply(gentleCurve, std::min(time / (isComing ? Arrival : Return), 1.0f));
    out = std::lerp(start, isComing ? 1.0f : 0.0f, isComing ? LerpModes::Apply(arrivalCurve, part) : part);
    Component& group = *figure->GetUIParent();
    const Component* panel = group.GetUIParent()->FindChild(figure->GetName());
    // As long as the panel is still shown, a trace above 0 keeps the group visible.
    if (!isComing && panel && panel->IsShown())
        out = std::max(out, Back);
    group.visible = out > 0;
    Place(*figure, origin);
    return std::min(out, 1.0f);
}

// He leaves the run as he flies, and comes back so.
void HudHero::ChangePose(ComponentVisual& figure, const AsciiString& animationInRun)
{
    auto* skeleton = GameCore::Cast<ComponentSpine>(&figure);
    if (!skeleton)
        return;
    // Noted before the first change below, or the pose would be the run's animation.
    if (pose.IsEmpty())
        pose = skeleton->animation;
    const AsciiString wanted = isComing ? pose : animationInRun;
    if (skeleton->animation != wanted)
        skeleton->animation = wanted;
}

// The group that he is in has his own place, he himself his own size.
void HudHero::Place(ComponentVisual& figure, const Rectangle& origin) const
{
    auto& group = static_cast<ComponentVisual&>(*figure.GetUIParent());
    const Component& panel = *group.GetUIParent();
    const float ownHeight = panel.GetWorldTransform().GetScale().y * figure.scale->y * figure.height;
    // An origin 100 high and an own height of 400 give 0.25 at out 0 and 0.625 halfway.
    const float scale = std::lerp(origin.Height() / ownHeight, 1.0f, out);
    const Vector2 ownPlace = {group.position->x, group.position->y};
    // The group's scale also applies to the figure's position, hence the division. For a distance
    // of 300 at scale 0.25, the position is 1200, which shows as 300.
    const Vector2 away = (panel.ScreenToLocal(origin.Centre()) - ownPlace) * ((1 - out) / scale);
    group.scale = Vector3{scale, scale, 1};
    figure.position = Vector3{away.x, away.y, 0};
}

void HudHero::Hide(bool isHidden) const
{
    // Uses the colour, since Update sets the group's visibility itself.
    if (ComponentVisual* figure = Find())
        figure->colour = isHidden ? Colour{0} : ColourWhite;
}

Rectangle HudHero::GetPlace() const
{
    const ComponentVisual* figure = Find();
    return figure ? figure->GetScreenRect() : Rectangle();
}

Rectangle HudHero::GetPlaceInRun(const GameplayWorld& world)
{
    constexpr float SideForScale = 50; // see ComponentSpine
    const GameEntity* hero = world.GetHero();
    if (!hero)
        return {};
    const Vector2 screen = UserInterfaceManager::GetInstance().GetScreenSize();
    const Vector2 middle = world.GetView().ToScreen(hero->GetAnchor()) * screen;
    // Converts from the view's units to pixels: at scale 1, with 1080 pixels and a view 360 high,
    // the side is 150.
    const float side = SideForScale * hero->GetScale() * screen.y / world.GetView().GetSize().y;
    return Rectangle::FromSize(middle.x - side / 2, middle.y - side / 2, side, side);
}
}
