/*
 * Makes the DrawLayer class known by name at program start.
 */
#include "engine/ui/core/DrawLayer.h"

namespace Tavrel::GameCore
{
namespace
{
const RegisterComponentType<DrawLayer, GameCoreEntity> registration("DrawLayer");
}
}
