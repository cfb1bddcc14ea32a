#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
// A picture made of coins.
class DefCoinPattern : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;

    size_t GetWidth() const;
    size_t GetHeight() const { return rows.size(); }
    bool HasCoin(size_t column, size_t row) const
    {
        return row < rows.size() && column < rows[row].GetLength() && rows[row][column] == 'o';
    }

private:
    std::vector<AsciiString> rows; // from the top: "o" is a coin, "." is air
};

class DefCoinPatternsList : public DefList<DefCoinPattern>
{
public:
    DefRef<DefEntity> coin;
    int coinWidth = 10; // distance between coins
    int coinHeight = 10;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefCoinPattern>
{
    using Type = DefCoinPatternsList;
};
}
