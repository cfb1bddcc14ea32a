/*
 * Puts texts with right-to-left letters into screen order with FriBidi. The constructor analyses
 * the whole text once and joins its letters while they are still in reading order; Arrange then
 * reorders one line at a time from the stored `kinds` and `levels`. Those describe the reading
 * order, so the text must keep its length in between, and each line can be arranged only once.
 */
#include "engine/ui/text/RightToLeft.h"

#include <fribidi.h>

#include <algorithm>
#include <numeric>

namespace Tavrel
{
namespace
{
bool IsRightToLeft(char32_t c)
{
    return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF);
}
}

RightToLeft::RightToLeft(std::u32string& text)
{
    if (std::none_of(text.begin(), text.end(), IsRightToLeft))
        return;
    const auto length = FriBidiStrIndex(text.size());
    const std::vector<FriBidiChar> characters(text.begin(), text.end());
    kinds.resize(text.size());
    levels.resize(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    fribidi_get_bidi_types(characters.data(), length, kinds.data());
    fribidi_get_bracket_types(characters.data(), length, kinds.data(), brackets.data());
    direction = FRIBIDI_PAR_ON; // that of the first letter
    if (fribidi_get_par_embedding_levels_ex(kinds.data(), brackets.data(), length, &direction, levels.data()) == 0)
    {
        // Arrange takes empty `kinds` as the sign to leave the text alone.
        kinds.clear(); // out of memory
        return;
    }

    std::vector<FriBidiArabicProp> joints(text.size());
    fribidi_get_joining_types(characters.data(), length, joints.data());
    fribidi_join_arabic(kinds.data(), length, levels.data(), joints.data());
    std::vector<FriBidiChar> joined = characters;
    // Where two letters become one, U+FEFF fills the free place, which keeps all positions valid.
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joints.data(), joined.data());
    text.assign(joined.begin(), joined.end());
}

void RightToLeft::Arrange(std::u32string& text, MarkupStyleMap& markup, const BrokenLine& line)
{
    if (kinds.empty() || line.start >= line.end)
        return;
    std::vector<FriBidiStrIndex> sources(text.size());
    std::iota(sources.begin(), sources.end(), 0);
    const auto length = FriBidiStrIndex(line.end - line.start);
    if (fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, kinds.data(), length, FriBidiStrIndex(line.start), direction,
                             levels.data(), nullptr, sources.data()) == 0)
        return;
    const std::u32string read = text;
    // For three Hebrew letters at 0 to 2, the sources are 2, 1, 0.
    for (size_t i = line.start; i < line.end; ++i)
        text[i] = read[size_t(sources[i])];
    markup.Rearrange(sources, line.start, line.end);
}
}
