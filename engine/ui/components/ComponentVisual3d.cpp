/*
 * Projects a component through an entity's world, camera and projection matrices, so that it
 * follows the entity on the screen. While it follows, Update marks the transform dirty every time,
 * as the entity or the camera can move without any property of the component changing.
 * CombineWithParentTransform then asks findWorldView for the current matrices. Without an entity,
 * a delegate or a usable view, the placement of the base class applies.
 */
#include "engine/ui/components/ComponentVisual3d.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentVisual3d, ComponentVisual> registration("ComponentVisual3d",
                                                                             {.isDrawn = TakesPart::No});
}

Delegate<bool(const GameCore::GameCoreEntity&, ComponentVisual3d::WorldView&)> ComponentVisual3d::findWorldView;

void ComponentVisual3d::FollowEntity(GameCoreEntity* entity)
{
    worldEntity = entity;
    isFollowing = true;
    MarkTransformDirty();
    Wake();
}

// The base class handles the change first. It is then passed on only if the entity has a Vector3
// property of the target name; otherwise the entity stays as it is.
void ComponentVisual3d::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    const GameCoreEntity* followed = worldEntity.Get();
    if (!followed)
        return;
    struct Forwarding
    {
        const Property<Vector3>& from;
        const char* to;
    };
    for (const Forwarding& forwarding :
         {Forwarding{worldEntityPosition, "position"}, {worldEntityAngles, "angles"}, {worldEntityScale, "scale"}})
        if (auto* target = followed->FindProperty<Vector3>(forwarding.to); target && &property == &forwarding.from)
            target->SetValue(forwarding.from);
}

void ComponentVisual3d::Update(float seconds)
{
    ComponentVisual::Update(seconds);
    if (!isFollowing)
        return;
    isFollowing = bool(worldEntity); // after losing its entity, the component returns to its own position once
    MarkTransformDirty();
    Wake();
}

TaggedMatrix ComponentVisual3d::CombineWithParentTransform(const TaggedMatrix& parentWorld) const
{
    const GameCoreEntity* followed = worldEntity.Get();
    WorldView view;
    if (!followed || !findWorldView || !findWorldView(*followed, view))
        return ComponentVisual::CombineWithParentTransform(parentWorld);
    const TaggedMatrix upright = TaggedMatrix::Compose(Vector3::Zero, {1, -1, 1}, 0); // in the world, y points up
    // The factors apply from left to right: a point that parentWorld puts at y = 10 goes to y =
    // -10, and only then does the entity's matrix place it in the world.
    return parentWorld * upright * view.entity * view.camera * view.projection;
}
}
