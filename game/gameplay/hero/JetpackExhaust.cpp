#include "game/gameplay/hero/JetpackExhaust.h"

#include "game/defs/DefSoundCue.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroAttachments.h"
#include "game/gameplay/hero/JetpackHero.h"

namespace Tavrel
{
JetpackExhaust::JetpackExhaust(JetpackHero& hero) : hero(hero)
{
    if (hero.GetJetpackSkin())
        for (const JetpackFx& each : hero.GetJetpackSkin()->effects)
            layers.push_back(ExhaustLayer::Make(hero.GetWorld(), each));
    if (SpineInstance* figure = hero.GetAttachments().GetJetpackFigure())
        for (const auto& layer : layers)
            figure->attachedDrawables.push_back(layer.get());
}

void JetpackExhaust::Update(float seconds)
{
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
    sounds.StopSound(std::exchange(loopSound, 0));
    if (!isBurning || !hero.GetJetpackSkin())
        return;
    sounds.PlaySound(hero.GetJetpackSkin()->sounds.tap.Get());
    loopSound = sounds.PlaySound(hero.GetJetpackSkin()->sounds.boost.Get());
}
}
