#pragma once

#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore::MetaData
{
// What is known about a source file, from which the files of the game are made.
class EntityAssetBase : public GameCoreEntity
{
public:
    Property<AsciiString> assetPath{this, "AssetPath"};

    virtual bool IsSupportedExtension(const AsciiString&) const { return false; } // with its dot
};
}
