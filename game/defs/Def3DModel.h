#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// A model of the laboratory that the menus stand in.
class Def3DModel : public DefRecord
{
public:
    enum class SpawnType
    {
        Coin,
        Confetti,
        Scrap
    };

    void Bind(JsonSerializer& json) override;

    AsciiString filename;
    float scale = 1;
    float alpha = 1;
    SpawnType spawnType = SpawnType::Coin;
};
}
