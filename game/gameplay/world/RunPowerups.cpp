/*
 * Takes a power-up through its life: Give and GiveRandom put one into pending, Activate makes it
 * the active one, and Update counts its time until End removes it. Random ones come from two
 * pools, sorted by type, whose state is restored from the loadout's bags and written back by
 * SavePools. When the settings let the player select, three choices are drawn instead, and nothing
 * is given here. Reset rebuilds the pools from the loadout and the game mode, so both have to be
 * in place before it.
 */
#include "game/gameplay/world/RunPowerups.h"

#include "game/defs/DefGameMode.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"

namespace Tavrel
{
namespace
{
// RebuildPools finds the saved bags by the same names under which SavePools stores them, so the
// two must stay in step.
constexpr const char* SavedBagName = "powerup";
constexpr const char* PoolNames[] = {"0", "1"};

// Some control schemes have a button for power-ups.
bool IsGivenByButton(const JetpackHero* hero)
{
    const DefControlScheme* scheme = hero ? hero->GetControlScheme() : nullptr;
    return scheme && scheme->type == DefControlScheme::Type::Buttons && scheme->buttons.hasPowerup;
}
}

void RunPowerups::Reset()
{
    active = pending = nullptr;
    time = 0;
    wavePhase = WavePhase::During;
    duration.reset();
    nextDuration.reset();
    offered.clear();
    choices = {};
    RebuildPools();
}

// The power-up that the hero has

float RunPowerups::GetDuration() const { return active ? duration.value_or(active->GetDuration(GetLevel())) : 0; }

// A negative level counts as 0, which leaves GetAttackFactor with the plain base factor.
int RunPowerups::GetLevel() const { return std::max(world.GetLoadout().GetLevel(active.Get()), 0); }

// A power-up never expires in a game mode that prescribes one, however long it has been active.
bool RunPowerups::IsExpired() const
{
    const DefGameMode* gameMode = world.GetGameMode();
    return active && !(gameMode && gameMode->hero.powerup) && time >= GetDuration();
}

// If the warning is longer than the whole duration, it is on from the beginning: 3 seconds with a
// warning of 5 give a start at 0, not at -2.
bool RunPowerups::IsEnding() const { return active && time >= std::max(GetDuration() - active->warningTime, 0.0f); }

float RunPowerups::GetAttackFactor() const
{
    if (!active || active->type != DefPowerup::Type::Weapon)
        return 1;
    // A base of 1.5 with 0.1 extra gives 1.8 at level 3.
    return active->attackFactor + active->extraAttackFactor * float(GetLevel());
}

// Unless forced, a call without a hero or during his intro has no effect. Null takes effect at
// once, even with a button, and so just ends the current power-up. Otherwise a scheme with a
// button leaves the power-up pending until GivePending, and another call before that replaces it.
void RunPowerups::Give(const DefPowerup* powerup, bool isForced)
{
    const JetpackHero* hero = world.GetHeroController();
    if (!isForced && (!hero || hero->GetState() == JetpackHero::State::Intro))
        return;
    pending = powerup;
    if (isForced || !powerup || !IsGivenByButton(hero))
        Activate();
}

void RunPowerups::GivePending()
{
    if (pending)
        Activate();
}

void RunPowerups::Activate()
{
    // Copied before End, which calls the entities' controllers. The new state is set only after
    // End as well, because End clears the active power-up and its duration.
    const DefRef<DefPowerup> next = pending;
    End();
    pending = nullptr;
    active = next;
    // The exchange empties nextDuration, so a special duration holds for a single activation.
    duration = std::exchange(nextDuration, {});
    time = 0;
    if (!active)
        return;
    WaveDirector& waves = world.GetWaves();
    const std::optional<WavesType> kind = waves.GetCurrentKind();
    const bool isChosen = GameProperties::Get().powerupSelectionMode != PowerupSelectionMode::None ||
                          IsGivenByButton(world.GetHeroController());
    // Only a weapon that the player had a say in, by choice or by button, cuts a wave short.
    if (isChosen && world.GetLoadout().hasFinishedTutorial && active->type == DefPowerup::Type::Weapon &&
        (kind == WavesType::Dodge || kind == WavesType::Coins))
        waves.AbortWave(); // brings targets sooner
    // Has to follow End, which lets the waves continue their own music if the previous power-up
    // had some.
    if (active->music)
        GameSoundManager::GetInstance()->PlayMusicDef(active->music.Get());
    if (const GameEntity* hero = world.GetHero(); hero && active->spawnEntity)
        world.Spawn(active->spawnEntity.Get(), EntityKind::Hero, hero->GetPosition()); // he may pick it up at once
    if (JetpackHero* hero = world.GetHeroController(); hero && hero->GetState() == JetpackHero::State::Frozen)
        hero->RequestFlying();
}

void RunPowerups::End()
{
    if (!active)
        return;
    const bool hadMusic = active->music.IsSet();
    // Cleared before the controllers are told, so that they already find no active power-up, and a
    // nested call of End returns at once.
    active = nullptr;
    time = 0;
    wavePhase = WavePhase::During;
    duration.reset();
    if (hadMusic)
        world.GetWaves().ContinueMusic();
    // The count is fixed beforehand, so newcomers at the end aren't told. Fetching the list anew
    // for each index keeps the loop valid if it is reallocated, but no entity may be removed
    // meanwhile.
    const size_t count = world.GetEntities().size(); // they may spawn others
    for (size_t i = 0; i < count; ++i)
        if (EntityController* controller = world.GetEntities()[i]->GetController())
            controller->OnPowerupEnded();
}

void RunPowerups::Update(float seconds)
{
    if (!active)
        return;
    // A weapon's time stops while there is nothing to shoot at.
    if (active->type == DefPowerup::Type::Bonus || world.GetWaves().IsFight())
        time += seconds;
    if (!IsExpired())
        return;
    // In a laboratory, a power-up with a follow-up stays active past its time until the wave phase
    // is set to Done.
    const bool waitsForWaves = world.GetLab() && active->hasFollowUp && wavePhase != WavePhase::Done;
    duration.reset();
    if (!waitsForWaves)
        End();
}

// Choosing the next one

bool RunPowerups::HasCandidate() const
{
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (world.GetLoadout().Has(&powerup))
            return true;
    return false;
}

void RunPowerups::RebuildPools()
{
    const DefGameMode* gameMode = world.GetGameMode();
    // A prescribed power-up fills the pools alone, and the player needn't own it. With a vehicle
    // this doesn't apply, and the owned ones are used.
    const DefPowerup* only = gameMode && !gameMode->hero.vehicle ? gameMode->hero.powerup.Get() : nullptr;
    for (size_t i = 0; i < pools.size(); ++i)
    {
        pools[i].Reset();
        for (const DefPowerup& powerup : GetDefs<DefPowerup>())
            if (size_t(powerup.type) == i && (only ? &powerup == only : world.GetLoadout().Has(&powerup)))
                pools[i].Add(&powerup, powerup.GetGuid().ToString(), 1);
        pools[i].Restore(world.GetLoadout().bags.Find(SavedBagName, PoolNames[i]));
    }
}

void RunPowerups::SavePools(SavedBags& bags) const
{
    for (size_t i = 0; i < pools.size(); ++i)
        bags.Get(SavedBagName, PoolNames[i]) = pools[i].Save();
    world.GetWaves().GetRide().SaveBag(bags);
}

void RunPowerups::GiveRandom()
{
    HudControl* display = HudControl::GetInstance();
    // With a selection mode, this only draws the choices. The display is asked in Ui mode alone,
    // and only if there is something to choose.
    if (const PowerupSelectionMode mode = GameProperties::Get().powerupSelectionMode;
        mode != PowerupSelectionMode::None)
    {
        DrawChoices();
        if (mode == PowerupSelectionMode::Ui && display && choices[0])
            display->AskForPowerup();
        return;
    }
    const DefPowerup* drawn = DrawRandom();
    if (!drawn)
        return;
    Give(drawn);
    if (display)
        display->StartRoulette();
}

const DefPowerup* RunPowerups::DrawRandom()
{
    std::vector<const DefPowerup*> excluded;
    // Without a hero, full health is assumed. Both bounds are inclusive: with a range of 0 to 50,
    // a hero at 50 percent may get the power-up, and one at 51 may not.
    const int health = world.GetHero() ? world.GetHero()->GetHealthPercent() : 100;
    for (const DefPowerup& powerup : GetDefs<DefPowerup>())
        if (health < powerup.minHeroHealthPercent || health > powerup.maxHeroHealthPercent)
            excluded.push_back(&powerup);

    // A bonus in dodge waves, otherwise a weapon; the other kind if the player owns none.
    const bool prefersBonus =
        world.GetLab() ? world.GetWaves().GetCurrentKind() == WavesType::Dodge : Random::GetGlobal().NextFloat() < 0.5f;
    // The flag doubles as the index: pool 1 holds the bonuses and pool 0 the weapons, as
    // RebuildPools sorts them. Outside a laboratory the flag is an even toss.
    std::optional<const DefPowerup*> drawn = pools[prefersBonus].Draw(excluded);
    if (!drawn)
        drawn = pools[!prefersBonus].Draw(excluded);
    return drawn.value_or(nullptr);
}

void RunPowerups::DrawChoices()
{
    std::vector<const DefPowerup*> candidates;
    for (const PowerupMeta& row : GetMetaTables()->powerups)
        if (row.powerup && world.GetLoadout().Has(row.powerup.Get()))
            candidates.push_back(row.powerup.Get());
    // Emptied first, so that the check for duplicates below sees only this round's picks. Without
    // candidates they stay empty, which GiveRandom tests by the first one.
    choices = {};
    if (candidates.empty())
        return;
    for (DefRef<DefPowerup>& choice : choices)
    {
        size_t index = Random::GetGlobal().NextBelow(uint32_t(candidates.size()));
        const auto isTaken = [&]
        { return std::find(choices.begin(), choices.end(), candidates[index]) != choices.end(); };
        // Steps on from a taken candidate to the next free one: if the first of four is taken and
        // drawn again, the second is used. With fewer than three candidates, repeats are allowed,
        // because the search for a third different one would never end.
        while (candidates.size() >= choices.size() && isTaken())
            index = (index + 1) % candidates.size();
        choice = candidates[index];
    }
}
}
