#pragma once

#include "tools/compiler/Job.h"

namespace Tavrel::ContentCompiler
{
// Whether the bundle gets this picture: a drawing, or a file that is ready to use. An atlas, if one is given, is a
// folder of drawings or a ready file, too.
bool HasPicture(Job& job, const std::string& atlas, const std::string& picture);
}
