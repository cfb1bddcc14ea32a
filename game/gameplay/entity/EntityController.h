#pragma once

#include "engine/core/AsciiString.h"
#include "game/defs/DefBlocks.h"

namespace Tavrel
{
class DefCustomEvent;
class DefSprite;
class GameEntity;
enum class EventAudience;

// A hit that an entity has taken.
struct DamageReport
{
    DamageElement element = DamageElement::Basic;
    float healthBefore = 0;
    float healthAfter = 0;
    float amount = 0;
};

// What moves an entity and decides how it takes what happens to it: the hero's jetpack, a member of the staff, a
// behaviour of the content. The entity owns it.
class EntityController
{
public:
    explicit EntityController(GameEntity& entity) : entity(entity) {}
    virtual ~EntityController() = default;
    EntityController(const EntityController&) = delete;
    EntityController& operator=(const EntityController&) = delete;

    GameEntity& GetEntity() const { return entity; }

    virtual void Update(float seconds) = 0; // once a step
    virtual bool UpdatesWhileDying() const { return false; }

    // What happens to the entity. True: the controller deals with it, and the usual animation stays away.
    virtual bool HandlesDeath() { return false; }
    virtual bool HandlesShatter() { return false; }
    virtual bool HandlesDeactivation() { return false; } // the world is cleared around a hero who gets up again
    virtual void OnDamage(const DamageReport&) {}
    virtual void OnHeroDied() {}
    virtual void OnPowerupEnded() {}
    virtual void OnWallBroken() {}
    virtual void OnAnimationEvent(const AsciiString&) {} // that the entity's own figure fires
    virtual void OnCustomEvent(const DefCustomEvent&) {}
    virtual void OnEventSent(const DefCustomEvent& event, GameEntity&, EventAudience) { OnCustomEvent(event); }
    virtual void OnEventHeard(const DefCustomEvent&) {} // somebody has heard what this one has sent

    // What the entity asks
    virtual float GetDamageReduction(DamageElement) { return 0; } // percent
    virtual bool IsInvulnerable() const { return false; }
    virtual const DefSprite* GetSprite() const { return nullptr; }              // in place of the definition's
    virtual bool GetPoint(const AsciiString&, Vector2&) const { return false; } // of something the entity carries
    virtual void UpdateVisual() {} // once a frame, after the entity's own figure was placed

    virtual void LogTasks() const {} // for those who write the content

private:
    GameEntity& entity;
};
}
