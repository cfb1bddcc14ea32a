#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/core/EventArgument.h"

#include <deque>

namespace Tavrel
{
// Converts events of the engine, such as a new controller, to analytics events, as described in a file of the bundle:
//
//     <provider>
//         <params name="device"><param type="EventArg" key="name" arg="device_name"/></params>
//         <events>
//             <event trigger="NewControllerEvent">
//                 <builder type="controller" parent="device"><param type="Basic" key="kind" value="pad"/></builder>
//             </event>
//         </events>
//     </provider>
//
// A builder starts with the arguments of its parent. Events wait until the bundle is loaded; if the file is missing,
// they are discarded.
class AnalyticsEventQueue : public Singleton<AnalyticsEventQueue>
{
public:
    void Queue(const AsciiString& name, EventValues values);
    void Flush();
    void OnControllersChanged(const std::vector<std::string>& names); // once per frame; reports each new controller

private:
    struct Definition
    {
        AsciiString type;
        EventArgument::List arguments;
    };
    struct Waiting
    {
        AsciiString name;
        EventValues values;
    };
    enum class State
    {
        NotLoaded,
        Loaded,
        Unavailable
    };

    void Load();
    void Read(const TiXmlElement& provider);
    void Dispatch(const Waiting& event) const;

    State state = State::NotLoaded;
    std::map<AsciiString, Definition> definitions; // by trigger
    std::deque<Waiting> waiting;
    size_t maxControllers = 0;
};
}
