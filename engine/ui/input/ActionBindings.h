#pragma once

#include "engine/core/AsciiString.h"
#include "engine/core/Delegate.h"

#include <vector>

namespace Tavrel
{
// A line of a binding file: the inputs that trigger an action, and in which states.
struct ActionBinding
{
    AsciiString action;
    std::vector<int> codes; // of InputCode
    uint32_t states = 0;    // of InputEvent
    int line = 0;
};

// Each line reads "action: input, input; state, state". What it can't understand is reported and left out.
std::vector<ActionBinding> ReadActionBindings(std::string_view text,
                                              const Delegate<void(int line, const AsciiString& fault)>& report);
}
