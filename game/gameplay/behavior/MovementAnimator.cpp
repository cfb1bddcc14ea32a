/*
 * Chooses an animation by the direction of an entity's velocity. BehaviorController calls it
 * before the tasks run, and the velocity kept between calls serves as the smoothed direction.
 */
#include "game/gameplay/behavior/MovementAnimator.h"

#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/entity/GameEntity.h"

#include <cmath>

namespace Tavrel
{
std::span<const MovementAnimator::Animation> MovementAnimator::GetUsualNames()
{
    static const std::vector<Animation> names = {
        {0, "move_up"}, {90, "move_back"}, {180, "move_down"}, {270, "move_forward"}};
    return names;
}

void MovementAnimator::Update(BehaviorController& controller, std::span<const Animation> animations, bool usesInertia,
                              bool hasShootAnim)
{
    constexpr float MinSpeed = 5; // units a second
    constexpr float Inertia = 0.9f;
    constexpr float ShootTime = 0.3f;
    constexpr float DegreesPerRadian = 57.29578f;
    GameEntity& entity = controller.GetEntity();
    // With inertia, a tenth of the new velocity is mixed in per call: from (100, 0), one step at
    // (0, 100) gives (90, 10), which still counts as moving right.
    velocity = usesInertia ? velocity * Inertia + entity.GetVelocity() * (1 - Inertia) : entity.GetVelocity();
    // Too slow to have a clear direction, so the present animation stays.
    if (velocity.Length() < MinSpeed)
        return;

    // y grows downwards, hence the minus: (0, -100) gives 0 degrees, (100, 0) gives 90 and (-100,
    // 0) gives -90.
    const float angle = std::atan2(velocity.x, -velocity.y) * DegreesPerRadian;
    const Animation* nearest = nullptr;
    float smallest = 360;
    // The remainder folds the difference into -180 to 180, so -90 and 270 are 0 apart. On a tie
    // the earlier entry wins.
    for (const Animation& each : animations)
        if (const float turn = std::abs(std::remainder(angle - float(each.angle), 360.0f)); turn < smallest)
        {
            smallest = turn;
            nearest = &each;
        }
    if (!nearest)
        return;
    // Without a shooting version, the plain animation below is used.
    if (hasShootAnim && controller.GetIdleTime() < ShootTime)
        if (const AsciiString shooting = nearest->name + "_shoot"; entity.HasAnimation(shooting))
            return entity.PlayAnimation(shooting, true);
    if (entity.HasAnimation(nearest->name))
        entity.PlayAnimation(nearest->name, true);
}
}
