/*
 * Keeps named grids that add up how long each part of the screen was touched, and reads and writes
 * them as one binary file. The project's list creates the maps, and at most one is current and
 * meant for recording. AddStroke spreads the time of a movement over the cells it crosses. The
 * script functions select the current map and save all maps to the path in the project's settings.
 */
#include "engine/ui/input/TouchHeatMaps.h"

#include "engine/core/Log.h"
#include "engine/core/Path.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"

#include <algorithm>
#include <cmath>

namespace Tavrel
{
namespace
{
constexpr uint32_t ByteOrder = 0x01020304;
constexpr uint32_t FileVersion = 2;
constexpr uint32_t DefaultSide = 128;

uint32_t ToSide(uint32_t wanted)
{
    // Rounds up to a power of two after capping: 0 gives 128, 100 gives 128, and 300 gives 256.
    return wanted == 0 ? DefaultSide : std::bit_ceil(std::min(wanted, TouchHeatMap::LargestSide));
}

TouchHeatMap ReadMap(BinaryReader& reader)
{
    // Values in braces are evaluated from left to right, so the width is read before the height,
    // as Save writes them.
    TouchHeatMap map{reader.ReadU32(), reader.ReadU32(), {}};
    const auto isSide = [](uint32_t side) { return side > 0 && side <= TouchHeatMap::LargestSide; };
    // The sides come from the file and are checked before they decide how much memory to allocate.
    // On failure the map has no cells.
    if (!isSide(map.width) || !isSide(map.height))
        reader.Fail();
    else
        map.cells.resize(size_t(map.width) * map.height);
    for (float& cell : map.cells)
        cell = reader.ReadFloat();
    return map;
}

ScriptResult SetCurrentTouchHeatMap(Component*, AsciiString name)
{
    TouchHeatMaps* maps = UserInterfaceManager::GetInstance().GetHeatMaps();
    // In a project without heat maps, selecting none is fine, and only a real name is logged as a
    // failure.
    if (maps ? !maps->Select(name) : !name.IsEmpty())
        Log("SetCurrentTouchHeatMap failed. {0}", name);
    return ScriptResult::Continue;
}

ScriptResult SaveHeatMaps(Component*)
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    if (!manager.GetHeatMaps() || !manager.GetHeatMaps()->Save(manager.GetProjectInfo().saveFilePath))
        Log("SaveHeatMaps failed.");
    return ScriptResult::Continue;
}

const ScriptFunction functions[] = {
    {"SetCurrentTouchHeatMap", SetCurrentTouchHeatMap,
     "@Function: SetCurrentTouchHeatMap(string heatMapName)@Description:  Set the current Touch HeatMap.\n@Param 1: "
     "heatMapName: The name of the desired heat map. Use  to set to none."},
    {"SaveHeatMaps", SaveHeatMaps,
     "@Function: SaveHeatMaps()@Description:  Saves currently loaded Touch Heat Maps\n\n"},
};
}

// Walks the stroke in steps of less than a cell, and each step adds an equal share, so the shares
// add up to the given seconds. Half the width of a map with 128 columns is 64 cells and takes 65
// steps. A finger that rests takes one step, and its cell gets all the time.
void TouchHeatMap::AddStroke(Vector2 from, Vector2 to, float seconds)
{
    const Vector2 stroke = {(to.x - from.x) * float(width), (to.y - from.y) * float(height)};
    const int steps = 1 + int(std::min(std::max(std::abs(stroke.x), std::abs(stroke.y)), float(LargestSide)));
    // A position of 1.0 would give column 128 of 128, so it is moved back to 127; positions off
    // the screen count for the nearest edge.
    const auto toCell = [](float part, uint32_t side)
    { return size_t(std::clamp(part * float(side), 0.0f, float(side - 1))); };
    for (int i = 1; i <= steps; ++i)
    {
        const float done = float(i) / float(steps);
        const size_t column = toCell(from.x + (to.x - from.x) * done, width);
        const size_t row = toCell(from.y + (to.y - from.y) * done, height);
        cells[row * width + column] += seconds / float(steps);
    }
}

