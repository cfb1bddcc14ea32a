/*
 * Finds, adds, sets and copies the properties of an entity. Those that a class declares are
 * described once in a prototype, as offsets from the map, which the first instance records and
 * later ones replay in the same order. Properties added to a single entity are in its extras. The
 * prototype has to be set before the entity is constructed, and FinishDeclaring has to follow,
 * since a prototype that is still being filled isn't shared with other instances.
 */
#include "engine/entity/UIPropertyMap.h"

#include "engine/entity/GameCoreEntity.h"
#include "engine/entity/PropertyDefinition.h"
#include "engine/entity/UIPropertySkuValue.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
thread_local UIPropertyMapPrototype* nextPrototype = nullptr;
}

void UIPropertyMap::SetNextPrototype(UIPropertyMapPrototype* prototype) { nextPrototype = prototype; }

// Takes the pointer and clears it, so that entities created while this one is constructed don't
// get the prototype of its class.
UIPropertyMap::UIPropertyMap(GameCore::GameCoreEntity& owner)
    : owner(owner), prototype(std::exchange(nextPrototype, nullptr))
{
    // An entity that wasn't created by a factory has no prototype. Nor has one created while its class is still
    // declaring the first one.
    if (!prototype || prototype->isBeingFilled)
    {
        prototype = new UIPropertyMapPrototype;
        ownsPrototype = true;
    }
    prototype->isBeingFilled = !prototype->isComplete;
}

UIPropertyMap::~UIPropertyMap()
{
    if (ownsPrototype)
        delete prototype;
}

// Each call is recorded in declarations, but only the first of a name in entries. If a base class
// declares "x" and "y" and a derived class "x" again, there are three declarations and two
// entries, and Find returns the base's "x". The index holds pointers to the names, which must
// outlive the prototype.
void UIPropertyMap::DeclareFirst(const char* name, UIPropertyType type, const void* property)
{
    const ptrdiff_t offset = static_cast<const char*>(property) - reinterpret_cast<const char*>(this);
    const PropertyId id(name);
    const uint16_t declaration = PropertyDeclarations::FindOrAdd({id, type, offset});
    prototype->declarations.push_back(declaration);
    if (prototype->index.emplace(&id.Get(), declaration).second)
        prototype->entries.push_back(declaration);
}

void UIPropertyMap::FinishDeclaring()
{
    prototype->isBeingFilled = false;
    prototype->isComplete = true;
}

UIPropertyMapEntryGeneric& UIPropertyMap::GetDeclared(uint16_t declaration) const
{
    const char* property = reinterpret_cast<const char*>(this) + PropertyDeclarations::Get(declaration).offset;
    return *reinterpret_cast<UIPropertyMapEntryGeneric*>(const_cast<char*>(property));
}

// The position must be less than GetCount(). With 70 declared and 2 added properties, position 71
// is added[1].
UIPropertyMapEntryGeneric& UIPropertyMap::operator[](size_t position) const
{
    const size_t declaredCount = prototype->entries.size();
    return position < declaredCount ? GetDeclared(prototype->entries[position])
                                    : *extras->added[position - declaredCount];
}

UIPropertyMapEntryGeneric* UIPropertyMap::Find(const AsciiString& name) const
{
    if (const auto found = prototype->index.find(&name); found != prototype->index.end())
        return &GetDeclared(found->second);
    if (extras)
        for (const auto& entry : extras->added)
            if (entry->GetName().EqualsNoCase(name))
                return entry.get();
    return nullptr;
}

