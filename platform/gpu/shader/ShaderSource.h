#pragma once

#include "platform/gpu/Library.h"
#include "platform/gpu/shader/ShaderTokens.h"

#include <map>
#include <optional>

namespace Gpu
{

using ShaderTokens = std::vector<ShaderToken>;

// The attribute of a member or parameter: [[attribute(2)]], [[position]]
struct ShaderMark
{
    std::string name;
    int index = 0;
};

struct ShaderVariable
{
    std::string type;
    std::string name;
    int line = 0;
    int arrayLength = 0;     // 0 if it isn't an array
    bool isWritable = false; // passed by reference
    ShaderMark mark;
};

struct ShaderStruct
{
    std::string name;
    std::vector<ShaderVariable> members;
    int line = 0;
};

struct ShaderConstant
{
    ShaderVariable variable;
    ShaderTokens value;
};

struct ShaderFunction
{
    std::string returnType;
    std::string name;
    std::vector<ShaderVariable> parameters;
    ShaderTokens body;          // including its braces
    std::optional<Stage> stage; // empty for a helper function
    int line = 0;
};

// The declarations of a shader file
struct ShaderSource
{
    std::vector<ShaderStruct> structs;
    std::vector<ShaderConstant> constants;
    std::vector<ShaderFunction> functions;

    const ShaderStruct* FindStruct(std::string_view name) const;
};

ShaderSource ParseShader(ShaderTokens tokens, ShaderError& error);

}
