#include "engine/ui/core/ProfilingReport.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/ui/components/ComponentLineGraph.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/core/UIDebuggerController.h"
#include "engine/ui/core/UIFrameStatistics.h"
#include "engine/ui/core/UserInterfaceManager.h"

#include <unistd.h>

#include <algorithm>
#include <fstream>

namespace Tavrel
{
namespace
{
constexpr size_t ValueCount = 90;
constexpr int Columns = 3;
constexpr int Rows = 4;
constexpr float TitleHeight = 14;
constexpr float Margin = 8;

constexpr const char* FrameTime = "milliseconds a frame";
constexpr const char* Memory = "megabytes of memory";

float GetMemoryMegabytes()
{
    size_t all = 0, resident = 0; // in pages
    std::ifstream("/proc/self/statm") >> all >> resident;
    return float(resident) * float(sysconf(_SC_PAGESIZE)) / (1024 * 1024);
}

template <typename T>
T& Make(Component& parent, const AsciiString& name, const Rectangle& place)
{
    Component* made = UserInterfaceManager::GetInstance().CreateComponentOfType(
        &parent, ComponentTypeDescriptor::Of<T>().GetName(), name);
    auto& component = static_cast<T&>(*made);
    component.position = Vector3{place.left, place.top, 0};
    component.width = place.Width();
    component.height = place.Height();
    return component;
}
}

void ProfilingReport::SetShown(bool isShown)
{
    UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    if (!isShown)
        manager.QueueRemoveScreen(ScreenName);
    else if (ComponentScreen* shown = manager.ShowScreen(ScreenName))
        shown->SetEnabled(true);
}

void ProfilingReport::OnScreenAttached()
{
    graphs.clear();
    AddGraph(FrameTime);
    AddGraph(Memory);
    for (const std::string& name : UIFrameStatistics::last.ToJson().getMemberNames())
        AddGraph(name.c_str());
    renderingStatistics.emplace();
    ListenToPublishers();
}

void ProfilingReport::OnScreenDetached()
{
    DiagnosticRegistry::GetInstance().RemoveListeners();
    renderingStatistics.reset();
    publishers.clear();
    graphs.clear();
}

// Numbers get graphs of their own; the log has the rest.
void ProfilingReport::ListenToPublishers()
{
    DiagnosticRegistry::GetInstance().AddListener(
        {.onPublisher = [this](const AsciiString& name) { publishers.push_back(name); },
         .onValue =
             [this](const AsciiString& publisher, const AsciiString& key, const Json::Value& value)
         {
             if (!value.isNumeric())
                 return Log("{0}, {1}: {2}", publisher, key, value.toStyledString());
             const auto isOfKey = [&](const Graph& graph) { return graph.name == key; };
             if (std::none_of(graphs.begin(), graphs.end(), isOfKey))
                 AddGraph(key);
             ShowValue(*std::find_if(graphs.begin(), graphs.end(), isOfKey), value.asFloat());
         }});
    for (const AsciiString& name : publishers)
        if (DiagnosticDataPublisher* publisher = DiagnosticRegistry::GetInstance().Find(name))
            publisher->PublishBuild();
}

void ProfilingReport::AddGraph(const AsciiString& name)
{
    const Vector2 size = UserInterfaceManager::GetInstance().GetLayoutSize();
    const int number = int(graphs.size());
    const float left = size.x / Columns * float(number % Columns) + Margin;
    const float top = size.y / Rows * float(number / Columns) + Margin;
    const Rectangle place = {left, top, left + size.x / Columns - 2 * Margin, top + size.y / Rows - 2 * Margin};

    Component& screen = *GetScreen();
    Make<ComponentQuad>(screen, name + " shade", place).colour = Colour::FromBytes(0, 0, 0, 150);
    auto& title = Make<ComponentText>(screen, name, {place.left + 4, place.top, place.right, place.top + TitleHeight});
    title.localiseText = false;
    title.fontSize = 10;
    title.alignment = "CenterLeft";
    auto& line = Make<ComponentLineGraph>(screen, name + " line",
                                          {place.left, place.top + TitleHeight, place.right, place.bottom - 2});
    line.graphRangePoints = int(ValueCount);
    line.graphThickness = 1.5f;
    graphs.push_back({name, &title, &line, {}});
}

void ProfilingReport::Update(float)
{
    GetScreen()->layer = GetHighestLayer();
    GetScreen()->Wake();
    const uint64_t now = Timing::GetMicroseconds();
    const float milliseconds = lastMicroseconds == 0 ? 0 : float(now - lastMicroseconds) / 1000;
    lastMicroseconds = now;
    const Json::Value counted = UIFrameStatistics::last.ToJson();
    for (Graph& graph : graphs)
        if (graph.name == FrameTime || graph.name == Memory)
            ShowValue(graph, graph.name == FrameTime ? milliseconds : GetMemoryMegabytes());
        else if (counted.isMember(graph.name.CString()))
            ShowValue(graph, counted[graph.name.CString()].asFloat());
    for (const AsciiString& name : publishers)
        if (DiagnosticDataPublisher* publisher = DiagnosticRegistry::GetInstance().Find(name))
            publisher->PublishValues();
}

void ProfilingReport::ShowValue(Graph& graph, float value)
{
    graph.values.push_back(value);
    if (graph.values.size() > ValueCount)
        graph.values.pop_front();
    float highest = 1;
    AsciiString line;
    for (const float each : graph.values)
    {
        highest = std::max(highest, each);
        line.Append(Format("{0},", each));
    }
    graph.title->text = Format("{0}: {1} (up to {2})", graph.name, int(value + 0.5f), int(highest + 0.5f));
    graph.line->graphRangeTop = highest;
    graph.line->dataPointsCsv = line;
}
}
