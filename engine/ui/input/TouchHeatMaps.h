#pragma once

#include "engine/core/BinaryWriter.h"
#include "engine/core/Vector.h"

#include <map>

namespace Tavrel
{
struct HeatMapInfo;

// How many seconds each part of the screen was touched.
struct TouchHeatMap
{
    static constexpr uint32_t LargestSide = 256;

    uint32_t width = 0;
    uint32_t height = 0;
    std::vector<float> cells; // row by row from the top

    void AddStroke(Vector2 from, Vector2 to, float seconds); // as fractions of the screen
};

// The project's heat maps. Touches are recorded in the current one, if any. Scripts select a map for each screen and
// save all maps to one file.
class TouchHeatMaps
{
public:
    explicit TouchHeatMaps(const std::vector<HeatMapInfo>& infos);

    bool Select(const AsciiString& name); // empty or unknown: none
    TouchHeatMap* GetCurrent() const { return current; }
    const TouchHeatMap* Find(const AsciiString& name) const;

    bool Load(const AsciiString& path); // replaces maps with the same names
    bool Save(const AsciiString& path) const;

private:
    std::map<AsciiString, TouchHeatMap> maps;
    TouchHeatMap* current = nullptr;
    AsciiString metadata; // JSON from tools, kept in the file
};
}
