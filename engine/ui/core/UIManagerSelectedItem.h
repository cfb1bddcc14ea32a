#pragma once

#include <cstdint>

namespace Tavrel
{
// The selected item in an editor: a number whose meaning depends on the item's type.
class UIManagerSelectedItemGeneric
{
public:
    explicit UIManagerSelectedItemGeneric(uint64_t value) : value(value) {}
    virtual ~UIManagerSelectedItemGeneric() = default;

    virtual const char* GetTypeName() const { return "UIManagerSelectedItemGeneric"; }
    virtual bool IsEmpty() const { return false; }
    bool operator==(const UIManagerSelectedItemGeneric& other) const { return value == other.value; }

private:
    uint64_t value;
};

// Nothing is selected.
class UIManagerSelectedItemEmpty final : public UIManagerSelectedItemGeneric
{
public:
    UIManagerSelectedItemEmpty() : UIManagerSelectedItemGeneric(0) {}

    const char* GetTypeName() const override { return "UIManagerSelectedItemEmpty"; }
    bool IsEmpty() const override { return true; }
};
}
