#pragma once

#include "game/defs/DefWowMoment.h"
#include "game/screens/menu/laboratory/LaboratoryFigure.h"
#include "game/screens/menu/laboratory/LaboratoryScreen.h"
#include "game/screens/menu/laboratory/LaboratoryWays.h"

#include <optional>

namespace Tavrel
{
// The laboratory behind the main menu, as the game's properties describe it: rooms, things that travel on a conveyor
// belt, somebody who wanders about, a screen, and the camera's way. The player's favourite ride is on display.
class LaboratoryScene
{
public:
    LaboratoryScene();

    // Where something is seen in the picture
    struct Sight
    {
        Vector2 point;  // from -1 to 1, y up
        float unit = 0; // what is a unit high there reaches over so much of half the picture's height
    };

    bool IsEmpty() const { return rooms.empty(); }
    bool IsWandererResting() const { return !wanderer.IsWalking(); }
    // At a distance from a node of the rooms, or from the model that wanders; nothing when it isn't seen
    std::optional<Sight> Find(const AsciiString& name, Vector3 distance, float aspect) const;

    void Update(float seconds);
    bool Press(Vector2 point, float aspect); // from -1 to 1, y up; false when there is nothing that minds
    void Draw(float aspect);                 // into the current pass

private:
    SmartPtr<LabModel> GetWays(const Def3DModel* model);
    void AddFigures(std::vector<LaboratoryFigure>& figures, const std::vector<DefRef<Def3DModel>>& models);
    void AddAttachedModels(LabModelInstance& room, const AsciiString& fileName);
    void ShowFavouriteRide();
    const Matrix44* FindNode(const AsciiString& name) const; // of any room; where it stands there
    ModelCamera GetCamera(float aspect) const;

    LaboratoryFigure::Cache cache;
    std::vector<LaboratoryFigure> rooms;
    std::vector<LaboratoryFigure> goods;     // on the belt, at equal distances
    std::vector<LaboratoryFigure> wanderers; // all of them are one figure
    std::vector<LaboratoryFigure> displays;  // of the ride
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
