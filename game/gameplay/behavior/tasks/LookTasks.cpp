/*
 * Makes entities seen and heard: animations, attached effects, sounds, screen effects, models,
 * warning signs, sprites and dialogues. Instant tasks do their work in the start and keep nothing.
 * The others keep a handle or a flag from their start, check in each update whether the thing
 * still plays or shows, and finish when it doesn't. Those that own an effect or a sound stop it
 * when they end, so a behavior that is cut short doesn't leave it running.
 */
#include "game/defs/Def3DModel.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefDialogue.h"
#include "game/defs/DefEffect.h"
#include "game/defs/DefGFFX.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/behavior/BehaviorTask.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunControl.h"
#include "game/gameplay/world/WorldSprite.h"

// Animations, effects, sounds and warnings.
namespace Tavrel
{
namespace
{
// Plays an animation to its end; another one on the same track ends the task.
class PlayAnimTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    // Set for the duration of the task and taken back in OnEnd, so that the sprite freezes with
    // the world again afterwards.
    void Start() override { PoseWhileFrozen(true); }
    void OnEnd() override { PoseWhileFrozen(false); }

    void Update(float) override
    {
        const auto& settings = Get<PlayAnimSettings>();
        GameEntity& entity = GetEntity();
        // A negative speed counts as 0, which holds the animation still instead of playing it
        // backwards.
        const float speed = std::max(Read(settings.speed), 0.0f);
        entity.PlayAnimation(Read(settings.anim), settings.isLooping, settings.track, speed);
        // Fires once in the life of the task, when the animation is first complete, so a looping
        // one doesn't fire again with each round.
        if (!hasPlayedOnce && entity.IsAnimationComplete(settings.track))
        {
            hasPlayedOnce = true;
            Fire(settings.onIntroAnimFinished);
        }
        if (entity.HasAnimationEnded(settings.track))
            Finish();
    }

    bool Replaces(const BehaviorTask& other) const override
    {
        // The kind is compared first, because the settings of another kind of task can't be read
        // as PlayAnimSettings. Animations on different tracks can run side by side.
        return other.GetTask().GetKind() == GetTask().GetKind() &&
               other.GetTask().Get<PlayAnimSettings>().track == Get<PlayAnimSettings>().track;
    }

private:
    void PoseWhileFrozen(bool isOn)
    {
        // The flag is on the sprite, which an entity need not have.
        if (Get<PlayAnimSettings>().ignoresWorldFreeze && GetEntity().GetSprite())
            GetEntity().GetSprite()->updatesWhileFrozen = isOn;
    }

    bool hasPlayedOnce = false;
};
const RegisterTask<PlayAnimTask, PlayAnimSettings> playAnim("play_anim");

// Plays the animation that matches the entity's direction.
class AnimsTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    // Doesn't finish by itself: it chooses the animation again with each update until something
    // else ends the task.
    void Update(float) override
    {
        const auto& settings = Get<AnimsSettings>();
        animator.Update(GetController(), settings.animations, settings.usesInertia, settings.hasShootAnim);
    }

private:
    MovementAnimator animator;
};
const RegisterTask<AnimsTask, AnimsSettings> anims("anims");

// Plays an effect. A permanent task lasts as long as the effect, which ends with it.
class PlayEffectTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    // Reads the parameters once, so later changes to them don't reach an effect that already
    // plays.
    void Start() override
    {
        const auto& settings = Get<PlayEffectSettings>();
        EntityEffectAttachment effect;
        effect.effect = Read(settings.effect);
        effect.bone = Read(settings.bone);
        effect.isAttached = Read(settings.isAttached);
        effect.coordinates = Read(settings.usesViewPosition) ? Coordinates::View : Coordinates::World;
        effect.stopMode = settings.stopMode;
        effect.stopOn = settings.stopOn;
        effect.scale = Read(settings.scale);
        effect.offset = Read(settings.positionOffset);
        // The returned number is the only link to this one effect; Update and OnEnd need it to ask
        // for it and to stop it.
        attachment = GetEntity().attachments.Play(effect);
        isPermanent = Read(settings.isPermanent);
    }

    void Update(float) override
    {
        // If it isn't permanent, the task finishes with its first update and the effect plays on
        // without it.
        if (!isPermanent || !GetEntity().attachments.IsPlaying(attachment))
            Finish();
    }

    void OnEnd() override
    {
        if (isPermanent)
            GetEntity().attachments.Stop(attachment);
    }

