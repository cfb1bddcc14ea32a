#pragma once

#include "engine/render/RenderingStatistics.h"
#include "engine/ui/animation/UIScreen.h"

#include <deque>
#include <optional>

namespace Tavrel
{
class ComponentLineGraph;
class ComponentText;

// Shows over the game how long its frames take, what the interface and the GPU do in each of them, and the program's
// memory.
class ProfilingReport : public VelloUI::UIScreen
{
public:
    static constexpr const char* ScreenName = "Tavrel_ProfilingReportingScreen";

    ProfilingReport() : UIScreen(ScreenName) {}

    void SetShown(bool isShown);
    void Update(float seconds) override;
    void OnScreenAttached() override;
    void OnScreenDetached() override;

private:
    struct Graph
    {
        AsciiString name;
        ComponentText* title;
        ComponentLineGraph* line;
        std::deque<float> values; // the newest last
    };

    void AddGraph(const AsciiString& name);
    void ListenToPublishers();
    void ShowValue(Graph& graph, float value);

    std::vector<Graph> graphs;
    std::vector<AsciiString> publishers;
    std::optional<RenderingStatistics> renderingStatistics; // only while it is shown
    uint64_t lastMicroseconds = 0;
};
}
