/*
 * Ends the run or offers a revival when the hero is dead in a laboratory or an endless run. Update
 * makes the offer once, then counts down until Accept, Decline or the end of the time settles it.
 * The flags are cleared as soon as the hero is no longer dead, which makes room for another offer.
 */
#include "game/gameplay/world/RunRevival.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
void RunRevival::Reset() { isOffered = isAccepted = isDeclined = isFree = isHeld = false; }

void RunRevival::Update(GameplayWorld& world, float seconds)
{
    const JetpackHero* hero = world.GetHeroController();
    if (!hero || !hero->IsDead() || !world.IsInLab())
        return Reset();
    if (!isOffered)
        return Offer(world);
    if (isAccepted || isHeld)
        return;
    if (isDeclined || timeLeft <= 0) // one frame later, so that the display can show the end of the countdown
    {
        onAnswered(false);
        world.Finish(RunOutcome::GameOver, FinishReason::HeroDie);
    }
    else if (!isFree)
        timeLeft = std::max(timeLeft - seconds, 0.0f);
}

void RunRevival::Offer(GameplayWorld& world)
{
    const MetaTables& tables = *GetMetaTables();
    const bool isEndless = world.GetKind() == RunKind::Endless;
    const int revivals = world.GetHeroController()->GetReviveCount();
    // A free revival set by a script ignores the limit. Otherwise a limit of 3 ends the run at the
    // fourth death, without an offer.
    if (!isNextFree && revivals >= (isEndless ? tables.endlessMaxRevives : tables.maxRevives))
        return world.Finish(RunOutcome::GameOver, FinishReason::HeroDie);
    isOffered = true;
    isFree = isNextFree;
    price = isFree ? 0 : isEndless ? tables.endlessReviveCost : tables.GetReviveCost(revivals);
    timeLeft = Time;
}

void RunRevival::Accept(GameplayWorld& world)
{
    // Stops the countdown in Update, since the hero may still count as dead for a while after the
    // request.
    isAccepted = true;
    world.GetHeroController()->RequestRevive();
    onAnswered(true);
}
}
