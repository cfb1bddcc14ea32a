#pragma once

#include "game/defs/DefWowMoment.h"
#include "game/screens/menu/laboratory/LaboratoryFigure.h"
#include "game/screens/menu/laboratory/LaboratoryScreen.h"
#include "game/screens/menu/laboratory/LaboratoryWays.h"

#include <optional>

namespace Tavrel
{
// The laboratory behind the main menu, as described in the game's properties: rooms, goods on a conveyor belt, a
// wandering robot, a screen and the camera's path. The player's favourite ride is on display.
class LaboratoryScene
{
public:
    LaboratoryScene();

    // Where something appears in the picture
    struct Sight
    {
        Vector2 point;  // from -1 to 1, y up
        float unit = 0; // how long a unit of the scene looks there, in halves of the picture's height
    };

    bool IsEmpty() const { return rooms.empty(); }
    bool IsWandererResting() const { return !wanderer.IsWalking(); }
    // Looks for a place at a distance from a node, or from the wandering model, with this name. Nothing if it isn't
    // visible.
    std::optional<Sight> Find(const AsciiString& name, Vector3 distance, float aspect) const;

    void Update(float seconds);
    bool Press(Vector2 point, float aspect); // from -1 to 1, y up; false if nothing reacts
    void Draw(float aspect);                 // into the current pass

private:
    SmartPtr<LabModel> GetWays(const Def3DModel* model);
    void AddFigures(std::vector<LaboratoryFigure>& figures, const std::vector<DefRef<Def3DModel>>& models);
    void AddAttachedModels(LabModelInstance& room, const AsciiString& fileName);
    void ShowFavouriteRide();
    const Matrix44* FindNode(const AsciiString& name) const; // its transform in whichever room has it
    ModelCamera GetCamera(float aspect) const;

    LaboratoryFigure::Cache cache;
    std::vector<LaboratoryFigure> rooms;
    std::vector<LaboratoryFigure> goods;     // on the belt, evenly spaced
    std::vector<LaboratoryFigure> wanderers; // all parts of one figure
    std::vector<LaboratoryFigure> displays;  // the ride's models on display
    const DefWowMoment* ride = nullptr;
    LaboratoryScreen screen;
    LaboratoryPath belt;
    LaboratoryPath cameraPath;
    LaboratoryWanderer wanderer;
    ModelLights lights;
    ModelRenderer renderer;
    float time = 0;
};
}
