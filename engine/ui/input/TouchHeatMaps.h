#pragma once

#include "engine/core/BinaryWriter.h"
#include "engine/core/Vector.h"

#include <map>

namespace Tavrel
{
struct HeatMapInfo;

// For how many seconds fingers were on each part of the screen.
struct TouchHeatMap
{
    static constexpr uint32_t LargestSide = 256;

    uint32_t width = 0;
    uint32_t height = 0;
    std::vector<float> cells; // row by row, from the top

    void AddStroke(Vector2 from, Vector2 to, float seconds); // as parts of the screen
};

// The heat maps that the project declares. Touches go into the current one, if there is one; scripts choose it, for
// each screen its own, and save them all into one file.
class TouchHeatMaps
{
public:
    explicit TouchHeatMaps(const std::vector<HeatMapInfo>& infos);

    bool Select(const AsciiString& name); // empty: none. One that isn't there leaves none, too.
    TouchHeatMap* GetCurrent() const { return current; }
    const TouchHeatMap* Find(const AsciiString& name) const;

    bool Load(const AsciiString& path); // takes the place of those with the same names
    bool Save(const AsciiString& path) const;

private:
    std::map<AsciiString, TouchHeatMap> maps;
    TouchHeatMap* current = nullptr;
    AsciiString metadata; // JSON that tools put into the file
};
}
