/*
 * Runs one vehicle ride at a time, drawn from a bag of the moments the player owns. Start() clears
 * the screen, aborts the current wave and fills the bag of wave families that DrawFamily() then
 * serves. Update() lets the time run and ends the ride when its duration is over or the hero has
 * left the vehicle. Stop() hands the world back to the director. A set moment is what marks a ride
 * as going on: Update() and Stop() do nothing without it.
 */
#include "game/gameplay/waves/WowRide.h"

#include "game/defs/DefGFFX.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WavePoints.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
namespace
{
constexpr const char* SavedBagName = "wowmoments";
}

float WowRide::GetDuration() const
{
    // Gives 0 without a ride, and a moment whose level is negative counts as level 0.
    return moment ? moment->GetDuration(std::max(world.GetLoadout().GetLevel(moment.Get()), 0)) : 0;
}

float WowRide::GetTimeLeft() const
{
    // With a duration of 10 and 4 elapsed this gives 0.6. Hurt() may push the elapsed time past
    // the duration, hence the clamp, and without a ride the division is skipped.
    const float duration = GetDuration();
    return duration > 0 ? std::clamp(1 - elapsed / duration, 0.0f, 1.0f) : 0;
}

void WowRide::Begin()
{
    moment = nullptr;
    moments.Reset();
    for (const DefWowMoment& each : GetDefs<DefWowMoment>())
        if (world.GetLoadout().Has(&each))
            moments.Add(&each, each.GetGuid().ToString(), 1);
    moments.Restore(world.GetLoadout().bags.Find(SavedBagName, {}));
}

void WowRide::SaveBag(SavedBags& bags) const { bags.Get(SavedBagName, {}) = moments.Save(); }

void WowRide::StartRandom()
{
    if (const DefWowMoment* drawn = moments.Draw().value_or(nullptr))
        Start(*drawn);
}

void WowRide::Start(const DefWowMoment& wanted)
{
    const DefWowSkin* skin = world.GetLoadout().GetSkin(wanted);
    JetpackHero* hero = world.GetHeroController();
    if (moment || !skin || !hero || !hero->CanStartWowMoment() || director.IsBossFight())
        return;
    if (skin->clearsBackgroundAtBegin)
        world.GetBackground().StartLab(director.GetLab());
    ClearWorld(!skin->clearsBackgroundAtBegin);
    if (hero->GetState() == JetpackHero::State::Frozen)
        hero->RequestFlying();
    director.AbortWave();
    director.HoldFor(0);

    moment = &wanted;
    elapsed = 0;
    families.Reset();
    for (const DefRef<DefWaveFamily>& family : skin->waveFamilies)
        if (family)
            families.Add(family.Get(), {}, 1);
    // The moment must be set by now, because GetDuration() reads it and would give 0 otherwise.
    director.GetPoints().BeginExtra(wanted.kudosPercent, GetDuration());
    world.GetPowerups().End();
    hero->MountVehicle(skin->vehicle.Get());
    if (skin->music)
        GameSoundManager::GetInstance()->PlayMusicDef(skin->music.Get());
    world.GetEffects().PlayScreenEffect(GetDefs<DefWowMoment>().startGFFX.Get(), world.GetHero()->GetPosition());
    world.GetScore().tally.rides.push_back(&wanted);
}

void WowRide::Update(float seconds)
{
    if (!moment)
        return;
    elapsed += seconds;
    const JetpackHero* hero = world.GetHeroController();
    // Two updates of grace let the hero get into the vehicle: with even steps, a state other than
    // Riding first counts in the third update, or sooner after Hurt().
    const bool isVehicleLost = hero && hero->GetState() != JetpackHero::State::Riding && elapsed > 2 * seconds;
    if (elapsed >= GetDuration() || isVehicleLost)
        Stop();
}

void WowRide::Stop()
{
    if (!moment)
        return;
    // This and the pause come from the moment, so they are read before it is cleared.
    const DefWowSkin* skin = world.GetLoadout().GetSkin(*moment);
    const float pause = moment->timeAfterFinish;
    moment = nullptr;
    director.GetPoints().EndExtra();
    if (JetpackHero* hero = world.GetHeroController())
        hero->MountVehicle(nullptr);
    director.AbortWave();
    const bool clearsAll = skin && skin->clearsBackgroundAtEnd;
    ClearWorld(!clearsAll);
    if (clearsAll)
    {
        world.GetBackground().StartLab(director.GetLab());
        director.HoldFor(pause);
    }
    director.ChangeBackground(skin && skin->background);
    if (!director.GetEndless().ContinueMusicSoon())
        director.ContinueMusic();
}

// Things vanish in a wave that spreads from the hero.
void WowRide::ClearWorld(bool keepsCoins) const
{
    constexpr float WaveSpeed = 2400; // units per second: crosses the screen in a quarter of a second
    const Vector2 centre = world.GetHero() ? world.GetHero()->GetPosition() : world.GetView().GetMiddle();
    for (const auto& entity : world.GetEntities())
    {
        const DefEntity* definition = entity->GetDefinition();
        const bool isCoin = entity->isLoot || (definition && definition->isMagnetic);
        // The hero's side is spared. Of the others, one that is 1200 units away vanishes after 0.5
        // s, and one at the centre at once.
        if (entity->IsAlive() && !IsHeroSide(entity->GetKind()) && !entity->IsHeroOrVehicle() &&
            !(keepsCoins && isCoin))
            entity->Vanish((entity->GetPosition() - centre).Length() / WaveSpeed);
    }
}

const DefWaveFamily* WowRide::DrawFamily() { return families.Draw().value_or(nullptr); }
}
