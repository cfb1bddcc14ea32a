#pragma once

#include "engine/entity/GameCoreEntity.h"

class TiXmlElement;

namespace Tavrel::GameCore
{
// Reads a tree of entities from XML, as bundles and prefabs have it: an element for each entity, named by its type,
// with its properties, events, data and children inside. Types that this program doesn't know are kept as
// EntityUnknown. Nothing if the file can't be read.
SmartPtr<GameCoreEntity> ReadEntityFile(const AsciiString& path);
SmartPtr<GameCoreEntity> ReadEntityTree(const TiXmlElement& element, const AsciiString& path);
bool IsEntityElement(const TiXmlElement& element); // otherwise it belongs to the entity around it
}
