#pragma once

#include "engine/core/Vector.h"
#include "game/defs/DefBlocks.h"

#include <memory>
#include <vector>

namespace Tavrel
{
class Def3DModel;
class EffectInstance;
class FlyingModels;
class GameplayWorld;
class ScreenEffect;
struct SpineView;

// Effects and sounds at places in the world, and effects on the whole screen (flash, shaking, freeze). Each is
// identified by a number; 0 is none.
class WorldEffects
{
public:
    struct Zoom
    {
        float factor = 1;
        Vector2 centre; // the point that stays in place, from the middle of the view
    };

    explicit WorldEffects(GameplayWorld& world);
    ~WorldEffects();
    void Clear();
    void Update(float seconds); // once per step

    int Play(const DefEffect* effect, Vector2 position, Coordinates space = Coordinates::World, float scale = 1);
    bool IsPlaying(int effect) const;
    void Move(int effect, Vector2 position);
    void Rotate(int effect, float angle);
    void SetRenderLayer(int effect, int layer); // instead of its own; before its first update
    void Stop(int effect);                      // lets it finish
    void Destroy(int effect);

    void LaunchModel(const Def3DModel& model, Vector2 position);

    void PlayScreenEffect(const DefGFFX* effect, Vector2 place); // what caused it is there
    void HoldWorld() { isWorldHeld = true; }                     // until StopScreenEffects
    void StopScreenEffects();
    bool HoldsWorld() const;     // time stands still
    float GetTimeFactor() const; // slow motion
    Vector2 GetShake() const;    // the camera's offset, in world units

    int PlaySound(const DefSoundCue* cue, Vector2 position, Coordinates space = Coordinates::World);
    bool IsSoundPlaying(int sound) const;
    void MoveSound(int sound, Vector2 position);
    void StopSound(int sound);

    void DrawLayer(int layer, const SpineView& view, float depth) const; // particles only; the world draws the figures
    void DrawModels(const SpineView& view) const;
    void DrawOverlay() const; // flashes, above the world and below the display

    Zoom zoom; // of the camera; screen effects change it

private:
    struct PlacedSound
    {
        int id;
        int cue; // the sound manager's number
        Vector2 position;
        Coordinates space;
    };

    void UpdateSounds();

    GameplayWorld& world;
    std::vector<std::unique_ptr<EffectInstance>> effects;
    std::vector<std::unique_ptr<ScreenEffect>> screenEffects;
    bool isWorldHeld = false;
    std::vector<PlacedSound> sounds;
    std::unique_ptr<FlyingModels> models; // null until the first one
};
}
