#pragma once

#include "engine/core/Vector.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;
struct VerticalLimits;

// The visible part of the world: the camera that follows the hero, the edges where things come and go, floor and
// ceiling. World units, y down.
class WorldView
{
public:
    static constexpr float Floor = 152;
    static constexpr float Ceiling = -152;
    static constexpr float DefaultSmoothing = 0.99f;

    explicit WorldView(GameplayWorld& world) : world(world) {}

    void Reset();
    void FollowHero(float seconds); // once per step
    void FollowWindow();            // once per frame: after a change of its shape, the hero is at his place at once

    // The camera looks at the middle of the screen size that waves are designed for. Wider screens show more on the
    // left.
    Vector2 GetCamera() const { return camera; }
    Vector2 GetMiddle() const; // the middle of the visible part
    Vector2 GetSize() const;
    static Vector2 GetLogicSize();
    float GetLeftEdge() const;  // a little off screen; things beyond it are gone for good
    float GetRightEdge() const; // where entities come in
    Vector2 ToWorld(Vector2 viewPoint) const { return viewPoint + camera; }
    Vector2 ToView(Vector2 worldPoint) const { return worldPoint - camera; }
    Vector2 ToScreen(Vector2 worldPoint) const; // 0 to 1 across

    // How far the camera is ahead of the hero. It moves smoothly to its target, which is the screen's own by default.
    float GetHeroOffset() const { return heroOffset; }
    void SetHeroOffset(float target);
    void ResetHeroOffset();
    void DragHeroOffset(float offset);  // takes effect at once, for example when a finger drags the hero
    float smoothing = DefaultSmoothing; // share of the old offset that a step keeps
    float zoomOffsetFactor = 1;         // scales the additional space on the left of wider screens

    // Floor and ceiling
    const VerticalLimits* GetVerticalLimits() const; // null: the usual ones
    float GetFloorHeight() const;
    float GetCeilingHeight() const;
    bool HasObstacles() const;             // there are things to stand on and bump into
    float GetFloorAt(Vector2 point) const; // including what stands there
    float GetCeilingAt(Vector2 point) const;
    Vector2 ClampToBounds(Vector2 point, float radius) const;

private:
    struct Gap // a gap to fly through
    {
        float top;
        float bottom;
    };
    const std::vector<Gap>& GetGapsAt(float x) const; // from above; until the next call
    float GetScreenOffset() const;
    void FollowHeight(float seconds);

    GameplayWorld& world;
    mutable std::vector<Gap> gaps; // kept for their memory
    Vector2 camera;
    float heroOffset = 0;
    float heroOffsetTarget = 0;
    bool isHeroOffsetSet = false;
    float aspect = 0; // the screen's
    float climb = 0;  // the camera's vertical speed where the world is higher than the screen
};
}
