#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Timing.h"
#include "engine/ui/core/IDString.h"
#include "engine/ui/core/PropertyText.h"
#include "engine/ui/core/SharedText.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Tavrel
{
namespace GameCore
{
class GameCoreEntity;
}
class UIPropertySkuValueGeneric;
class PropertyDefinitionGeneric;

// A named, typed value of an entity: what files, styles, scripts and animations reach by name. Changes are told to the
// entity's OnPropertyChanged.
class UIPropertyMapEntryGeneric
{
public:
    UIPropertyMapEntryGeneric() = default;
    UIPropertyMapEntryGeneric(const UIPropertyMapEntryGeneric&) = delete;
    UIPropertyMapEntryGeneric& operator=(const UIPropertyMapEntryGeneric&) = delete;
    virtual ~UIPropertyMapEntryGeneric() = default;

    virtual PropertyId GetName() const = 0;
    GameCore::GameCoreEntity* GetOwner() const
    {
        return HasBinding() ? GetBindingBase().owner : reinterpret_cast<GameCore::GameCoreEntity*>(ownerOrBinding);
    }
    virtual UIPropertyType GetType() const = 0;

    virtual AsciiString ToString() const = 0;
    virtual void FromString(std::string_view text) = 0;
    virtual bool EqualsText(std::string_view text) const = 0;

    // With a property or value of another type these change nothing and return false.
    virtual bool Equals(const UIPropertyMapEntryGeneric& other) const = 0;
    virtual bool CopyValueFrom(const UIPropertyMapEntryGeneric& other) = 0;
    virtual bool CopyFrom(const UIPropertyMapEntryGeneric& other) = 0;         // with its loaded value
    virtual bool SetFromSkuValue(const UIPropertySkuValueGeneric& source) = 0; // also false: none for the current SKU
    virtual bool SetFromDefinition(const PropertyDefinitionGeneric& definition) = 0;
    virtual std::unique_ptr<UIPropertyMapEntryGeneric> Clone() const = 0; // without owner and links

    // The loaded value is the one to which a reset returns.
    virtual void SaveLoadedValue() = 0;
    virtual void RestoreLoadedValue() = 0;
    virtual bool IsDefault() const = 0; // no description set it, and it still has its loaded value

    // An alias shows the value of its target, and writes there. False: other types, or the aliases would form a circle.
    virtual bool SetAliasTarget(UIPropertyMapEntryGeneric* target) = 0; // nothing makes it stand for itself again
    virtual UIPropertyMapEntryGeneric* GetAliasTarget() const = 0;

    // An animation's value hides the own one for this frame and the next.
    virtual bool HasFrameOverride() const = 0;
    virtual void ResetFrameOverride() = 0; // to the value that it hides

    bool IsSetFromDescription() const { return isSetFromDescription; }
    void SetSetFromDescription(bool value) { isSetFromDescription = value; }

protected:
    friend class UIPropertyMap;

    // What only few properties have lies apart. An interface has hundreds of thousands of properties, so its address
    // takes the place of the owner's, with the lowest bit set.
    struct BindingBase
    {
        GameCore::GameCoreEntity* owner = nullptr;
    };

    void SetOwner(GameCore::GameCoreEntity* owner);
    void NotifyOwner();
    bool HasBinding() const { return ownerOrBinding & 1; }
    BindingBase& GetBindingBase() const { return *reinterpret_cast<BindingBase*>(ownerOrBinding - 1); }
    void SetBindingBase(BindingBase* binding); // nothing: back to the owner alone

private:
    uintptr_t ownerOrBinding = 0;
    bool isSetFromDescription = false;

protected:
    uint16_t declaration = 0; // its number in the entity's class
};

template <typename T>
class UIPropertyMapEntry : public UIPropertyMapEntryGeneric
{
    static_assert(PropertyTypeOf<T> != UIPropertyType::Invalid, "properties hold one of the ten types only");

public:
    ~UIPropertyMapEntry() override
    {
        if (HasBinding())
            DropBinding();
    }

    // What is shown now; a reference lasts until the next change.
    const T& GetValue() const
    {
        if (HasBinding())
            return GetBoundValue();
        return value;
    }
    const T& GetLiveValue() const; // the same without an animation's value
    const T& GetLoadedValue() const { return GetChainEnd().loaded; }
    void SetValue(const T& newValue);

    void SetFrameOverride(const T& newValue);
    void SetGetter(Delegate<void(T&)> getter); // computes the value whenever it is read

    UIPropertyType GetType() const override { return PropertyTypeOf<T>; }
    AsciiString ToString() const override { return PropertyValueToString(GetLiveValue()); }
    void FromString(std::string_view text) override { SetValue(PropertyValueFromString<T>(text)); }
    bool EqualsText(std::string_view text) const override { return PropertyValueFromString<T>(text) == GetLiveValue(); }

    bool Equals(const UIPropertyMapEntryGeneric& other) const override;
    bool CopyValueFrom(const UIPropertyMapEntryGeneric& other) override;
    bool CopyFrom(const UIPropertyMapEntryGeneric& other) override;
    bool SetFromSkuValue(const UIPropertySkuValueGeneric& source) override;
    bool SetFromDefinition(const PropertyDefinitionGeneric& definition) override;
    std::unique_ptr<UIPropertyMapEntryGeneric> Clone() const override;

    void SaveLoadedValue() override { loaded = GetValue(); }
    void RestoreLoadedValue() override { SetValue(GetLoadedValue()); }
    bool IsDefault() const override { return !IsSetFromDescription() && value == loaded; }

    bool SetAliasTarget(UIPropertyMapEntryGeneric* target) override;
    UIPropertyMapEntry* GetAliasTarget() const override { return HasBinding() ? GetBinding().target : nullptr; }

    bool HasFrameOverride() const override { return HasBinding() && GetBinding().IsOverridden(); }
    void ResetFrameOverride() override;

protected:
    explicit UIPropertyMapEntry(const T& value) : value(value), loaded(this->value) {}

private:
    struct Binding : BindingBase
    {
        UIPropertyMapEntry* target = nullptr;
        std::vector<UIPropertyMapEntry*> aliases;
        Delegate<void(T&)> getter;
        T frameValue{};
        uint64_t frameValueEnds = 0; // the first frame that shows the own value again

        bool IsOverridden() const { return Timing::GetInstance().GetFrameNumber() < frameValueEnds; }
        bool IsIdle() const { return !target && aliases.empty() && !getter && !IsOverridden(); }
    };

    using Stored = std::conditional_t<std::is_same_v<T, AsciiString>, SharedText, T>;

    Binding& GetBinding() const { return static_cast<Binding&>(GetBindingBase()); }
    Binding& GetOrMakeBinding();
    void DropBinding();
    void DropIdleBinding();
    const T& GetBoundValue() const { return GetBinding().IsOverridden() ? GetBinding().frameValue : GetLiveValue(); }
    const UIPropertyMapEntry& GetChainEnd() const;
    void PropagateToAliases();
    void Detach();

    mutable Stored value;
    Stored loaded;
};

// A property that an entity has besides those of its class.
template <typename T>
class AddedProperty final : public UIPropertyMapEntry<T>
{
public:
    AddedProperty(PropertyId name, const T& value) : UIPropertyMapEntry<T>(value), name(name) {}

    PropertyId GetName() const override { return name; }

private:
    PropertyId name;
};

extern template class UIPropertyMapEntry<bool>;
extern template class UIPropertyMapEntry<AsciiString>;
extern template class UIPropertyMapEntry<Vector3>;
extern template class UIPropertyMapEntry<Vector2>;
extern template class UIPropertyMapEntry<float>;
extern template class UIPropertyMapEntry<Rotation>;
extern template class UIPropertyMapEntry<int32_t>;
extern template class UIPropertyMapEntry<Colour>;
extern template class UIPropertyMapEntry<Vector4>;
extern template class UIPropertyMapEntry<uint32_t>;
}
