#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/core/EventArgument.h"

#include <deque>

namespace Tavrel
{
// Events of the engine, such as a new controller, and what analytics makes of
// them. A file of the bundle tells that:
//
//     <provider><events>
//         <event trigger="NewControllerEvent">
//             <builder type="controller"><param type="EventArg" key="name"
//             arg="device_name"/></builder>
//         </event>
//     </events></provider>
//
// Events wait until it can be read. Without it they are dropped.
class AnalyticsEventQueue : public Singleton<AnalyticsEventQueue>
{
public:
    void Queue(const AsciiString& name, EventValues values);
    void Flush();
    void OnControllersChanged(const std::vector<std::string>& names); // once a frame; tells when there is one more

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
    void Dispatch(const Waiting& event) const;

    State state = State::NotLoaded;
    std::map<AsciiString, Definition> definitions; // by what triggers them, which is one each
    std::deque<Waiting> waiting;
    size_t mostControllers = 0;
};
} // namespace Tavrel
