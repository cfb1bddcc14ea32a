#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Stands where an entity of a three-dimensional world is seen, and moves with it. Without one it is a plain visual.
class ComponentVisual3d : public ComponentVisual
{
public:
    Property<Vector3> worldEntityPosition{this, "worldEntityPosition"}; // the entity takes over all three
    Property<Vector3> worldEntityAngles{this, "worldEntityAngles"};
    Property<Vector3> worldEntityScale{this, "worldEntityScale", Vector3::One};

    // One after the other they lead from the entity to pixels of the screen.
    struct WorldView
    {
        TaggedMatrix entity;
        TaggedMatrix camera;
        TaggedMatrix projection;
    };
    // Set by the code that draws the world; false if the entity can't be placed.
    static Delegate<bool(const GameCoreEntity& entity, WorldView& view)> findWorldView;

    void FollowEntity(GameCoreEntity* entity); // nothing ends it

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    TaggedMatrix CombineWithParentTransform(const TaggedMatrix& parentWorld) const override;

private:
    GameCore::GameCoreEntityWeakPtr<> worldEntity;
    bool isFollowing = false;
};
}
