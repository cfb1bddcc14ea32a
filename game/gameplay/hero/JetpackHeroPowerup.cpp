#include "game/defs/DefDatabase.h"
#include "game/defs/DefIdentities.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>

// Power-ups' effects on the hero, and the bar with their time.
namespace Tavrel
{
void JetpackHero::UpdatePowerup(float)
{
    const DefPowerup* const active = GetWorld().GetPowerups().GetActive();
    if (!(powerup == active))
        ChangePowerup(active);
    if (powerup && !GetEntity().attachments.IsPlaying(powerupEffect))
        powerupEffect = GetEntity().attachments.Play(powerup->heroEffect);
    UpdatePowerupBar();
}

void JetpackHero::ChangePowerup(const DefPowerup* next)
{
    GameEntity& entity = GetEntity();
    const DefPowerup* const ended = powerup.Get();
    weapon->PutAway();
    GetWorld().GetWaves().OnPowerupChanged(ended, next);
    entity.attachments.Stop(std::exchange(powerupEffect, 0));
    ProtectFor(next ? settings.invulnerabilityTime.powerupPick : settings.invulnerabilityTime.powerupLost);
    if (next && !GetWorld().GetGameMode())
        ++GetWorld().GetScore().tally.powerups;

    if (ended)
        entity.attachments.Play(ended->heroEffectEnd);
    if (next)
        entity.attachments.Play(next->heroEffectStart);
    entity.SetBoxContext(next ? next->heroBBoxContext : AsciiString());

    const bool hasPhysics = next && next->jetpackPhysics.isEnabled;
    flight.isHeld = hasPhysics ? next->jetpackPhysics.isGravityPaused : !next && state == State::Frozen;
    if (hasPhysics)
        flight.velocity.y = 0;
    if (next && !next->heroAnims.usesHeroRunAnims)
    {
        PlayAnimation(next->heroAnims.idle, true);
        animator.Restart();
    }
    else if (ended && !ended->heroAnims.usesHeroRunAnims)
        animator.Restart();

    GetWorld().GetView().ResetHeroOffset();
    if (next && next->setsHeroOffset)
        GetWorld().GetView().SetHeroOffset(next->heroOffset);
    if ((next && next->clearsWorldAtStart) || (ended && ended->clearsWorldAtEnd))
        GetWorld().GetWaves().AbortWave();
    powerup = next;
    if (next)
        weapon->Reload();
}

void JetpackHero::UpdatePowerupBar()
{
    constexpr float ShownAfter = 0.1f; // the bar has appeared by then
    const RunPowerups& powerups = GetWorld().GetPowerups();
    if (powerup && !powerupBar && settings.powerupBar.sprite)
    {
        powerupBar = GetWorld().AddSprite(*settings.powerupBar.sprite);
        powerupBar->layer = GetDefs<DefRenderLayer>().IndexOf(settings.powerupBar.layer.Get());
        powerupBar->figure.scale = Vector2::One * settings.powerupBar.scale;
        powerupBar->figure.SetAnimation({"powerup_bar_fade_in"});
        isPowerupBarLeaving = false;
    }
    if (!powerupBar)
        return;
    powerupBar->figure.position = GetEntity().GetPosition() + settings.powerupBar.offset;
    if (powerup && powerups.GetTime() > ShownAfter)
    {
        const float duration = powerups.GetDuration();
        const float left = duration > 0 ? std::clamp(1 - powerups.GetTime() / duration, 0.0f, 1.0f) : 1;
        powerupBar->figure.SetAnimation({"powerup_bar_increasing", false, 0, left, 0});
        isPowerupBarLeaving = false;
    }
    else if (!powerup && !std::exchange(isPowerupBarLeaving, true))
        powerupBar->figure.SetAnimation({"powerup_bar_fade_out"});
    else if (!powerup && powerupBar->figure.IsTrackFinished(0))
        GetWorld().RemoveSprite(powerupBar);
}
}
