/*
 * Brings the hero into line with the run's active power-up. Each update compares it with the one
 * he last took over and, on a difference, switches weapon, protection, effects, physics, animation
 * and view in one go. Start, end and direct replacement share that path, so either side of the
 * change may be null.
 */
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/HeroWeapon.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

#include <utility>

// What power-ups do to the hero.
namespace Tavrel
{
void JetpackHero::UpdatePowerup()
{
    const DefPowerup* const active = GetWorld().GetPowerups().GetActive();
    if (!(powerup == active))
        ChangePowerup(active);
    // Starts the effect for a new power-up and again whenever it has run out.
    if (powerup && !GetEntity().attachments.IsPlaying(powerupEffect))
        powerupEffect = GetEntity().attachments.Play(powerup->heroEffect);
    powerupBar.Update();
}

void JetpackHero::ChangePowerup(const DefPowerup* next)
{
    GameEntity& entity = GetEntity();
    const DefPowerup* const ended = powerup.Get();
    // Put away while powerup still names the old one; Reload waits until it names the next.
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
    // A power-up that ends while he is in the ice leaves him hanging there instead of letting him
    // drop.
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

    // Reset first, or a power-up without an offset would inherit the last one's.
    GetWorld().GetView().ResetHeroOffset();
    if (next && next->setsHeroOffset)
        GetWorld().GetView().SetHeroOffset(next->heroOffset);
    if ((next && next->clearsWorldAtStart) || (ended && ended->clearsWorldAtEnd))
    {
        GetWorld().GetWaves().AbortWave();
        GetWorld().ClearEntities({}, nullptr);
    }
    powerup = next;
    if (next)
        weapon->Reload();
}
}
