#pragma once

#include "engine/core/Mutex.h"
#include "engine/ui/text/MarkupStyle.h"
#include "engine/ui/text/SizedFont.h"

namespace Tavrel
{
// The fonts for a text's characters, including changes by markup. Locks the font system during its lifetime.
class TextFonts
{
public:
    TextFonts(Font& font, float size, const MarkupStyleMap& markup);

    SizedFont& At(size_t character) const { return *fonts[markup.GetStyleIndex(character)]; }
    float GetKerning(std::u32string_view text, size_t left) const // between this character and the next
    {
        if (left + 1 >= text.size())
            return 0;
        SizedFont& own = At(left);
        return &own == &At(left + 1) ? own.GetKerning(text[left], text[left + 1]) : 0;
    }

private:
    MutexLock guard;
    const MarkupStyleMap& markup;
    std::vector<SizedFont*> fonts; // one per style
};
}
