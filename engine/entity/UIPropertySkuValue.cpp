/*
 * Keeps at most one value per SKU in a short list and answers lookups by walking it. A read goes
 * either to the exact SKU or along the chain of fallbacks, while a write replaces the entry of a
 * known SKU or appends a new one. Saving and collapsing start from the same list: the first sorts
 * pointers to its entries, the second reduces it to one entry or none.
 */
#include "engine/entity/UIPropertySkuValue.h"

#include <tinyxml.h>

#include <algorithm>

namespace Tavrel
{
template <typename T>
void UIPropertySkuValue<T>::SetValue(const SkuDefinition* sku, const T& value)
{
    for (Value& known : values)
        if (known.sku == sku)
        {
            known.value = value;
            return;
        }
    values.push_back({sku, value});
}

template <typename T>
const T* UIPropertySkuValue<T>::FindValue(const SkuDefinition* sku) const
{
    const auto found = std::find_if(values.begin(), values.end(), [&](const Value& v) { return v.sku == sku; });
    return found == values.end() ? nullptr : &found->value;
}

template <typename T>
const T* UIPropertySkuValue<T>::ResolveValue(const SkuDefinition* sku) const
{
    // If A falls back to B and B to C, and B and C have values, A gets B's. Null means that the
    // chain ended without a value.
    for (; sku; sku = sku->fallbackDefinition)
        if (const T* value = FindValue(sku))
            return value;
    return nullptr;
}

template <typename T>
bool UIPropertySkuValue<T>::RemoveValueForSku(const SkuDefinition* sku)
{
    return values.RemoveIf([&](const Value& value) { return value.sku == sku; });
}

template <typename T>
void UIPropertySkuValue<T>::WriteXml(TiXmlElement& property) const
{
    std::vector<const Value*> sorted;
    for (const Value& value : values)
        sorted.push_back(&value);
    // Sorts pointers, so the list itself keeps the order of adding while the XML follows the SKUs'
    // indices.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const Value* a, const Value* b) { return a->sku->index < b->sku->index; });

    const Skus& skus = Skus::GetInstance();
    for (const Value* value : sorted)
    {
        const AsciiString text = PropertyValueToString(value->value);
        if (value->sku == skus.GetPrimary() || value->sku == skus.GetDefault())
            property.SetAttribute("value", text.CString());
        else
        {
            TiXmlElement skuValue("skuval");
            skuValue.SetAttribute("sku", value->sku->name.CString());
            skuValue.SetAttribute("value", text.CString());
            property.InsertEndChild(skuValue);
        }
    }
}

template <typename T>
void UIPropertySkuValue<T>::CollapseToSku(const SkuDefinition* sku)
{
    const T* found = ResolveValue(sku);
    // Copied before the list is cleared, because the pointer leads into the list.
    const std::optional<T> value = found ? std::optional<T>(*found) : std::nullopt;
    values.clear();
    if (value)
        values.push_back({Skus::GetInstance().GetDefault(), *value});
}

// The method bodies are in this file, so a type needs a line here before other files can link
// against it.
template class UIPropertySkuValue<bool>;
template class UIPropertySkuValue<AsciiString>;
template class UIPropertySkuValue<Vector3>;
template class UIPropertySkuValue<Vector2>;
template class UIPropertySkuValue<float>;
template class UIPropertySkuValue<Rotation>;
template class UIPropertySkuValue<int32_t>;
template class UIPropertySkuValue<Colour>;
template class UIPropertySkuValue<Vector4>;
template class UIPropertySkuValue<uint32_t>;
}
