#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// Makes an entity flash in a colour, for example when it is hit.
class DefBlink : public DefRecord
{
public:
    struct Fade
    {
        void Bind(JsonSerializer& json);

        float duration = 0; // as a share of the cycle
        Ease ease = Ease::Linear;
    };

    void Bind(JsonSerializer& json) override;

    float duration = 0;
    Colour colour = ColourWhite;
    Colour darkColour = ColourBlack;
    int cycles = 1;
    Fade fadeIn;
    Fade fadeOut;
    DefRef<DefSoundCue> soundCue;
};
}