private:
    int attachment = 0;
    bool isPermanent = false;
};
const RegisterTask<PlayEffectTask, PlayEffectSettings> playEffect("play_effect");

// Stops by definition, not by the number of one attachment as PlayEffectTask does, so it can reach
// effects that other tasks began.
class StopEffectTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        if (const DefRef<DefEffect> effect = Read(Get<StopEffectSettings>().effect))
            GetEntity().attachments.StopEffect(*effect);
    }
};
const RegisterTask<StopEffectTask, StopEffectSettings> stopEffect("stop_effect");

// Plays a sound. If it has to stop with the task, the task lasts as long as the sound.
class PlaySoundTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;

    void Start() override
    {
        const auto& settings = Get<PlaySoundCueSettings>();
        sound = GetEntity().attachments.PlaySound(Read(settings.soundCue).Get());
        stopsIt = Read(settings.stopsOnFinish);
    }
    void Update(float) override
    {
        // A sound that needn't be stopped is left to itself, and the task is done with its first
        // update.
        if (!stopsIt || !GetWorld().GetEffects().IsSoundPlaying(sound))
            Finish();
    }
    void OnEnd() override
    {
        if (stopsIt)
            GetEntity().attachments.StopSound(sound);
    }

private:
    int sound = 0;
    bool stopsIt = false;
};
const RegisterTask<PlaySoundTask, PlaySoundCueSettings> playSound("play_soundcue");

// Plays a screen effect at the entity, at the hero or at a fixed place.
class SpawnScreenEffectTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const auto& settings = Get<SpawnGFFXSettings>();
        const GameEntity* target = settings.target == SpawnGFFXSettings::Target::Spawner ? &GetEntity()
                                   : settings.target == SpawnGFFXSettings::Target::Hero  ? GetWorld().GetHero()
                                                                                         : nullptr;
        // Without a target, the offset alone is the position in the world. This also applies if
        // the hero is the target but there is none.
        const Vector2 place = target ? target->GetPosition() : Vector2::Zero;
        GetWorld().GetEffects().PlayScreenEffect(Read(settings.gffx).Get(), place + Read(settings.offset));
    }
};
const RegisterTask<SpawnScreenEffectTask, SpawnGFFXSettings> spawnScreenEffect("spawn_gffx");

// Launches a model from the entity's position; without a model, nothing happens.
class LaunchModelTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        if (const Def3DModel* model = Get<Request3DSpawnSettings>().model.Get())
            GetWorld().GetEffects().LaunchModel(*model, GetEntity().GetPosition());
    }
};
const RegisterTask<LaunchModelTask, Request3DSpawnSettings> launchModel("request_3d_spawn");

// Warns the player of something that is about to come in, with a sign at the edge of the screen: first the sign follows
// the entity's height, then it shows where the entity will appear.
class WarningTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    // Takes the sign away even if the task is destroyed without having ended. After OnEnd this
    // does nothing, because StopEffect clears the number.
    ~WarningTask() override { StopEffect(); }

    void Update(float seconds) override
    {
        const auto& settings = Get<WarningMsgSettings>();
        WorldEffects& effects = GetWorld().GetEffects();
        // Only the first sign follows the entity. The second stays where Show put it, which marks
        // the height at which the entity was then.
        if (stage == Stage::Track)
            effects.Move(effect, GetPlace());
        timeLeft -= seconds;
        // The first update shows the first sign, whatever timeLeft is, since Show sets it anew.
        // With a trackTime of 1 and a tellTime of 0.5, the signs take about 1.5 seconds together.
        if (stage == Stage::Start)
            Show(Stage::Track, settings.trackEffect, Read(settings.trackTime));
        else if (timeLeft <= 0 && stage == Stage::Track)
            Show(Stage::Tell, settings.tellEffect, Read(settings.tellTime));
        else if (timeLeft <= 0)
            Finish();
    }
    void OnEnd() override { StopEffect(); }

