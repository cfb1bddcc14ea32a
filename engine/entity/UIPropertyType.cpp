/*
 * Translates between property types and their names through one table that both directions search
 * from the top. A name may match either of a row's two spellings, while a type is always written
 * in the exposed one.
 */
#include "engine/entity/UIPropertyType.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
struct TypeName
{
    UIPropertyType type;
    std::string_view exposed;
    std::string_view enumerator;
};

// A new type needs a row here, or parsing gives Invalid for its name and writing gives "Invalid"
// for its number.
constexpr TypeName Names[] = {
    {UIPropertyType::Bool, "bool", "UIPT_bool"},
    {UIPropertyType::String, "string", "UIPT_string"},
    {UIPropertyType::Vector3, "vector3", "UIPT_vector3"},
    {UIPropertyType::Vector2, "vector2", "UIPT_vector2"},
    {UIPropertyType::Float, "float", "UIPT_float"},
    {UIPropertyType::Rotation, "rotation", "UIPT_rotation"},
    {UIPropertyType::Int, "int", "UIPT_int"},
    {UIPropertyType::Colour, "colour", "UIPT_colour"},
    {UIPropertyType::Vector4, "vector4", "UIPT_Vector4"},
    {UIPropertyType::Uint, "uint", "UIPT_uint"},
    {UIPropertyType::Invalid, "Invalid", "UIPT_Invalid"},
};
}

UIPropertyType UIPropertyType_Parse(const AsciiString& name)
{
    const auto found = std::find_if(std::begin(Names), std::end(Names),
                                    [&](const TypeName& row) { return row.exposed == name || row.enumerator == name; });
    return found == std::end(Names) ? UIPropertyType::Invalid : found->type;
}

const char* UIPropertyType_ToExposedName(UIPropertyType type)
{
    const auto found =
        std::find_if(std::begin(Names), std::end(Names), [&](const TypeName& row) { return row.type == type; });
    // The pointer ends in a null character because the table's views cover whole string literals.
    return found == std::end(Names) ? "Invalid" : found->exposed.data();
}
}
