#pragma once

#include "tools/compiler/Job.h"

class TiXmlElement;

namespace Tavrel::ContentCompiler
{
// Reports what a drawing uses that the game's renderer ignores, or draws differently from other programs.
void CheckDrawing(Job& job, const std::string& path, const TiXmlElement& root);
}