private:
    enum class Stage
    {
        Start,
        Track,
        Tell
    };

    Vector2 GetPlace()
    {
        const auto& settings = Get<WarningMsgSettings>();
        const WorldView& view = GetWorld().GetView();
        const float height = GetEntity().GetPositionIn(Coordinates::View).y;
        const float right = WorldView::GetLogicSize().x * 0.5f;
        // The right edge is half the logical width. The one behind is a whole view width to the
        // left of it: with a logical width of 1000 and a view of 1200, they are at 500 and -700.
        const Vector2 edge = {settings.isBehind ? right - view.GetSize().x : right, height};
        return view.ToWorld(edge + Read(settings.offset));
    }

    void Show(Stage next, const TaskParam<DefRef<DefEffect>>& look, float time)
    {
        // Comes first, because there is room for only one number: a new effect would overwrite the
        // old one, which could then no longer be stopped.
        StopEffect();
        stage = next;
        timeLeft = time;
        // Stage and time have already moved on, so a stage without an effect still takes its time,
        // just without a sign.
        if (const DefRef<DefEffect> definition = Read(look))
            effect = GetWorld().GetEffects().Play(definition.Get(), GetPlace(), Coordinates::View);
    }

    void StopEffect()
    {
        // Clears the number while stopping, so that repeated calls from Show, OnEnd and the
        // destructor stop each effect only once.
        if (effect)
            GetWorld().GetEffects().Stop(std::exchange(effect, 0));
    }

    Stage stage = Stage::Start;
    float timeLeft = 0;
    // 0 means that no sign is shown.
    int effect = 0;
};
const RegisterTask<WarningTask, WarningMsgSettings> warning("warning_msg");

// Uses the sprite that belongs to the hero's current character.
class SpriteFromSkinTask final : public InstantTask
{
public:
    using InstantTask::InstantTask;
    void Start() override
    {
        const JetpackHero* hero = GetWorld().GetHeroController();
        const DefHeroSkin* skin = hero ? hero->GetSkin() : nullptr;
        // The first entry for the character wins. If there is no hero, no skin or no entry, the
        // entity keeps its sprite.
        for (const auto& entry : Get<SetSpriteFromSkinSettings>().characters)
            if (skin && entry.character && entry.character == skin->character)
                return GetEntity().SetSpriteDefinition(entry.sprite.Get());
    }
};
const RegisterTask<SpriteFromSkinTask, SetSpriteFromSkinSettings> spriteFromSkin("set_sprite_from_skin");

// Waits until the player has read it all.
class DialogueTask final : public BehaviorTask
{
public:
    using BehaviorTask::BehaviorTask;
    void Start() override
    {
        const DefRef<DefDialogue> dialogue = Read(Get<PlayDialogueSettings>().dialogue);
        if (dialogue && HudControl::GetInstance())
            HudControl::GetInstance()->ShowDialogue(*dialogue);
    }
    void Update(float) override
    {
        // Without a display, the task finishes instead of waiting for something that can't be
        // read. The check is for whether a dialogue is shown at all, so one that was opened
        // elsewhere is waited for too.
        if (!HudControl::GetInstance() || !HudControl::GetInstance()->IsDialogueShown())
            Finish();
    }
};
const RegisterTask<DialogueTask, PlayDialogueSettings> dialogue("play_dialogue");
}
}
