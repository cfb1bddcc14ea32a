#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Follows an entity of a 3D world on the screen. Without an entity it is an ordinary visual component.
class ComponentVisual3d : public ComponentVisual
{
public:
    Property<Vector3> worldEntityPosition{this, "worldEntityPosition"}; // set by the entity, like the next two
    Property<Vector3> worldEntityAngles{this, "worldEntityAngles"};
    Property<Vector3> worldEntityScale{this, "worldEntityScale", Vector3::One};

    // Converts the entity's coordinates to screen pixels when applied one after the other.
    struct WorldView
    {
        TaggedMatrix entity;
        TaggedMatrix camera;
        TaggedMatrix projection;
    };
    // Set by the code that draws the world. Returns false if the entity can't be shown.
    static Delegate<bool(const GameCoreEntity& entity, WorldView& view)> findWorldView;

    void FollowEntity(GameCoreEntity* entity); // can't be undone

    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    TaggedMatrix CombineWithParentTransform(const TaggedMatrix& parentWorld) const override;

private:
    GameCore::GameCoreEntityWeakPtr<> worldEntity;
    bool isFollowing = false;
};
}
