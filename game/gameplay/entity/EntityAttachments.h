#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class GameEntity;

// The effects and sounds that belong to an entity: they may follow it, and end with it.
class EntityAttachments
{
public:
    explicit EntityAttachments(GameEntity& entity) : entity(entity) {}
    ~EntityAttachments() { StopAll(); }

    int Play(const EntityEffectAttachment& definition); // a number to stop it by; 0 when there was nothing to play
    bool IsPlaying(int id) const;
    void Stop(int id);
    void StopEffect(const DefEffect& effect); // the first of that kind
    void StopOn(EntityEffectAttachment::StopOn moment);
    void StopAll(); // but those that never stop

    int PlaySound(const DefSoundCue* cue); // which follows the entity
    void StopSound(int id);

    void Update(); // once a step: follows the entity, forgets what has finished

private:
    struct Attachment
    {
        int id = 0;
        int effect = 0; // of the world
        int sound = 0;
        EntityEffectAttachment definition;
    };
    Vector2 GetPlace(const EntityEffectAttachment& definition) const;
    void Stop(const Attachment& attachment);

    GameEntity& entity;
    std::vector<Attachment> attachments;
    std::vector<int> sounds; // of the world
};
}
