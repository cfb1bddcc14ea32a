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

// The scenery that streams by in layers, strung together from pieces that the content describes. One laboratory changes
// into another by pieces of transition, so that nothing ever jumps.
class ScrollingBackground
{
public:
    explicit ScrollingBackground(GameplayWorld& world) : world(world) {}

    void Clear();                                       // and no picture is kept
    void StartLab(const DefLab* lab);                   // with its intro; without one, the game mode's
    void LoadPictures(const DefBackground& background); // before they are seen

    // Asks for the next background; it comes with the next transition. Gives the number of waves that it is to last, or
    // nothing when the present one stays.
    std::optional<int> ChangeTo(const DefLab* lab, bool isBoss, const DefWowSkin* ride);
    std::optional<int> ChangeToBoss(const DefBossRushBoss& boss);

    void OpenHoles();           // in the intro's walls, so that the hero gets out
    void Update(float seconds); // once a step
    void DrawLayer(int layer, const SpineView& view, float depth) const;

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
        Vector2 shift;                                       // by parallax, since it began
        float age = 0;
        bool hasStarted = false;
    };
    struct Scene // a background of which there are still pieces
    {
        DefRef<DefBackground> definition;
        std::list<Layer> layers;
    };

    const DefBackground* GetDefault(const DefLab* lab) const;
    const DefBackground* GetIntro() const;
    const DefBackground* GetFront() const; // of the piece farthest ahead
    std::optional<int> Request(const DefBackground* next);

    void ApplyParallax();
    void Stream(float seconds);
    Scene& FindOrAddScene(const DefBackground& definition);
    void ExtendLayer(Layer& layer);
    const DefBackgroundChunk* ChooseChunk(const DefBackgroundLayer& layer) const;
    void AddChunk(Layer& layer, const DefBackgroundChunk& definition);
    const BackgroundChunk* GetNewestChunk(int renderLayer) const;
    void Advance(); // after a piece of the floor
    void Recycle();

    GameplayWorld& world;
    BackgroundPictures pictures;
    std::list<Scene> scenes;
    DefRef<DefLab> lab;
    DefRef<DefBackground> current;
    DefRef<DefBackground> pending;
    Phase phase = Phase::Steady;
    mutable std::vector<const BackgroundChunk*> row; // to be drawn; kept from layer to layer for its memory
    Vector2 previousCamera;
    int lastId = 0;
    int lastCategory = -1;
};
}
