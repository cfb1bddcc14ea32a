/*
 * Throws small 3D models from a place in the view and lets them fly, spin and shrink away. Launch
 * picks a Motion by the definition's type and makes its pieces from a cached model, Update moves
 * them and drops the old ones, and Draw renders the rest with a camera of its own. Places are
 * relative to the middle of the view, with y upwards, unlike in the 2D world.
 */
#include "game/gameplay/effects/FlyingModels.h"

#include "engine/render/TextureLibrary.h"
#include "game/defs/Def3DModel.h"
#include "game/gameplay/skeleton/SpineBatch.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
// How the pieces of a burst fly. Speeds are per second.
struct FlyingModels::Motion
{
    int count;
    float rise;
    float spread; // to all sides
    float approach;
    float gravity;
    float drag; // share of the speed that a second takes away
    float spin; // radians per second
    float duration;
};

// The motions are static, so the pieces can keep a pointer to theirs. A coin rises at 300 against
// a gravity of 420 and so turns back after about 0.7 seconds, half of its life.
const FlyingModels::Motion& FlyingModels::GetMotion(const Def3DModel& definition)
{
    static constexpr Motion Coin = {1, 300, 0, 120, 420, 0, 9, 1.4f};
    static constexpr Motion Confetti = {12, 260, 160, 140, 90, 1.2f, 7, 2.5f};
    static constexpr Motion Scrap = {5, 260, 170, 200, 560, 0, 5, 1.8f};
    switch (definition.spawnType)
    {
    case Def3DModel::SpawnType::Confetti: return Confetti;
    case Def3DModel::SpawnType::Scrap: return Scrap;
    default: return Coin;
    }
}

SmartPtr<MeshModel> FlyingModels::GetModel(const AsciiString& fileName)
{
    // A failed read leaves a null entry behind, so the same file isn't tried again at each launch.
    const auto [found, isNew] = models.try_emplace(fileName);
    SmartPtr<MeshModel>& model = found->second;
    if (isNew && (model = MeshModel::Read(fileName)))
    {
        model->BakeNodeTransforms();
        for (const AsciiString& name : model->GetTextureNames())
            model->SetTexture(name, GetTextureLibrary().LoadTextureByPath(name));
    }
    return model;
}

void FlyingModels::Launch(const Def3DModel& definition, Vector2 place)
{
    const SmartPtr<MeshModel> model = GetModel(definition.filename);
    if (!model)
        return;
    const Motion& motion = GetMotion(definition);
    const auto vary = [this](float most) { return random.NextBetween(-most, most); };
    for (int i = 0; i < motion.count; ++i)
    {
        // Half the distance to the middle per second: a piece launched at x = 200 drifts left at
        // 100, give or take the spread.
        const float towardsMiddle = -place.x * 0.5f;
        Piece piece{MakeSmart<MeshModelInstance>(model),
                    &motion,
                    {place.x, -place.y, 0},
                    {towardsMiddle + vary(motion.spread), motion.rise + vary(motion.spread),
                     motion.approach * random.NextBetween(0.4f, 1.0f)},
                    definition.scale,
                    vary(0.6f),
                    motion.spin * random.NextBetween(0.6f, 1.4f)};
        for (MeshMaterial& material : piece.model->materials)
            material.opacity *= definition.alpha;
        pieces.push_back(std::move(piece));
    }
}

void FlyingModels::Update(float seconds)
{
    for (Piece& piece : pieces)
    {
        piece.age += seconds;
        // With a drag of 1.2 and a step of 0.1 seconds, 0.88 of the speed remains. The limit of 0
        // keeps a long step from reversing the flight.
        piece.velocity = piece.velocity * std::max(1 - piece.motion->drag * seconds, 0.0f);
        piece.velocity.y -= piece.motion->gravity * seconds;
        piece.place += piece.velocity * seconds;
    }
    std::erase_if(pieces, [](const Piece& piece) { return piece.age >= piece.motion->duration; });
}

void FlyingModels::Draw(const SpineView& view)
{
    constexpr float Distance = 600; // of the camera
    constexpr float TimeToVanish = 0.3f;
    if (pieces.empty())
        return;
    ModelCamera camera;
    camera.place = Matrix44::Translation({0, 0, Distance});
    // Chosen so that at z = 0 the view's height exactly fills the screen and one unit of the model
    // space is one unit of the world. Pieces that come closer look larger.
    camera.fieldOfView = 2 * std::atan(view.height * 0.5f / Distance);
    camera.aspect = view.screenSize.x / view.screenSize.y;
    camera.nearest = 20;
    camera.farthest = 2 * Distance;
    renderer.Begin(camera, lights, 0);
    for (const Piece& piece : pieces)
    {
        const float angle = piece.spin * piece.age;
        const float c = std::cos(angle), s = std::sin(angle);
        const Matrix44 turn = {{c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1}};
        // Full size until the last 0.3 seconds, then down to nothing: with 0.15 seconds left, half
        // the size.
        const float size = piece.scale * std::min((piece.motion->duration - piece.age) / TimeToVanish, 1.0f);
        // Applied from left to right: the piece is scaled and turned around its own middle before
        // it moves to its place.
        piece.model->world = Matrix44::Scale(Vector3::One * size) * turn *
                             Matrix44::RotationZ(piece.tilt + angle * 0.3f) * Matrix44::Translation(piece.place);
        piece.model->Draw(renderer);
    }
    renderer.End();
}
}
