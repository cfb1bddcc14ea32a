#pragma once

#include "engine/ui/core/UIPropertyMapEntry.h"

#include <unordered_map>

namespace Tavrel
{
// Where the declared properties of a class lie in each of its instances. The first instance fills it in.
class UIPropertyMapPrototype
{
public:
    struct Entry
    {
        PropertyId name;
        ptrdiff_t offset; // from the property map to the property
    };

    const Entry* Find(const AsciiString& name) const; // without regard to case
    const std::vector<Entry>& GetEntries() const { return entries; }

private:
    friend class UIPropertyMap;

    struct Hash
    {
        size_t operator()(const AsciiString* text) const { return text->GetHash(); }
    };
    struct Equal
    {
        bool operator()(const AsciiString* a, const AsciiString* b) const { return a == b || a->EqualsNoCase(*b); }
    };

    std::vector<Entry> entries;           // in the order of declaration
    std::vector<PropertyId> declarations; // the same with those that a base class had declared before
    std::unordered_map<const AsciiString*, size_t, Hash, Equal> index;
    bool isBeingFilled = false;
    bool isComplete = false;
};

// The properties of one entity by name. Names are found without regard to case, with one look-up.
class UIPropertyMap
{
public:
    explicit UIPropertyMap(GameCore::GameCoreEntity& owner);
    UIPropertyMap(const UIPropertyMap&) = delete;
    UIPropertyMap& operator=(const UIPropertyMap&) = delete;
    ~UIPropertyMap();

    UIPropertyMapEntryGeneric* Find(const AsciiString& name) const;
    UIPropertyMapEntryGeneric* Find(PropertyId name) const { return Find(name.Get()); }
    template <typename T> // nothing also when the property has another type
    UIPropertyMapEntry<T>* Find(const AsciiString& name) const
    {
        return Cast<T>(Find(name));
    }
    template <typename T>
    static UIPropertyMapEntry<T>* Cast(UIPropertyMapEntryGeneric* entry)
    {
        return entry && entry->GetType() == PropertyTypeOf<T> ? static_cast<UIPropertyMapEntry<T>*>(entry) : nullptr;
    }

    // All of them in the order in which they were declared and added
    size_t GetCount() const { return prototype->entries.size() + added.size(); }
    UIPropertyMapEntryGeneric& operator[](size_t position) const;

    // A property that the entity's class doesn't declare. One that is there already stays, and the new one is dropped.
    UIPropertyMapEntryGeneric& Add(std::unique_ptr<UIPropertyMapEntryGeneric> entry);

    // From a description, a definition, a text: sets the property, or adds it. Nothing when there is no value for the
    // current SKU, or when the property has another type.
    UIPropertyMapEntryGeneric* Apply(const UIPropertySkuValueGeneric& value);
    UIPropertyMapEntryGeneric* Apply(const PropertyDefinitionGeneric& definition);
    UIPropertyMapEntryGeneric* Apply(UIPropertyType type, const AsciiString& name, std::string_view text);
    void CopyFrom(const UIPropertyMap& other); // values with their loaded values; adds what is missing

    void SaveLoadedValues();
    void RestoreLoadedValues();

    // For declared properties and for factories
    uint16_t Declare(const char* name, const UIPropertyMapEntryGeneric* property) // the declaration's number
    {
        if (!prototype->isComplete)
            DeclareFirst(name, property);
        return declared++;
    }
    PropertyId GetDeclaredName(uint16_t declaration) const { return prototype->declarations[declaration]; }
    void FinishDeclaring(); // the entity is constructed

    // The map that is made next on this thread takes this prototype.
    static void SetNextPrototype(UIPropertyMapPrototype* prototype);

private:
    void DeclareFirst(const char* name, const UIPropertyMapEntryGeneric* property);

    GameCore::GameCoreEntity& owner;
    UIPropertyMapPrototype* prototype;
    uint16_t declared = 0;
    bool ownsPrototype = false; // an entity that no factory made
    std::vector<std::unique_ptr<UIPropertyMapEntryGeneric>> added;
};

// Gets the property of that name or adds it, with this value in any case. Nothing when it has another type.
template <typename T>
UIPropertyMapEntry<T>* DeclareComponentProperty(UIPropertyMap& map, const AsciiString& name, const T& value)
{
    UIPropertyMapEntryGeneric* entry = map.Find(name);
    if (!entry)
        entry = &map.Add(std::make_unique<AddedProperty<T>>(PropertyId(name), value));
    UIPropertyMapEntry<T>* typed = UIPropertyMap::Cast<T>(entry);
    if (typed)
    {
        typed->SetValue(value);
        typed->SaveLoadedValue();
    }
    return typed;
}
}
