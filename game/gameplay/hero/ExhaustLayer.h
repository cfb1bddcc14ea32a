#pragma once

#include "game/defs/DefSkin.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "platform/skeleton/Pose.h"

#include <memory>

namespace Tavrel
{
class GameplayWorld;

// One layer of what a jetpack leaves behind, as the records of its skin describe it. This kind draws nothing: it is a
// place for the next layer, or for an effect. The others derive from it. Sizes in the records are twice those of the
// world.
class ExhaustLayer : public SpineDrawable
{
public:
    struct Step
    {
        float seconds = 0;
        Vector2 nozzle;
        bool isBurning = false;
        const ExhaustLayer* previous = nullptr; // none for the first
    };

    static std::unique_ptr<ExhaustLayer> Make(GameplayWorld& world, const JetpackFx& settings);
    ExhaustLayer(GameplayWorld& world, const JetpackFx& settings);
    virtual ~ExhaustLayer();
    ExhaustLayer(const ExhaustLayer&) = delete;
    ExhaustLayer& operator=(const ExhaustLayer&) = delete;

    void Update(const Step& step);
    void Render(const SpineView& view, float depth) final;

protected:
    static constexpr float UnitsPerSize = 0.5f;

    virtual void Move(const Step&) {}
    virtual void Build() {} // calls the functions below

    // A picture with several frames side by side; u and v are parts of one frame. Corners run around it.
    struct Corner
    {
        Vector2 position;
        float u = 0;
        float v = 0;
        float alpha = 1;
    };
    void AddQuad(const std::array<Corner, 4>& corners, int frame);
    int GetFrame(Vector2 range, float time, int shift = 0) const;

    // The effect plays where it is kept, and ends once a step passes without a word of it.
    void KeepEffect(int key, const DefEffect* effect, Vector2 position, float scale);

    float GetGround() const;
    float DrawFrom(const JetpackFx::Spread& range) const;

    GameplayWorld& world;
    const JetpackFx& settings; // of the skin, which outlives a run
    Vector2 position;          // of the layer
    Vector2 effectPoint;       // to which the next layer may keep

private:
    struct Effect
    {
        int key;
        int id; // in the world
        bool isKept;
    };
    Vector2 FindAnchor(const Step& step) const;
    void UpdateEffects();

    SpineTexture picture;
    std::vector<Effect> effects;

    // Gathered by Build
    std::vector<Skeletal::Point> positions;
    std::vector<Skeletal::Point> coordinates;
    std::vector<Skeletal::Colour> colours;
    std::vector<uint16_t> indices;
};
}
