/*
 * Carries out the content's actions that act on the run as a whole: spawning, events, waves,
 * power-ups, score, time, the end of a game mode and messages on the display. Each handler takes
 * its typed settings out of the action and calls the world, or the part of it concerned, through
 * the controller of the entity that runs the action. The table at the end connects action names
 * with settings and handlers. Handlers keep nothing between calls; what has to last is stored in
 * the world, such as the power-up on offer for each entity serial, which one step writes and later
 * steps look up.
 */
#include "engine/core/MathHelpers.h"
#include "game/defs/DefCoinPattern.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/gameplay/behavior/BehaviorController.h"
#include "game/gameplay/behavior/Spawning.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

// Actions on the run.
namespace Tavrel
{
namespace
{
using Controller = BehaviorController;

// Labs count from zero, so with 10 story labs the end is reached from storyLab 9 on, and then only
// while the boss fight is on. Endless runs have no end of the story.
bool IsEndOfStory(const GameplayWorld& world)
{
    return world.GetKind() != RunKind::Endless && world.GetWaves().IsBossFight() &&
           world.GetLoadout().storyLab >= GetDefs<DefLab>().GetStoryLabCount() - 1;
}

// Translates the settings into a SpawnOrder. Fields that don't apply are left at their defaults,
// so that Spawn can tell them from fields that were set.
void SpawnEntity(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<SpawnAction>();
    SpawnOrder order;
    // In the last boss fight only the entity is left out; the order still goes to Spawn, with its
    // coin pattern.
    if (!settings.isSkippedInLastLab || !IsEndOfStory(controller.GetWorld()))
        order.entity = settings.entity.Get();
    order.coinPattern = settings.coinPattern.Get();
    order.pivot = settings.pivot;
    order.offset = settings.offset;
    if (settings.coordinates == Coordinates::View)
        order.viewPosition = settings.viewPosition;
    // The content has degrees, entities have radians: 90 becomes about 1.57, to which the
    // spawner's own rotation is added if it is inherited. Without setsRotation, inheritsRotation
    // has no effect.
    if (settings.setsRotation)
        order.rotation = float(settings.rotation) * RadiansPerDegree +
                         (settings.inheritsRotation ? controller.GetEntity().GetRotation() : 0);
    order.isShot = settings.isShot;
    order.diesWithSpawner = settings.inheritsAllDeath;
    order.isTarget = settings.isShootable;
    Spawn(controller, order);
}

void SendEvent(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<CustomEventSendAction>();
    // The event goes out in the name of the entity that runs the action; the receivers are chosen
    // by settings.to. Without an event, nothing is sent.
    if (settings.customEvent)
        controller.GetWorld().SendCustomEvent(*settings.customEvent, controller.GetEntity(), settings.to);
}

// Clears entities in any case, and the current wave only on request.
void ClearWorld(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<ClearWorldAction>();
    GameplayWorld& world = controller.GetWorld();
    if (settings.clearsWave)
    {
        world.GetWaves().AbortWave();
        // A time of 0 asks for no hold at all, and the wave director goes on by its own rules.
        if (settings.timeBeforeNextWave != 0)
            world.GetWaves().HoldFor(settings.timeBeforeNextWave);
    }
    // The second argument is the entity to spare. With null, the entity that runs this action is
    // not spared either.
    world.ClearEntities(settings.excludedTags, settings.clearsMe ? nullptr : &controller.GetEntity());
}

// Power-ups

void ChangePowerup(Controller& controller, const DefAction& action)
{
    const auto& settings = action.Get<ChangePowerupAction>();
    RunPowerups& powerups = controller.GetWorld().GetPowerups();
    // Random goes first: a power-up that is also named in the settings is then ignored.
    if (settings.isRandom)
        powerups.GiveRandom();
    else if (settings.powerup)
        powerups.Give(settings.powerup.Get());
}

// Three entities, one below the other, that each offer a power-up
void OfferPowerups(Controller& controller, float distance)
{
    GameEntity& entity = controller.GetEntity();
    RunPowerups& powerups = controller.GetWorld().GetPowerups();
    powerups.DrawChoices();
    // The first offer is one distance above the entity. With three choices and a distance of 100,
    // they are at -100, 0 and 100.
    float y = -distance;
    for (const DefRef<DefPowerup>& choice : powerups.GetChoices())
    {
        const DefEntity* look = GetDefs<DefLab>().powerupSelectionEntity.Get();
        // An empty choice spawns nothing, but y still advances below, so the other offers keep
        // their places.
        GameEntity* offer = choice ? entity.SpawnChild(look, entity.GetKind(), {}, {0, y}) : nullptr;
        // The serial links the new entity to its power-up: when that entity later runs
        // SpawnRandomPowerups itself, it finds its choice under this key.
        if (offer)
            powerups.offered[offer->GetSerial()] = choice;
        y += distance;
    }
}

// One action for different entities: with Step::Spawn, it is run by the one that makes the offers,
// with the other steps by an entity that is itself an offer. Those first show the power-up, then
// give it.
void SpawnRandomPowerups(Controller& controller, const DefAction& action)
{
    using Step = SpawnRandomPowerupsAction::Step;
    const auto& settings = action.Get<SpawnRandomPowerupsAction>();
    if (settings.step == Step::Spawn)
        return OfferPowerups(controller, settings.offsetY);

    RunPowerups& powerups = controller.GetWorld().GetPowerups();
    // This has to be a reference: a power-up drawn below is written into the table, so the step
    // that sets the sprite and the step that gives the power-up agree on the same one.
    DefRef<DefPowerup>& offer = powerups.offered[controller.GetEntity().GetSerial()];
    if (!offer) // it comes alone
        offer = powerups.DrawRandom();
    // The draw can come back empty, and then there is nothing to show or give.
    if (!offer)
        return;
    const DefPowerup& powerup = *offer;
    // The power-up's id doubles as the name of its animation, so the entity's sprite needs an
    // animation for each power-up it may offer.
    if (settings.step == Step::SetSprite)
        return controller.GetEntity().PlayAnimation(powerup.GetId(), true);
    // Reached by the steps other than Spawn and SetSprite. Only here does the pick-up count for
    // missions, not when the power-up is shown.
    powerups.Give(&powerup);
    ReportToMissions(MissionType::PickPowerup);
}

// Game modes

void SetGameModeValue(Controller& controller, const DefAction& action)
{
    using Settings = SetGameModeValueAction;
    // Changes either the action score or the time left. Operations other than Add replace the
    // value.
    const auto& settings = action.Get<Settings>();
    GameplayWorld& world = controller.GetWorld();
    const bool adds = settings.operation == Settings::Operation::Add;
    if (settings.target == Settings::Target::UserActionScore)
    {
        int& score = world.GetScore().actionScore;
        // With a score of 50 and an integer of 20, adding gives 70 and setting gives 20.
        score = settings.integer + (adds ? score : 0);
        return;
    }
    const DefGameMode* gameMode = world.GetGameMode();
    // The time left is not stored anywhere but derived from the duration, the extra time and the
    // run time. Without a game mode, the duration counts as 0.
    const float timeLeft = (gameMode ? gameMode->score.duration : 0) + world.extraTime - world.GetRunTime();
    // Only extraTime can be changed, so setting the time adds the difference. With a duration of
    // 60, 10 extra and 40 run, 30 are left: setting 45 adds 15, which makes 25 extra and 45 left.
    // Adding 5 instead makes 15 extra and 35 left.
    world.extraTime += adds ? settings.number : settings.number - timeLeft;
}

void FinishGameMode(Controller& controller, const DefAction& action)
{
    using Result = FinishGameModeAction::Result;
    // Results other than Win and Lose leave the run going.
    const Result result = action.Get<FinishGameModeAction>().result;
    if (result == Result::Win || result == Result::Lose)
        controller.GetWorld().Finish(result == Result::Win ? RunOutcome::Won : RunOutcome::GameOver,
                                     FinishReason::Action);
}

// The player

void PlaySkinFlinch(Controller& controller, const DefAction&)
{
    const JetpackHero* hero = controller.GetWorld().GetHeroController();
    // The skin is null without a hero controller as well as without a skin, so one check covers
    // both, and no sound is played.
    if (const DefHeroSkin* skin = hero ? hero->GetSkin() : nullptr)
        controller.GetWorld().GetHero()->attachments.PlaySound(skin->flinchSoundCue.Get());
}

void ShowUpgrades(Controller& controller, const DefAction&)
{
    JetpackHero* hero = controller.GetWorld().GetHeroController();
    // Checked before the draw, so that no choices are drawn when there is no hero to get them or
    // no display to show them.
    if (!hero || !HudControl::GetInstance())
        return;
    // The draw comes before the question, so that the choices are there when the display asks for
    // one.
    hero->GetUpgrades().DrawChoices();
    HudControl::GetInstance()->AskForUpgrade();
}

void IncreaseMessageCounter(Controller&, const DefAction& action)
{
    // There may be no display, and then the progress is dropped.
    if (HudControl* display = HudControl::GetInstance())
        display->AddMessageProgress(action.Get<HudMessageIncreaseAction>().amount);
}

// Each row has the name used in the content, the maker of the settings and the handler. The type
// in MakeSettings must be the one that the handler asks for with Get; a handler with NoSettings
// must not read any. Renaming a row breaks the content that uses the name.
const RegisterAction actions[] = {
    {"spawn", MakeSettings<SpawnAction>, SpawnEntity},
    {"change_powerup", MakeSettings<ChangePowerupAction>, ChangePowerup},
    {"spawn_random_powerups", MakeSettings<SpawnRandomPowerupsAction>, SpawnRandomPowerups},
    {"custom_event_send", MakeSettings<CustomEventSendAction>, SendEvent},
    {"set_gamemode_value", MakeSettings<SetGameModeValueAction>, SetGameModeValue},
    {"gamemode_intro_done", NoSettings,
     [](Controller& controller, const DefAction&) { controller.GetWorld().ReleaseHero(); }},
    {"gamemode_start_logic", NoSettings,
     [](Controller& controller, const DefAction&) { controller.GetWorld().StartGameModeLogic(); }},
    {"finish_gamemode", MakeSettings<FinishGameModeAction>, FinishGameMode},
    {"gamemode_completed", NoSettings,
     [](Controller& controller, const DefAction&) { controller.GetWorld().CompleteGameMode(); }},
    {"clear_world", MakeSettings<ClearWorldAction>, ClearWorld},
    {"hud_message_increase", MakeSettings<HudMessageIncreaseAction>, IncreaseMessageCounter},
    {"add_kudos", MakeSettings<AddKudosAction>,
     [](Controller& controller, const DefAction& action) {
         // Kudos go into the score as points of the Time kind, converted from the content's amount
         // to float.
         controller.GetWorld().GetScore().AddPoints(RunScore::Points::Time, float(action.Get<AddKudosAction>().amount));
     }},
    {"set_gamemode_counter", MakeSettings<SetGameModeCounterAction>,
     [](Controller& controller, const DefAction& action)
     {
         const auto& settings = action.Get<SetGameModeCounterAction>();
         controller.GetWorld().GetScore().SetCounter(settings.counter, settings.amount);
     }},
    {"add_gamemode_counter", MakeSettings<AddGameModeCounterAction>,
     [](Controller& controller, const DefAction& action)
     {
         const auto& settings = action.Get<AddGameModeCounterAction>();
         controller.GetWorld().GetScore().AddToCounter(settings.counter, settings.amount);
     }},
    {"add_gamemode_life", MakeSettings<AddGameModeLifeAction>,
     [](Controller& controller, const DefAction& action)
     { controller.GetWorld().GetScore().AddLives(action.Get<AddGameModeLifeAction>().amount); }},
    {"play_upgrades_popup", NoSettings, ShowUpgrades},
    {"play_skin_flinch", NoSettings, PlaySkinFlinch},
    {"count_as_killed", MakeSettings<CountAsKilledAction>,
     [](Controller& controller, const DefAction& action)
     { controller.GetWorld().GetScore().CountStatistic(action.Get<CountAsKilledAction>().tag); }},
};
}
}
