#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore
{
// Represents one of the project's draw layers in the entity tree, under the layer's name.
class DrawLayer : public GameCoreEntity
{
public:
    Property<int32_t> layerIndex{this, "layerIndex", -1}; // the layer's number; -1: none yet
};
}
