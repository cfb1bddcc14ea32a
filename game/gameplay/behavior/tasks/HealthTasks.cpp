/*
 * Ends the entity, changes its health or has the hero take a hit. Dying and hurting happen in the
 * start of an instant task, while a refill can spread over many updates and remembers how much it
 * has already given.
 */
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
namespace
{
// The Destroy mode takes the entity out with Remove; other modes go through Kill.
class DieTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        if (Get<DieSettings>().mode == DieSettings::Mode::Destroy)
            GetEntity().Remove();
        else
            GetEntity().Kill();
    }
};
const RegisterTask<DieTask, DieSettings> die("die");

// Adds or removes health, at once or over time.
class RefillHealthTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Update(float seconds) override
    {
        const auto& settings = Get<RefillHealthSettings>();
        const bool isPercent = settings.amountType == AmountUnit::Percentage;
        // A percentage refers to the maximum health: 20 percent of 250 is 50.
        const float amount = float(Read(settings.amount)) * (isPercent ? GetEntity().GetMaxHealth() / 100 : 1);
        const float time = Read(settings.time);
        elapsed += seconds;
        // A time of 0 or less gives everything with the first update.
        const float given = time > 0 ? amount * std::min(elapsed / time, 1.0f) : amount;
        // Only the difference to what was given before is applied. For 100 over 2 seconds, in
        // updates of half a second, that is 25 each time, and the limit of 1 above keeps the sum
        // at 100.
        const float change = given - std::exchange(applied, given);
        GetEntity().AddHealth(settings.type == RefillType::Increase ? change : -change);
        if (elapsed >= time)
            Finish();
    }

private:
    float elapsed = 0;
    float applied = 0;
};
const RegisterTask<RefillHealthTask, RefillHealthSettings> refillHealth("refill_health");

// Hurts the hero, wherever he is.
class HurtHeroTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        // Outside a run with a hero, nothing happens. The entity of this task counts as the source
        // of the hit.
        if (GameEntity* hero = GetWorld().GetHero())
            hero->TakeHit(GetEntity(), nullptr);
    }
};
const RegisterTask<HurtHeroTask> hurtHero("hero_receive_damage");
}
}
