#pragma once

#include "engine/core/AsciiString.h"

#include <map>
#include <variant>
#include <vector>

class TiXmlElement;

namespace Tavrel
{
using EventValues = std::map<AsciiString, std::variant<int32_t, float, AsciiString>>; // what an event carries

// A named text that goes out with an event, and where it comes from. A file describes a list of them:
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
    AsciiString source; // the text itself, or the value's or the variable's name
    int modulus = 0;    // the variable's remainder is meant; 0: the variable itself, -1: always 0
    List members;       // of the object

    bool IsComplete() const; // it can give a value
    AsciiString GetValue(const EventValues& event) const;

    static List ReadList(const TiXmlElement& parent); // arguments of unknown types are left out
    static void Merge(List& list, const List& other); // those with a key that the list has take its place
};
}
