/*
 * Decides which part of the world is visible, moves the camera after the hero, and finds the free
 * space between floor, ceiling and solid entities. Heights grow downwards, so a ceiling is the
 * smaller number. GetSize and GetMiddle define the visible area, on which the edges, ToScreen and
 * the following build. FollowHero places the camera sideways and then has FollowHeight do the
 * rest. Vertical limits from a wow moment or game mode change the zoom, the camera's range and the
 * bounds together.
 */
#include "game/gameplay/world/WorldView.h"

#include "engine/render/IRenderer.h"
#include "game/defs/DefControlScheme.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/ScreenSettings.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr float KeptOnTheLeft = 100; // units to the left of the screen before things are removed
}

void WorldView::Reset()
{
    camera = {};
    smoothing = DefaultSmoothing;
    zoomOffsetFactor = 1;
    climb = 0;
    isHeroOffsetSet = false;
    aspect = GetRenderer().GetAspect();
    heroOffset = heroOffsetTarget = GetScreenOffset();
    // Puts the left edge of the visible area at 0. With a logic width of 1000 and a visible width
    // of 1200, the middle lies 100 to the left of the camera, so the camera goes to 700 and the
    // middle to 600.
    camera.x = GetSize().x * 0.5f - (GetMiddle().x - camera.x);
}

Vector2 WorldView::GetLogicSize() { return ScreenSettings::Get().logicView; }

Vector2 WorldView::GetSize() const
{
    const ScreenSettings& settings = ScreenSettings::Get();
    const float height = settings.logicView.y * settings.extraVisualHeightFactor;
    const float width = height * settings.minVisualFactor;
    const VerticalLimits* limits = GetVerticalLimits();
    const float factor = limits ? limits->cameraHeight : 1;
    const float widening = GetRenderer().GetAspect() / settings.minVisualFactor;
    // The shape follows the screen's by growing one side. From a base of 150 by 100, an aspect of
    // 2 gives 200 by 100, and an aspect of 1 gives 150 by 150.
    return Vector2{width * std::max(widening, 1.0f), height / std::min(widening, 1.0f)} * factor;
}

Vector2 WorldView::GetMiddle() const
{
    // At a factor of 1 the right edge stays half a logic width from the camera and extra width
    // goes to the left. At -1 the left edge is the fixed one.
    return {camera.x + zoomOffsetFactor * (GetLogicSize().x - GetSize().x) * 0.5f, camera.y};
}

Vector2 WorldView::ToScreen(Vector2 worldPoint) const
{
    const Vector2 size = GetSize();
    const Vector2 place = worldPoint - GetMiddle() + size / 2;
    return {place.x / size.x, place.y / size.y};
}

float WorldView::GetLeftEdge() const { return GetMiddle().x - GetSize().x * 0.5f - KeptOnTheLeft; }
float WorldView::GetRightEdge() const { return GetMiddle().x + GetSize().x * 0.5f; }

// Following

// The same for all screens, except that on narrow ones the hero stays out of the left quarter.
float WorldView::GetScreenOffset() const
{
    constexpr float RoomBehind = 0.23f;                           // of the width, so that his head is at a quarter
    const float leftEdge = GetLogicSize().x * 0.5f - GetSize().x; // from the camera
    // The hero stands at minus this offset from the camera. With a logic width of 1000 and a
    // visible width of 800, the left edge is at -300, so the offset is at most 300 - 184 = 116.
    return std::min(ScreenSettings::Get().heroOffset, -leftEdge - GetSize().x * RoomBehind);
}

void WorldView::SetHeroOffset(float target)
{
    heroOffsetTarget = target;
    isHeroOffsetSet = true;
}

void WorldView::ResetHeroOffset()
{
    smoothing = DefaultSmoothing;
    isHeroOffsetSet = false;
}

void WorldView::DragHeroOffset(float offset)
{
    // The next FollowHero jumps straight to the offset, and later ones do too until
    // ResetHeroOffset or Reset restores the smoothing.
    smoothing = 0;
    SetHeroOffset(offset);
}

void WorldView::FollowHero(float seconds)
{
    const GameEntity* hero = world.GetHero();
    const JetpackHero* controller = world.GetHeroController();
    if (!hero || !controller)
        return;
    if (const DefControlScheme* scheme = controller->GetControlScheme(); scheme && scheme->isViewportAligned)
    {
        constexpr float Kept = 0.95f;
        zoomOffsetFactor = zoomOffsetFactor * Kept + scheme->rightAlign * (1 - Kept);
    }
    const float heroX = hero->GetPosition().x;
    const float screenOffset = GetScreenOffset();
    if (!isHeroOffsetSet)
        heroOffsetTarget = screenOffset;
    if (controller->IsDying() || controller->IsDead()) // the hero slides to the middle of the visible area
        heroOffsetTarget = std::min(GetSize().x + KeptOnTheLeft - GetLogicSize().x + heroX - camera.x, screenOffset);

    // Blended once per call, whatever the seconds: with a smoothing of 0.9, a distance of 100
    // shrinks to 90, then 81.
    heroOffset = heroOffsetTarget * (1 - smoothing) + heroOffset * smoothing;
    const float start = GetSize().x * 0.5f - (GetMiddle().x - camera.x); // where the world's start is at the left edge
    const bool waitsForStart = !world.GetGameMode() && !controller->HasStarted();
    camera.x = waitsForStart ? start : std::max(heroX + heroOffset, start);
    FollowHeight(seconds);
}

