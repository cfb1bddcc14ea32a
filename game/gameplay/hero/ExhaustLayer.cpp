/*
 * Creates, places and draws the layers of a jetpack's exhaust. Each step, Update finds the layer's
 * position, lets the derived kind advance in Move, then stops the effects that Move no longer
 * asked for. Layers are chained through Step::previous, so a layer has to be updated after the one
 * it follows, whose effectPoint it reads. Render gathers the quads anew through Build, which only
 * reads what Move left behind. KeepEffect and AddQuad mirror upright results on their way out.
 */
#include "game/gameplay/hero/ExhaustLayer.h"

#include "engine/core/Path.h"
#include "engine/core/Random.h"
#include "engine/render/IRenderer.h"
#include "engine/render/TextureLibrary.h"
#include "game/defs/DefEffect.h"
#include "game/gameplay/effects/WorldEffects.h"
#include "game/gameplay/hero/ExhaustQuads.h"
#include "game/gameplay/hero/ExhaustSprite.h"
#include "game/gameplay/hero/ExhaustStream.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
std::unique_ptr<ExhaustLayer> ExhaustLayer::Make(GameplayWorld& world, const JetpackFx& settings, bool isUpsideDown)
{
    switch (settings.textureHeight)
    {
    case JetpackFx::TextureHeight::Fixed:
    case JetpackFx::TextureHeight::Tiled: return std::make_unique<ExhaustSprite>(world, settings, isUpsideDown);
    case JetpackFx::TextureHeight::Quads: return std::make_unique<ExhaustQuads>(world, settings, isUpsideDown);
    case JetpackFx::TextureHeight::Stream: return std::make_unique<ExhaustStream>(world, settings, isUpsideDown);
    default: return std::make_unique<ExhaustLayer>(world, settings, isUpsideDown);
    }
}

ExhaustLayer::ExhaustLayer(GameplayWorld& world, const JetpackFx& settings, bool isUpsideDown)
    : world(world), settings(settings), isUpsideDown(isUpsideDown)
{
    const AsciiString& file = settings.fileName;
    if (file.IsEmpty())
        return;
    picture.path = file.Substring(0, PathGetElements(file).extension) + ".tex"; // whatever extension the record has
    picture.texture = GetTextureLibrary().LoadTextureByPath(picture.path);
}

ExhaustLayer::~ExhaustLayer()
{
    for (const Effect& each : effects)
        world.GetEffects().Stop(each.id);
}

void ExhaustLayer::Update(Step step)
{
    // The step is a copy, so turning its nozzle upright here also serves Move and leaves the
    // caller's step alone.
    step.nozzle = Mirror(step.nozzle);
    position = FindAnchor(step) + settings.offset;
    // Has to come before Move, which may replace it. A layer that doesn't passes the previous
    // layer's point on.
    if (step.previous)
        effectPoint = step.previous->effectPoint;
    Move(step);
    UpdateEffects();
}

Vector2 ExhaustLayer::FindAnchor(const Step& step) const
{
    const float ground = GetGround();
    switch (settings.origin)
    {
    // World y grows downwards, so the smaller value is the higher one: a nozzle at 620 over ground
    // at 600 anchors at 600.
    case JetpackFx::Origin::Jetpack: return {step.nozzle.x, std::min(step.nozzle.y, ground)};
    case JetpackFx::Origin::Ground: return {step.nozzle.x, ground};
    case JetpackFx::Origin::PreviousFx:
        return step.previous ? Vector2{step.previous->effectPoint.x, ground} : Vector2();
    }
    return {};
}

Vector2 ExhaustLayer::Mirror(Vector2 point) const
{
    const WorldView& view = world.GetView();
    // The mirroring undoes itself, so it serves both ways. With the floor at 600 and the ceiling
    // at 100, 500 becomes 200 and 200 becomes 500.
    return isUpsideDown ? Vector2{point.x, view.GetFloorHeight() + view.GetCeilingHeight() - point.y} : point;
}

