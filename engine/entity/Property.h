#pragma once

#include "engine/entity/UIPropertyMap.h"

namespace Tavrel
{
// Declares a property of an entity class as a member:
//
//     Property<float> width{this, "width", 100};
//
// It reads and assigns like a plain float. Every change calls OnPropertyChanged(property); compare its address with
// &width to see which property changed. If a base class already has a property of that name, that one is used.
template <typename T>
class Property final : public UIPropertyMapEntry<T>
{
public:
    template <typename Entity>
    Property(Entity* entity, const char* name, const T& value = {})
        : UIPropertyMapEntry<T>(entity->GetPropertyMap().Declare(name, PropertyTypeOf<T>, this), value)
    {
    }

    Property& operator=(const T& newValue)
    {
        this->SetValue(newValue);
        return *this;
    }
    Property& operator=(const Property& other) { return *this = other.GetValue(); }

    friend bool operator==(const Property& a, const Property& b) { return a.GetValue() == b.GetValue(); }

    operator const T&() const { return this->GetValue(); }
    const T& operator*() const { return this->GetValue(); }
    const T* operator->() const { return &this->GetValue(); }
};
}
