#pragma once

#include "platform/gpu/shader/ShaderSource.h"

#include <memory>

namespace Gpu
{

// Every texture argument n is the uniform "textureN"; the values of buffer 1 are an array of float4, named by stage.
constexpr std::string_view VertexDataName = "vertexData";
constexpr std::string_view FragmentDataName = "fragmentData";
constexpr int UniformBufferIndex = 1;

// Translates the subset of the Metal shading language that our shaders use into GLSL ES 3, one text for each vertex and
// fragment function. Line numbers stay the same.
std::vector<std::shared_ptr<Function>> TranslateShader(std::string_view source, ShaderError& error);

}
