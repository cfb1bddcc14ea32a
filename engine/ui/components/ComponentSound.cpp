/*
 * Starts a UI sound from Update and remembers its name in playedSound, which also marks it as
 * already played. StopSound clears that mark, so the sound plays again after it is disabled and
 * enabled.
 */
#include "engine/ui/components/ComponentSound.h"

#include "engine/audio/SoundBank.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSound, Component> registration("ComponentSound",
                                                                    {.isDrawn = TakesPart::No, .kinds = {"Component"}});
}

void ComponentSound::Update(float seconds)
{
    Component::Update(seconds);
    if (!enabled || playedSound)
        return;
    // A copy, so StopSound stops the sound that was started even if soundEffect has changed since.
    // A new soundEffect isn't heard until the next start.
    playedSound = *soundEffect;
    SoundBank::GetInstance().PlayUISound(*playedSound);
}

void ComponentSound::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (IsLoaded() && &property == &enabled && !IsEnabled())
        StopSound();
}

void ComponentSound::OnRemovedFromTree(GameCoreEntity& formerParent, GameCore::AttachReason reason)
{
    Component::OnRemovedFromTree(formerParent, reason);
    StopSound();
}

void ComponentSound::StopSound()
{
    if (playedSound)
        SoundBank::GetInstance().StopUISound(*playedSound, false);
    playedSound.reset();
}
}
