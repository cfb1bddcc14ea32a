#include "game/screens/menu/laboratory/LaboratoryScene.h"

#include "game/defs/GameProperties.h"

#include <cmath>

namespace Tavrel
{
LaboratoryScene::LaboratoryScene()
    : belt(GetWays(GameProperties::Get().laboratory3D.conveyorBeltPath.Get())),
      cameraPath(GetWays(GameProperties::Get().laboratory3D.cameraPath.Get())),
      wanderer(GetWays(GameProperties::Get().laboratory3D.robotWandererPath.Get())), lights(ModelLights::MakeOutdoor())
{
    const GameProperties3D& properties = GameProperties::Get().laboratory3D;
    AddFigures(rooms, properties.labModels);
    if (!belt.IsEmpty())
        AddFigures(goods, properties.conveyorBeltModels);
    AddFigures(wanderers, properties.robotWandererModels);
    for (size_t i = 0, count = rooms.size(); i < count; ++i)
        if (LabModelInstance* room = rooms[i].GetScene())
        {
            if (room->GetModel().gradient)
                lights.shades = room->GetModel().gradient;
            AddAttachedModels(*room, room->GetModel().name);
        }

    lights.direction = properties.lightDirection;
    lights.shadeLevel = properties.gradientScale;
    lights.isShineOn = properties.isSpecularEnabled;
    lights.shineColour = properties.specularColour;
    lights.shinePlace = properties.specularLightPosition;

    // The commands of scripts are events that clips wait for, in any of the rooms.
    for (const LaboratoryFigure& room : rooms)
        if (LabModelInstance* scene = room.GetScene())
        {
            if (properties.isSpecularEnabled)
                scene->SetShine(properties.specularGlossiness);
            scene->onCommand = [scene](const AsciiString& command) { scene->SendEvent(command); };
            scene->Start();
        }
}

SmartPtr<LabModel> LaboratoryScene::GetWays(const Def3DModel* model)
{
    return model && LaboratoryFigure::IsFromModellingProgram(model->filename)
               ? StaticCast<LabModel>(cache.Get(model->filename))
               : nullptr;
}

void LaboratoryScene::AddFigures(std::vector<LaboratoryFigure>& figures, const std::vector<DefRef<Def3DModel>>& models)
{
    for (const DefRef<Def3DModel>& model : models)
        if (model)
            figures.emplace_back(cache, model->filename, model->scale, model->alpha);
}

// Files beside the room's own, which stand at its nodes
void LaboratoryScene::AddAttachedModels(LabModelInstance& room, const AsciiString& fileName)
{
    const AsciiString folder = fileName.Substring(0, size_t(fileName.LastIndexOf('/') + 1));
    for (const int node : room.GetModel().scriptedNodes)
        if (const LabNodeScript& script = room.GetModel().nodeScripts[size_t(node)]; !script.loadModel.IsEmpty())
            rooms.emplace_back(cache, folder + script.loadModel, script.loadModelScale, 1.0f)
                .Place(room.GetNodeMatrix(node));
}

void LaboratoryScene::Update(float seconds)
{
    time += seconds;
    for (LaboratoryFigure& room : rooms)
        room.Update(seconds);
    for (size_t i = 0; i < goods.size(); ++i)
    {
        goods[i].Place(belt.GetPlace(time + belt.GetDuration() * float(i) / float(goods.size())));
        goods[i].Update(seconds);
    }
    wanderer.Update(seconds);
    for (LaboratoryFigure& figure : wanderers)
    {
        figure.isMoving = wanderer.IsWalking();
        figure.Place(wanderer.GetPlace());
        figure.Update(seconds);
    }
}

// It looks straight ahead, through a window that stays where it is while the camera moves.
ModelCamera LaboratoryScene::GetCamera(float aspect) const
{
    const GameProperties3D& properties = GameProperties::Get().laboratory3D;
    ModelCamera camera{.place = Matrix44::Translation({0, 0, 4}), .aspect = aspect};
    if (cameraPath.IsEmpty())
        return camera;
    camera.place = cameraPath.GetPlace(time);
    if (!cameraPath.GetModel()->cameras.empty())
    {
        const LabCamera& lens = cameraPath.GetModel()->cameras.front();
        camera.fieldOfView = lens.fieldOfView;
        camera.nearest = lens.nearest;
        camera.farthest = lens.farthest;
    }
    const Vector3 fromWindow = camera.GetEye() - properties.screenPosition;
    const float scale = 1 / (std::tan(camera.fieldOfView / 2) * fromWindow.z);
    if (fromWindow.z > camera.nearest)
        camera.shift = {fromWindow.x * scale / aspect, fromWindow.y * scale};
    return camera;
}

bool LaboratoryScene::Press(Vector2 point, float aspect)
{
    const ModelCamera camera = GetCamera(aspect);
    const Matrix44 toPicture = camera.GetView() * camera.GetProjection();
    for (const LaboratoryFigure& room : rooms)
        if (LabModelInstance* scene = room.GetScene())
            for (const int node : scene->GetModel().scriptedNodes)
            {
                const LabNodeScript& script = scene->GetModel().nodeScripts[size_t(node)];
                const Matrix44 place = scene->GetNodeMatrix(node) * scene->world;
                const Vector4 middle = toPicture.Transform({place.m[12], place.m[13], place.m[14], 1});
                if (script.onPress.empty() || middle.w < camera.nearest)
                    continue;
                const Vector2 distance = {(point.x - middle.x / middle.w) * aspect, point.y - middle.y / middle.w};
                if (distance.Length() > script.radius / (std::tan(camera.fieldOfView / 2) * middle.w))
                    continue;
                scene->Press(node);
                return true;
            }
    return false;
}

void LaboratoryScene::Draw(float aspect)
{
    renderer.Begin(GetCamera(aspect), lights, time);
    for (const std::vector<LaboratoryFigure>* figures : {&rooms, &goods, &wanderers})
        for (const LaboratoryFigure& figure : *figures)
            figure.Draw(renderer);
    renderer.End();
}
}
