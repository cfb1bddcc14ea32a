#pragma once

#include "engine/entity/PropertyDeclarations.h"
#include "engine/entity/UIPropertyMapEntry.h"

#include <unordered_map>

namespace Tavrel
{
// The declared properties of a class, filled in by its first instance.
class UIPropertyMapPrototype
{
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

    std::vector<uint16_t> entries;      // in the order of declaration
    std::vector<uint16_t> declarations; // including those that a base class had already declared
    std::unordered_map<const AsciiString*, uint16_t, Hash, Equal> index; // declaration numbers by name
    bool isBeingFilled = false;
    bool isComplete = false;
};

// The properties of an entity. Finding one by name takes a single look-up and isn't case-sensitive.
class UIPropertyMap
{
public:
    explicit UIPropertyMap(GameCore::GameCoreEntity& owner);
    UIPropertyMap(const UIPropertyMap&) = delete;
    UIPropertyMap& operator=(const UIPropertyMap&) = delete;
    ~UIPropertyMap();

    GameCore::GameCoreEntity& GetOwner() const { return owner; }

    UIPropertyMapEntryGeneric* Find(const AsciiString& name) const;
    UIPropertyMapEntryGeneric* Find(PropertyId name) const { return Find(name.Get()); }
    template <typename T> // null if it has another type
    UIPropertyMapEntry<T>* Find(const AsciiString& name) const
    {
        return Cast<T>(Find(name));
    }
    template <typename T>
    static UIPropertyMapEntry<T>* Cast(UIPropertyMapEntryGeneric* entry)
    {
        return entry && entry->GetType() == PropertyTypeOf<T> ? static_cast<UIPropertyMapEntry<T>*>(entry) : nullptr;
    }

    // All properties, first the declared ones, then those that were added
    size_t GetCount() const { return prototype->entries.size() + (extras ? extras->added.size() : 0); }
    UIPropertyMapEntryGeneric& operator[](size_t position) const;

    // Adds a property to this entity only. If there is already one of that name, it stays unchanged.
    template <typename T>
    UIPropertyMapEntryGeneric& Add(PropertyId name, const T& value);

    // Sets the property or adds it, for descriptions, definitions and texts. Null if there is no value for the current
    // SKU, or if the property has another type.
    UIPropertyMapEntryGeneric* Apply(const UIPropertySkuValueGeneric& value);
    UIPropertyMapEntryGeneric* Apply(const PropertyDefinitionGeneric& definition);
    UIPropertyMapEntryGeneric* Apply(UIPropertyType type, const AsciiString& name, std::string_view text);
    void CopyFrom(const UIPropertyMap& other); // copies current and loaded values, and adds missing properties

    void SaveLoadedValues();
    void RestoreLoadedValues();

    // Used by declared properties and factories
    uint16_t Declare(const char* name, UIPropertyType type, const void* property) // returns its number
    {
        if (!prototype->isComplete)
            DeclareFirst(name, type, property);
        return prototype->declarations[declared++];
    }
    void FinishDeclaring(); // called when the entity is constructed
    // The next map that is created on this thread uses this prototype.
    static void SetNextPrototype(UIPropertyMapPrototype* prototype);

    // Data that only few properties have: aliases, getters, animated values
    struct Binding
    {
        explicit Binding(UIPropertyMapEntryGeneric& property) : property(&property) {}
        virtual ~Binding() = default;
        virtual void Unlink() = 0; // from other entities' properties

        UIPropertyMapEntryGeneric* property;
    };
    Binding& GetBinding(const UIPropertyMapEntryGeneric& property) const;
    void AddBinding(std::unique_ptr<Binding> binding) { GetExtras().bindings.push_back(std::move(binding)); }
    void RemoveBinding(const UIPropertyMapEntryGeneric& property);
    void UnlinkAll(); // called before the entity is destroyed

private:
    struct Deleter
    {
        void operator()(UIPropertyMapEntryGeneric* added) const;
    };
    struct Extras
    {
        std::vector<std::unique_ptr<UIPropertyMapEntryGeneric, Deleter>> added;
        std::vector<std::unique_ptr<Binding>> bindings;
    };

    void DeclareFirst(const char* name, UIPropertyType type, const void* property);
    UIPropertyMapEntryGeneric& GetDeclared(uint16_t declaration) const;
    Extras& GetExtras();

    GameCore::GameCoreEntity& owner;
    UIPropertyMapPrototype* prototype;
    std::unique_ptr<Extras> extras;
    uint16_t declared = 0;
    bool ownsPrototype = false; // the entity wasn't created by a factory
};

// A property that was added to a single entity.
template <typename T>
class AddedProperty final : public UIPropertyMapEntry<T>
{
public:
    AddedProperty(UIPropertyMap& map, PropertyId name, const T& value)
        : UIPropertyMapEntry<T>(uint16_t(PropertyTypeOf<T>), value), map(map), name(name)
    {
    }

    UIPropertyMap& map;
    const PropertyId name;
};

template <typename T>
UIPropertyMapEntryGeneric& UIPropertyMap::Add(PropertyId name, const T& value)
{
    if (UIPropertyMapEntryGeneric* present = Find(name))
        return *present;
    return *GetExtras().added.emplace_back(new AddedProperty<T>(*this, name, value));
}

// Finds or adds the property and sets its value. Null if it has another type.
template <typename T>
UIPropertyMapEntry<T>* DeclareComponentProperty(UIPropertyMap& map, const AsciiString& name, const T& value)
{
    UIPropertyMapEntry<T>* entry = UIPropertyMap::Cast<T>(&map.Add(PropertyId(name), value));
    if (entry)
    {
        entry->SetValue(value);
        entry->SaveLoadedValue();
    }
    return entry;
}
}
