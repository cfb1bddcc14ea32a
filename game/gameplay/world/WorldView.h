#pragma once

#include "engine/core/Vector.h"

#include <vector>

namespace Tavrel
{
class GameplayWorld;
struct VerticalLimits;

// What the player sees of the world, and how high and low one can go there: the camera that follows the hero, the edges
// at which things come and go, floor and ceiling. Units of the world, y down.
class WorldView
{
public:
    static constexpr float Floor = 152;
    static constexpr float Ceiling = -152;
    static constexpr float DefaultSmoothing = 0.99f;

    explicit WorldView(GameplayWorld& world) : world(world) {}

    void Reset();
    void FollowHero(float seconds); // once a step

    // The camera looks at the middle of the screen that waves are made for. A wider one shows more on the left.
    Vector2 GetCamera() const { return camera; }
    Vector2 GetMiddle() const; // of what is seen
    Vector2 GetSize() const;
    static Vector2 GetLogicSize();
    float GetLeftEdge() const;  // what is farther left is gone for good; it was seen last a while ago
    float GetRightEdge() const; // where things come in
    Vector2 ToWorld(Vector2 viewPoint) const { return viewPoint + camera; }
    Vector2 ToView(Vector2 worldPoint) const { return worldPoint - camera; }

    // How far the camera is ahead of the hero. It goes to the target gently, which is the screen's unless somebody sets
    // another one.
    float GetHeroOffset() const { return heroOffset; }
    void SetHeroOffset(float target);
    void ResetHeroOffset();
    void DragHeroOffset(float offset);  // at once, as when a finger moves the hero
    float smoothing = DefaultSmoothing; // share of the old offset that a step keeps
    float zoomOffsetFactor = 1;         // of the part that a wider screen shows on the left

    // Floor and ceiling
    const VerticalLimits* GetVerticalLimits() const; // null: the usual ones
    float GetFloorHeight() const;
    float GetCeilingHeight() const;
    bool HasObstacles() const;             // one can stand on things and bump into them
    float GetFloorAt(Vector2 point) const; // with what stands there
    float GetCeilingAt(Vector2 point) const;
    Vector2 ClampToBounds(Vector2 point, float radius) const;

private:
    struct Gap // one can fly through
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
    float climb = 0; // speed at which the camera follows a hero who may leave the usual height
};
}
