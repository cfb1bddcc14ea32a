/*
 * Pays the player points for a wave out of a fixed budget, one share for time and one for the
 * health enemies lose. Begin splits the budget and sets the rates, Watch adds enemies at these
 * rates and so has to come after it, and Update pays in each step. End pays out what is left of
 * the time share, while Cancel drops everything. The extra points of BeginExtra have their own
 * budget, which a wave's beginning or end doesn't touch.
 */
#include "game/gameplay/waves/WavePoints.h"

#include "game/defs/DefAmount.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefJetpack.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
namespace
{
float GetHealthOf(const DefEntity* definition)
{
    return definition && definition->health ? float(definition->health->amount) : 0;
}

float SumHealth(const DefWave& wave)
{
    float sum = 0;
    for (const WaveElement& element : wave.elements)
        sum += GetHealthOf(element.entity.Get());
    for (const WaveCustomVisualElement& element : wave.elementsCustomVisual)
        sum += GetHealthOf(element.entity.Get());
    return sum;
}

float EstimateDuration(const DefWave& wave)
{
    // Stands in for waves without a usable last time, such as random ones or those placed by
    // distance. It also keeps Begin from dividing by zero.
    constexpr float Unknown = 10;
    float duration = 0;
    if (wave.type == DefWave::Type::Custom)
        for (const WaveElement& element : wave.elements)
            duration = std::max(duration, element.type == WaveElement::Type::Time ? element.time : 0);
    else if (wave.type == DefWave::Type::CustomVisual && wave.customVisualType == DefWave::VisualType::Time)
        for (const WaveCustomVisualElement& element : wave.elementsCustomVisual)
            duration = std::max(duration, wave.GetTime(element));
    return duration > 0 ? duration : Unknown;
}
}

float WavePoints::GetBudget() const
{
    const DefJetpacksList& jetpacks = GetDefs<DefJetpack>();
    // In endless runs the player's own jetpack and upgrades make no difference.
    if (world.GetKind() == RunKind::Endless)
        return jetpacks.GetKudos(jetpacks.GetNearest(0), -1);
    int jetpack = world.GetLoadout().GetJetpackIndex();
    int upgrades = world.GetLoadout().GetUpgrades();
    if (const DefLab* lab = world.GetLab()) // an old laboratory isn't over sooner for a better jetpack
        DefLab::ClampProgress(lab->GetProgressDay(lab->GetUpgradeLevel(false), 0, false), false, jetpack, upgrades);
    return jetpacks.GetKudos(jetpacks.GetNearest(jetpack), upgrades);
}

void WavePoints::Begin(const WaveInstance& wave)
{
    watchedEntities.clear();
    const float budget = GetBudget();
    const bool isPlanned = wave.wave && wave.kind && wave.wave->type != DefWave::Type::Random;
    const float health = isPlanned ? SumHealth(*wave.wave) : 0;
    // With a budget of 200, 40 percent for time, 400 health in all and the last element at 16
    // seconds, time pays 80 at 5 per second and damage 120 at 0.3 per health. Unplanned waves pay
    // for time alone.
    timeLeft = isPlanned ? budget * float(GetDefs<DefWave>().GetTimePercent(*wave.kind)) / 100 : budget;
    timeRate = wave.wave ? timeLeft / EstimateDuration(*wave.wave) : 0;
    damageLeft = budget - timeLeft;
    pointsPerHealth = health < 1 ? 0 : damageLeft / health;
}

// An enemy's points don't depend on the laboratory's factor for its health.
void WavePoints::Watch(const GameEntity& entity)
{
    // If an enemy defined with 100 health has 200 here, each point of it pays half as much, and
    // the whole enemy the same.
    if (const float health = GetHealthOf(entity.GetDefinition()); health > 0 && entity.GetMaxHealth() > 0)
        watchedEntities.push_back(
            {entity.GetSerial(), entity.GetHealth(), pointsPerHealth * health / entity.GetMaxHealth()});
}

void WavePoints::Update(float seconds)
{
    // Comes before the check of the hero, so damage still pays after his death, but time doesn't.
    std::erase_if(watchedEntities, [this](Watched& watched) { return !PayForDamage(watched); });
    const JetpackHero* hero = world.GetHeroController();
    if (!hero || hero->IsDead())
        return;
    PayForTime(std::min(timeRate * seconds, timeLeft));
    const float extra = std::min(extraRate * seconds, extraLeft);
    extraLeft -= extra;
    world.GetScore().AddPoints(RunScore::Points::Time, extra);
}

void WavePoints::PayForTime(float amount)
{
    timeLeft -= amount;
    world.GetScore().AddPoints(RunScore::Points::Time, amount);
}

bool WavePoints::PayForDamage(Watched& watched)
{
    const GameEntity* entity = world.Find(watched.serial);
    if (!entity)
        return false;
    const auto pay = [&](RunScore::Points part, float lostHealth)
    {
        // Enemies beyond the planned ones can't draw more than the damage share.
        const float amount = std::min(watched.pointsPerHealth * lostHealth, damageLeft);
        damageLeft -= amount;
        world.GetScore().AddPoints(part, amount);
    };
    if (!entity->IsAlive())
    {
        // Pays only for health not yet paid for: an enemy watched at 100 and already paid down to
        // 60 brings another 60. If something else killed it, that rest is lost.
        if (IsHeroSide(entity->GetKilledByKind()))
            pay(RunScore::Points::Kills, watched.health);
        return false;
    }
    // The watched health only ever falls, so health that was healed and lost again isn't paid
    // twice.
    if (entity->GetDefinition()->paysKudosForDamage && entity->GetHealth() < watched.health)
    {
        pay(RunScore::Points::Time, watched.health - entity->GetHealth());
        watched.health = entity->GetHealth();
    }
    return true;
}

void WavePoints::End()
{
    // A wave finished early thus pays its full time share; unearned damage points lapse.
    PayForTime(timeLeft);
    Cancel();
}

void WavePoints::Cancel()
{
    timeLeft = timeRate = damageLeft = pointsPerHealth = 0;
    watchedEntities.clear();
}

void WavePoints::BeginExtra(int budgetPercent, float seconds)
{
    // Replaces any extra still running. Half of a budget of 200 over 20 seconds gives 5 per
    // second, and a duration of zero gives nothing.
    extraLeft = seconds > 0 ? GetBudget() * float(budgetPercent) / 100 : 0;
    extraRate = seconds > 0 ? extraLeft / seconds : 0;
}
}
