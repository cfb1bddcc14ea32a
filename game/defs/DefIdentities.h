#pragma once

#include "game/defs/DefRecord.h"

namespace Tavrel
{
// Records without any data. Others refer to them, and the code only compares the references.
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