// Adding and changing

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(const UIPropertySkuValueGeneric& value)
{
    UIPropertyMapEntryGeneric* entry = Find(value.GetName());
    if (entry ? !entry->SetFromSkuValue(value) : !value.HasValue())
        return nullptr;
    if (!entry)
        entry = WithPropertyType(value.GetType(),
                                 [&]<typename T>()
                                 {
                                     const auto& typed = static_cast<const UIPropertySkuValue<T>&>(value);
                                     const SkuDefinition* sku = Skus::GetInstance().GetCurrent();
                                     return &Add(value.GetName(), *typed.ResolveValue(sku));
                                 });
    // Marked even if the value stayed the same, so IsDefault returns false for it.
    entry->SetSetFromDescription(true);
    return entry;
}

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(const PropertyDefinitionGeneric& definition)
{
    if (UIPropertyMapEntryGeneric* entry = Find(definition.name))
        return entry->SetFromDefinition(definition) ? entry : nullptr;
    return WithPropertyType(
        definition.type, [&]<typename T>()
        { return &Add(definition.name, static_cast<const PropertyDefinition<T>&>(definition).defaultValue); });
}

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(UIPropertyType type, const AsciiString& name, std::string_view text)
{
    if (UIPropertyMapEntryGeneric* entry = Find(name))
    {
        // FromString parses the text as the property's own type, so a different type is refused
        // first.
        if (entry->GetType() != type)
            return nullptr;
        entry->FromString(text);
        return entry;
    }
    return WithPropertyType(type,
                            [&]<typename T>() { return &Add(PropertyId(name), PropertyValueFromString<T>(text)); });
}

void UIPropertyMap::CopyFrom(const UIPropertyMap& other)
{
    for (size_t i = 0; i < other.GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& source = other[i];
        // Equal positions mean the same property only among the declared ones of a shared
        // prototype. All others are matched by name.
        const bool isSameClass = prototype == other.prototype && i < prototype->entries.size();
        UIPropertyMapEntryGeneric* entry = isSameClass ? &(*this)[i] : Find(source.GetName());
        if (!entry)
            entry = WithPropertyType(source.GetType(), [&]<typename T>() { return &Add(source.GetName(), T()); });
        if (entry->CopyFrom(source))
            entry->SetSetFromDescription(source.IsSetFromDescription());
    }
}

void UIPropertyMap::SaveLoadedValues()
{
    for (size_t i = 0; i < GetCount(); ++i)
        (*this)[i].SaveLoadedValue();
}

void UIPropertyMap::RestoreLoadedValues()
{
    // Count and entry are read anew each time, because a restored value notifies the owner, which
    // may add properties at the end.
    for (size_t i = 0; i < GetCount(); ++i)
        (*this)[i].RestoreLoadedValue();
}

// Extras

UIPropertyMap::Extras& UIPropertyMap::GetExtras()
{
    if (!extras)
        extras = std::make_unique<Extras>();
    return *extras;
}

void UIPropertyMap::Deleter::operator()(UIPropertyMapEntryGeneric* added) const
{
    // The entry's destructor is neither public nor virtual, so it must be deleted as the type that
    // Add created.
    added->Visit([]<typename T>(UIPropertyMapEntry<T>& entry) { delete static_cast<AddedProperty<T>*>(&entry); });
}

// The property's hasBinding must be set, since the result of the search is dereferenced without a
// check.
UIPropertyMap::Binding& UIPropertyMap::GetBinding(const UIPropertyMapEntryGeneric& property) const
{
    return **std::ranges::find(extras->bindings, &property, [](const auto& binding) { return binding->property; });
}

void UIPropertyMap::RemoveBinding(const UIPropertyMapEntryGeneric& property)
{
    std::erase_if(extras->bindings, [&](const auto& binding) { return binding->property == &property; });
}

void UIPropertyMap::UnlinkAll()
{
    if (!extras)
        return;
    while (!extras->bindings.empty())
    {
        // Taken out of the list first, because Unlink can remove the idle bindings of linked
        // properties, which may be in this same list. The local pointer keeps the binding alive
        // meanwhile.
        const std::unique_ptr<Binding> binding = std::move(extras->bindings.back());
        extras->bindings.pop_back();
        binding->Unlink();
    }
}
}
