#pragma once

#include "engine/core/Delegate.h"
#include "engine/core/Timing.h"
#include "engine/ui/core/IDString.h"
#include "engine/ui/core/PropertyText.h"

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
    explicit UIPropertyMapEntryGeneric(PropertyId name) : name(name) {}
    UIPropertyMapEntryGeneric(const UIPropertyMapEntryGeneric&) = delete;
    UIPropertyMapEntryGeneric& operator=(const UIPropertyMapEntryGeneric&) = delete;
    virtual ~UIPropertyMapEntryGeneric() = default;

    PropertyId GetName() const { return name; }
    GameCore::GameCoreEntity* GetOwner() const { return owner; }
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

    void NotifyOwner();

    PropertyId name;
    GameCore::GameCoreEntity* owner = nullptr;
    bool isSetFromDescription = false;
};

template <typename T>
class UIPropertyMapEntry : public UIPropertyMapEntryGeneric
{
    static_assert(PropertyTypeOf<T> != UIPropertyType::Invalid, "properties hold one of the ten types only");

public:
    UIPropertyMapEntry(PropertyId name, const T& value) : UIPropertyMapEntryGeneric(name), value(value), loaded(value)
    {
    }
    ~UIPropertyMapEntry() override;

    const T& GetValue() const { return binding ? GetBoundValue() : value; } // what is shown now
    const T& GetLiveValue() const;                                          // the same without an animation's value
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
    bool IsDefault() const override { return !isSetFromDescription && value == loaded; }

    bool SetAliasTarget(UIPropertyMapEntryGeneric* target) override;
    UIPropertyMapEntry* GetAliasTarget() const override { return binding ? binding->target : nullptr; }

    bool HasFrameOverride() const override { return binding && binding->IsOverridden(); }
    void ResetFrameOverride() override;

private:
    // What few properties have.
    struct Binding
    {
        UIPropertyMapEntry* target = nullptr;
        std::vector<UIPropertyMapEntry*> aliases;
        Delegate<void(T&)> getter;
        T frameValue{};
        uint64_t frameValueEnds = 0; // the first frame that shows the own value again

        bool IsOverridden() const { return Timing::GetInstance().GetFrameNumber() < frameValueEnds; }
        bool IsIdle() const { return !target && aliases.empty() && !getter && !IsOverridden(); }
    };

    Binding& GetBinding();
    void DropIdleBinding();
    const T& GetBoundValue() const { return binding->IsOverridden() ? binding->frameValue : GetLiveValue(); }
    const UIPropertyMapEntry& GetChainEnd() const;
    void PropagateToAliases();
    void Detach();

    mutable T value;
    T loaded;
    std::unique_ptr<Binding> binding;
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
