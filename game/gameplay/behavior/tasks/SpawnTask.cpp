/*
 * Creates one entity from the settings, with the task's own entity as the spawner. The settings
 * are gathered into an order, with the place and rotation worked out first; Spawn carries it out,
 * and Prepare then adjusts what was born. This happens either in Start or in the first update, and
 * the task finishes in that update in both cases.
 */
#include "engine/core/MathHelpers.h"
#include "game/defs/DefCoinPattern.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/behavior/Spawning.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/WorldSprite.h"

namespace Tavrel
{
namespace
{
class SpawnTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        if (Get().spawnsOnCreate)
            SpawnIt();
    }
    void Update(float) override
    {
        if (!Get().spawnsOnCreate)
            SpawnIt();
        Finish();
    }

private:
    const SpawnSettings& Get() const { return BehaviorTask::Get<SpawnSettings>(); }

    void SpawnIt()
    {
        const SpawnSettings& settings = Get();
        const DefRef<DefEntity> entity = Read(settings.entity);
        SpawnOrder order;
        order.entity = entity.Get();
        order.coinPattern = settings.coinPattern.Get();
        order.pivot = Read(settings.pivot);
        order.offset = Read(settings.offset);
        // Left unset for other coordinates, so the order then has just the pivot and offset for
        // its place.
        if (settings.coordinates == Coordinates::View)
            order.viewPosition = GetViewPosition();
        order.rotation = GetRotation();
        order.isShot = settings.isShot;
        order.diesWithSpawner = settings.inheritsAllDeath;
        order.isTarget = settings.isShootable;
        // Spawn may return nothing, and then there is nothing to prepare.
        if (GameEntity* born = Spawn(GetController(), order))
            Prepare(*born);
    }

    void Prepare(GameEntity& born)
    {
        const SpawnSettings& settings = Get();
        const GameEntity& spawner = GetEntity();
        if (!settings.usesDefaultAnim)
            born.PlayAnimation(Read(settings.startAnimation), true);
        // The flag is only ever added: an entity that already grows with enemies keeps doing so,
        // whatever its spawner does.
        born.growsWithEnemies |= settings.inheritsEnemyMultiplier && spawner.growsWithEnemies;
        if (settings.inheritsDamageSource)
            born.damageSource = spawner.damageSource;
        // One below the spawner's own depth, which is known only if it has a sprite.
        if (settings.isBehind && spawner.GetSprite())
            born.SetRenderDepth(spawner.GetSprite()->depth - 1);
    }

    // From the middle of the view, in units or in halves of the view; or from its right edge
    Vector2 GetViewPosition()
    {
        const SpawnSettings& settings = Get();
        const Vector2 half = WorldView::GetLogicSize() * 0.5f;
        Vector2 place = Read(settings.viewPosition);
        // Must come before the shift to the edge, or that would be scaled too. In a view of 20 by
        // 10, a relative (0.5, -1) becomes (5, -5), and aligned to the right (15, -5).
        if (Read(settings.isViewPositionRelative))
            place = place * half;
        if (Read(settings.alignsRightOfLogicView))
            place.x += half.x;
        return place;
    }

    std::optional<float> GetRotation()
    {
        const SpawnSettings& settings = Get();
        const GameEntity& spawner = GetEntity();
        // This angle takes precedence and ignores the spawner's rotation.
        if (settings.hasEntityRotation)
            return Read(settings.entityRotation) * RadiansPerDegree;
        // No value is different from 0 degrees: the order then demands no rotation at all.
        if (!settings.setsRotation)
            return std::nullopt;
        // The parts add up: 30 degrees on a spawner turned by 90 give 120, plus the angle of the
        // pivot's bone if that is inherited.
        return float(Read(settings.rotation)) * RadiansPerDegree +
               (settings.inheritsRotation ? spawner.GetRotation() : 0) +
               (settings.inheritsPivotRotation ? spawner.GetBoneRotation(Read(settings.pivot)) : 0);
    }
};
const RegisterTask<SpawnTask, SpawnSettings> spawn("spawn");
}
}
