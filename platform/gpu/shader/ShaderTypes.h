#pragma once

#include "platform/gpu/Library.h"

#include <string_view>

namespace Gpu
{

// Float types of buffers and attributes
struct DataTypeInfo
{
    std::string_view name;       // in our sources
    std::string_view translated; // in GLSL
    DataType type;
    size_t size;
    size_t alignment;
};

const DataTypeInfo* FindDataType(std::string_view name);
const DataTypeInfo& InfoOf(DataType type);

// The GLSL word for one of our sources: a type, a function, or the same word if GLSL has it too. Names that GLSL
// reserves get a suffix.
std::string TranslateWord(std::string_view word);

}
