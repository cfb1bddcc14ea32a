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

    // Only a screen that is shown alone is reloaded after a change: the game's code uses the parts of the others.
    explicit DevelopmentTools(const AsciiString& bundle, const AsciiString& singleScreen = {});
    DevelopmentTools(const DevelopmentTools&) = delete;
    DevelopmentTools& operator=(const DevelopmentTools&) = delete;
    ~DevelopmentTools();

    void Update();
    void Render(); // on top of everything else

private:
    void OnKeyChanged(App::Key key, bool isDown);

    void ReloadScreen();

    App::FolderWatcher bundle;
    const AsciiString singleScreen;
    std::set<std::string> changedFiles; // files from a compilation that is still running
    ProfilingReport report;
    HeatMapOverlay heatMap;
    bool isHeatMapShown = false;
};
}
