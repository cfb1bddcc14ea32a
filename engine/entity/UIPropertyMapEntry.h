#pragma once

#include "engine/core/Timing.h"
#include "engine/entity/IDString.h"
#include "engine/entity/PropertyText.h"
#include "engine/entity/SharedText.h"

#include <memory>
#include <vector>

namespace Tavrel
{
namespace GameCore
{
class GameCoreEntity;
}
class PropertyDefinitionGeneric;
class UIPropertyMap;
class UIPropertySkuValueGeneric;

// A named, typed value of an entity, which files, styles, scripts and animations access by name. Each change calls the
// entity's OnPropertyChanged.
//
// A component has about seventy of them, so a property stores little more than its value. Name, type and entity follow
// from its declaration number, and rarely used data is in the entity's property map.
class UIPropertyMapEntryGeneric
{
public:
    UIPropertyMapEntryGeneric(const UIPropertyMapEntryGeneric&) = delete;
    UIPropertyMapEntryGeneric& operator=(const UIPropertyMapEntryGeneric&) = delete;

    PropertyId GetName() const;
    UIPropertyType GetType() const;
    GameCore::GameCoreEntity* GetOwner() const;

    AsciiString ToString() const;
    void FromString(std::string_view text);
    bool EqualsText(std::string_view text) const;

    // These return false and change nothing if the other property or value has a different type.
    bool Equals(const UIPropertyMapEntryGeneric& other) const;
    bool CopyValueFrom(const UIPropertyMapEntryGeneric& other);
    bool CopyFrom(const UIPropertyMapEntryGeneric& other);         // includes its loaded value
    bool SetFromSkuValue(const UIPropertySkuValueGeneric& source); // also false if it has no value for the current SKU
    bool SetFromDefinition(const PropertyDefinitionGeneric& definition);

    // A reset returns to the loaded value.
    void SaveLoadedValue();
    void RestoreLoadedValue();
    bool IsDefault() const; // not set by a description, and still at its loaded value
    bool IsSetFromDescription() const { return isSetFromDescription; }
    void SetSetFromDescription(bool value) { isSetFromDescription = value; }

    // An alias reads and writes its target's value. False if the types differ or the aliases would form a cycle.
    bool SetAliasTarget(UIPropertyMapEntryGeneric* target); // can't be undone
    UIPropertyMapEntryGeneric* GetAliasTarget() const;

    // An animation's value replaces the property's own in this frame and the next.
    bool HasFrameOverride() const;
    void ResetFrameOverride();  // shows the property's own value again
    void ForgetFrameOverride(); // called when the animation has ended

protected:
    friend class UIPropertyMap;

    explicit UIPropertyMapEntryGeneric(uint16_t declaration) : declaration(declaration) {}
    ~UIPropertyMapEntryGeneric() = default;

    UIPropertyMap& GetMap() const;
    void NotifyOwner();
    template <typename Function>
    auto Visit(Function&& function) const; // calls the function with the property as its actual type

    uint16_t declaration; // index in PropertyDeclarations
    bool isSetFromDescription : 1 = false;
    bool hasBinding : 1 = false;
};

template <typename T>
class UIPropertyMapEntry : public UIPropertyMapEntryGeneric
{
    static_assert(PropertyTypeOf<T> != UIPropertyType::Invalid, "properties hold one of the ten types only");

public:
    // The value that is shown; the reference is valid until the next change.
    const T& GetValue() const
    {
        if (hasBinding)
            return GetBoundValue();
        return value;
    }
    const T& GetLiveValue() const; // ignores animations
    const T& GetLoadedValue() const { return GetChainEnd().loaded; }
    void SetValue(const T& newValue);

    void SetFrameOverride(const T& newValue);
    UIPropertyMapEntry* GetAliasTarget() const;

protected:
    UIPropertyMapEntry(uint16_t declaration, const T& value)
        : UIPropertyMapEntryGeneric(declaration), value(value), loaded(this->value)
    {
    }

private:
    friend class UIPropertyMapEntryGeneric;

    struct TypedBinding;
    using Stored = std::conditional_t<std::is_same_v<T, AsciiString>, SharedText, T>;

    bool SetTarget(UIPropertyMapEntry* target);
    TypedBinding& GetBinding() const;
    TypedBinding& GetOrMakeBinding();
    void DropIdleBinding();
    const T& GetBoundValue() const;
    const UIPropertyMapEntry& GetChainEnd() const;
    void PropagateToAliases();
    void Detach();

    Stored value;
    Stored loaded;
};

template <typename Function>
auto UIPropertyMapEntryGeneric::Visit(Function&& function) const
{
    auto& self = const_cast<UIPropertyMapEntryGeneric&>(*this);
    return WithPropertyType(GetType(),
                            [&]<typename T>() { return function(static_cast<UIPropertyMapEntry<T>&>(self)); });
}
}
