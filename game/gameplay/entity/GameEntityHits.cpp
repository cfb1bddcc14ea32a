#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/world/GameplayWorld.h"

// How entities meet and hurt each other.
namespace Tavrel
{
void GameEntity::SetBoxContext(const AsciiString& id)
{
    boxContext = id;
    if (definition)
        boxes.SetContext(definition->collision, definition->collision.contexts.FindById(
                                                    (id.IsEmpty() ? definition->collision.defaultContext : id).View()));
}

const std::vector<PlacedBox>& GameEntity::GetBoxes()
{
    static const EntityCollision none;
    return boxes.Place(definition ? definition->collision : none, GetPosition(), rotation);
}

bool GameEntity::IsCollidable() const { return isCollidable && IsAlive() && !isNew; }
void GameEntity::Collide() {}
HitResult GameEntity::TakeHit(GameEntity&, const DefBBox*) { return HitResult::None; }
bool GameEntity::GetSolidSpan(float, float&, float&) const { return false; }
}
