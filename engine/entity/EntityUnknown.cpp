/*
 * Carries the data of an entity as plain bytes, without interpreting them, and writes back exactly
 * what was read.
 */
#include "engine/entity/EntityUnknown.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/BinaryWriter.h"

namespace Tavrel::GameCore::Entities
{
namespace
{
const RegisterComponentType<EntityUnknown, GameCoreEntity> registration("EntityUnknown");
}

SmartPtr<GameCoreEntity> EntityUnknown::Clone() const
{
    SmartPtr<GameCoreEntity> copy = GameCoreEntity::Clone();
    if (auto* unknown = Cast<EntityUnknown>(copy.Get()))
    {
        unknown->typeName = typeName;
        unknown->data = data;
    }
    return copy;
}

void EntityUnknown::ReadData(BinaryReader& reader)
{
    // Takes all that is left, so the reader must end where this entity's data ends.
    const std::span<const std::byte> bytes = reader.ReadBytes(reader.GetLeft());
    data.assign(bytes.begin(), bytes.end());
}

void EntityUnknown::WriteData(BinaryWriter& writer) const { writer.WriteBytes(data); }
}
