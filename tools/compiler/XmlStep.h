#pragma once

#include "tools/compiler/Job.h"

class TiXmlDocument;

namespace Tavrel::ContentCompiler
{
// Parses a source as XML. Reports an error with its line and returns false if it isn't well formed.
bool ReadXml(Job& job, const std::string& path, TiXmlDocument& document);
}
