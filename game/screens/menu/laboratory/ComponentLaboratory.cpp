/*
 * Draws the 3D laboratory into a picture, shows it as a round texture and lets components of the
 * interface follow places in the scene. Update() creates the scene when it is first seen, advances
 * it, places the markers and then draws the picture, which Render() puts on the screen. Markers
 * come after the scene's update so that they match the picture of the same frame. Touches go the
 * opposite way, from the component's coordinates into the scene.
 */
#include "game/screens/menu/laboratory/ComponentLaboratory.h"

#include "engine/render/MetalRenderer.h"
#include "engine/render/Texture2DRenderTarget.h"
#include "game/defs/GameProperties.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/CanvasManager.h"
#include "game/screens/menu/laboratory/LaboratoryMarker.h"
#include "game/screens/menu/laboratory/LaboratoryScene.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentLaboratory, ComponentTexture> registration("ComponentLaboratory");

// Popups that fill the screen have their own wall; the menu stays visible behind the others.
bool IsBehindWall()
{
    const ScreenBase* popup = CanvasManager::GetInstance().GetPopup();
    const Component* layout = popup ? ScreenFlow::GetInstance().GetLayout(popup->GetId()) : nullptr;
    // Checks just the direct children of the popup's layout; a wall deeper inside isn't found.
    for (const Component* part = layout ? layout->GetFirstChild() : nullptr; part; part = part->GetNextSibling())
        if (part->GetName() == "wall")
            return true;
    return false;
}
}

ComponentLaboratory::ComponentLaboratory() = default;
// Defined here, where LaboratoryScene is complete, because the unique_ptr in the header has to
// delete it.
ComponentLaboratory::~ComponentLaboratory() = default;

bool ComponentLaboratory::IsWanted() const
{
    const PlayerProfile* profile = GetProfile();
    return GameProperties::Get().has3DSettings && profile && profile->has3DLayers;
}

void ComponentLaboratory::Update(float seconds)
{
    ComponentTexture::Update(seconds);
    Wake();
    const bool isSeen = IsWanted() && IsShown() && !IsBehindWall();
    // Sets the children's visibility at each update, so a value set elsewhere doesn't last.
    // Without this, they would stay in front of a popup's wall or of the layout that replaces the
    // scene.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        child->visible = isSeen;
    if (!isSeen)
        return;
    if (!scene)
        MakeScene();
    if (scene->IsEmpty())
        return;
    scene->Update(seconds);
    ++sceneSteps;
    PlaceMarkers();
    // Time and markers go on when the frame isn't seen; just the drawing is saved.
    if (MetalRenderer::instance().isFrameSeen())
        Draw();
}

void ComponentLaboratory::MakeScene()
{
    scene = std::make_unique<LaboratoryScene>();
    LaboratoryMarker::ConnectComponents();
    // Each follower gets a marker with its own name, which Find() later looks up. Position, angles
    // and scale are copied once here, so later changes to the follower's properties have no effect
    // on its marker.
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (auto* follower = GameCore::Cast<ComponentVisual3d>(child))
        {
            const auto marker = GameCore::MakeEntity<LaboratoryMarker>();
            marker->position = follower->worldEntityPosition.GetValue();
            marker->angles = follower->worldEntityAngles.GetValue();
            marker->scale = follower->worldEntityScale.GetValue();
            follower->FollowEntity(marker.Get());
            markers.emplace_back(follower->GetName(), marker);
        }
}