TouchHeatMaps::TouchHeatMaps(const std::vector<HeatMapInfo>& infos)
{
    for (const HeatMapInfo& info : infos)
    {
        const uint32_t width = ToSide(info.width);
        const uint32_t height = ToSide(info.height);
        // The first of several infos with the same name wins. If several new maps are marked as
        // default, the last one becomes current. The pointer stays valid because a std::map
        // doesn't move its elements when others are added.
        const auto [place, isNew] =
            maps.try_emplace(info.name, TouchHeatMap{width, height, std::vector<float>(size_t(width) * height)});
        if (isNew && info.isDefault)
            current = &place->second;
    }
}

const TouchHeatMap* TouchHeatMaps::Find(const AsciiString& name) const
{
    const auto found = maps.find(name);
    return found == maps.end() ? nullptr : &found->second;
}

bool TouchHeatMaps::Select(const AsciiString& name)
{
    const auto found = maps.find(name);
    // An unknown name also ends the current selection, but returns false; only a blank name counts
    // as a wish for none.
    current = found == maps.end() ? nullptr : &found->second;
    return current || name.Trim().IsEmpty();
}

bool TouchHeatMaps::Load(const AsciiString& path)
{
    if (path.Trim().IsEmpty())
    {
        Log("No heat maps file specified.");
        return false;
    }
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load(PathNormalize(path));
    if (!bytes)
    {
        Log("Failed to open file. {0}", path);
        return false;
    }
    BinaryReader reader(*bytes, ByteOrder);
    // A wrong version only marks the reader as failed; the loop below then reads no maps, and the
    // common check reports it.
    if (reader.ReadU32() != FileVersion)
        reader.Fail();
    const AsciiString readMetadata = reader.ReadString();
    // Maps are read into a separate container, so a file that fails halfway leaves the present
    // maps and metadata as they were.
    std::map<AsciiString, TouchHeatMap> readMaps;
    for (uint32_t left = reader.ReadCount(); left > 0 && !reader.HasFailed(); --left)
    {
        const AsciiString name = reader.ReadString();
        readMaps[name] = ReadMap(reader);
    }
    if (reader.HasFailed())
    {
        Log("Failed loading heat maps.");
        return false;
    }
    // Metadata may be missing, but if there is any, it must be valid JSON. The parsed value is
    // dropped, since Save writes the text back unchanged.
    if (Json::Value parsed; !readMetadata.IsEmpty() && !ParseJsonText(readMetadata.View(), parsed))
    {
        Log("Failed loading heat maps. Metadata parse failed: {0}", readMetadata);
        return false;
    }
    metadata = readMetadata;
    // Maps that the project doesn't know are added, and those missing from the file keep their
    // contents.
    for (auto& [name, map] : readMaps)
        if (!name.IsEmpty())
            maps[name] = std::move(map); // replaces it in place, so the current map stays selected
    return true;
}

bool TouchHeatMaps::Save(const AsciiString& path) const
{
    if (path.Trim().IsEmpty())
        return false;
    // The order of the writes is the file format and must match Load and ReadMap. The number of
    // cells isn't written, because it follows from width and height.
    BinaryWriter writer(ByteOrder);
    writer.WriteU32(FileVersion);
    writer.WriteString(metadata.View());
    writer.WriteU32(uint32_t(maps.size()));
    for (const auto& [name, map] : maps)
    {
        writer.WriteString(name.View());
        writer.WriteU32(map.width);
        writer.WriteU32(map.height);
        for (const float cell : map.cells)
            writer.WriteFloat(cell);
    }
    if (FileSystem::GetInstance().Save(PathNormalize(path), writer.GetBytes(), FileSystem::AnyRoot))
        return true;
    Log("Failed to save to file: {0}", path);
    return false;
}
}
