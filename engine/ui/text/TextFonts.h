#pragma once

#include "engine/core/Mutex.h"
#include "engine/ui/text/MarkupStyle.h"
#include "engine/ui/text/SizedFont.h"

namespace Tavrel
{
// The fonts of a text's characters, as its markup changes them. Holds the font system's lock as long as it lives.
class TextFonts
{
public:
    TextFonts(Font& font, float size, const MarkupStyleMap& markup);

    SizedFont& At(size_t character) const { return *fonts[markup.GetStyleIndex(character)]; }
    float GetKerning(std::u32string_view text, size_t left) const // with the character after it
    {
        if (left + 1 >= text.size())
            return 0;
        SizedFont& own = At(left);
        return &own == &At(left + 1) ? own.GetKerning(text[left], text[left + 1]) : 0;
    }

private:
    MutexLock guard;
    const MarkupStyleMap& markup;
    std::vector<SizedFont*> fonts; // by style
};
}
