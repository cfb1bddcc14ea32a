#pragma once

#include "engine/core/Rectangle.h"
#include "engine/render/RenderingStatistics.h"
#include "engine/ui/animation/UIScreen.h"

#include <deque>
#include <optional>

namespace Tavrel
{
class Component;
class ComponentGenericPage;
class ComponentLineGraph;
class ComponentSwipie;
class ComponentText;

// Shows graphs over the game, one page per subject: frame time, memory, and the work of interface and GPU in each
// frame.
class ProfilingReport : public VelloUI::UIScreen
{
public:
    static constexpr const char* ScreenName = "Tavrel_ProfilingReportingScreen";

    ProfilingReport() : UIScreen(ScreenName) {}
    ~ProfilingReport() override { ProfilingReport::OnScreenDetached(); } // it may still be visible

    void SetShown(bool isShown);
    void Update(float seconds) override;
    void OnScreenAttached() override;
    void OnScreenDetached() override;

private:
    struct Graph
    {
        AsciiString name;
        ComponentText* label;
        ComponentLineGraph* line;
        std::deque<float> values; // newest last
    };

    void AddGraph(const AsciiString& category, const AsciiString& name);
    ComponentGenericPage& GetPage(const AsciiString& category);
    static ComponentText& AddText(Component& parent, const AsciiString& name, const Rectangle& place);
    void ListenToPublishers();
    void ShowValue(Graph& graph, float value);
    void ShowScreens();

    ComponentSwipie* pages = nullptr; // null while it is hidden
    std::vector<Graph> graphs;
    std::vector<AsciiString> publishers;
    std::optional<RenderingStatistics> renderingStatistics; // only set while it is visible
    uint64_t lastMicroseconds = 0;
};
}
