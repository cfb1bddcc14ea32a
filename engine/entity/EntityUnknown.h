#pragma once

#include "engine/core/FileSystem.h"
#include "engine/entity/GameCoreEntity.h"

namespace Tavrel::GameCore::Entities
{
// Represents an entity of an unknown type, so that it stays in the tree and is saved unchanged.
class EntityUnknown : public GameCoreEntity
{
public:
    const AsciiString& GetUnknownTypeName() const { return typeName; }
    void SetTypeName(const AsciiString& name) { typeName = name; }

    SmartPtr<GameCoreEntity> Clone() const override;
    void ReadData(BinaryReader& reader) override;
    void WriteData(BinaryWriter& writer) const override;

private:
    AsciiString typeName;
    FileBytes data;
};
}
