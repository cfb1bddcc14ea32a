#pragma once

#include "game/screens/menu/laboratory/LaboratoryFigure.h"
#include "game/screens/menu/laboratory/LaboratoryWays.h"

namespace Tavrel
{
// The laboratory behind the main menu, as the game's properties describe it: rooms, things that travel on a conveyor
// belt, somebody who wanders about, and the camera's way.
class LaboratoryScene
{
public:
    LaboratoryScene();

    bool IsEmpty() const { return rooms.empty(); }
    void Update(float seconds);
    bool Press(Vector2 point, float aspect); // from -1 to 1, y up; false when there is nothing that minds
    void Draw(float aspect);                 // into the current pass

private:
    SmartPtr<LabModel> GetWays(const Def3DModel* model);
    void AddFigures(std::vector<LaboratoryFigure>& figures, const std::vector<DefRef<Def3DModel>>& models);
    void AddAttachedModels(LabModelInstance& room, const AsciiString& fileName);
    ModelCamera GetCamera(float aspect) const;

    LaboratoryFigure::Cache cache;
    std::vector<LaboratoryFigure> rooms;
    std::vector<LaboratoryFigure> goods;     // on the belt, at equal distances
    std::vector<LaboratoryFigure> wanderers; // all of them are one figure
    LaboratoryPath belt;
    LaboratoryPath cameraPath;
    LaboratoryWanderer wanderer;
    ModelLights lights;
    ModelRenderer renderer;
    float time = 0;
};
}
