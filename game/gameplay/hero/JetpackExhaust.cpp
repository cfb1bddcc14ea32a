/*
 * Turns the skin's effects into flame layers that the jetpack's figure draws, and plays the sounds
 * of lighting and burning. Each step hands the layers the hero's position and nozzle, then
 * compares the burning flag with the last one to start or stop the sounds. The layers are made
 * anew when the hero flips.
 */
#include "game/gameplay/hero/JetpackExhaust.h"

#include "game/defs/DefSoundCue.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/JetpackHero.h"

namespace Tavrel
{
JetpackExhaust::JetpackExhaust(JetpackHero& hero) : hero(hero) { MakeLayers(); }

void JetpackExhaust::MakeLayers()
{
    std::vector<std::unique_ptr<ExhaustLayer>> made;
    if (hero.GetJetpackSkin())
        for (const JetpackFx& each : hero.GetJetpackSkin()->effects)
            made.push_back(ExhaustLayer::Make(hero.GetWorld(), each, isUpsideDown));
    if (SpineInstance* figure = hero.GetAttachments().GetJetpackFigure())
    {
        // The figure keeps bare pointers to the layers, so its list is refilled while the old
        // layers still exist.
        figure->attachedDrawables.clear();
        for (const auto& layer : made)
            figure->attachedDrawables.push_back(layer.get());
    }
    layers = std::move(made); // the old ones go last, so that their pictures stay loaded
}

void JetpackExhaust::Update(float seconds)
{
    if (std::exchange(isUpsideDown, hero.GetEntity().isFlipped) != isUpsideDown)
        MakeLayers();
    ExhaustLayer::Step step{seconds, hero.GetEntity().GetPosition(), hero.IsThrusting()};
    hero.GetPoint("nozzle", step.nozzle);
    for (const auto& layer : layers)
    {
        layer->Update(step);
        step.previous = layer.get();
    }
    PlaySounds(step.isBurning);
}

void JetpackExhaust::PlaySounds(bool isBurning)
{
    if (std::exchange(wasBurning, isBurning) == isBurning)
        return;
    EntityAttachments& sounds = hero.GetEntity().attachments;
    // Zeroing the number keeps a later change from stopping the same sound again. Of the two
    // sounds below, only the second is remembered for this.
    sounds.StopSound(std::exchange(loopSound, 0));
    if (!isBurning || !hero.GetJetpackSkin())
        return;
    sounds.PlaySound(hero.GetJetpackSkin()->sounds.tap.Get());
    loopSound = sounds.PlaySound(hero.GetJetpackSkin()->sounds.boost.Get());
}
}
