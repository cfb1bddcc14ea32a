#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// A model in the 3D laboratory behind the menus.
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
