/*
 * Keeps a property's own value and, once needed, a Binding on the heap with its links to other
 * properties, a getter and an animation's value. SetValue follows the alias links to the end of
 * the chain, stores the value there and pushes it back down through the aliases, telling owners on
 * the way. Reads go from an alias to its target. Links are kept at both ends, so both must be
 * cleared before a Binding is freed.
 */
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

void UIPropertyMapEntryGeneric::SetOwner(GameCore::GameCoreEntity* owner)
{
    if (HasBinding())
        GetBindingBase().owner = owner;
    else
        ownerOrBinding = reinterpret_cast<uintptr_t>(owner);
}

void UIPropertyMapEntryGeneric::SetBindingBase(BindingBase* binding)
{
    // The owner sits in the word or the Binding that is being replaced, so it is read first and
    // put back once the new form is in place.
    GameCore::GameCoreEntity* owner = GetOwner();
    // Bindings lie at even addresses, which leaves the lowest bit free as a mark: one at 0x1000 is
    // stored as 0x1001, and GetBindingBase subtracts 1 again.
    ownerOrBinding = binding ? reinterpret_cast<uintptr_t>(binding) | 1 : 0;
    SetOwner(owner);
}

void UIPropertyMapEntryGeneric::NotifyOwner()
{
    if (GameCore::GameCoreEntity* owner = GetOwner())
        owner->OnPropertyChanged(*this);
}

template <typename T>
void UIPropertyMapEntry<T>::DropBinding()
{
    Detach();
    if (!HasBinding())
        return;
    // The list is emptied and each alias loses its target before its own Binding may go. Otherwise
    // its Detach would come back to this entry and could drop the Binding a second time.
    for (UIPropertyMapEntry* alias : std::exchange(GetBinding().aliases, {}))
    {
        alias->GetBinding().target = nullptr;
        alias->DropIdleBinding();
    }
    Binding* binding = &GetBinding();
    SetBindingBase(nullptr);
    delete binding;
}

template <typename T>
const T& UIPropertyMapEntry<T>::GetLiveValue() const
{
    if (!HasBinding())
        return value;
    if (const UIPropertyMapEntry* target = GetBinding().target)
        return target->GetValue();
    if (GetBinding().getter)
    {
        T current = value;
        GetBinding().getter(current);
        value = current;
    }
    return value;
}

template <typename T>
void UIPropertyMapEntry<T>::SetValue(const T& newValue)
{
    UIPropertyMapEntry& end = const_cast<UIPropertyMapEntry&>(GetChainEnd());
    // During an override GetValue gives the animation's value, not the stored one: with 1 stored
    // and 5 shown, writing 5 must still replace the 1.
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
    if (!HasBinding())
        return;
    // Owners hear of the change, and may link and unlink properties then.
    const std::vector<UIPropertyMapEntry*> aliases = GetBinding().aliases;
    for (UIPropertyMapEntry* alias : aliases)
    {
        // The owner of an earlier alias may have removed this link or the whole Binding, so the
        // copied pointer is looked up before it is used.
        if (!HasBinding() || std::ranges::find(GetBinding().aliases, alias) == GetBinding().aliases.end())
            continue;
        // Compares the alias's stored value, since its GetValue would read this entry and find no
        // difference.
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
    Binding& bound = GetOrMakeBinding();
    bound.frameValue = newValue;
    // Set in frame 10, it ends at 12: frames 10 and 11 show it.
    bound.frameValueEnds = Timing::GetInstance().GetFrameNumber() + 2;
    NotifyOwner();
}

template <typename T>
void UIPropertyMapEntry<T>::ResetFrameOverride()
{
    // This doesn't end the override, as frameValueEnds stays; it shows the live value as of now
    // until then.
    if (HasBinding())
        GetBinding().frameValue = GetLiveValue();
}

template <typename T>
void UIPropertyMapEntry<T>::SetGetter(Delegate<void(T&)> getter)
{
    GetOrMakeBinding().getter = std::move(getter);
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
    // The copy is needed because GetValue returns a reference, which the write may change if both
    // properties share a chain.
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
    // The clone of an alias gets the value shown now and stands alone. The constructor takes that
    // value as the loaded one too, so the next line corrects it.
    auto copy = std::make_unique<AddedProperty<T>>(GetName(), GetValue());
    static_cast<UIPropertyMapEntry&>(*copy).loaded = GetLoadedValue();
    return copy;
}

template <typename T>
bool UIPropertyMapEntry<T>::SetAliasTarget(UIPropertyMapEntryGeneric* newTarget)
{
    if (newTarget && newTarget->GetType() != PropertyTypeOf<T>)
        return false;
    auto* target = static_cast<UIPropertyMapEntry*>(newTarget);
    // With B already an alias of A, making A an alias of B walks B, then A, and is refused. This
    // comes before Detach, so a refused call keeps the old link.
    for (const UIPropertyMapEntry* entry = target; entry; entry = entry->GetAliasTarget())
        if (entry == this)
            return false;
    Detach();
    if (target)
    {
        GetOrMakeBinding().target = target;
        target->GetOrMakeBinding().aliases.push_back(this);
    }
    DropIdleBinding();
    return true;
}

template <typename T>
void UIPropertyMapEntry<T>::Detach()
{
    UIPropertyMapEntry* target = HasBinding() ? std::exchange(GetBinding().target, nullptr) : nullptr;
    if (!target)
        return;
    std::erase(target->GetBinding().aliases, this);
    target->DropIdleBinding();
}

template <typename T>
typename UIPropertyMapEntry<T>::Binding& UIPropertyMapEntry<T>::GetOrMakeBinding()
{
    if (!HasBinding())
        SetBindingBase(new Binding);
    return GetBinding();
}

template <typename T>
void UIPropertyMapEntry<T>::DropIdleBinding()
{
    if (HasBinding() && GetBinding().IsIdle())
        DropBinding();
}

template <typename T>
const UIPropertyMapEntry<T>& UIPropertyMapEntry<T>::GetChainEnd() const
{
    const UIPropertyMapEntry* entry = this;
    while (const UIPropertyMapEntry* target = entry->GetAliasTarget())
        entry = target;
    return *entry;
}

// The bodies are in this file, so each type needs a line here and an extern one in the header.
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
