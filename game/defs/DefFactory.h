#pragma once

#include "game/defs/DefBlocks.h"

namespace Tavrel
{
// A room of the factory. The balancing tables say what it produces and costs, under its id.
class DefFactoryBuilding : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString name; // keys in the text tables
    AsciiString description;
    Picture icon;
};

class DefFactoryQuest : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    AsciiString name;
    AsciiString description;
    Picture icon;
};
}
