#pragma once

#include "engine/render/svg/SvgDocument.h"

class TiXmlElement;

namespace Tavrel
{
// Reads shapes, groups, uses and gradients; everything else, text included, is passed by. None when the element is no
// "svg", or the bytes are no XML.
std::unique_ptr<SvgDocument> ParseSvgDocument(const TiXmlElement& root);
std::unique_ptr<SvgDocument> ParseSvgText(std::string_view text);
}
