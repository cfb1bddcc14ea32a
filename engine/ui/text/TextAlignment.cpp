/*
 * Turns alignment words such as "TopLeft" into a TextAlignment. A text is read from the front as a
 * vertical word, then a horizontal one, and each step cuts off what it recognised, so the order of
 * the calls is the order of the words. Parsing ignores a rest it doesn't know, while IsKnown
 * accepts only texts that are used up completely or end in the word for an input field.
 */
#include "engine/ui/text/TextAlignment.h"

#include "engine/core/AsciiString.h"

namespace Tavrel
{
namespace
{
template <typename Value>
struct Word
{
    std::string_view text;
    Value value;
};

constexpr Word<VerticalAlignment> VerticalWords[] = {{"top", VerticalAlignment::Top},
                                                     {"bottom", VerticalAlignment::Bottom},
                                                     {"center", VerticalAlignment::Centre},
                                                     {"centre", VerticalAlignment::Centre}};
constexpr Word<HorizontalAlignment> HorizontalWords[] = {{"left", HorizontalAlignment::Left},
                                                         {"right", HorizontalAlignment::Right},
                                                         {"center", HorizontalAlignment::Centre},
                                                         {"centre", HorizontalAlignment::Centre}};

constexpr std::string_view InputField = "textbox";

// Without a match, the text stays as it is and the result is None, so a missing part doesn't
// disturb the next call. A text shorter than a word is just unequal to it, because substr stops at
// the end.
template <typename Value, size_t Count>
Value Take(std::string_view& text, const Word<Value> (&words)[Count])
{
    for (const Word<Value>& word : words)
        if (EqualsNoCase(text.substr(0, word.text.size()), word.text))
        {
            text.remove_prefix(word.text.size());
            return word.value;
        }
    return Value::None;
}
}

bool TextAlignment::IsKnown(std::string_view words)
{
    // Only the shortening matters here, not the returned value: "TopLeft" becomes "Left", then an
    // empty text, which counts as known.
    Take(words, VerticalWords);
    if (EqualsNoCase(words, InputField))
        return true;
    Take(words, HorizontalWords);
    return words.empty();
}

TextAlignment TextAlignment::ParseParts(std::string_view words)
{
    TextAlignment alignment;
    alignment.vertical = Take(words, VerticalWords);
    alignment.horizontal = Take(words, HorizontalWords);
    // A horizontal word rules out an input field. Only the beginning is compared, so more text may
    // follow.
    alignment.isInputField = alignment.horizontal == HorizontalAlignment::None &&
                             EqualsNoCase(words.substr(0, InputField.size()), InputField);
    return alignment;
}

TextAlignment TextAlignment::Parse(std::string_view words)
{
    const TextAlignment nothing{HorizontalAlignment::None, VerticalAlignment::None, false};
    const TextAlignment alignment = ParseParts(words);
    // "Top" keeps its None for the horizontal part, but a text without any known part gets the
    // default, centred both ways.
    return alignment == nothing ? TextAlignment() : alignment;
}
}
