/*
 * Reads and writes coin pictures as rows of text and measures them. Reading and writing are
 * separate branches here, because the rows are plain strings in a JSON array.
 */
#include "game/defs/DefCoinPattern.h"

#include "engine/core/Format.h"

namespace Tavrel
{
void DefCoinPattern::Bind(JsonSerializer& json)
{
    if (json.IsReading())
    {
        const json_t* lines = json.Find("rows");
        // Jansson gives a size of 0 for a null array, so a pattern without "rows" stays empty.
        for (size_t i = 0; i < json_array_size(lines); ++i)
        {
            rows.emplace_back(json_string_value(json_array_get(lines, i)));
            if (json.GetReading() && json.GetReading()->IsStrict() &&
                rows.back().View().find_first_not_of("o.") != std::string_view::npos)
                json.GetReading()->AddFault("rows", Format("\"{0}\" has more than \"o\" and \".\"", rows.back()));
        }
        return;
    }
    json_t* lines = json.Add("rows", json_array());
    for (const AsciiString& row : rows)
        json_array_append_new(lines, json_string(row.CString()));
}

// Rows may differ in length; the longest one counts, and HasCoin treats the rest of a shorter row
// as air.
size_t DefCoinPattern::GetWidth() const
{
    size_t width = 0;
    for (const AsciiString& row : rows)
        width = std::max(width, row.GetLength());
    return width;
}

void DefCoinPatternsList::BindSettings(JsonSerializer& json)
{
    json.Field("coin_entity", coin);
    json.Field("coin_width", coinWidth);
    json.Field("coin_height", coinHeight);
}
}
