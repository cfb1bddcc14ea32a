#pragma once

#include "engine/entity/PropertyDeclarations.h"
#include "engine/entity/UIPropertyMapEntry.h"

#include <unordered_map>

namespace Tavrel
{
// The declared properties of a class. Its first instance fills it in.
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

    std::vector<uint16_t> entries;                                       // in the order of declaration
    std::vector<uint16_t> declarations;                                  // with those that a base class had before
    std::unordered_map<const AsciiString*, uint16_t, Hash, Equal> index; // declarations by name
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

    GameCore::GameCoreEntity& GetOwner() const { return owner; }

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
    size_t GetCount() const { return prototype->entries.size() + (extras ? extras->added.size() : 0); }
    UIPropertyMapEntryGeneric& operator[](size_t position) const;

    // A property besides those that the entity's class declares. One of that name that is there already stays as it is.
    template <typename T>
    UIPropertyMapEntryGeneric& Add(PropertyId name, const T& value);

    // From a description, a definition, a text: sets the property, or adds it. Nothing if there is no value for the
    // current SKU, or when the property has another type.
    UIPropertyMapEntryGeneric* Apply(const UIPropertySkuValueGeneric& value);
    UIPropertyMapEntryGeneric* Apply(const PropertyDefinitionGeneric& definition);
    UIPropertyMapEntryGeneric* Apply(UIPropertyType type, const AsciiString& name, std::string_view text);
    void CopyFrom(const UIPropertyMap& other); // values with their loaded values; adds what is missing

    void SaveLoadedValues();
    void RestoreLoadedValues();

    // For declared properties and for factories
    uint16_t Declare(const char* name, UIPropertyType type, const void* property) // its number in PropertyDeclarations
    {
        if (!prototype->isComplete)
            DeclareFirst(name, type, property);
        return prototype->declarations[declared++];
    }
    void FinishDeclaring(); // the entity is constructed
    // The map that is made next on this thread takes this prototype.
    static void SetNextPrototype(UIPropertyMapPrototype* prototype);

    // What few properties have: aliases, getters, values of animations
    struct Binding
    {
        explicit Binding(UIPropertyMapEntryGeneric& property) : property(&property) {}
        virtual ~Binding() = default;
        virtual void Unlink() = 0; // from properties of other entities

        UIPropertyMapEntryGeneric* property;
    };
    Binding& GetBinding(const UIPropertyMapEntryGeneric& property) const;
    void AddBinding(std::unique_ptr<Binding> binding) { GetExtras().bindings.push_back(std::move(binding)); }
    void RemoveBinding(const UIPropertyMapEntryGeneric& property);
    void UnlinkAll(); // before the entity is destroyed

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
    bool ownsPrototype = false; // an entity that no factory made
};

// A property that an entity has besides those of its class.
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

// Gets the property of that name or adds it, with this value in any case. Nothing if it has another type.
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
