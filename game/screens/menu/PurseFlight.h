#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Vector.h"

namespace Tavrel
{
class ComponentVisual;

// Coins, tokens and the like that fly to their purse on the bar, which counts up as they arrive. If the screen doesn't
// show this purse, they rise and fade, unless a popup has just shown them.
class PurseFlight
{
public:
    PurseFlight(const char* purse, const char* door, int firstPiece);

    void Start(int from, int to, Vector2 place); // on the screen, where they come from
    void Update(float seconds);
    void End() { Update(Longest); } // at once, when the bar closes
    bool IsUnderWay() const { return isUnderWay; }
    int GetShownValue() const; // what the purse has counted so far

private:
    static constexpr float Longest = 10; // seconds

    void ShowPiece(int piece) const;
    ComponentVisual* FindLanding() const; // null if nothing on the screen fits

    const char* purse;
    const char* door; // in the main menu, to where they are spent
    int firstPiece;   // the first of its pieces in the layout
    Vector2 source;
    int start = 0;
    int end = 0;
    int pieces = 0;
    int arrived = 0;
    float time = 0;
    bool isUnderWay = false;
};
}
