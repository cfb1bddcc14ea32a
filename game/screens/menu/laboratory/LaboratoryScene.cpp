/*
 * Holds the laboratory's figures, paths, lights and camera, advances them and answers where things
 * appear in the picture. The constructor loads the figures and starts the rooms' scripts; Update()
 * then moves everything from one shared time, and Draw() renders the result. Find() and Press()
 * project with the same GetCamera() as Draw(), so markers and touches agree with the picture as
 * long as the caller passes the same aspect.
 */
#include "game/screens/menu/laboratory/LaboratoryScene.h"

#include "engine/core/Format.h"
#include "game/defs/GameProperties.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/WowMoments.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
std::optional<LaboratoryScene::Sight> Look(const ModelCamera& camera, Vector3 place)
{
    const Vector4 seen = (camera.GetView() * camera.GetProjection()).Transform({place.x, place.y, place.z, 1});
    // w is the distance in front of the camera. Anything closer than the near plane has no sight,
    // which also avoids dividing by 0 and mirrored points from behind. Points beside the picture
    // still get one.
    if (seen.w < camera.nearest)
        return std::nullopt;
    // The second value is the size of one scene unit at this distance, in half heights of the
    // picture. With a tangent of 0.5 and a distance of 4, it is 1 / (0.5 * 4) = 0.5.
    return LaboratoryScene::Sight{{seen.x / seen.w, seen.y / seen.w}, 1 / (std::tan(camera.fieldOfView / 2) * seen.w)};
}

// Vectors are multiplied from the left here, so the translation is in elements 12 to 14.
Vector3 GetPosition(const Matrix44& matrix) { return {matrix.m[12], matrix.m[13], matrix.m[14]}; }
}

// GetWays() already uses the cache in the initializer list, so the cache has to be declared before
// the three paths.
LaboratoryScene::LaboratoryScene()
    : belt(GetWays(GameProperties::Get().laboratory3D.conveyorBeltPath.Get())),
      cameraPath(GetWays(GameProperties::Get().laboratory3D.cameraPath.Get())),
      wanderer(GetWays(GameProperties::Get().laboratory3D.robotWandererPath.Get())), lights(ModelLights::MakeOutdoor())
{
    const GameProperties3D& properties = GameProperties::Get().laboratory3D;
    AddFigures(rooms, properties.labModels);
    // Goods are placed on the belt at each update, so without a belt there are none.
    if (!belt.IsEmpty())
        AddFigures(goods, properties.conveyorBeltModels);
    AddFigures(wanderers, properties.robotWandererModels);
    // The count is taken before the loop because AddAttachedModels() appends to the same vector,
    // and attached models aren't searched for further ones. The room pointer survives a
    // reallocation, as the figure holds the instance by a smart pointer.
    for (size_t i = 0, count = rooms.size(); i < count; ++i)
        if (LabModelInstance* room = rooms[i].GetScene())
        {
            // If several rooms have a gradient, the last one is used for the whole scene.
            if (const SmartPtr<Texture2D>& gradient = room->GetModel().gradient.texture)
                lights.shades = gradient;
            AddAttachedModels(*room, room->GetModel().name);
        }

    lights.direction = properties.lightDirection;
    lights.shadeLevel = properties.gradientScale;
    lights.isShineOn = properties.isSpecularEnabled;
    lights.shineColour = properties.specularColour;
    lights.shinePlace = properties.specularLightPosition;

    // Scripts' commands are events for the clips of the same room.
    for (const LaboratoryFigure& room : rooms)
        if (LabModelInstance* scene = room.GetScene())
        {
            if (properties.isSpecularEnabled)
                scene->SetShine(properties.specularGlossiness);
            // Set before Start(), so that commands from the start of the scripts arrive too. The
            // lambda keeps a plain pointer, because a smart pointer stored in the scene itself
            // would keep it alive forever.
            scene->onCommand = [scene](const AsciiString& command) { scene->SendEvent(command); };
            scene->Start();
        }
}

