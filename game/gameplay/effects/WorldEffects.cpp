#include "game/gameplay/effects/WorldEffects.h"

#include "game/gameplay/effects/EffectInstance.h"
#include "game/gameplay/effects/ScreenEffect.h"
#include "game/gameplay/world/GameplayWorld.h"

namespace Tavrel
{
WorldEffects::WorldEffects(GameplayWorld& world) : world(world) {}
WorldEffects::~WorldEffects() = default;

void WorldEffects::Clear()
{
    effects.clear();
    screenEffects.clear();
    sounds.clear();
}

void WorldEffects::Update(float) {}
int WorldEffects::Play(const DefEffect*, Vector2, Coordinates, float) { return 0; }
bool WorldEffects::IsPlaying(int) const { return false; }
void WorldEffects::Move(int, Vector2) {}
void WorldEffects::Rotate(int, float) {}
void WorldEffects::Stop(int) {}
void WorldEffects::Destroy(int) {}
int WorldEffects::PlayScreenEffect(const DefGFFX*, const GameEntity*, Vector2) { return 0; }
void WorldEffects::StopScreenEffect(int) {}
bool WorldEffects::HoldsWorld() const { return false; }
float WorldEffects::GetTimeFactor() const { return 1; }
Vector2 WorldEffects::GetShake() const { return {}; }
int WorldEffects::PlaySound(const DefSoundCue*, Vector2, Coordinates) { return 0; }
bool WorldEffects::IsSoundPlaying(int) const { return false; }
void WorldEffects::MoveSound(int, Vector2) {}
void WorldEffects::StopSound(int) {}
void WorldEffects::DrawLayer(int, const SpineView&, float) {}
void WorldEffects::DrawOverlay() {}
}
