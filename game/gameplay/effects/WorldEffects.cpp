/*
 * Owns all that a run shows and plays besides its entities: effects at a place, screen effects,
 * flying models and placed sounds. Callers hold plain ids, where 0 means none, and an id whose
 * effect or sound is gone is simply ignored. Update runs once per step, with the screen effects
 * first, because they decide whether the others stand still. Positions come in as world positions
 * and are stored in the space of the effect or sound.
 */
#include "game/gameplay/effects/WorldEffects.h"

#include "game/defs/DefEffect.h"
#include "game/defs/DefSoundCue.h"
#include "game/gameplay/effects/EffectInstance.h"
#include "game/gameplay/effects/FlyingModels.h"
#include "game/gameplay/effects/ScreenEffect.h"
#include "game/gameplay/particles/ParticleBatch.h"
#include "game/gameplay/skeleton/SpineBatch.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/world/GameplayWorld.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Null if the id is gone. The entries are held by pointer, so the result survives growth of the
// list, but not the removal of its entry.
template <typename T>
T* FindById(const std::vector<std::unique_ptr<T>>& list, int id)
{
    const auto found = std::find_if(list.begin(), list.end(), [id](const auto& each) { return each->GetId() == id; });
    return found == list.end() ? nullptr : found->get();
}
}

WorldEffects::WorldEffects(GameplayWorld& world) : world(world) {}
WorldEffects::~WorldEffects() = default;

void WorldEffects::Clear()
{
    // Goes before the sounds, since the destructors of looping effects still look theirs up in
    // that list.
    effects.clear();
    StopScreenEffects();
    zoom = {};
    if (models)
        models->Clear();
    // Empties the list before the first sound is stopped.
    for (const PlacedSound& sound : std::exchange(sounds, {}))
        GameSoundManager::GetInstance()->StopSound(sound.cue);
}

// A freeze that starts in this step already holds the effects and models in the same step. Effects
// started by a screen effect get their first update right away, unless the world is held.
void WorldEffects::Update(float seconds)
{
    for (size_t i = 0; i < screenEffects.size(); ++i) // one may start others
        screenEffects[i]->Update(seconds);
    const bool isHeld = HoldsWorld();
    GameSoundManager::GetInstance()->SetGameplayFrozen(isHeld);
    // Goes by index and reads the size each time, because an element can start a nested effect
    // that is appended during the loop.
    for (size_t i = 0; i < effects.size() && !isHeld; ++i)
        effects[i]->Update(seconds);
    if (models && !isHeld)
        models->Update(seconds);
    std::erase_if(screenEffects, [](const auto& effect) { return effect->IsFinished(); });
    std::erase_if(effects, [](const auto& effect) { return effect->IsFinished(); });
    // Goes on during a freeze, so that ended sounds are still dropped.
    UpdateSounds();
}

// Effects at a place

int WorldEffects::Play(const DefEffect* effect, Vector2 position, Coordinates space, float scale)
{
    if (!effect)
        return 0;
    EffectInstance& instance = *effects.emplace_back(std::make_unique<EffectInstance>(world, *effect, space, scale));
    instance.position = space == Coordinates::View ? world.GetView().ToView(position) : position;
    return instance.GetId();
}

bool WorldEffects::IsPlaying(int effect) const { return effect && FindById(effects, effect); }

void WorldEffects::Move(int effect, Vector2 position)
{
    if (EffectInstance* instance = effect ? FindById(effects, effect) : nullptr)
        instance->SetWorldPosition(position);
}

// Takes radians and replaces the previous angle.
void WorldEffects::Rotate(int effect, float angle)
{
    if (EffectInstance* instance = effect ? FindById(effects, effect) : nullptr)
        instance->rotation = angle;
}

void WorldEffects::SetRenderLayer(int effect, int layer)
{
    if (EffectInstance* instance = effect ? FindById(effects, effect) : nullptr)
        instance->SetRenderLayer(layer);
}

// The effect stays in the list, and IsPlaying stays true, until its elements have ended and Update
// removes it.
void WorldEffects::Stop(int effect)
{
    if (EffectInstance* instance = effect ? FindById(effects, effect) : nullptr)
        instance->Stop();
}

// Removes the effect at once, without letting its particles finish.
void WorldEffects::Destroy(int effect)
{
    std::erase_if(effects, [effect](const auto& each) { return each->GetId() == effect; });
}

