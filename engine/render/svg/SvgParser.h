#pragma once

#include "engine/render/svg/SvgDocument.h"

class TiXmlElement;

namespace Tavrel
{
// Reads shapes, groups, uses and gradients, and ignores everything else, including text. Null if the bytes aren't XML
// or the first element isn't "svg".
std::unique_ptr<SvgDocument> ParseSvgDocument(const TiXmlElement& root);
std::unique_ptr<SvgDocument> ParseSvgText(std::string_view text);
}
