/*
 * Turns a touched pickup into its effect: items for the run's score or the hero's health, a
 * powerup, a vehicle or a ride. The tasks do their whole work in Start and keep no state of their
 * own. They read their settings, pass the result to the part of the world that owns it, and in
 * three of the four cases also tell the missions about it.
 */
#include "game/defs/MetaTables.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

// What the hero gets for the things that he picks up.
namespace Tavrel
{
namespace
{
class PickItemTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;

    void Start() override
    {
        const auto& settings = Get<PickItemSettings>();
        int amount = Read(settings.amount);
        // The factor applies only in a lab. The random part stays below 1, so 1.5 becomes 1 or 2
        // with about equal chances, while a plain 2 remains 2.
        if (const DefLab* lab = GetWorld().GetLab(); lab && Read(settings.appliesMultiplier))
            amount = RoundByChance(float(amount) * GetMetaTables()->GetLabFactor(lab));
        Take(settings.itemType, amount);
        // Reports the entity's definition, not the amount, so one pickup is one report however
        // much it was worth. The entity must have a definition here.
        if (MissionsService* missions = MissionsService::GetInstance())
            missions->ReportItemPicked(*GetEntity().GetDefinition());
    }

private:
    // Carries fractions over, so that 1.5 coins are 1.5 on average.
    static int RoundByChance(float amount) { return int(amount + Random::GetGlobal().NextBetween(0.0f, 0.9999f)); }

    void Take(ItemType type, int amount)
    {
        using Pickup = RunScore::Pickup;
        RunScore& score = GetWorld().GetScore();
        // A type without a case changes nothing, but the pickup is still reported to the missions.
        switch (type)
        {
        case ItemType::Coin:
            score.AddCoins(amount, RunScore::CoinSource(GetEntity().coinSourceKind), GetEntity().coinSource);
            break;
        case ItemType::HC: score.AddPickup(Pickup::HardCurrency, amount); break;
        case ItemType::XP: score.AddPickup(Pickup::Experience, amount); break;
        case ItemType::Sticky: score.AddPickup(Pickup::Sticker, amount); break;
        case ItemType::SeasonEventCurrency: score.AddPickup(Pickup::EventCurrency, amount); break;
        case ItemType::Health: // in percent, so that it helps every jetpack
            // An amount of 25 gives a hero with a maximum of 400 health 400 * 25 / 100 = 100.
            if (GameEntity* hero = GetWorld().GetHero())
                hero->AddHealth(hero->GetMaxHealth() * float(amount) / 100);
            break;
        }
    }
};
const RegisterTask<PickItemTask, PickItemSettings> pickItem("pick_item");

class ChangePowerupTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const JetpackHero* hero = GetWorld().GetHeroController();
        // Leaves before the report, so such a touch doesn't count for missions either. Without a
        // hero controller, the task goes on.
        if (hero && (hero->IsDying() || hero->IsDead()))
            return; // he only falls into it
        const auto& settings = Get<ChangePowerupSettings>();
        RunPowerups& powerups = GetWorld().GetPowerups();
        // Written before the powerup is given; keep this order, as the duration is meant for the
        // next one.
        if (Read(settings.forcesTimer))
            powerups.nextDuration = Read(settings.timer);
        if (Read(settings.isRandom))
            powerups.GiveRandom();
        else if (const DefRef<DefPowerup> powerup = Read(settings.powerup))
            powerups.Give(powerup.Get());
        ReportToMissions(MissionType::PickPowerup);
    }
};
const RegisterTask<ChangePowerupTask, ChangePowerupSettings> changePowerup("change_powerup");

class PickVehicleTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        // Without a hero controller nothing is mounted, and nothing else happens.
        if (JetpackHero* hero = GetWorld().GetHeroController())
            hero->MountVehicle(Get<PickVehicleSettings>().entity.Get());
    }
};
const RegisterTask<PickVehicleTask, PickVehicleSettings> pickVehicle("pick_vehicle");

class StartWowMomentTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const auto& settings = Get<StartWowMomentSettings>();
        WowRide& ride = GetWorld().GetWaves().GetRide();
        // A random ride takes precedence over a configured one.
        if (Read(settings.isRandom))
            ride.StartRandom();
        else if (settings.wowMoment)
            ride.Start(*settings.wowMoment);
        ReportToMissions(MissionType::PickWow);
    }
};
const RegisterTask<StartWowMomentTask, StartWowMomentSettings> startWowMoment("start_wow_moment");
}
}
