#pragma once

#include "game/defs/DefGFFX.h"

namespace Tavrel
{
// What a great moment does to the whole screen, from its first event to its last.
class ScreenEffect
{
public:
    explicit ScreenEffect(const DefGFFX& definition, int id) : definition(&definition), id(id) {}

    int GetId() const { return id; }

private:
    DefRef<DefGFFX> definition;
    const int id;
};
}
