#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class GameEntity;

// An entity's effects and sounds, which may follow it and stop with it.
class EntityAttachments
{
public:
    explicit EntityAttachments(GameEntity& entity) : entity(entity) {}
    ~EntityAttachments() { StopAll(); }

    int Play(const EntityEffectAttachment& definition); // returns a number for Stop; 0 if there was nothing to play
    bool IsPlaying(int id) const;
    void Stop(int id);
    void StopEffect(const DefEffect& effect); // stops the first one of this kind
    void StopOn(EntityEffectAttachment::StopOn moment);
    void StopAll(); // except those that never stop

    int PlaySound(const DefSoundCue* cue); // the sound follows the entity
    void StopSound(int id);

    void Update(); // once per step

private:
    struct Attachment
    {
        int id = 0;
        int effect = 0; // see WorldEffects
        int sound = 0;
        EntityEffectAttachment definition;
    };
    Vector2 GetPlace(const EntityEffectAttachment& definition) const;
    void Stop(const Attachment& attachment);

    GameEntity& entity;
    std::vector<Attachment> attachments;
    std::vector<int> sounds; // see WorldEffects
};
}
