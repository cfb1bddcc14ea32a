#pragma once

#include "game/defs/DefSkin.h"
#include "game/gameplay/skeleton/SpineInstance.h"
#include "platform/skeleton/Pose.h"

#include <memory>

namespace Tavrel
{
class GameplayWorld;

// One layer of a jetpack's exhaust, as described in its skin's record. This kind draws nothing: it only places the next
// layer or an effect; the others derive from it. The records' sizes are twice as large as in the world.
class ExhaustLayer : public SpineDrawable
{
public:
    struct Step
    {
        float seconds = 0;
        Vector2 nozzle;
        bool isBurning = false;
        const ExhaustLayer* previous = nullptr; // null for the first one
    };

    static std::unique_ptr<ExhaustLayer> Make(GameplayWorld& world, const JetpackFx& settings, bool isUpsideDown);
    ExhaustLayer(GameplayWorld& world, const JetpackFx& settings, bool isUpsideDown);
    virtual ~ExhaustLayer();
    ExhaustLayer(const ExhaustLayer&) = delete;
    ExhaustLayer& operator=(const ExhaustLayer&) = delete;

    void Update(Step step);
    void Render(const SpineView& view, float depth) final;

protected:
    static constexpr float UnitsPerSize = 0.5f;

    virtual void Move(const Step&) {}
    virtual void Build() {} // by calling the functions below

    // A picture with several frames side by side; u and v are fractions of one frame. Corners go round the quad.
    struct Corner
    {
        Vector2 position;
        float u = 0;
        float v = 0;
        float alpha = 1;
    };
    void AddQuad(const std::array<Corner, 4>& corners, int frame);
    float GetFrameWidth() const; // as a share of the picture
    int GetFrame(Vector2 range, float time, int shift = 0) const;

    // Starts the effect, or moves it if it is playing. The effect ends with the first step in which this isn't called.
    void KeepEffect(int key, const DefEffect* effect, Vector2 position, float scale);

    // While gravity is turned over, layers work as if the hero were upright, and their results are mirrored.
    Vector2 Mirror(Vector2 point) const;

    float GetGround() const;
    float DrawFrom(const JetpackFx::Spread& range) const;

    GameplayWorld& world;
    const JetpackFx& settings; // the skin's, which outlives the run
    const bool isUpsideDown;
    Vector2 position;    // position of the layer
    Vector2 effectPoint; // default position for the next layer

private:
    struct Effect
    {
        int key;
        int id; // see WorldEffects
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
