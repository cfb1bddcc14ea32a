#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore::MetaData
{
// Describes a source file from which game files are made.
class EntityAssetBase : public GameCoreEntity
{
public:
    Property<AsciiString> assetPath{this, "AssetPath"};

    virtual bool IsSupportedExtension(const AsciiString&) const { return false; } // with its dot
};
}
