/*
 * Shows measurements as line graphs on the pages of a screen. Attaching the screen builds the
 * pages and the fixed graphs and starts listening to publishers, whose numeric values get graphs
 * when they first arrive. Update then takes measurements, asks the publishers for theirs, and
 * sends each number through ShowValue, which keeps a short history and redraws the line. The
 * graphs point to components of the screen, so they are dropped when it is detached.
 */
#include "engine/ui/core/ProfilingReport.h"

#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/ui/components/ComponentButton.h"
#include "engine/ui/components/ComponentLineGraph.h"
#include "engine/ui/components/ComponentQuad.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentSwipiePage.h"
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
// The length of a graph's history and also the number of points on its horizontal axis.
constexpr size_t ValueCount = 90;
constexpr int Columns = 3;
constexpr int Rows = 3;
constexpr float TitleHeight = 30;
constexpr float LabelHeight = 14;
constexpr float Margin = 8;

// Serves as the category of the page, by which GetPage finds it, and as the start of its title.
constexpr const char* InterfacePage = "Interface";
// This name and the two below are both the labels of their graphs and what Update compares to
// choose the measurement.
constexpr const char* FrameTime = "milliseconds a frame";
constexpr const char* Memory = "megabytes of memory";
constexpr const char* TextureMemory = "megabytes of textures";

// The second number in this file of Linux is the resident memory in pages. With pages of 4096
// bytes, 25600 of them give 100 megabytes.
float GetMemoryMegabytes()
{
    size_t all = 0, resident = 0; // in pages
    std::ifstream("/proc/self/statm") >> all >> resident;
    return float(resident) * float(sysconf(_SC_PAGESIZE)) / (1024 * 1024);
}

// The cast relies on the manager creating exactly the type whose name it is given. The place is
// relative to the parent.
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
    lastMicroseconds = 0; // the time for which it was hidden doesn't count
    const Vector2 size = UserInterfaceManager::GetInstance().GetLayoutSize();
    GetScreen()->inputEnabled = true;
    // The pages must exist before the first AddGraph, which looks for its category among them.
    pages = &Make<ComponentSwipie>(*GetScreen(), "displaysSwipie", {0, 0, size.x, size.y});
    pages->inputEnabled = true;
    auto& close = Make<ComponentButton>(*GetScreen(), "closeBtn", {size.x - TitleHeight, 0, size.x, TitleHeight});
    close.inputEnabled = true;
    close.pressedEvent.Add([this](Component&, bool&) { SetShown(false); });
    AddText(close, "cross", {0, 0, TitleHeight, TitleHeight}).text = "X";

    AddGraph("Program", FrameTime);
    AddGraph("Program", Memory);
    AddGraph("Program", TextureMemory);
    // One graph for each statistic, named like its JSON member, so that Update can find the value
    // by the graph's name.
    for (const std::string& name : UIFrameStatistics::last.ToJson().getMemberNames())
        AddGraph(InterfacePage, name.c_str());
    renderingStatistics.emplace();
    ListenToPublishers();
}

void ProfilingReport::OnScreenDetached()
{
    // The listeners capture this object and use the graphs and pages, so they go before the rest
    // is cleared.
    DiagnosticRegistry::GetInstance().RemoveListeners();
    renderingStatistics.reset();
    publishers.clear();
    graphs.clear();
    pages = nullptr;
}

// Shows published numbers as graphs; everything else is in the log.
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
             // The graph is added before the search below, so that search always finds one.
             if (std::none_of(graphs.begin(), graphs.end(), isOfKey))
                 AddGraph(publisher, key);
             ShowValue(*std::find_if(graphs.begin(), graphs.end(), isOfKey), value.asFloat());
         }});
    // Publishers are kept by name and looked up again for each use, so one that has gone is
    // skipped.
    for (const AsciiString& name : publishers)
        if (DiagnosticDataPublisher* publisher = DiagnosticRegistry::GetInstance().Find(name))
            publisher->PublishBuild();
}

ComponentText& ProfilingReport::AddText(Component& parent, const AsciiString& name, const Rectangle& place)
{
    auto& text = Make<ComponentText>(parent, name, place);
    text.localiseText = false;
    text.fontSize = 10;
    text.alignment = "CenterLeft";
    return text;
}

