/*
 * Reads a property of the parent, looks up the other component and its property, and writes the
 * value as text on each call of ApplyToTarget. If one of the three isn't found, nothing is
 * written. A single coordinate can be picked by name; CoordinateToString does this, and "All"
 * bypasses it.
 */
#include "engine/ui/components/UIModifierPropertyCopy.h"

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<UIModifierPropertyCopy, UIModifier> registration("UIModifierPropertyCopy");

// One coordinate as text; empty if the property doesn't have it. Values without coordinates are copied whole.
AsciiString CoordinateToString(const UIPropertyMapEntryGeneric& property, const AsciiString& name)
{
    constexpr std::string_view Names[] = {"x", "y", "z", "w"};
    return WithPropertyType(property.GetType(),
                            [&]<typename T>() -> AsciiString
                            {
                                if constexpr (std::is_base_of_v<Vector3, T> || std::is_same_v<T, Vector2> ||
                                              std::is_same_v<T, Vector4>)
                                {
                                    const T& value = static_cast<const UIPropertyMapEntry<T>&>(property).GetValue();
                                    // The size tells the number of coordinates: 2 for Vector2, so
                                    // "z" isn't found there and the text stays empty.
                                    for (int i = 0; i < int(sizeof(T) / sizeof(float)); ++i)
                                        if (name.EqualsNoCase(Names[i]))
                                            return PropertyValueToString(value[i]);
                                    return {};
                                }
                                else
                                    return property.ToString();
                            });
}
}

void UIModifierPropertyCopy::ApplyToTarget(Component& source)
{
    const UIPropertyMapEntryGeneric* from = source.FindProperty(sourceProperty);
    // An empty path means that no target is chosen, and isn't looked up.
    Component* target = from && !targetComponent->IsEmpty() ? FindComponent(*targetComponent) : nullptr;
    UIPropertyMapEntryGeneric* to = target ? target->FindProperty(targetProperty) : nullptr;
    if (to)
        to->FromString(sourcePropertyComponent == AsciiString("All")
                           ? from->ToString()
                           : CoordinateToString(*from, sourcePropertyComponent));
}
}
