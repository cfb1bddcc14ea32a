#pragma once

#include "engine/entity/GameCoreEntity.h"

class TiXmlElement;

namespace Tavrel::GameCore
{
// Reads a tree of entities from XML, the format of bundles and prefabs: an element per entity, named after its type,
// containing its properties, events, data and children. Unknown types are kept as EntityUnknown. Returns null if the
// file can't be read.
SmartPtr<GameCoreEntity> ReadEntityFile(const AsciiString& path);
SmartPtr<GameCoreEntity> ReadEntityTree(const TiXmlElement& element, const AsciiString& path);
bool IsEntityElement(const TiXmlElement& element); // otherwise it describes its parent element
}
