#pragma once

#include "engine/core/Event.h"
#include "engine/ui/core/ProfilingReport.h"
#include "engine/ui/input/HeatMapOverlay.h"
#include "platform/app/FolderWatcher.h"
#include "platform/app/Key.h"

namespace Tavrel
{
struct VelloUIProjectConfiguration;

// For people who make the game, not for players: shows changed content while the game runs, and has keys for the
// console, the heat map of touches and the profiling report.
class DevelopmentTools
{
public:
    static void Prepare(VelloUIProjectConfiguration& project); // before the interface starts

    explicit DevelopmentTools(const AsciiString& bundle);
    DevelopmentTools(const DevelopmentTools&) = delete;
    DevelopmentTools& operator=(const DevelopmentTools&) = delete;
    ~DevelopmentTools();

    void Update();
    void Render(); // on top of everything else

private:
    void ShowChanges(const std::set<std::string>& files);
    void OnKeyChanged(App::Key key, bool isDown);

    App::FolderWatcher bundle;
    std::set<std::string> changedFiles; // files from a compilation that is still running
    bool needsRestart = false;          // something has changed that the game only reads when it begins
    ProfilingReport report;
    HeatMapOverlay heatMap;
    bool isHeatMapShown = false;
};
}
