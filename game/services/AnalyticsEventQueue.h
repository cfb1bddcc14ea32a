#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/core/EventArgument.h"

#include <deque>

namespace Tavrel
{
// Turns events of the engine, such as a new controller, into events of analytics, as a file of the bundle describes:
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
// A builder begins with the arguments of its parent. Events wait until the bundle is there; without the file they are
// dropped.
class AnalyticsEventQueue : public Singleton<AnalyticsEventQueue>
{
public:
    void Queue(const AsciiString& name, EventValues values);
    void Flush();
    void OnControllersChanged(const std::vector<std::string>& names); // once a frame; reports each additional one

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
    size_t mostControllers = 0;
};
} // namespace Tavrel
