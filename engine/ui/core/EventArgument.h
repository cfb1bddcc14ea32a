#pragma once

#include "engine/core/AsciiString.h"

#include <map>
#include <variant>
#include <vector>

class TiXmlElement;

namespace Tavrel
{
using EventValues = std::map<AsciiString, std::variant<int32_t, float, AsciiString>>; // values by name

// A named text that is sent with an event, and where its value comes from. Files contain lists of them:
//
//     <param type="Basic" key="screen" value="shop"/>            always this text
//     <param type="EventArg" key="price" arg="coins"/>           a value that the event carries
//     <param type="RegisteredVar" key="runs" value="runs" mod="10"/>   a variable of the program, see RegisteredVar
//     <param type="Json" key="details"> ... </param>             an object of other arguments, as its text
struct EventArgument
{
    enum class Kind
    {
        Basic,
        EventArg,
        RegisteredVar,
        Json
    };
    using List = std::vector<EventArgument>;

    Kind kind = Kind::Basic;
    AsciiString key;
    AsciiString source; // the text itself, or the name of the value or variable
    int modulus = 0;    // uses the variable's remainder; 0: the variable itself, -1: always 0
    List members;       // arguments inside a Json argument

    bool IsComplete() const; // has everything it needs to provide a value
    AsciiString GetValue(const EventValues& event) const;

    static List ReadList(const TiXmlElement& parent); // skips arguments of unknown types
    static void Merge(List& list, const List& other); // replaces arguments with the same key
};
}
