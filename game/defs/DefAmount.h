#pragma once

#include "game/defs/DefRecord.h"

namespace Tavrel
{
// A named number that many entities share, so that they can be tuned together.
class DefAmount : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    int amount = 1;
};

class DefHealth : public DefAmount
{
};

class DefDamage : public DefAmount
{
};
}