void ComponentLaboratory::PlaceMarkers()
{
    constexpr float UnitsPerSceneUnit = 100;
    const TaggedMatrix& world = GetWorldTransform();
    const TaggedMatrix upright = TaggedMatrix::Compose(Vector3::Zero, {1, -1, 1}, 0);
    TaggedMatrix toComponent; // undoes the part that the follower puts first
    // A matrix without an inverse, such as one with a scale of 0, leaves the markers without a
    // view.
    const bool isVisible = (world * upright).Invert(toComponent);
    for (const auto& [name, marker] : markers)
    {
        const auto sight = scene->Find(name, marker->position, width / height);
        marker->view.reset();
        if (!sight || !isVisible)
            continue;
        // The sight is in -1 to 1 with y up, the component in its own units with y down. At a
        // width of 400, x = 0.5 gives 300.
        const Vector3 place = {(sight->point.x + 1) * width / 2, (1 - sight->point.y) * height / 2, 0};
        // A sight's unit is the size of one scene unit in half heights of the picture. With a unit
        // of 0.5 and a height of 400, one scene unit covers 100 here, which gives a factor of 1.
        const Vector3 scale = *marker->scale * (sight->unit * height / 2 / UnitsPerSceneUnit);
        marker->view = {toComponent, TaggedMatrix::Compose(place, scale, marker->angles->z), world};
    }
    if (std::exchange(wasResting, scene->IsWandererResting()) == wasResting)
        return;
    for (Component* child = GetFirstChild(); child; child = child->GetNextSibling())
        if (const auto* follower = GameCore::Cast<ComponentVisual3d>(child))
        {
            const bool isInWindow = GetScreenRect().Contains(follower->GetAbsolutePosition().XY());
            child->PlayAnimation(wasResting && isInWindow ? "rest" : "walk");
        }
}

void ComponentLaboratory::Draw()
{
    // The difference between two snapped corners is a whole number of screen pixels, which matches
    // the snapped corners in BuildQuadVertices().
    const Vector2 size = SnapToPixels({width, height}) - SnapToPixels({});
    const auto getPixels = [this](float onScreen) { return std::clamp(int(onScreen * sharpness + 0.5f), 1, 2048); };
    const Vector2i wanted = {getPixels(size.x), getPixels(size.y)};
    const bool isChanging = std::exchange(lastWantedSize, wanted) != wanted; // don't make one for each frame of it
    // During a change of size the old picture is stretched; the new one is made once two draws in
    // a row want the same size. Without a picture, there is no waiting.
    if (!picture || (wanted != pictureSize && !isChanging))
    {
        pictureSize = wanted;
        picture = CreateRenderTarget(wanted.x, wanted.y);
        SetTexture(picture);
    }
    if (!picture->BeginCapture({1, 1, 1}))
        return;
    // Uses the picture's own size, which can differ from the wanted one during a change.
    scene->Draw(float(pictureSize.x) / float(pictureSize.y));
    picture->EndCapture(nullptr);
}

void ComponentLaboratory::OnTouchDown(Vector2 point, bool& handled)
{
    if (scene && IsWanted())
        handled |= scene->Press({point.x / width * 2 - 1, 1 - point.y / height * 2}, width / height);
    ComponentTexture::OnTouchDown(point, handled);
}

void ComponentLaboratory::Render(DrawList& list)
{
    if (IsWanted() && picture)
        ComponentTexture::Render(list);
}

Vector2 ComponentLaboratory::SnapToPixels(Vector2 local) const
{
    const Vector2 onScreen = GetWorldTransform().TransformPoint(local);
    return {std::round(onScreen.x), std::round(onScreen.y)};
}

// Edges are only smooth if each pixel of the screen covers whole pixels of the picture.
void ComponentLaboratory::BuildQuadVertices(std::vector<Vertex>& corners) const
{
    std::vector<Vertex> square;
    ComponentTexture::BuildQuadVertices(square);
    const TaggedMatrix* toLocal = GetInverseWorldTransform();
    if (square.size() != 4 || !toLocal)
        return;
    for (Vertex& corner : square)
    {
        // Snaps on the screen and converts back, since the corners have to be in local
        // coordinates.
        const Vector2 place = toLocal->TransformPoint(SnapToPixels(corner.position.XY()));
        corner.position = {place.x, place.y, corner.position.z};
    }
    constexpr int CornerCount = 48;
    for (int i = 0; i < CornerCount; ++i)
    {
        const float angle = 2 * std::numbers::pi_v<float> * float(i) / CornerCount;
        const float x = 0.5f + 0.5f * std::cos(angle);
        const float y = 0.5f + 0.5f * std::sin(angle);
        // Blends along two opposite edges by x and then between them by y, which carries the other
        // vertex values along. For i = 0, x is 1 and y is 0.5, the middle between corners 1 and 2.
        corners.push_back(square[0].Towards(square[1], x).Towards(square[3].Towards(square[2], x), y));
    }
}
}
