#pragma once

#include "game/gameplay/hero/ExhaustLayer.h"

namespace Tavrel
{
// Puffs, bubbles or drops that leave the jetpack one by one. They keep their x on the screen, below the hero.
class ExhaustQuads final : public ExhaustLayer
{
public:
    using ExhaustLayer::ExhaustLayer;

private:
    struct Quad
    {
        Vector2 place; // x from the layer, y in the world
        Vector2 velocity;
        float age = 0;
        float life = 0;
        float fadeIn = 0;
        float fadeOut = 0;
        float alpha = 1;
        float rotation = 0; // radians
        float rotationSpeed = 0;
        float size = 0;
        float growth = 0;
        bool hasLanded = false;
    };
    void Move(const Step& step) override;
    void Build() override;
    Quad MakeQuad() const;
    void MoveQuad(Quad& quad, float seconds);
    static float GetFade(const Quad& quad);

    std::vector<Quad> quads; // the oldest first
    float untilNext = 0;
};
}