SmartPtr<LabModel> LaboratoryScene::GetWays(const Def3DModel* model)
{
    // The cast needs a LabModel, which only files from a modelling program give; others count as
    // no path.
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

// Other files in the room's folder, to be placed at its nodes
void LaboratoryScene::AddAttachedModels(LabModelInstance& room, const AsciiString& fileName)
{
    // Keeps the slash: for "labs/room" it is at index 4, so the first 5 characters, "labs/",
    // remain.
    const AsciiString folder = fileName.Substring(0, size_t(fileName.LastIndexOf('/') + 1));
    for (const int node : room.GetModel().scriptedNodes)
        if (const LabNodeScript& script = room.GetModel().nodeScripts[size_t(node)]; !script.loadModel.IsEmpty())
            rooms.emplace_back(cache, folder + script.loadModel, script.loadModelScale, 1.0f)
                .Place(room.GetNodeMatrix(node));
}

const Matrix44* LaboratoryScene::FindNode(const AsciiString& name) const
{
    for (const LaboratoryFigure& room : rooms)
        if (const LabModelInstance* scene = room.GetScene())
            if (const int node = scene->GetModel().FindNode(name); node >= 0)
                return &scene->GetNodeMatrix(node);
    return nullptr;
}

// Places its models at the nodes "display_1", "display_2" and "display_3".
void LaboratoryScene::ShowFavouriteRide()
{
    const PlayerProfile* profile = GetProfile();
    const DefWowMoment* favourite = nullptr;
    int maxUses = 0;
    // Needs more uses than the best so far, so the first of equals wins and an unused ride never
    // does. Uses of 3, 5 and 5 choose the second. Without a profile there is no favourite.
    for (const DefWowMoment& other : GetDefs<DefWowMoment>())
        if (const int uses = profile ? profile->wowMoments.GetUses(&other) : 0; uses > maxUses)
        {
            favourite = &other;
            maxUses = uses;
        }
    // Runs at each update, but models are only loaded when the favourite changes.
    if (std::exchange(ride, favourite) == favourite)
        return;
    displays.clear();
    for (size_t i = 0; ride && i < ride->displays.size(); ++i)
        if (const Def3DModel* model = ride->displays[i].Get())
            if (const Matrix44* place = FindNode(Format("display_{0}", i + 1)))
                displays.emplace_back(cache, model->filename, model->scale, model->alpha).Place(*place);
}

void LaboratoryScene::Update(float seconds)
{
    time += seconds;
    ShowFavouriteRide();
    for (LaboratoryFigure& figure : displays)
        figure.Update(seconds);
    for (LaboratoryFigure& room : rooms)
        room.Update(seconds);
    for (size_t i = 0; i < goods.size(); ++i)
    {
        // Spreads the goods evenly over one round: with a duration of 12 and 4 goods, they are 0,
        // 3, 6 and 9 ahead of the time.
        goods[i].Place(belt.GetPlace(time + belt.GetDuration() * float(i) / float(goods.size())));
        goods[i].Update(seconds);
    }
    // Goes before the figures, which take their clip and place from it in the same update.
    wanderer.Update(seconds);
    for (LaboratoryFigure& figure : wanderers)
    {
        figure.SetMoving(wanderer.IsWalking());
        figure.Place(wanderer.GetPlace());
        figure.Update(seconds);
    }
}

// Looks straight ahead through a window around (0, 0, 0), which stays in place while the camera moves.
ModelCamera LaboratoryScene::GetCamera(float aspect) const
{
    ModelCamera camera{.place = Matrix44::Translation({0, 0, 4}), .aspect = aspect};
    if (cameraPath.IsEmpty())
        return camera;
    camera.place = cameraPath.GetPlace(time);
    // The first camera in the path's file supplies the lens; without one, the defaults stay.
    if (!cameraPath.GetModel()->cameras.empty())
    {
        const LabCamera& lens = cameraPath.GetModel()->cameras.front();
        camera.fieldOfView = lens.fieldOfView;
        camera.nearest = lens.nearest;
        camera.farthest = lens.farthest;
    }
    const Vector3 eye = camera.GetEye();
    // Turns a distance in the plane z = 0 into half heights of the picture. With a tangent of 0.5
    // and the eye at z = 4, the factor is 0.5, so an eye at x = 1 with an aspect of 2 gives a
    // shift of 0.25.
    const float scale = 1 / (std::tan(camera.fieldOfView / 2) * eye.z);
    // An eye too close to the window's plane, or behind it, would give a huge or reversed shift,
    // so it gets none.
    if (eye.z > camera.nearest)
        camera.shift = {eye.x * scale / aspect, eye.y * scale};
    return camera;
}

std::optional<LaboratoryScene::Sight> LaboratoryScene::Find(const AsciiString& name, Vector3 distance,
                                                            float aspect) const
{
    const auto& models = GameProperties::Get().laboratory3D.robotWandererModels;
    // The ids of the wanderer's models take precedence over nodes of the same name.
    const bool isWanderer =
        std::any_of(models.begin(), models.end(), [&](const auto& model) { return model && model->GetId() == name; });
    const Matrix44* node = isWanderer ? nullptr : FindNode(name);
    if (!isWanderer && !node)
        return std::nullopt;
    // The distance is added along the scene's axes and doesn't turn with the node or the wanderer.
    return Look(GetCamera(aspect), GetPosition(isWanderer ? wanderer.GetPlace() : *node) + distance);
}

bool LaboratoryScene::Press(Vector2 point, float aspect)
{
    const ModelCamera camera = GetCamera(aspect);
    const auto isTouched = [&](Vector3 place, float radius)
    {
        const std::optional<Sight> sight = Look(camera, place);
        // The difference in x is in half widths, so the aspect turns it into half heights like y
        // and the radius. With a unit of 0.5, a radius of 0.7 reaches 0.35 half heights.
        return sight &&
               Vector2{(point.x - sight->point.x) * aspect, point.y - sight->point.y}.Length() <= radius * sight->unit;
    };

    constexpr Vector3 ToMiddle = {0, 0.8f, 0}; // from the wanderer's position to his middle
    // Tested before the nodes, so a touch on both goes to the wanderer.
    if (!wanderers.empty() && isTouched(GetPosition(wanderer.GetPlace()) + ToMiddle, 0.7f))
    {
        constexpr float GreetingTime = 3;
        wanderer.Rest(GreetingTime);
        return true;
    }
    for (const LaboratoryFigure& room : rooms)
        if (LabModelInstance* scene = room.GetScene())
            for (const int node : scene->GetModel().scriptedNodes)
            {
                const LabNodeScript& script = scene->GetModel().nodeScripts[size_t(node)];
                // The first node in the order of the rooms that fits takes the touch, even if
                // another is closer to the camera. Nodes that do nothing when pressed don't block
                // the ones behind them.
                if (script.onPress.empty() ||
                    !isTouched(GetPosition(scene->GetNodeMatrix(node) * scene->world), script.radius))
                    continue;
                scene->Press(node);
                return true;
            }
    return false;
}

void LaboratoryScene::Draw(float aspect)
{
    renderer.Begin(GetCamera(aspect), lights, time);
    screen.Draw(renderer);
    // A list of pointers, since a list of the vectors themselves would copy the figures for each
    // frame.
    for (const std::vector<LaboratoryFigure>* figures : {&rooms, &displays, &goods, &wanderers})
        for (const LaboratoryFigure& figure : *figures)
            figure.Draw(renderer);
    renderer.End();
}
}
