/*
 * Plays the hero's animations, effects and sounds, mostly through the attachments of his entity,
 * and keeps the jetpack's figure in step with his body. Marks in the running animation come back
 * by name and turn into footsteps or a signal to the weapon. Effects started for hero events leave
 * their handle in eventEffect, so that the death code can stop the latest one.
 */
#include "game/defs/DefGFFX.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSoundCue.h"
#include "game/defs/DefWowMoment.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/WorldSprite.h"

// The hero's effects and sounds.
namespace Tavrel
{
void JetpackHero::PlayAnimation(const AsciiString& name, bool isLooping, int track)
{
    GetEntity().PlayAnimation(name, isLooping, track);
    // The jetpack follows track 0 alone; animations on other tracks stay on the body. During setup
    // there may be no attachments yet.
    if (track == 0 && attachments)
        attachments->PlayOnJetpack(name, isLooping);
}

void JetpackHero::SetAnimationSpeed(float speed)
{
    if (WorldSprite* sprite = GetEntity().GetSprite())
        sprite->figure.SetTrackTimeScale(0, speed);
    attachments->SetJetpackSpeed(speed);
}

int JetpackHero::FireEvent(HeroEvent event)
{
    const HeroSettings::Event& fired = settings.events[size_t(event)];
    GetWorld().GetEffects().PlayScreenEffect(fired.gffx.Get(), GetEntity().GetPosition());
    // Only the newest handle is kept; an earlier event's effect plays on without one.
    return eventEffect = GetEntity().attachments.Play(fired.effect);
}

void JetpackHero::PlayEffectThrottled(const EntityEffectAttachment& effect)
{
    constexpr float Pause = 0.5f;
    // The pause is shared, so a different effect asked for within the half second is dropped too,
    // not postponed.
    if (effectPause > 0)
        return;
    GetEntity().attachments.Play(effect);
    effectPause = Pause;
}

void JetpackHero::OnSpineEvent(const AsciiString& name)
{
    const HeroSettings::FootstepEvents& steps = settings.footsteps;
    if (name == steps.left)
        GetEntity().attachments.PlaySound(GetFootstep(&Footsteps::left));
    else if (name == steps.right)
        GetEntity().attachments.PlaySound(GetFootstep(&Footsteps::right));
    else if (name == steps.landing)
        GetEntity().attachments.PlaySound(GetFootstep(&Footsteps::landing));
    // Tested apart from the footsteps, so one event name can both sound a step and signal the
    // weapon. The flag leaves the shot itself to the weapon.
    if (jetpackSkin && jetpackSkin->cannonDownSpawnMode == DefJetpackSkin::SpawnMode::Event &&
        name == jetpackSkin->cannonDownEvent)
        weapon->isEventFired = true;
}

// The game mode's or the ride's, or else the skin's, or else the laboratory's
const DefSoundCue* JetpackHero::GetFootstep(DefRef<DefSoundCue> Footsteps::*foot) const
{
    const DefSoundCue* sound = nullptr;
    if (const DefGameMode* mode = GetWorld().GetGameMode())
        sound = (mode->hero.footsteps.*foot).Get();
    else if (const DefWowMoment* moment = GetWorld().GetWaves().GetWowMoment())
    {
        const DefWowSkin* const ride = GetWorld().GetLoadout().GetSkin(*moment);
        // A ride without a sound stays silent instead of falling back to the skin, as a game mode
        // without one does.
        return ride ? (ride->footsteps.*foot).Get() : nullptr;
    }
    if (!sound && skin)
        sound = (skin->footsteps.*foot).Get();
    if (const DefLab* lab = GetWorld().GetLab(); lab && !sound)
        sound = (lab->footsteps.*foot).Get();
    return sound;
}

// Cheers at the end, in time with the music.
void JetpackHero::Cheer(float seconds)
{
    // A negative delay means no cheer is waiting. The step that takes it below zero plays the
    // sound, and later calls stop here, so it is heard once.
    if (takeOff.cheerDelay < 0)
        return;
    takeOff.cheerDelay -= seconds;
    if (takeOff.cheerDelay < 0 && skin)
        GetEntity().attachments.PlaySound(skin->missionCompleteSoundCue.Get());
}
}
