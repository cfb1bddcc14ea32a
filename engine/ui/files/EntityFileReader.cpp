/*
 * Builds a tree of entities from XML. ReadEntityTree creates the root and passes it to ReadBody,
 * which applies the elements that describe the entity itself and then calls ReadChild for the
 * others; ReadChild finds or attaches the child and returns to ReadBody for its contents. An
 * entity can go through ReadBody more than once, as two elements for the same entity are combined,
 * so an element that lacks something leaves the entity's earlier value as it is.
 */
#include "engine/ui/files/EntityFileReader.h"

#include "engine/core/Base64.h"
#include "engine/core/BinaryReader.h"
#include "engine/core/FileSystem.h"
#include "engine/core/Log.h"
#include "engine/core/XmlFile.h"
#include "engine/entity/EntityUnknown.h"

#include <algorithm>
#include <iterator>

namespace Tavrel::GameCore
{
using namespace XmlFile;

namespace
{
using Entities::EntityUnknown;

// Elements that belong to the entity itself. They are read before its children, in this order.
constexpr const char* OwnElements[] = {"isExplicit", "prefabAsset", "property", "event", "dataBlob"};

// A tag without a registered type gives an EntityUnknown that remembers the tag. The name falls
// back to the tag, since ReadChild uses it to find an entity that is already there.
SmartPtr<GameCoreEntity> CreateEntity(const TiXmlElement& element)
{
    const AsciiString tag = element.Value();
    const ComponentTypeDescriptor* type = ComponentTypeRegistry::GetInstance().Find(tag);
    SmartPtr<GameCoreEntity> entity = type ? type->CreateInstance() : nullptr;
    if (!entity)
    {
        const SmartPtr<EntityUnknown> unknown = MakeEntity<EntityUnknown>();
        unknown->SetTypeName(tag);
        entity = unknown;
    }
    const AsciiString id = GetAttribute(element, "id");
    entity->SetName(id.IsEmpty() ? tag : id);
    return entity;
}

// The last path before the first blank one counts: a, b, blank, c gives b. If there is none, the
// reference is set to an empty text.
void ReadPrefab(GameCoreEntity& entity, const TiXmlElement& element)
{
    AsciiString prefab;
    for (const TiXmlElement& file : Children(element))
        if (IsNamed(file, "file"))
        {
            const AsciiString path = GetAttribute(file, "path");
            if (path.Trim().IsEmpty())
                break;
            prefab = path;
        }
    entity.SetPrefabReference(prefab);
}

void ReadProperty(GameCoreEntity& entity, const TiXmlElement& element)
{
    const AsciiString name = GetAttribute(element, "name");
    if (name.IsEmpty())
        return;
    UIPropertyMapEntryGeneric* property = entity.FindProperty(name);
    // An existing property keeps its type, whatever the element says. If neither gives a valid
    // type, the data is kept as a string.
    UIPropertyType type = property ? property->GetType() : UIPropertyType_Parse(GetAttribute(element, "type"));
    if (type == UIPropertyType::Invalid)
        type = UIPropertyType::String;
    property = entity.GetPropertyMap().Apply(type, name, GetAttribute(element, "data"));
    property->SetSetFromDescription(true);
}

void ReadData(GameCoreEntity& entity, const TiXmlElement& element)
{
    const AsciiString text = GetText(element);
    if (text.IsEmpty())
        return;
    const FileBytes bytes = Base64Decode(text);
    BinaryReader reader(bytes);
    entity.ReadData(reader);
}

void ReadBody(GameCoreEntity& entity, const TiXmlElement& element, const AsciiString& path);

// Two unknown entities share one class, so their tags are compared instead. Otherwise the test
// works one way: entity may be of a type derived from like's, not the reverse.
bool IsOfType(const GameCoreEntity& entity, const GameCoreEntity& like)
{
    const auto* unknown = Cast<EntityUnknown>(&entity);
    const auto* unknownLike = Cast<EntityUnknown>(&like);
    if (unknown && unknownLike)
        return unknown->GetUnknownTypeName().EqualsNoCase(unknownLike->GetUnknownTypeName());
    return entity.IsKindOf(like.GetTypeDescriptor());
}

void ReadChild(GameCoreEntity& parent, const TiXmlElement& element, const AsciiString& path)
{
    // Made for its name and type, and dropped again if the parent already has this entity.
    const SmartPtr<GameCoreEntity> child = CreateEntity(element);
    // Two elements for the same entity are combined. If their types differ, the second is another entity and gets a new
    // name.
    GameCoreEntity* known = parent.FindChild(child->GetName());
    if (known && IsOfType(*known, *child))
    {
        ReadBody(*known, element, path);
        return;
    }
    parent.AddChild(child, AttachReason::Moved);
    // AddChild can refuse the child, which shows in its parent. The element is then skipped with
    // everything below it.
    if (child->GetParent() == &parent)
        ReadBody(*child, element, path);
    else
        Log("{0}:{1}: a {2} can't be in a {3}", path, element.Row(), child->GetTypeName(), parent.GetTypeName());
}

void ReadBody(GameCoreEntity& entity, const TiXmlElement& element, const AsciiString& path)
{
    if (const TiXmlElement* isExplicit = FindChild(element, OwnElements[0]))
    {
        const AsciiString value = GetAttribute(*isExplicit, "value");
        // An isExplicit without a value means true.
        entity.SetExplicit(value.IsEmpty() || StringToBool(value));
    }
    if (const TiXmlElement* prefab = FindChild(element, OwnElements[1]))
        ReadPrefab(entity, *prefab);
    for (const TiXmlElement& child : Children(element))
        if (IsNamed(child, "property"))
            ReadProperty(entity, child);
        else if (const AsciiString name = GetAttribute(child, "name"); IsNamed(child, "event") && !name.IsEmpty())
            entity.FindOrAddEvent(DefaultId(name)) = GetAttribute(child, "value");
    if (const TiXmlElement* data = FindChild(element, OwnElements[4]))
        ReadData(entity, *data);

    for (const TiXmlElement& child : Children(element))
        if (IsEntityElement(child))
            ReadChild(entity, child, path);
    // Comes last, when the values and children from this element are in place.
    if (entity.HasPrefabReference())
        entity.SyncWithSource();
}
}

// Whatever isn't listed counts as an entity, so a misspelt property element becomes a child of
// type EntityUnknown unless a type has that name.
bool IsEntityElement(const TiXmlElement& element)
{
    return std::none_of(std::begin(OwnElements), std::end(OwnElements),
                        [&](const char* name) { return IsNamed(element, name); });
}

SmartPtr<GameCoreEntity> ReadEntityFile(const AsciiString& path)
{
    TiXmlDocument document;
    return XmlFile::Load(path, document) ? ReadEntityTree(*document.RootElement(), path) : nullptr;
}

SmartPtr<GameCoreEntity> ReadEntityTree(const TiXmlElement& element, const AsciiString& path)
{
    SmartPtr<GameCoreEntity> entity = CreateEntity(element);
    ReadBody(*entity, element, path);
    return entity;
}
}
