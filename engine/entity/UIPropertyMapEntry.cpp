/*
 * Reads, sets, aliases and animates a single property. The generic methods use Visit to reach the
 * typed entry, whose type follows from its declaration number. A plain property has just its value
 * and its loaded value; alias links and frame values are in a TypedBinding held by the map, and
 * hasBinding must tell whether there is one. Reading tries the frame value first, then the target.
 * Writing goes to the last target of the chain, from which changes are passed down to the aliases,
 * as these keep copies.
 */
#include "engine/entity/UIPropertyMapEntry.h"

#include "engine/entity/GameCoreEntity.h"
#include "engine/entity/PropertyDefinition.h"
#include "engine/entity/UIPropertySkuValue.h"

#include <algorithm>

namespace Tavrel
{
// Links are stored at both ends: if A is an alias of B, A's binding has B as its target and B's
// binding lists A in aliases. A change to one end must update the other.
template <typename T>
struct UIPropertyMapEntry<T>::TypedBinding final : UIPropertyMap::Binding
{
    using Binding::Binding;

    UIPropertyMapEntry* target = nullptr;
    std::vector<UIPropertyMapEntry*> aliases;
    T frameValue{};
    uint64_t frameValueEnds = 0; // number of the first frame that shows the original value again

    bool IsOverridden() const { return frameValueEnds > 0 && Timing::GetInstance().GetFrameNumber() < frameValueEnds; }
    bool IsIdle() const { return !target && aliases.empty() && !IsOverridden(); }

