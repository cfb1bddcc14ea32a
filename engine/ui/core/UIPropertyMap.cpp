/*
 * Finds an entity's properties by name and sets, adds or copies them. Declared properties are
 * members of the entity, so the map stores only their offsets, in a prototype that instances of a
 * class share; properties added later are owned by the map itself. A factory passes the prototype
 * through SetNextPrototype(), the constructor picks it up, the first instance records its
 * declarations, and FinishDeclaring() closes the prototype for later instances.
 */
#include "engine/ui/core/UIPropertyMap.h"

#include "engine/ui/core/GameCoreEntity.h"
#include "engine/ui/core/UIPropertySkuValue.h"
#include "engine/ui/files/PropertyDefinition.h"

namespace Tavrel
{
namespace
{
// Per thread, so that entities constructed on different threads don't take each other's prototype.
thread_local UIPropertyMapPrototype* nextPrototype = nullptr;
}

const UIPropertyMapPrototype::Entry* UIPropertyMapPrototype::Find(const AsciiString& name) const
{
    const auto found = index.find(&name);
    return found == index.end() ? nullptr : &entries[found->second];
}

void UIPropertyMap::SetNextPrototype(UIPropertyMapPrototype* prototype) { nextPrototype = prototype; }

// The exchange lets just one map take the prototype. Maps of other entities made during the same
// construction find null and get their own.
UIPropertyMap::UIPropertyMap(GameCore::GameCoreEntity& owner)
    : owner(owner), prototype(std::exchange(nextPrototype, nullptr))
{
    // An entity that no factory makes, or that its class's first instance makes on its way, tells all by itself.
    if (!prototype || prototype->isBeingFilled)
    {
        prototype = new UIPropertyMapPrototype;
        ownsPrototype = true;
    }
    prototype->isBeingFilled = !prototype->isComplete;
}

UIPropertyMap::~UIPropertyMap()
{
    // A prototype that came from SetNextPrototype() isn't freed here, so it has to outlive the
    // maps that use it.
    if (ownsPrototype)
        delete prototype;
}

// A repeated name gets a declaration number but no second entry. If a base class declares "a" and
// "b" and a derived class "a" again, there are three declarations and two entries; number 2 still
// yields the name "a", and the entry keeps the offset of the first. The index holds pointers to
// the names, so the text behind a PropertyId must outlive the local id.
void UIPropertyMap::DeclareFirst(const char* name, const UIPropertyMapEntryGeneric* property)
{
    const PropertyId id(name);
    prototype->declarations.push_back(id);
    if (prototype->index.emplace(&id.Get(), prototype->entries.size()).second)
        prototype->entries.push_back(
            {id, reinterpret_cast<const char*>(property) - reinterpret_cast<const char*>(this)});
}

// From here on Declare() only counts, so later instances must declare the same properties in the
// same order for their numbers to fit.
void UIPropertyMap::FinishDeclaring()
{
    prototype->isBeingFilled = false;
    prototype->isComplete = true;
}

// Declared properties come first, then the added ones: with 5 declared, position 7 is added[2].
// The offset is valid in any instance of the class because map and property lie in the same
// object.
UIPropertyMapEntryGeneric& UIPropertyMap::operator[](size_t position) const
{
    if (position >= prototype->entries.size())
        return *added[position - prototype->entries.size()];
    const char* property = reinterpret_cast<const char*>(this) + prototype->entries[position].offset;
    return *reinterpret_cast<UIPropertyMapEntryGeneric*>(const_cast<char*>(property));
}

UIPropertyMapEntryGeneric* UIPropertyMap::Find(const AsciiString& name) const
{
    if (const UIPropertyMapPrototype::Entry* declaredEntry = prototype->Find(name))
        return &(*this)[size_t(declaredEntry - prototype->entries.data())];
    // Added properties aren't in the shared index, since they belong to this entity alone.
    for (const auto& entry : added)
        if (entry->GetName().EqualsNoCase(name))
            return entry.get();
    return nullptr;
}

UIPropertyMapEntryGeneric& UIPropertyMap::Add(std::unique_ptr<UIPropertyMapEntryGeneric> entry)
{
    if (UIPropertyMapEntryGeneric* present = Find(entry->GetName()))
        return *present;
    entry->SetOwner(&owner);
    return *added.emplace_back(std::move(entry));
}

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(const UIPropertySkuValueGeneric& value)
{
    UIPropertyMapEntryGeneric* entry = Find(value.GetName());
    // An existing property decides itself whether it accepts the value. For a missing one,
    // HasValue() must be true, because the result of ResolveValue() is dereferenced below.
    if (entry ? !entry->SetFromSkuValue(value) : !value.HasValue())
        return nullptr;
    if (!entry)
        entry = WithPropertyType(value.GetType(),
                                 [&]<typename T>() -> UIPropertyMapEntryGeneric*
                                 {
                                     const auto& typed = static_cast<const UIPropertySkuValue<T>&>(value);
                                     return &Add(std::make_unique<AddedProperty<T>>(
                                         value.GetName(), *typed.ResolveValue(Skus::GetInstance().GetCurrent())));
                                 });
    entry->SetSetFromDescription(true);
    return entry;
}

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(const PropertyDefinitionGeneric& definition)
{
    if (UIPropertyMapEntryGeneric* entry = Find(definition.name))
        return entry->SetFromDefinition(definition) ? entry : nullptr;
    return WithPropertyType(definition.type,
                            [&]<typename T>() -> UIPropertyMapEntryGeneric*
                            {
                                const auto& typed = static_cast<const PropertyDefinition<T>&>(definition);
                                return &Add(std::make_unique<AddedProperty<T>>(definition.name, typed.defaultValue));
                            });
}

UIPropertyMapEntryGeneric* UIPropertyMap::Apply(UIPropertyType type, const AsciiString& name, std::string_view text)
{
    if (UIPropertyMapEntryGeneric* entry = Find(name))
    {
        // The text carries no type of its own, so a mismatch is caught here before it is parsed.
        if (entry->GetType() != type)
            return nullptr;
        entry->FromString(text);
        return entry;
    }
    return WithPropertyType(
        type,
        [&]<typename T>() -> UIPropertyMapEntryGeneric*
        { return &Add(std::make_unique<AddedProperty<T>>(PropertyId(name), PropertyValueFromString<T>(text))); });
}

void UIPropertyMap::CopyFrom(const UIPropertyMap& other)
{
    // With a shared prototype, equal positions mean the same declared property, which saves the
    // look-up. Added ones are matched by name, as their order can differ between entities.
    const bool isSameClass = prototype == other.prototype;
    for (size_t i = 0; i < other.GetCount(); ++i)
    {
        const UIPropertyMapEntryGeneric& source = other[i];
        UIPropertyMapEntryGeneric* entry =
            isSameClass && i < prototype->entries.size() ? &(*this)[i] : Find(source.GetName());
        // A missing property is cloned, so the two maps share no entries. One that refuses the
        // copy keeps its value and its flag.
        if (!entry)
            entry = &Add(source.Clone());
        else if (!entry->CopyFrom(source))
            continue;
        entry->SetSetFromDescription(source.IsSetFromDescription());
    }
}

// Covers declared and added properties alike, and sets the state that RestoreLoadedValues()
// returns to.
void UIPropertyMap::SaveLoadedValues()
{
    for (size_t i = 0; i < GetCount(); ++i)
        (*this)[i].SaveLoadedValue();
}

void UIPropertyMap::RestoreLoadedValues()
{
    for (size_t i = 0; i < GetCount(); ++i)
        (*this)[i].RestoreLoadedValue();
}
}