float ExhaustLayer::GetGround() const { return world.GetView().GetFloorHeight() + settings.groundOffset; }

float ExhaustLayer::DrawFrom(const JetpackFx::Spread& range) const
{
    return range.spread == 0 ? range.value
                             : Random::GetGlobal().NextBetween(range.value - range.spread, range.value + range.spread);
}

int ExhaustLayer::GetFrame(Vector2 range, float time, int shift) const
{
    const int first = int(range.x);
    // Both ends of the range are shown: 3 to 6 is four frames, and after five frame times comes 3
    // + 5 % 4 = 4. A reversed range counts as one frame.
    const int count = std::max(int(range.y) - first + 1, 1);
    const int passed = settings.frameDuration > 0 ? int(time / settings.frameDuration) : 0;
    return first + (passed + shift) % count;
}

// Effects

void ExhaustLayer::KeepEffect(int key, const DefEffect* effect, Vector2 place, float scale)
{
    if (!effect)
        return;
    auto known = std::find_if(effects.begin(), effects.end(), [key](const Effect& each) { return each.key == key; });
    // A new entry has id 0, so it goes on to Play below. Inserting can move the vector's storage,
    // hence the new iterator.
    if (known == effects.end())
        known = effects.insert(known, Effect{key, 0, true});
    known->isKept = true;
    place = Mirror(place);
    // An effect that has ended by itself is started again for as long as it is kept. The scale
    // counts only at the start.
    if (known->id && world.GetEffects().IsPlaying(known->id))
        world.GetEffects().Move(known->id, place);
    else
        known->id = world.GetEffects().Play(effect, place, Coordinates::World, scale);
}

void ExhaustLayer::UpdateEffects()
{
    std::erase_if(effects,
                  [this](Effect& each)
                  {
                      // Clears the mark for the next step, in which KeepEffect must set it again.
                      if (std::exchange(each.isKept, false))
                          return false;
                      world.GetEffects().Stop(each.id);
                      return true;
                  });
}

// Drawing

float ExhaustLayer::GetFrameWidth() const
{
    const float width = float(picture.texture ? picture.texture->GetWidth() : 0);
    return width > 0 && settings.frameSize.x > 0 ? settings.frameSize.x / width : 1;
}

void ExhaustLayer::AddQuad(const std::array<Corner, 4>& corners, int frame)
{
    const float frameWidth = GetFrameWidth();
    const auto first = uint16_t(positions.size());
    for (const Corner& corner : corners)
    {
        const Vector2 place = Mirror(corner.position);
        positions.push_back({place.x, -place.y}); // figures have y up
        coordinates.push_back({(float(frame) + corner.u) * frameWidth, corner.v});
        colours.push_back({1, 1, 1, world.isHeroHidden ? 0 : corner.alpha});
    }
    // Two triangles share the diagonal from corner 0 to corner 2, which is why corners must go
    // round the quad.
    for (const int corner : {0, 1, 2, 0, 2, 3})
        indices.push_back(uint16_t(first + corner));
}

void ExhaustLayer::Render(const SpineView& view, float depth)
{
    positions.clear();
    coordinates.clear();
    colours.clear();
    indices.clear();
    Build();
    if (indices.empty() || !picture.texture)
        return;
    const float aspect = view.screenSize.x / view.screenSize.y;
    SpineTransform transform;
    // Maps view.height to the 2 units of clip space. At height 1000 and aspect 2 the scales are
    // 0.001 and 0.002. The camera's y keeps its sign because AddQuad has negated the vertices' y.
    transform.scale = {2 / (view.height * aspect), 2 / view.height};
    transform.translation = {-view.camera.x * transform.scale.x, view.camera.y * transform.scale.y};
    transform.depth = depth;

    AddSpineVerticesPerVertexColour(positions, indices, coordinates, colours, {0, 0, 0, 0}, transform, picture);
}
}
