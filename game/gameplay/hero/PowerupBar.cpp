/*
 * Shows the time left on a power-up as a bar that follows the hero. The sprite is added to the
 * world when a power-up is active, set to the share left in each update, faded out at the end and
 * then removed.
 */
#include "game/gameplay/hero/PowerupBar.h"

#include "game/defs/DefIdentities.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/WorldSprite.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
PowerupBar::~PowerupBar() { hero.GetWorld().RemoveSprite(sprite); }

void PowerupBar::Show()
{
    const HeroSettings::PowerupBar& settings = hero.GetSettings().powerupBar;
    sprite = hero.GetWorld().AddSprite(*settings.sprite);
    sprite->layer = GetDefs<DefRenderLayer>().IndexOf(settings.layer.Get());
    sprite->figure.scale = Vector2::One * settings.scale;
    sprite->figure.SetAnimation({"powerup_bar_fade_in"});
    isLeaving = false;
}

void PowerupBar::Update()
{
    constexpr float ShownAfter = 0.1f; // the bar has appeared by then
    const RunPowerups& powerups = hero.GetWorld().GetPowerups();
    const bool isWanted = powerups.GetActive();
    if (isWanted && !sprite && hero.GetSettings().powerupBar.sprite)
        Show();
    if (!sprite)
        return;
    SpineInstance& figure = sprite->figure;
    figure.position = hero.GetEntity().GetPosition() + hero.GetSettings().powerupBar.offset;
    if (isWanted && powerups.GetTime() > ShownAfter)
    {
        const float duration = powerups.GetDuration();
        // After 4 of 10 seconds this is 0.6. Without a duration the bar stays full and nothing is
        // divided by zero.
        const float left = duration > 0 ? std::clamp(1 - powerups.GetTime() / duration, 0.0f, 1.0f) : 1;
        figure.SetAnimation({"powerup_bar_increasing", false, 0, left, 0});
        // A new power-up during the fade takes the bar back. The flag also lets the fade-out start
        // just once; the updates after that wait for it to finish before the sprite goes.
        isLeaving = false;
    }
    else if (!isWanted && !std::exchange(isLeaving, true))
        figure.SetAnimation({"powerup_bar_fade_out"});
    else if (!isWanted && figure.IsTrackFinished(0))
        hero.GetWorld().RemoveSprite(sprite);
}
}
