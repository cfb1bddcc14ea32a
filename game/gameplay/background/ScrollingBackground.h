#pragma once

#include "game/gameplay/background/BackgroundChunk.h"
#include "game/gameplay/background/BackgroundPicture.h"

#include <deque>
#include <list>
#include <optional>

namespace Tavrel
{
class DefBossRushBoss;
class DefLab;
class DefWowSkin;

// The scrolling scenery: layers of chunks from the content, strung together. Transition chunks lead from one laboratory
// to the next without a visible cut.
class ScrollingBackground
{
public:
    explicit ScrollingBackground(GameplayWorld& world) : world(world) {}

    void Clear();                     // also unloads the pictures
    void StartLab(const DefLab* lab); // with its intro; null: the game mode's background
    void LoadPicture(const AsciiString& name) { pictures.Get(name); }             // ahead of time
    void OnFileChanged(const AsciiString& path) { pictures.OnFileChanged(path); } // only while content is being edited

    // Requests another background, which comes with the next transition. Returns the number of waves it lasts, or
    // nothing if the present one stays.
    std::optional<int> ChangeTo(const DefLab* lab, bool isBoss, const DefWowSkin* ride);
    std::optional<int> ChangeToBoss(const DefBossRushBoss& boss);
    const DefBackground* GetFront() const; // the newest background in the world

    void OpenHoles();           // opens the intro's walls for the hero
    void Update(float seconds); // once per step
    void DrawLayer(int layer, const SpineView& view, Vector2 ahead, float depth) const; // the view is ahead of the step

private:
    enum class Phase
    {
        Intro,
        Leaving,
        Entering,
        Steady,
        ChangeRequested
    };
    struct Layer
    {
        DefRef<DefBackgroundLayer> definition;
        std::deque<std::unique_ptr<BackgroundChunk>> chunks; // the oldest first
        Vector2 shift;                                       // by parallax, since the layer started
        float age = 0;
        bool hasStarted = false;
    };
    struct Scene // a background that still has chunks
    {
        DefRef<DefBackground> definition;
        std::list<Layer> layers;
        float entrance = 0; // where its floor begins; its other layers are only seen from there on
    };

    const DefBackground* GetDefault(const DefLab* lab) const;
    const DefBackground* GetIntro() const;
    std::optional<int> Request(const DefBackground* next);

    static Vector2 GetShift(const Layer& layer, Vector2 movement);
    void ApplyParallax();
    void Stream(float seconds);
    Scene& FindOrAddScene(const DefBackground& definition);
    DefBackgroundChunk::Type GetNextType() const; // for the present phase
    void ExtendLayer(Layer& layer, DefBackgroundChunk::Type next);
    const DefBackgroundChunk* ChooseChunk(const DefBackgroundLayer& layer, DefBackgroundChunk::Type wanted) const;
    void AddChunk(Layer& layer, const DefBackgroundChunk& definition);
    const BackgroundChunk* GetNewestChunk(int renderLayer) const;
    float GetFloorEnd() const;
    void Advance(); // after each chunk of the floor
    void Recycle();
    void HideFiguresBehindDoors();

    GameplayWorld& world;
    BackgroundPictures pictures;
    std::list<Scene> scenes;
    DefRef<DefLab> lab;
    DefRef<DefBackground> current;
    DefRef<DefBackground> pending;
    Phase phase = Phase::Steady;
    Vector2 previousCamera;
    int lastId = 0;
    int lastCategory = -1;
    mutable std::vector<const BackgroundChunk*> row; // used while drawing; kept for its memory
};
}
