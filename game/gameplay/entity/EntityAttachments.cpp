/*
 * Starts effects and sounds through the world's WorldEffects and keeps their numbers, so that they
 * can follow the entity and stop with it. A successful Play adds an Attachment, while sounds lists
 * the running sounds, with or without an attachment. Stopping takes an attachment off the list and
 * passes its effect, and perhaps its sound, on to WorldEffects. Update has to run once per step,
 * since it moves what is attached and drops what has finished.
 */
#include "game/gameplay/entity/EntityAttachments.h"

#include "game/defs/DefEffect.h"
#include "game/defs/DefSoundCue.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
// The result of GetPoint is ignored: if it writes nothing, the anchor set before remains the
// place. The offset is added as it is, without the entity's rotation.
Vector2 EntityAttachments::GetPlace(const EntityEffectAttachment& definition) const
{
    Vector2 place = entity.GetPosition();
    if (definition.positionMode == EntityEffectAttachment::PositionMode::Bone)
    {
        place = entity.GetAnchor();
        entity.GetPoint(definition.bone, place);
    }
    return place + definition.offset;
}

int EntityAttachments::Play(const EntityEffectAttachment& definition)
{
    // Shared by all entities and raised before use, so numbers start at 1 and 0 is left for
    // "nothing played".
    static int last = 0;
    WorldEffects& effects = entity.GetWorld().GetEffects();
    Attachment attachment;
    attachment.effect =
        effects.Play(definition.effect.Get(), GetPlace(definition), definition.coordinates, definition.scale);
    attachment.sound = PlaySound(definition.soundCue.Get());
    if (!attachment.effect && !attachment.sound)
        return 0;
    const float turn = definition.rotation == EntityEffectAttachment::Rotation::Entity ? entity.GetRotation() : 0;
    effects.Rotate(attachment.effect, definition.rotationOffset + turn);
    attachment.definition = definition;
    attachment.id = ++last;
    attachments.push_back(attachment);
    return attachment.id;
}

bool EntityAttachments::IsPlaying(int id) const
{
    return std::any_of(attachments.begin(), attachments.end(), [id](const Attachment& each) { return each.id == id; });
}

void EntityAttachments::Stop(const Attachment& attachment)
{
    WorldEffects& effects = entity.GetWorld().GetEffects();
    if (attachment.definition.stopMode == EntityEffectAttachment::StopMode::Destroy)
        effects.Destroy(attachment.effect);
    else
        effects.Stop(attachment.effect);
    if (attachment.definition.stopsSoundOnFinish)
        StopSound(attachment.sound);
}

void EntityAttachments::Stop(int id)
{
    const auto found =
        std::find_if(attachments.begin(), attachments.end(), [id](const Attachment& each) { return each.id == id; });
    if (found == attachments.end())
        return;
    // Copied, because erasing invalidates what found points to.
    const Attachment attachment = *found;
    attachments.erase(found);
    Stop(attachment);
}

void EntityAttachments::StopEffect(const DefEffect& effect)
{
    // Stop erases from the list being walked, so the loop has to end right after it.
    for (const Attachment& each : attachments)
        if (each.definition.effect == &effect)
            return Stop(int(each.id));
}

void EntityAttachments::StopOn(EntityEffectAttachment::StopOn moment)
{
    std::erase_if(attachments,
                  [&](const Attachment& each)
                  {
                      if (each.definition.stopOn != moment)
                          return false;
                      // This overload leaves the list alone, which std::erase_if needs while it is
                      // walking it.
                      Stop(each);
                      return true;
                  });
}

void EntityAttachments::StopAll()
{
    for (const auto moment : {EntityEffectAttachment::StopOn::Die, EntityEffectAttachment::StopOn::Dying})
        StopOn(moment);
}

int EntityAttachments::PlaySound(const DefSoundCue* cue)
{
    const int sound = entity.GetWorld().GetEffects().PlaySound(cue, entity.GetPosition());
    if (sound)
        sounds.push_back(sound);
    return sound;
}

// Only a sound still in the list is stopped; a number that was dropped or stopped before is
// ignored.
void EntityAttachments::StopSound(int id)
{
    if (std::erase(sounds, id))
        entity.GetWorld().GetEffects().StopSound(id);
}

void EntityAttachments::Update()
{
    WorldEffects& effects = entity.GetWorld().GetEffects();
    // An attachment with only a sound has effect 0, which isn't playing either. Without the check,
    // its sound would be cut off at the first update.
    for (const Attachment& each : attachments)
        if (each.definition.stopsSoundOnFinish && each.effect && !effects.IsPlaying(each.effect))
            StopSound(each.sound);
    std::erase_if(attachments, [&](const Attachment& each)
                  { return !effects.IsPlaying(each.effect) && !effects.IsSoundPlaying(each.sound); });
    for (const Attachment& each : attachments)
        if (each.definition.isAttached)
            effects.Move(each.effect, GetPlace(each.definition));
    std::erase_if(sounds, [&](int sound) { return !effects.IsSoundPlaying(sound); });
    for (const int sound : sounds)
        effects.MoveSound(sound, entity.GetPosition());
}
}
