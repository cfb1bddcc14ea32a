#include "engine/ui/core/UIPropertyMapEntry.h"

#include "engine/ui/core/GameCoreEntity.h"
#include "engine/ui/core/UIPropertySkuValue.h"
#include "engine/ui/files/PropertyDefinition.h"

namespace Tavrel
{
namespace
{
template <typename T>
const UIPropertyMapEntry<T>* AsSameType(const UIPropertyMapEntryGeneric& other)
{
    return other.GetType() == PropertyTypeOf<T> ? static_cast<const UIPropertyMapEntry<T>*>(&other) : nullptr;
}
}

void UIPropertyMapEntryGeneric::NotifyOwner()
{
    if (owner)
        owner->OnPropertyChanged(*this);
}

template <typename T>
UIPropertyMapEntry<T>::~UIPropertyMapEntry()
{
    if (!binding)
        return;
    Detach();
    for (UIPropertyMapEntry* alias : binding->aliases)
    {
        alias->binding->target = nullptr;
        alias->DropIdleBinding();
    }
}

template <typename T>
const T& UIPropertyMapEntry<T>::GetLiveValue() const
{
    if (binding && binding->target)
        return binding->target->GetValue();
    if (binding && binding->getter)
        binding->getter(value);
    return value;
}

template <typename T>
void UIPropertyMapEntry<T>::SetValue(const T& newValue)
{
    UIPropertyMapEntry& end = const_cast<UIPropertyMapEntry&>(GetChainEnd());
    if (end.HasFrameOverride() || !(end.GetValue() == newValue))
    {
        end.value = newValue;
        end.NotifyOwner();
    }
    end.PropagateToAliases();
}

template <typename T>
void UIPropertyMapEntry<T>::PropagateToAliases()
{
    if (!binding)
        return;
    // Owners hear of the change, and may link and unlink properties then.
    const std::vector<UIPropertyMapEntry*> aliases = binding->aliases;
    for (UIPropertyMapEntry* alias : aliases)
    {
        if (!binding || std::find(binding->aliases.begin(), binding->aliases.end(), alias) == binding->aliases.end())
            continue;
        if (const T current = GetValue(); !(alias->value == current))
        {
            alias->value = current;
            alias->NotifyOwner();
        }
        alias->PropagateToAliases();
    }
}

template <typename T>
void UIPropertyMapEntry<T>::SetFrameOverride(const T& newValue)
{
    Binding& bound = GetBinding();
    bound.frameValue = newValue;
    bound.frameValueEnds = Timing::GetInstance().GetFrameNumber() + 2;
    NotifyOwner();
}

template <typename T>
void UIPropertyMapEntry<T>::ResetFrameOverride()
{
    if (binding)
        binding->frameValue = GetLiveValue();
}

template <typename T>
void UIPropertyMapEntry<T>::SetGetter(Delegate<void(T&)> getter)
{
    GetBinding().getter = std::move(getter);
}

template <typename T>
bool UIPropertyMapEntry<T>::Equals(const UIPropertyMapEntryGeneric& other) const
{
    const auto* same = AsSameType<T>(other);
    return same && same->GetValue() == GetValue();
}

template <typename T>
bool UIPropertyMapEntry<T>::CopyValueFrom(const UIPropertyMapEntryGeneric& other)
{
    const auto* same = AsSameType<T>(other);
    if (same)
        SetValue(T(same->GetValue()));
    return same;
}

template <typename T>
bool UIPropertyMapEntry<T>::CopyFrom(const UIPropertyMapEntryGeneric& other)
{
    const auto* same = AsSameType<T>(other);
    if (same)
        loaded = same->GetLoadedValue();
    return same && CopyValueFrom(other);
}

template <typename T>
bool UIPropertyMapEntry<T>::SetFromSkuValue(const UIPropertySkuValueGeneric& source)
{
    if (source.GetType() != PropertyTypeOf<T>)
        return false;
    const auto& typed = static_cast<const UIPropertySkuValue<T>&>(source);
    const T* found = typed.ResolveValue(Skus::GetInstance().GetCurrent());
    if (found)
        SetValue(*found);
    return found;
}

template <typename T>
bool UIPropertyMapEntry<T>::SetFromDefinition(const PropertyDefinitionGeneric& definition)
{
    if (definition.type != PropertyTypeOf<T>)
        return false;
    SetValue(static_cast<const PropertyDefinition<T>&>(definition).defaultValue);
    return true;
}

template <typename T>
std::unique_ptr<UIPropertyMapEntryGeneric> UIPropertyMapEntry<T>::Clone() const
{
    auto copy = std::make_unique<UIPropertyMapEntry>(name, GetValue());
    copy->loaded = GetLoadedValue();
    return copy;
}

template <typename T>
bool UIPropertyMapEntry<T>::SetAliasTarget(UIPropertyMapEntryGeneric* newTarget)
{
    if (newTarget && newTarget->GetType() != PropertyTypeOf<T>)
        return false;
    auto* target = static_cast<UIPropertyMapEntry*>(newTarget);
    for (const UIPropertyMapEntry* entry = target; entry; entry = entry->GetAliasTarget())
        if (entry == this)
            return false;
    Detach();
    if (target)
    {
        GetBinding().target = target;
        target->GetBinding().aliases.push_back(this);
    }
    DropIdleBinding();
    return true;
}

template <typename T>
void UIPropertyMapEntry<T>::Detach()
{
    if (!binding || !binding->target)
        return;
    UIPropertyMapEntry* target = std::exchange(binding->target, nullptr);
    std::erase(target->binding->aliases, this);
    target->DropIdleBinding();
}

template <typename T>
typename UIPropertyMapEntry<T>::Binding& UIPropertyMapEntry<T>::GetBinding()
{
    if (!binding)
        binding = std::make_unique<Binding>();
    return *binding;
}

template <typename T>
void UIPropertyMapEntry<T>::DropIdleBinding()
{
    if (binding && binding->IsIdle())
        binding.reset();
}

template <typename T>
const UIPropertyMapEntry<T>& UIPropertyMapEntry<T>::GetChainEnd() const
{
    const UIPropertyMapEntry* entry = this;
    while (const UIPropertyMapEntry* target = entry->GetAliasTarget())
        entry = target;
    return *entry;
}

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
