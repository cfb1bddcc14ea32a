#pragma once

#include "engine/core/Event.h"
#include "engine/ui/core/ProfilingReport.h"
#include "engine/ui/input/HeatMapOverlay.h"
#include "platform/app/FolderWatcher.h"
#include "platform/app/Key.h"

namespace Tavrel
{
struct VelloUIProjectConfiguration;

// What those who make the game have in it, and players don't: changed content is shown while the game runs, and keys
// open the console, the map of touches and the report on what frames cost.
class DevelopmentTools
{
public:
    static void Prepare(VelloUIProjectConfiguration& project); // before the interface starts

    // A screen that is shown alone is built anew after a change; for others the game's code would lose their parts.
    explicit DevelopmentTools(const AsciiString& bundle, const AsciiString& singleScreen = {});
    DevelopmentTools(const DevelopmentTools&) = delete;
    DevelopmentTools& operator=(const DevelopmentTools&) = delete;
    ~DevelopmentTools();

    void Update();
    void Render(); // over everything else

private:
    void OnKeyChanged(App::Key key, bool isDown);

    void ReloadScreen();

    App::FolderWatcher bundle;
    const AsciiString singleScreen;
    std::set<std::string> changedFiles; // of a compilation that isn't done yet
    ProfilingReport report;
    HeatMapOverlay heatMap;
    bool isHeatMapShown = false;
};
}
