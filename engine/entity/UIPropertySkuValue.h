/*
 * Holds a property's values for several SKUs behind an interface that works in text, so that code
 * can load, show, copy and save properties without knowing their C++ type. The template below
 * stores typed values and turns them into text at the boundary. Lookups come in two kinds, one for
 * the exact SKU and one that follows fallbacks, and the short forms without an argument ask for
 * the current SKU.
 */
#pragma once

#include "engine/entity/IDString.h"
#include "engine/entity/PropertyText.h"
#include "engine/entity/ShortList.h"
#include "engine/entity/SkuDefinition.h"

#include <memory>
#include <optional>

class TiXmlElement;

namespace Tavrel
{
// A property's value in a description, which can differ between SKUs.
class UIPropertySkuValueGeneric
{
public:
    UIPropertySkuValueGeneric(PropertyId name, UIPropertyType type) : name(name), type(type) {}
    virtual ~UIPropertySkuValueGeneric() = default;

    PropertyId GetName() const { return name; }
    UIPropertyType GetType() const { return type; }

    virtual bool IsEmpty() const = 0;
    virtual bool HasValueForSku(const SkuDefinition* sku) const = 0; // ignores fallbacks
    virtual bool RemoveValueForSku(const SkuDefinition* sku) = 0;
    virtual AsciiString GetValueTextForSku(const SkuDefinition* sku) const = 0;
    // Replaces the value that this SKU has, or adds one.
    virtual void SetValueTextForSku(const SkuDefinition* sku, std::string_view text) = 0;

    virtual bool HasResolvedValue(const SkuDefinition* sku) const = 0; // includes fallbacks
    virtual AsciiString GetResolvedValueText(const SkuDefinition* sku) const = 0;
    bool HasValue() const { return HasResolvedValue(Skus::GetInstance().GetCurrent()); }
    AsciiString GetValueText() const { return GetResolvedValueText(Skus::GetInstance().GetCurrent()); }

    virtual void WriteXml(TiXmlElement& property) const = 0;
    virtual void CollapseToSku(const SkuDefinition* sku) = 0; // keeps only the value for this SKU, and uses it for all
    virtual std::unique_ptr<UIPropertySkuValueGeneric> Clone() const = 0;

private:
    PropertyId name;
    UIPropertyType type;
};

template <typename T>
class UIPropertySkuValue final : public UIPropertySkuValueGeneric
{
public:
    struct Value
    {
        // Not owned, and compared by address, so the definition must outlive this entry.
        const SkuDefinition* sku;
        T value;
    };

    explicit UIPropertySkuValue(PropertyId name) : UIPropertySkuValueGeneric(name, PropertyTypeOf<T>) {}

    const ShortList<Value>& GetValues() const { return values; }
    void SetValue(const SkuDefinition* sku, const T& value);
    // The pointer leads into the list. Don't keep it across a call that sets, removes or collapses
    // values.
    const T* FindValue(const SkuDefinition* sku) const;
    const T* ResolveValue(const SkuDefinition* sku) const; // uses the nearest fallback if there is none for this SKU

    bool IsEmpty() const override { return values.empty(); }
    bool HasValueForSku(const SkuDefinition* sku) const override { return FindValue(sku) != nullptr; }
    bool RemoveValueForSku(const SkuDefinition* sku) override;
    // A missing value gives the text of a default T, just as a stored default does. HasValueForSku
    // tells the two apart.
    AsciiString GetValueTextForSku(const SkuDefinition* sku) const override { return TextOf(FindValue(sku)); }
    void SetValueTextForSku(const SkuDefinition* sku, std::string_view text) override
    {
        SetValue(sku, PropertyValueFromString<T>(text));
    }
    bool HasResolvedValue(const SkuDefinition* sku) const override { return ResolveValue(sku) != nullptr; }
    AsciiString GetResolvedValueText(const SkuDefinition* sku) const override { return TextOf(ResolveValue(sku)); }
    void WriteXml(TiXmlElement& property) const override;
    void CollapseToSku(const SkuDefinition* sku) override;
    std::unique_ptr<UIPropertySkuValueGeneric> Clone() const override
    {
        // The copy has its own list, but its entries point to the same SKU definitions.
        return std::make_unique<UIPropertySkuValue>(*this);
    }

private:
    // Null stands for "no value" and is written as T(), for example 0 for an int32_t.
    static AsciiString TextOf(const T* value) { return PropertyValueToString(value ? *value : T()); }

    ShortList<Value> values; // in the order in which the SKUs were added
};
}
