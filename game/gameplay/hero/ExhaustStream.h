#pragma once

#include "game/gameplay/hero/ExhaustLayer.h"

namespace Tavrel
{
// A ribbon from the jetpack: falling water, or a rainbow that hangs in the air. A new one begins with each thrust.
class ExhaustStream final : public ExhaustLayer
{
public:
    using ExhaustLayer::ExhaustLayer;

private:
    struct Node
    {
        Vector2 place; // x from the layer, y in the world
        Vector2 drawn; // the same position, including the swaying
        Vector2 velocity;
        float travelled = 0;
        float age = 0;
        float v = 0; // texture coordinate
        float u = 0; // added to the frame's, in whole pictures
        float width = 0;
        float alpha = 0;
        float phase = 0;
        bool hasLanded = false;
        Vector2 sway;
        Vector2 swayAmount;
        Vector2 swaySpeed;
        Vector2 swayPhase;
    };
    struct Ribbon
    {
        int id = 0;
        bool isOpen = true;
        float age = 0;
        float lastV = 0;
        float lastHeight = 0;
        std::vector<Node> nodes; // the oldest first
    };
    void Move(const Step& step) override;
    void Build() override;
    void Emit(Ribbon& ribbon);
    void MoveRibbon(Ribbon& ribbon, float seconds);
    void Sway(Node& node, float seconds) const;
    bool MoveNode(Node& node, const Ribbon& ribbon, float seconds); // false once it is gone
    void BuildRibbon(const Ribbon& ribbon);

    std::vector<Ribbon> ribbons;
    int nextId = 1;
    float emissionTime = 0;
    bool wasBurning = false;
    float age = 0;
};
}
