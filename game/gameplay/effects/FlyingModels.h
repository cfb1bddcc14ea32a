#pragma once

#include "engine/core/Random.h"
#include "engine/models/MeshModelInstance.h"

#include <map>

namespace Tavrel
{
class Def3DModel;
struct SpineView;

// 3D models that burst out of the run towards the player. They move with the camera, in units of the world.
class FlyingModels
{
public:
    void Clear() { pieces.clear(); }
    void Launch(const Def3DModel& definition, Vector2 place); // from the middle of the view
    void Update(float seconds);
    void Draw(const SpineView& view);

private:
    struct Motion;
    struct Piece
    {
        SmartPtr<MeshModelInstance> model;
        const Motion* motion;
        Vector3 place; // z towards the player
        Vector3 velocity;
        float scale;
        float tilt;
        float spin;
        float age = 0;
    };
    static const Motion& GetMotion(const Def3DModel& definition);
    SmartPtr<MeshModel> GetModel(const AsciiString& fileName); // null if it can't be read

    std::map<AsciiString, SmartPtr<MeshModel>> models;
    std::vector<Piece> pieces;
    ModelLights lights = ModelLights::MakeOutdoor();
    ModelRenderer renderer;
    Random random{1}; // separate, so that it doesn't affect the run
};
}
