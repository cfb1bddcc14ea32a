#pragma once

#include "tools/compiler/Job.h"

class TiXmlElement;

namespace Tavrel::ContentCompiler
{
// Tells as errors what a drawing uses and the game's renderer would leave out, or draw otherwise than other programs
// do.
void CheckDrawing(Job& job, const std::string& path, const TiXmlElement& root);
}
