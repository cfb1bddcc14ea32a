#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Colour.h"
#include "engine/core/Vector.h"

namespace Tavrel
{
// The ten types of property values. Files store these numbers.
enum class UIPropertyType : uint32_t
{
    Bool = 1,
    String = 2,
    Vector3 = 3,
    Vector2 = 4,
    Float = 5,
    Rotation = 6,
    Int = 7,
    Colour = 8,
    Vector4 = 9,
    Uint = 10,
    Invalid = 255
};

// Angles in degrees; a separate type to tell them from vectors.
struct Rotation : Vector3
{
    constexpr Rotation(Vector3 angles = {}) : Vector3(angles) {}
    constexpr Rotation(float x, float y, float z) : Vector3{x, y, z} {}
};

// The type's number. Fails to compile for types that can't be properties.
template <typename T>
inline constexpr UIPropertyType PropertyTypeOf = UIPropertyType::Invalid;
template <>
inline constexpr UIPropertyType PropertyTypeOf<bool> = UIPropertyType::Bool;
template <>
inline constexpr UIPropertyType PropertyTypeOf<AsciiString> = UIPropertyType::String;
template <>
inline constexpr UIPropertyType PropertyTypeOf<Vector3> = UIPropertyType::Vector3;
template <>
inline constexpr UIPropertyType PropertyTypeOf<Vector2> = UIPropertyType::Vector2;
template <>
inline constexpr UIPropertyType PropertyTypeOf<float> = UIPropertyType::Float;
template <>
inline constexpr UIPropertyType PropertyTypeOf<Rotation> = UIPropertyType::Rotation;
template <>
inline constexpr UIPropertyType PropertyTypeOf<int32_t> = UIPropertyType::Int;
template <>
inline constexpr UIPropertyType PropertyTypeOf<Colour> = UIPropertyType::Colour;
template <>
inline constexpr UIPropertyType PropertyTypeOf<Vector4> = UIPropertyType::Vector4;
template <>
inline constexpr UIPropertyType PropertyTypeOf<uint32_t> = UIPropertyType::Uint;

// Calls function.operator()<T>() with the C++ type. Returns a default value for Invalid.
template <typename Function>
auto WithPropertyType(UIPropertyType type, Function&& function)
{
    switch (type)
    {
    case UIPropertyType::Bool: return function.template operator()<bool>();
    case UIPropertyType::String: return function.template operator()<AsciiString>();
    case UIPropertyType::Vector3: return function.template operator()<Vector3>();
    case UIPropertyType::Vector2: return function.template operator()<Vector2>();
    case UIPropertyType::Float: return function.template operator()<float>();
    case UIPropertyType::Rotation: return function.template operator()<Rotation>();
    case UIPropertyType::Int: return function.template operator()<int32_t>();
    case UIPropertyType::Colour: return function.template operator()<Colour>();
    case UIPropertyType::Vector4: return function.template operator()<Vector4>();
    case UIPropertyType::Uint: return function.template operator()<uint32_t>();
    case UIPropertyType::Invalid: break;
    }
    return decltype(function.template operator()<bool>())();
}

// Accepts "vector3" and "UIPT_vector3"; case-sensitive. Returns Invalid for anything else.
UIPropertyType UIPropertyType_Parse(const AsciiString& name);
const char* UIPropertyType_ToExposedName(UIPropertyType type);
}
