/*
 * Picks one sized font for each markup style, in the styles' order, so that a style's index finds
 * its font.
 */
#include "engine/ui/text/TextFonts.h"

#include "engine/ui/text/FontSystem.h"

namespace Tavrel
{
TextFonts::TextFonts(Font& font, float size, const MarkupStyleMap& markup)
    : guard(FontSystem::GetInstance().GetLock()), markup(markup)
{
    for (const MarkupStyle& style : markup.GetStyles())
        fonts.push_back(&(style.font ? *style.font : font).AtSize(style.ApplyToSize(int(size))));
}
}