// The page for a category. It is created with the category's first graph.
ComponentGenericPage& ProfilingReport::GetPage(const AsciiString& category)
{
    for (int i = 0; i < pages->GetPageCount(); ++i)
        if (pages->GetPage(i)->userData == category)
            return *pages->GetPage(i);
    // Raising the number of pages adds one at the end, which is then fetched as the last. The
    // order of pages is thus the order in which categories first appear.
    pages->numPages = pages->GetPageCount() + 1;
    ComponentGenericPage& page = *pages->GetPage(pages->GetPageCount() - 1);
    page.userData = category;
    page.width = pages->width;
    page.height = pages->height;
    Make<ComponentQuad>(page, "pageBacking", {0, 0, page.width, page.height}).colour = Colour::FromBytes(0, 0, 0, 150);
    // ShowScreens finds this text by its name "title".
    AddText(page, "title", {Margin, 0, page.width, TitleHeight}).text = category;
    return page;
}

void ProfilingReport::AddGraph(const AsciiString& category, const AsciiString& name)
{
    ComponentGenericPage& page = GetPage(category);
    // The graphs already on the page give the position of the new one, so this has to be counted
    // before it is added to the list.
    const auto number = std::count_if(graphs.begin(), graphs.end(),
                                      [&](const Graph& graph) { return graph.label->GetUIParent() == &page; });
    const Vector2 size = {page.width / Columns, (page.height - TitleHeight) / Rows};
    // Fills rows from left to right. On a page of 900 by 630, a cell is 300 by 200; the fifth
    // graph has number 4, so column 1 and row 1, and starts at 308, 230. It ends at 592, 422, and
    // its label takes the top 14 units.
    const Vector2 start = {size.x * float(number % Columns) + Margin, size.y * float(number / Columns) + TitleHeight};
    const Vector2 end = start + size - Vector2{2 * Margin, Margin};
    auto& line = Make<ComponentLineGraph>(page, name + " line", {start.x, start.y + LabelHeight, end.x, end.y});
    line.graphRangePoints = int(ValueCount);
    line.graphThickness = 1.5f;
    graphs.push_back({name, &AddText(page, name, {start.x, start.y, end.x, start.y + LabelHeight}), &line, {}});
}

void ProfilingReport::Update(float)
{
    // Set anew in each frame, as other screens may have opened since.
    GetScreen()->layer = GetHighestLayer();
    GetScreen()->Wake();
    const uint64_t now = Timing::GetMicroseconds();
    // The first frame after attaching has no predecessor, so it counts as 0 instead of the whole
    // time since the clock started.
    const float milliseconds = lastMicroseconds == 0 ? 0 : float(now - lastMicroseconds) / 1000;
    lastMicroseconds = now;
    ShowScreens();
    const Json::Value counted = UIFrameStatistics::last.ToJson();
    for (Graph& graph : graphs)
        if (graph.name == FrameTime)
            ShowValue(graph, milliseconds);
        else if (graph.name == Memory)
            ShowValue(graph, GetMemoryMegabytes());
        else if (graph.name == TextureMemory)
            ShowValue(graph, float(Texture::GetTotalGPUMemory()) / (1024 * 1024));
        else if (counted.isMember(graph.name.CString()))
            ShowValue(graph, counted[graph.name.CString()].asFloat());
    // Stays outside the loop over the graphs, because a published value can add a graph to that
    // list.
    for (const AsciiString& name : publishers)
        if (DiagnosticDataPublisher* publisher = DiagnosticRegistry::GetInstance().Find(name))
            publisher->PublishValues();
}

// The numbers of the interface come from these screens.
void ProfilingReport::ShowScreens()
{
    const UserInterfaceManager& manager = UserInterfaceManager::GetInstance();
    // Built from scratch each time. The first name follows a colon and the others a comma, as in
    // "Interface: shop, map". The report leaves itself out.
    AsciiString title = InterfacePage;
    for (const Component* screen = manager.GetRoot()->GetFirstChild(); screen; screen = screen->GetNextSibling())
        if (manager.IsScreenActive(*screen) && screen != GetScreen())
            title.Append(title == InterfacePage ? ": " : ", ").Append(screen->GetName());
    GetPage(InterfacePage).FindComponent<ComponentText>("title")->text = title;
}

void ProfilingReport::ShowValue(Graph& graph, float value)
{
    graph.values.push_back(value);
    // Once the history is full, the oldest value leaves for each new one, so a peak affects the
    // scale only while it is among the last 90 values.
    if (graph.values.size() > ValueCount)
        graph.values.pop_front();
    // Starting at 1 keeps the graph's range above zero when the values are all zero, and small
    // values from filling the whole height.
    float highest = 1;
    AsciiString line;
    for (const float each : graph.values)
    {
        highest = std::max(highest, each);
        line.Append(Format("{0},", each));
    }
    // Adding a half before the cut rounds to the nearest whole number: 16.7 is shown as 17. The
    // line itself gets the exact values.
    graph.label->text = Format("{0}: {1} (up to {2})", graph.name, int(value + 0.5f), int(highest + 0.5f));
    graph.line->graphRangeTop = highest;
    graph.line->dataPointsCsv = line;
}
}