    // The map has already taken this binding out of its list, so the flag is cleared first and
    // GetBinding must not be called for this property any more. Its former aliases go on with the
    // last value that was copied into them.
    void Unlink() override
    {
        auto* self = static_cast<UIPropertyMapEntry*>(property);
        self->hasBinding = false;
        if (target)
        {
            std::erase(target->GetBinding().aliases, self);
            target->DropIdleBinding();
        }
        for (UIPropertyMapEntry* alias : aliases)
        {
            alias->GetBinding().target = nullptr;
            alias->DropIdleBinding();
        }
    }
};

// For all types

namespace
{
// The first argument only serves to deduce T inside generic lambdas.
template <typename T>
const UIPropertyMapEntry<T>* AsSameType(const UIPropertyMapEntry<T>&, const UIPropertyMapEntryGeneric& other)
{
    return other.GetType() == PropertyTypeOf<T> ? static_cast<const UIPropertyMapEntry<T>*>(&other) : nullptr;
}

template <typename T>
T Parse(const UIPropertyMapEntry<T>&, std::string_view text)
{
    return PropertyValueFromString<T>(text);
}
}

UIPropertyType UIPropertyMapEntryGeneric::GetType() const { return PropertyDeclarations::Get(declaration).type; }

UIPropertyMap& UIPropertyMapEntryGeneric::GetMap() const
{
    if (declaration < PropertyDeclarations::FirstDeclared)
        return *Visit([]<typename T>(UIPropertyMapEntry<T>& entry)
                      { return &static_cast<AddedProperty<T>&>(entry).map; });
    // A declared property is at a fixed distance from its map, so subtracting the offset from
    // DeclareFirst leads back to it. With an offset of 200, a property at address 1200 belongs to
    // the map at 1000.
    const char* map = reinterpret_cast<const char*>(this) - PropertyDeclarations::Get(declaration).offset;
    return *reinterpret_cast<UIPropertyMap*>(const_cast<char*>(map));
}

PropertyId UIPropertyMapEntryGeneric::GetName() const
{
    if (declaration < PropertyDeclarations::FirstDeclared)
        return Visit([]<typename T>(UIPropertyMapEntry<T>& entry)
                     { return static_cast<AddedProperty<T>&>(entry).name; });
    return PropertyDeclarations::Get(declaration).name;
}

GameCore::GameCoreEntity* UIPropertyMapEntryGeneric::GetOwner() const { return &GetMap().GetOwner(); }

void UIPropertyMapEntryGeneric::NotifyOwner() { GetOwner()->OnPropertyChanged(*this); }

AsciiString UIPropertyMapEntryGeneric::ToString() const
{
    return Visit([](const auto& entry) { return PropertyValueToString(entry.GetLiveValue()); });
}

void UIPropertyMapEntryGeneric::FromString(std::string_view text)
{
    Visit([&](auto& entry) { entry.SetValue(Parse(entry, text)); });
}

bool UIPropertyMapEntryGeneric::EqualsText(std::string_view text) const
{
    return Visit([&](const auto& entry) { return Parse(entry, text) == entry.GetLiveValue(); });
}

bool UIPropertyMapEntryGeneric::Equals(const UIPropertyMapEntryGeneric& other) const
{
    return Visit(
        [&](const auto& entry)
        {
            const auto* same = AsSameType(entry, other);
            return same && same->GetValue() == entry.GetValue();
        });
}

bool UIPropertyMapEntryGeneric::CopyValueFrom(const UIPropertyMapEntryGeneric& other)
{
    return Visit(
        [&](auto& entry)
        {
            const auto* same = AsSameType(entry, other);
            // This is the value that is shown, so a frame value of the other property becomes this
            // one's own.
            if (same)
                entry.SetValue(same->GetValue());
            return same != nullptr;
        });
}

bool UIPropertyMapEntryGeneric::CopyFrom(const UIPropertyMapEntryGeneric& other)
{
    return Visit(
        [&](auto& entry)
        {
            const auto* same = AsSameType(entry, other);
            if (!same)
                return false;
            const bool hasPlainValues = !entry.hasBinding && !same->hasBinding;
            if (hasPlainValues && entry.value == same->value && entry.loaded == same->loaded)
                return true; // most of them have their defaults
            // Precedes SetValue, so that a notified owner already finds the new loaded value.
            entry.loaded = same->GetChainEnd().loaded;
            entry.SetValue(same->GetValue());
            return true;
        });
}

bool UIPropertyMapEntryGeneric::SetFromSkuValue(const UIPropertySkuValueGeneric& source)
{
    return source.GetType() == GetType() &&
           Visit(
               [&]<typename T>(UIPropertyMapEntry<T>& entry)
               {
                   const auto& typed = static_cast<const UIPropertySkuValue<T>&>(source);
                   const T* found = typed.ResolveValue(Skus::GetInstance().GetCurrent());
                   if (found)
                       entry.SetValue(*found);
                   return found != nullptr;
               });
}

bool UIPropertyMapEntryGeneric::SetFromDefinition(const PropertyDefinitionGeneric& definition)
{
    return definition.type == GetType() &&
           Visit(
               [&]<typename T>(UIPropertyMapEntry<T>& entry)
               {
                   entry.SetValue(static_cast<const PropertyDefinition<T>&>(definition).defaultValue);
                   return true;
               });
}

void UIPropertyMapEntryGeneric::SaveLoadedValue()
{
    Visit(
        [](auto& entry)
        {
            if (!entry.hasBinding)
                entry.loaded = entry.value;
            else
                entry.loaded = entry.GetLiveValue();
        });
}

// For an alias this resets the end of its chain, which is where both the loaded value and SetValue
// lead. isSetFromDescription stays as it is.
void UIPropertyMapEntryGeneric::RestoreLoadedValue()
{
    Visit([](auto& entry) { entry.SetValue(entry.GetLoadedValue()); });
}

bool UIPropertyMapEntryGeneric::IsDefault() const
{
    return !isSetFromDescription && Visit([](const auto& entry) { return entry.value == entry.loaded; });
}

bool UIPropertyMapEntryGeneric::SetAliasTarget(UIPropertyMapEntryGeneric* target)
{
    return (!target || target->GetType() == GetType()) &&
           Visit([&]<typename T>(UIPropertyMapEntry<T>& entry)
                 { return entry.SetTarget(static_cast<UIPropertyMapEntry<T>*>(target)); });
}

UIPropertyMapEntryGeneric* UIPropertyMapEntryGeneric::GetAliasTarget() const
{
    return hasBinding ? Visit([](const auto& entry) -> UIPropertyMapEntryGeneric* { return entry.GetAliasTarget(); })
                      : nullptr;
}

bool UIPropertyMapEntryGeneric::HasFrameOverride() const
{
    return hasBinding && Visit([](const auto& entry) { return entry.GetBinding().IsOverridden(); });
}

void UIPropertyMapEntryGeneric::ResetFrameOverride()
{
    // The override runs on to its last frame, but with a copy of the live value. The owner isn't
    // notified.
    if (hasBinding)
        Visit([](auto& entry) { entry.GetBinding().frameValue = entry.GetLiveValue(); });
}

// Aliases were given copies of the frame value and now get the one that is shown. The binding is
// dropped only if the override has expired and no links remain.
void UIPropertyMapEntryGeneric::ForgetFrameOverride()
{
    Visit(
        [](auto& entry)
        {
            entry.PropagateToAliases();
            entry.DropIdleBinding();
        });
}

// For a specific type

template <typename T>
const T& UIPropertyMapEntry<T>::GetBoundValue() const
{
    const TypedBinding& binding = GetBinding();
    return binding.IsOverridden() ? binding.frameValue : GetLiveValue();
}

// Leaves out this property's own frame value only. An alias takes what its target shows, including
// a frame value there.
template <typename T>
const T& UIPropertyMapEntry<T>::GetLiveValue() const
{
    if (const UIPropertyMapEntry* target = hasBinding ? GetBinding().target : nullptr)
        return target->GetValue();
    return value;
}

template <typename T>
void UIPropertyMapEntry<T>::SetValue(const T& newValue)
{
    if (!hasBinding)
    {
        if (value == newValue)
            return;
        value = newValue;
        NotifyOwner();
        PropagateToAliases(); // the owner may have added some
        return;
    }
    UIPropertyMapEntry& end = const_cast<UIPropertyMapEntry&>(GetChainEnd());
    // During an override, GetValue returns the frame value and tells nothing about the property's
    // own, so that is written in any case.
    if (end.HasFrameOverride() || !(end.GetValue() == newValue))
    {
        end.value = newValue;
        end.NotifyOwner();
    }
    // Needed even if nothing changed, as SetTarget copies no value and a new alias may still hold
    // an old one.
    end.PropagateToAliases();
}

template <typename T>
void UIPropertyMapEntry<T>::PropagateToAliases()
{
    if (!hasBinding)
        return;
    // A copy, because owners are notified and may link or unlink properties.
    const std::vector<UIPropertyMapEntry*> aliases = GetBinding().aliases;
    for (UIPropertyMapEntry* alias : aliases)
    {
        // An owner notified earlier in this loop may have unlinked the alias, so its pointer is
        // only compared until it is found in the present list.
        if (!hasBinding || std::ranges::find(GetBinding().aliases, alias) == GetBinding().aliases.end())
            continue;
        if (const T current = GetValue(); !(alias->value == current))
        {
            alias->value = current;
            alias->NotifyOwner();
        }
        // Aliases further down are reached even if this copy was already right. The recursion ends
        // because SetTarget refuses cycles.
        alias->PropagateToAliases();
    }
}

template <typename T>
void UIPropertyMapEntry<T>::SetFrameOverride(const T& newValue)
{
    TypedBinding& binding = GetOrMakeBinding();
    // Determined before the binding is overwritten. Setting an equal value again only extends the
    // time, without a notification.
    const bool isShownAlready = binding.IsOverridden() && binding.frameValue == newValue;
    binding.frameValue = newValue;
    // Set in frame 10, the value is shown in frames 10 and 11 and no longer in 12. Setting it once
    // per frame therefore leaves no gap.
    binding.frameValueEnds = Timing::GetInstance().GetFrameNumber() + 2;
    if (isShownAlready)
        return;
    NotifyOwner();
    PropagateToAliases();
}

template <typename T>
UIPropertyMapEntry<T>* UIPropertyMapEntry<T>::GetAliasTarget() const
{
    return hasBinding ? GetBinding().target : nullptr;
}

template <typename T>
bool UIPropertyMapEntry<T>::SetTarget(UIPropertyMapEntry* target)
{
    // Follows the links from the new target. If A is an alias of B, making B an alias of A meets B
    // in the second step and is refused, with the existing links unchanged.
    for (const UIPropertyMapEntry* entry = target; entry; entry = entry->GetAliasTarget())
        if (entry == this)
            return false;
    Detach();
    if (target)
    {
        GetOrMakeBinding().target = target;
        target->GetOrMakeBinding().aliases.push_back(this);
    }
    // Matters if the target is null: Detach leaves this property's own binding in place, which may
    // now be idle.
    DropIdleBinding();
    return true;
}

template <typename T>
void UIPropertyMapEntry<T>::Detach()
{
    UIPropertyMapEntry* target = hasBinding ? std::exchange(GetBinding().target, nullptr) : nullptr;
    if (!target)
        return;
    std::erase(target->GetBinding().aliases, this);
    target->DropIdleBinding();
}

template <typename T>
typename UIPropertyMapEntry<T>::TypedBinding& UIPropertyMapEntry<T>::GetBinding() const
{
    return static_cast<TypedBinding&>(GetMap().GetBinding(*this));
}

template <typename T>
typename UIPropertyMapEntry<T>::TypedBinding& UIPropertyMapEntry<T>::GetOrMakeBinding()
{
    if (!hasBinding)
        GetMap().AddBinding(std::make_unique<TypedBinding>(*this));
    hasBinding = true;
    return GetBinding();
}

// A target, an alias or a running override keeps the binding. Otherwise it is destroyed, and
// references from GetBinding become invalid.
template <typename T>
void UIPropertyMapEntry<T>::DropIdleBinding()
{
    if (!hasBinding || !GetBinding().IsIdle())
        return;
    GetMap().RemoveBinding(*this);
    hasBinding = false;
}

template <typename T>
const UIPropertyMapEntry<T>& UIPropertyMapEntry<T>::GetChainEnd() const
{
    const UIPropertyMapEntry* entry = this;
    while (const UIPropertyMapEntry* target = entry->GetAliasTarget())
        entry = target;
    return *entry;
}

// The template's members are defined in this source file, so others can link only to the types
// instantiated here. A new property type needs its own line.
template class UIPropertyMapEntry<bool>;
template class UIPropertyMapEntry<AsciiString>;
template class UIPropertyMapEntry<Vector3>;
template class UIPropertyMapEntry<Vector2>;
template class UIPropertyMapEntry<float>;
template class UIPropertyMapEntry<Rotation>;
template class UIPropertyMapEntry<int32_t>;
template class UIPropertyMapEntry<Colour>;
template class UIPropertyMapEntry<Vector4>;
template class UIPropertyMapEntry<uint32_t>;
}
