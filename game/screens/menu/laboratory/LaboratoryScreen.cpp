/*
 * Shows layers of the interface as textured squares that stand in the laboratory scene. The
 * constructor makes one self-illuminated material per configured layer; Draw looks up the layer's
 * current texture, puts it into that material and hands a square to the renderer. Layers,
 * materials and squares share their index, and the squares have one transform in common, so the
 * layers lie over one another on the same screen.
 */
#include "game/screens/menu/laboratory/LaboratoryScreen.h"

#include "engine/ui/core/UserInterfaceManager.h"
#include "game/defs/GameProperties.h"

#include <numbers>

namespace Tavrel
{
namespace
{
// Null if the layer doesn't exist or has no texture at the moment; Draw then leaves it out.
const RenderTargetRegion* FindRegion(const AsciiString& layerName)
{
    const UserInterfaceLayer* layer = UserInterfaceManager::GetInstance().GetLayers().Find(layerName);
    return layer && layer->target.GetTexture() ? &layer->target : nullptr;
}

// One unit wide and high, around its middle
ModelGeometry MakeSquare()
{
    std::vector<ModelVertex> corners;
    // Texture coordinates run down while positions run up: {0, 1} is the corner at (-0.5, -0.5).
    for (const Vector2 corner : {Vector2{0, 1}, {1, 1}, {1, 0}, {0, 0}})
        corners.push_back(
            {.position = {corner.x - 0.5f, 0.5f - corner.y, 0}, .normal = Vector3::UnitZ, .texCoord = corner});
    return {corners, {0, 1, 2, 0, 2, 3}};
}

// Turns about X first, then Y, then Z, as points are rows multiplied from the left.
Matrix44 Turn(Vector3 degrees)
{
    const Vector3 angle = degrees * (std::numbers::pi_v<float> / 180);
    const auto c = [&](int axis) { return std::cos(angle[axis]); };
    const auto s = [&](int axis) { return std::sin(angle[axis]); };
    const Matrix44 aboutX = {{1, 0, 0, 0, 0, c(0), s(0), 0, 0, -s(0), c(0), 0, 0, 0, 0, 1}};
    const Matrix44 aboutY = {{c(1), 0, -s(1), 0, 0, 1, 0, 0, s(1), 0, c(1), 0, 0, 0, 0, 1}};
    return aboutX * aboutY * Matrix44::RotationZ(angle.z);
}
}

LaboratoryScreen::LaboratoryScreen() : layers(GameProperties::Get().laboratory3D.uiLayers)
{
    MeshMaterial material;
    material.selfIllumination = 1;
    for (size_t i = 0; i < layers.size(); ++i)
    {
        // The layer at the back is opaque, the ones in front let it show through.
        material.hasTextureAlpha = i > 0;
        materials.push_back(material);
    }
}

void LaboratoryScreen::Draw(ModelRenderer& renderer)
{
    const GameProperties3D& properties = GameProperties::Get().laboratory3D;
    const RenderTargetRegion* main = FindRegion(properties.uiMainLayer);
    if (!main)
        return;
    // A main layer of 1600 by 900 gives 0.5625, so the square gets its shape before the configured
    // scale is applied.
    const float proportion = float(main->GetHeight()) / float(main->GetWidth()); // other layers are stretched to it
    const Matrix44 world = Matrix44::Scale({1, proportion, 1}) * Matrix44::Scale(properties.screenScale) *
                           Turn(properties.screenRotation) * Matrix44::Translation(properties.screenPosition);
    const std::vector<ModelGeometry>& squares = geometries.Get(layers, [](const AsciiString&) { return MakeSquare(); });
    for (size_t i = 0; i < layers.size(); ++i)
        if (const RenderTargetRegion* region = FindRegion(layers[i]))
        {
            materials[i].textures[MeshMaterial::Diffuse].texture = region->GetTexture();
            const float nearer = 0.001f * float(i); // keeps the layers in order
            renderer.Add({.geometry = &squares[i],
                          .material = &materials[i],
                          .world = world,
                          .centre = properties.screenPosition - renderer.GetCamera().GetDirection() * nearer,
                          .indexCount = 6});
        }
}
}