void WorldView::FollowWindow()
{
    const float before = std::exchange(aspect, GetRenderer().GetAspect());
    const JetpackHero* hero = world.GetHeroController();
    if (aspect == before || isHeroOffsetSet || !hero || hero->IsDying() || hero->IsDead())
        return;
    // Jumps to the new offset instead of easing; zero seconds then add no climb.
    heroOffset = GetScreenOffset();
    FollowHero(0);
}

// In worlds higher than the screen, the camera moves up and down when the hero gets near the edge.
void WorldView::FollowHeight(float seconds)
{
    const VerticalLimits* limits = GetVerticalLimits();
    if (!limits)
    {
        camera.y = 0;
        return;
    }
    const float reach = GetSize().y * 0.5f;
    const float distance = world.GetHero()->GetPosition().y - camera.y;
    // With a reach of 400 and an edge of 100, a hero 350 from the camera is 50 beyond, and the
    // camera starts to climb.
    const float beyond = std::abs(distance) - (reach - limits->cameraEdge);
    const float wanted = beyond > 0 ? std::copysign(beyond * limits->cameraSpeed, distance) : 0;
    climb = climb * limits->cameraInertia + wanted * (1 - limits->cameraInertia);
    // A ceiling at -1000 and a reach of 400 give -600. The zeros keep highest from exceeding
    // lowest, as std::clamp requires, and hold the camera at 0 if the world is lower than the
    // view.
    const float highest = std::min(limits->ceilingHeight + reach, 0.0f);
    const float lowest = std::max(limits->groundHeight - reach, 0.0f);
    camera.y = std::clamp(camera.y + climb * seconds, highest, lowest);
}

// Floor and ceiling

const VerticalLimits* WorldView::GetVerticalLimits() const
{
    const DefWowMoment* moment = world.GetWaves().GetWowMoment();
    if (moment && moment->verticalLimits.type == VerticalLimits::Type::Free)
        return &moment->verticalLimits;
    const DefGameMode* gameMode = world.GetGameMode();
    return gameMode && gameMode->verticalLimits.type == VerticalLimits::Type::Free ? &gameMode->verticalLimits
                                                                                   : nullptr;
}

float WorldView::GetFloorHeight() const
{
    const VerticalLimits* limits = GetVerticalLimits();
    return limits ? limits->groundHeight : Floor;
}

float WorldView::GetCeilingHeight() const
{
    const VerticalLimits* limits = GetVerticalLimits();
    return limits ? limits->ceilingHeight : Ceiling;
}

bool WorldView::HasObstacles() const
{
    const DefWowMoment* moment = world.GetWaves().GetWowMoment();
    const DefGameMode* gameMode = world.GetGameMode();
    return (moment && moment->hasObjectCollisions) || (gameMode && gameMode->world.hasObjectCollisions);
}

// The result is a shared buffer that the next call overwrites, so don't hold it across calls. It
// is empty if solids fill the whole height.
const std::vector<WorldView::Gap>& WorldView::GetGapsAt(float x) const
{
    gaps.assign(1, {GetCeilingHeight(), GetFloorHeight()});
    if (!HasObstacles() && !GetVerticalLimits())
        return gaps;

    for (const auto& entity : world.GetEntities())
    {
        float top = 0, bottom = 0;
        if (!entity->GetSolidSpan(x, top, bottom))
            continue;
        std::vector<Gap> left;
        // Each solid cuts what is left so far: 0 to 100 with a solid from 40 to 60 becomes 0 to 40
        // and 60 to 100. A gap wholly inside the solid vanishes.
        for (const Gap& gap : gaps)
        {
            if (gap.top < top)
                left.push_back({gap.top, std::min(gap.bottom, top)});
            if (gap.bottom > bottom)
                left.push_back({std::max(gap.top, bottom), gap.bottom});
        }
        gaps = std::move(left);
    }
    return gaps;
}

float WorldView::GetFloorAt(Vector2 point) const
{
    for (const Gap& gap : GetGapsAt(point.x))
        if (gap.top <= point.y && point.y <= gap.bottom)
            return gap.bottom;
    // A point inside a solid lies in no gap and gets the world's floor.
    return GetFloorHeight();
}

float WorldView::GetCeilingAt(Vector2 point) const
{
    for (const Gap& gap : GetGapsAt(point.x))
        if (gap.top <= point.y && point.y <= gap.bottom)
            return gap.top;
    return GetCeilingHeight();
}

Vector2 WorldView::ClampToBounds(Vector2 point, float radius) const
{
    float nearest = point.y;
    float shortest = -1;
    for (const Gap& gap : GetGapsAt(point.x))
    {
        if (gap.top <= point.y - radius && point.y + radius <= gap.bottom)
            return point;
        // With a gap from 0 to 100 and a radius of 10, a height of 95 becomes 90. Without gaps the
        // point stays unchanged.
        for (const float y : {gap.top + radius, gap.bottom - radius})
            if (const float distance = std::abs(y - point.y); shortest < 0 || distance < shortest)
            {
                shortest = distance;
                nearest = y;
            }
    }
    return {point.x, nearest};
}
}