void WorldEffects::LaunchModel(const Def3DModel& model, Vector2 position)
{
    if (!models)
        models = std::make_unique<FlyingModels>();
    // The models move with the camera, so they need the distance from the middle of the view: x =
    // 500 with the middle at 400 becomes 100.
    models->Launch(model, position - world.GetView().GetMiddle());
}

// Screen effects

void WorldEffects::PlayScreenEffect(const DefGFFX* effect, Vector2 place)
{
    if (effect)
        screenEffects.push_back(std::make_unique<ScreenEffect>(world, *effect, place));
}

// Also releases a hold set by isWorldHeld. A zoom that was reached stays; only Clear resets it.
void WorldEffects::StopScreenEffects()
{
    screenEffects.clear();
    isWorldHeld = false;
}

bool WorldEffects::HoldsWorld() const
{
    return isWorldHeld ||
           std::any_of(screenEffects.begin(), screenEffects.end(), [](const auto& each) { return each->HoldsWorld(); });
}

// The factors of all screen effects multiply, and with none of them the time runs at 1.
float WorldEffects::GetTimeFactor() const
{
    float factor = 1;
    for (const auto& each : screenEffects)
        factor *= each->GetTimeFactor();
    return factor;
}

Vector2 WorldEffects::GetShake() const
{
    Vector2 sum;
    for (const auto& each : screenEffects)
        sum += each->GetShake();
    return sum;
}

// Sounds

int WorldEffects::PlaySound(const DefSoundCue* cue, Vector2 position, Coordinates space)
{
    static int last = 0;
    const int playing = cue ? GameSoundManager::GetInstance()->PlaySoundDef(cue, position) : 0;
    if (!playing)
        return 0;
    sounds.push_back(
        {++last, playing, space == Coordinates::View ? world.GetView().ToView(position) : position, space});
    return last;
}

bool WorldEffects::IsSoundPlaying(int sound) const
{
    return sound &&
           std::any_of(sounds.begin(), sounds.end(), [sound](const PlacedSound& each) { return each.id == sound; });
}

// Only stores the place; UpdateSounds hands it to the cue.
void WorldEffects::MoveSound(int sound, Vector2 position)
{
    for (PlacedSound& each : sounds)
        if (each.id == sound)
            each.position = each.space == Coordinates::View ? world.GetView().ToView(position) : position;
}

// The entry stays until UpdateSounds no longer finds its cue, so IsSoundPlaying may still be true
// right after this.
void WorldEffects::StopSound(int sound)
{
    for (const PlacedSound& each : sounds)
        if (each.id == sound)
            GameSoundManager::GetInstance()->StopSound(each.cue);
}

// Sounds in view space get a new world position each time, so that they follow the camera. Entries
// whose cue is gone are erased in the same pass.
void WorldEffects::UpdateSounds()
{
    GameSoundManager& manager = *GameSoundManager::GetInstance();
    std::erase_if(sounds,
                  [&](const PlacedSound& each)
                  {
                      SoundCueInstance* cue = manager.FindSound(each.cue);
                      if (cue)
                          cue->SetPosition(each.space == Coordinates::View ? world.GetView().ToWorld(each.position)
                                                                           : each.position);
                      return !cue;
                  });
}

// Drawing

void WorldEffects::DrawLayer(int layer, const SpineView& view, float depth) const
{
    const auto isHere = [layer](const auto& effect)
    { return effect->GetRenderLayer() == layer && effect->HasParticles(); };
    // Leaves early, so that a layer without particles doesn't break up the batch of figures.
    if (std::none_of(effects.begin(), effects.end(), isHere))
        return;
    // The figures collected so far must be drawn first, or they would end up above particles that
    // belong on top of them.
    FlushSpineBatch();
    {
        // The block ends the batch's life before the blend mode is set back for the figures.
        ParticleBatch batch(view, depth);
        for (const auto& effect : effects)
            if (isHere(effect))
                effect->Draw(batch);
    }
    SetSpineBlendMode(Skeletal::BlendMode::Normal); // for the figures drawn next
}

void WorldEffects::DrawModels(const SpineView& view) const
{
    if (models)
        models->Draw(view);
}

// The flashes are drawn in the order in which their screen effects were started, so later ones lie
// on top.
void WorldEffects::DrawOverlay() const
{
    for (const auto& effect : screenEffects)
        effect->DrawFlashes();
}
}
