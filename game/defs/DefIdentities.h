#pragma once

#include "game/defs/DefRecord.h"

namespace Tavrel
{
// Records that hold nothing but their identity: others refer to them, and the code asks whether two are the same.
class DefRenderLayer : public DefRecord
{
};
class DefMaterial : public DefRecord
{
};
class DefCollisionGroup : public DefRecord
{
};
class DefColObj : public DefRecord
{
};
class DefCustomEvent : public DefRecord
{
};
}
