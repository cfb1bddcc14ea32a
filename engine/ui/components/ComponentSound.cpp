#include "engine/ui/components/ComponentSound.h"

#include "engine/audio/SoundBank.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSound, Component> registration("ComponentSound",
                                                                    {.isDrawn = TakesPart::No, .kinds = {"Component"}});
}

// Doesn't call the base class, which has nothing to do for a sound.
void ComponentSound::Update(float)
{
    if (!enabled || playedSound)
        return;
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
