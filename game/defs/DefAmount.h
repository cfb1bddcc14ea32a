#pragma once

#include "game/defs/DefRecord.h"

namespace Tavrel
{
// A number with a name, so that many entities can share it and be tuned together.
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
