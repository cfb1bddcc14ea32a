#pragma once

#include "tools/compiler/Job.h"

class TiXmlDocument;

namespace Tavrel::ContentCompiler
{
// Reads a source as XML. False when it isn't well formed, which is told as an error with its line.
bool ReadXml(Job& job, const std::string& path, TiXmlDocument& document);
}
