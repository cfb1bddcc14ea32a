#pragma once

#include "engine/core/Delegate.h"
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

// A named, typed value of an entity: what files, styles, scripts and animations reach by name. Changes are told to the
// entity's OnPropertyChanged.
//
// A component has some seventy of them, so a property holds its value and little else: its name, type and entity follow
// from the number of its declaration, and what only few properties have lies in the entity's property map.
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

    // With a property or value of another type these change nothing and return false.
    bool Equals(const UIPropertyMapEntryGeneric& other) const;
    bool CopyValueFrom(const UIPropertyMapEntryGeneric& other);
    bool CopyFrom(const UIPropertyMapEntryGeneric& other);         // with its loaded value
    bool SetFromSkuValue(const UIPropertySkuValueGeneric& source); // also false: none for the current SKU
    bool SetFromDefinition(const PropertyDefinitionGeneric& definition);

    // The loaded value is the one to which a reset returns.
    void SaveLoadedValue();
    void RestoreLoadedValue();
    bool IsDefault() const; // no description set it, and it still has its loaded value
    bool IsSetFromDescription() const { return isSetFromDescription; }
    void SetSetFromDescription(bool value) { isSetFromDescription = value; }

    // An alias shows the value of its target, and writes there. False: other types, or the aliases would form a circle.
    bool SetAliasTarget(UIPropertyMapEntryGeneric* target); // nothing makes it stand for itself again
    UIPropertyMapEntryGeneric* GetAliasTarget() const;

    // An animation's value hides the own one for this frame and the next.
    bool HasFrameOverride() const;
    void ResetFrameOverride();  // to the value that it hides
    void ForgetFrameOverride(); // once it has ended

protected:
    friend class UIPropertyMap;

    explicit UIPropertyMapEntryGeneric(uint16_t declaration) : declaration(declaration) {}
    ~UIPropertyMapEntryGeneric() = default;

    UIPropertyMap& GetMap() const;
    void NotifyOwner();
    template <typename Function>
    auto Visit(Function&& function) const; // calls it with this property as its own type

    uint16_t declaration; // in PropertyDeclarations
    bool isSetFromDescription : 1 = false;
    bool hasBinding : 1 = false;
};

template <typename T>
class UIPropertyMapEntry : public UIPropertyMapEntryGeneric
{
    static_assert(PropertyTypeOf<T> != UIPropertyType::Invalid, "properties hold one of the ten types only");

public:
    // What is shown now; a reference lasts until the next change.
    const T& GetValue() const
    {
        if (hasBinding)
            return GetBoundValue();
        return value;
    }
    const T& GetLiveValue() const; // the same without an animation's value
    const T& GetLoadedValue() const { return GetChainEnd().loaded; }
    void SetValue(const T& newValue);

    void SetFrameOverride(const T& newValue);
    void SetGetter(Delegate<void(T&)> getter); // computes the value whenever it is read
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

    mutable Stored value;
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
