/*
 * Turns engine events, given as a name with values, into the analytics events that an XML file of
 * the bundle defines, and hands them to the sink's listener. Queue keeps an event back while the
 * bundle is not there yet. Load leaves the NotLoaded state once, and then either sends what waits
 * or discards it. After that, Dispatch looks up each event by its trigger and drops names that
 * have no definition.
 */
#include "game/services/AnalyticsEventQueue.h"

#include "engine/core/FileSystem.h"
#include "engine/core/Hash.h"
#include "engine/core/XmlFile.h"
#include "game/services/AnalyticsEvent.h"

#include <utility>

namespace Tavrel
{
namespace
{
constexpr const char* MapFile = "xml/services/provider_kontagent_tavrel.xml";
constexpr size_t MaxWaiting = 100;
}

void AnalyticsEventQueue::Load()
{
    FileSystem& files = FileSystem::GetInstance();
    // While the "base" folder is empty the state stays NotLoaded, so the next Queue or Flush tries
    // again.
    if (state != State::NotLoaded || files.GetFolder(HashName("base")).IsEmpty())
        return;
    TiXmlDocument document;
    if (!files.Exists(MapFile) || !XmlFile::Load(MapFile, document) || !document.RootElement())
    {
        state = State::Unavailable;
        waiting.clear();
        return;
    }
    Read(*document.RootElement());
    // Must come before Flush, which calls Load again and relies on the early return there.
    state = State::Loaded;
    Flush();
}

void AnalyticsEventQueue::Read(const TiXmlElement& provider)
{
    // Parents are gathered in a pass of their own, so a params block may stand after the events
    // that name it.
    std::map<AsciiString, EventArgument::List> parents;
    for (const TiXmlElement& element : XmlFile::Children(provider))
        if (XmlFile::IsNamed(element, "params"))
            parents[XmlFile::GetAttribute(element, "name")] = EventArgument::ReadList(element);

    for (const TiXmlElement& events : XmlFile::Children(provider))
        for (const TiXmlElement& event : XmlFile::Children(events))
        {
            const AsciiString trigger = XmlFile::GetAttribute(event, "trigger");
            const TiXmlElement* builder = event.FirstChildElement("builder"); // only the first one is used
            if (!XmlFile::IsNamed(events, "events") || !XmlFile::IsNamed(event, "event") || !builder ||
                trigger.IsEmpty() || definitions.contains(trigger))
                continue;
            const auto parent = parents.find(XmlFile::GetAttribute(*builder, "parent"));
            EventArgument::List arguments = parent == parents.end() ? EventArgument::List() : parent->second;
            EventArgument::Merge(arguments, EventArgument::ReadList(*builder));
            definitions[trigger] = {XmlFile::GetAttribute(*builder, "type"), std::move(arguments)};
        }
}

void AnalyticsEventQueue::Queue(const AsciiString& name, EventValues values)
{
    Load();
    if (state == State::Unavailable)
        return;
    const Waiting event{name, std::move(values)};
    // When 100 events wait, a further one goes to Dispatch, which has no definitions yet and drops
    // it; the older ones are kept.
    if (state == State::Loaded || waiting.size() >= MaxWaiting)
        Dispatch(event);
    else
        waiting.push_back(event);
}

void AnalyticsEventQueue::Flush()
{
    Load();
    if (state != State::Loaded)
        return;
    for (const Waiting& event : std::exchange(waiting, {}))
        Dispatch(event);
}

void AnalyticsEventQueue::Dispatch(const Waiting& event) const
{
    const auto found = definitions.find(event.name);
    const auto& listener = AnalyticsSink::GetAllowed().onEvent;
    if (found == definitions.end() || !listener)
        return;
    std::vector<AnalyticsParam> params;
    for (const EventArgument& argument : found->second.arguments)
        if (argument.IsComplete())
            params.push_back({argument.key, argument.GetValue(event.values)});
    listener(found->second.type, params);
}

void AnalyticsEventQueue::OnControllersChanged(const std::vector<std::string>& names)
{
    // Compares with the highest number so far: the counts 1, 0, 1, 2 give two events, for the
    // first 1 and for the 2.
    if (names.size() <= maxControllers)
        return;
    maxControllers = names.size();
    const std::string& name = names.back();
    Queue("NewControllerEvent", {{"device_name", AsciiString(name.empty() ? "unknown_controller" : name)},
                                 {"device_id", AsciiString(std::to_string(names.size()))},
                                 {"controller_count", int32_t(maxControllers)}});
}
}
