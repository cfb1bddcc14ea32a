#pragma once

#include "game/defs/DefRef.h"
#include "game/defs/DefSkin.h"

namespace Tavrel
{
// A conversation: the lines and who says them.
class DefDialogue : public DefRecord
{
public:
    struct Line
    {
        void Bind(JsonSerializer& json);

        DefRef<DefHeroSkin> speaker;
        AsciiString text;               // key in the text tables
        AsciiString animation = "idle"; // animation of the speaker's figure
    };

    void Bind(JsonSerializer& json) override;

    AsciiString scene = "art/scenes/bottling_hall.svg"; // behind the speakers, except in a run
    std::vector<Line> lines;
};
}
