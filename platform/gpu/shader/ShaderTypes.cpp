/*
 * Maps the type and function names of our Metal sources to GLSL and gives the memory layout of the
 * float types. FindDataType searches a small table by name and InfoOf indexes the same table by
 * enum value. TranslateWord works apart from it, with two word lists of its own that cover more
 * words but hold no sizes.
 */
#include "platform/gpu/shader/ShaderTypes.h"

#include <array>
#include <unordered_map>
#include <unordered_set>

namespace Gpu
{

// InfoOf uses the enum value as the index, so the rows must stay in the order of DataType's
// values, from 0. A float3 takes 16 bytes like a float4, and a float3x3 is three such columns: 3 *
// 16 = 48.
static constexpr std::array<DataTypeInfo, 6> DataTypes = {{
    {"float", "float", DataType::Float, 4, 4},
    {"float2", "vec2", DataType::Float2, 8, 8},
    {"float3", "vec3", DataType::Float3, 16, 16},
    {"float4", "vec4", DataType::Float4, 16, 16},
    {"float3x3", "mat3", DataType::Float3x3, 48, 16},
    {"float4x4", "mat4", DataType::Float4x4, 64, 16},
}};

const DataTypeInfo* FindDataType(std::string_view name)
{
    // Both spellings of a matrix share one row: "matrix_float4x4" is looked up as "float4x4".
    if (name.starts_with("matrix_"))
        name.remove_prefix(7);
    for (const DataTypeInfo& info : DataTypes)
    {
        if (info.name == name)
            return &info;
    }
    // Types without a row, such as "half" or "int2", give null.
    return nullptr;
}

const DataTypeInfo& InfoOf(DataType type) { return DataTypes[static_cast<size_t>(type)]; }

size_t SizeOf(DataType type) { return InfoOf(type).size; }

std::string TranslateWord(std::string_view word)
{
    static const std::unordered_map<std::string_view, std::string_view> Translations = {
        {"float2", "vec2"},
        {"float3", "vec3"},
        {"float4", "vec4"},
        {"half", "float"},
        {"half2", "vec2"},
        {"half3", "vec3"},
        {"half4", "vec4"},
        {"int2", "ivec2"},
        {"int3", "ivec3"},
        {"int4", "ivec4"},
        {"uint2", "uvec2"},
        {"uint3", "uvec3"},
        {"uint4", "uvec4"},
        {"bool2", "bvec2"},
        {"bool3", "bvec3"},
        {"bool4", "bvec4"},
        {"float2x2", "mat2"},
        {"float3x3", "mat3"},
        {"float4x4", "mat4"},
        {"half3x3", "mat3"},
        {"half4x4", "mat4"},
        {"matrix_float3x3", "mat3"},
        {"matrix_float4x4", "mat4"},
        {"rsqrt", "inversesqrt"},
        {"dfdx", "dFdx"},
        {"dfdy", "dFdy"},
        {"atan2", "atan"},
        {"fabs", "abs"},
        {"fmin", "min"},
        {"fmax", "max"},
        {"constexpr", "const"},
    };
    static const std::unordered_set<std::string_view> Reserved = {
        "in",       "out",       "inout",  "uniform",   "varying", "attribute", "texture",   "sample",
        "input",    "output",    "common", "filter",    "active",  "flat",      "smooth",    "centroid",
        "lowp",     "mediump",   "highp",  "precision", "layout",  "patch",     "coherent",  "shared",
        "resource", "invariant", "buffer", "partition", "discard", "fixed",     "main",      "vec2",
        "vec3",     "vec4",      "mat2",   "mat3",      "mat4",    "superp",    "subroutine"};

    // A translation is returned as it is and gets no suffix: "half3" becomes "vec3", but a
    // variable called "vec3" in the source becomes "vec3_". Words in neither list stay unchanged.
    if (auto translation = Translations.find(word); translation != Translations.end())
        return std::string(translation->second);
    return Reserved.contains(word) ? std::string(word) + "_" : std::string(word);
}

}
