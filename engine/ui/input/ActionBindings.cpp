/*
 * Parses bindings from text, one per line, in the form "action: input, input; state, state". Take
 * cuts off one part after another, and the names are looked up as input codes and state bits.
 * Unknown names are reported with their line number and left out, while the rest of the line still
 * counts.
 */
#include "engine/ui/input/ActionBindings.h"

#include "engine/core/Format.h"
#include "engine/ui/input/InputManager.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
struct StateRow
{
    std::string_view name;
    InputEvent::State state;
};
constexpr StateRow States[] = {{"pressed", InputEvent::Pressed},
                               {"down", InputEvent::Down},
                               {"released", InputEvent::Released},
                               {"up", InputEvent::Up},
                               {"move", InputEvent::Moved}};

uint32_t FindState(const AsciiString& name)
{
    const auto found = std::ranges::find_if(States, [&](const StateRow& row) { return name.EqualsNoCase(row.name); });
    return found == std::end(States) ? 0 : uint32_t(found->state);
}

// Removes and returns the text up to the separator, or all of it, without blanks.
AsciiString Take(std::string_view& text, char separator)
{
    // Without a separator, find returns npos and std::min makes that the whole text. From "a,b"
    // the calls return "a" and then "b", which leaves the view empty and ends the callers' loops.
    const size_t end = std::min(text.find(separator), text.size());
    std::string part(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    std::erase_if(part, [](char c) { return c <= ' '; });
    return part.c_str();
}
}

std::vector<ActionBinding> ReadActionBindings(std::string_view text,
                                              const Delegate<void(int line, const AsciiString& fault)>& report)
{
    std::vector<ActionBinding> bindings;
    for (int number = 1; !text.empty(); ++number)
    {
        const AsciiString line = Take(text, '\n');
        if (line.IsEmpty())
            continue;
        std::string_view states = line.View();
        // Both views point into line, which must outlive them. Without a semicolon, codes is the
        // whole line and states is empty, which is reported below.
        std::string_view codes = states.substr(0, states.find(';'));
        states.remove_prefix(std::min(codes.size() + 1, states.size()));

        ActionBinding binding;
        binding.line = number;
        binding.action = Take(codes, ':');
        // Reporting doesn't skip the line: its names are still checked, and the condition at the
        // end decides whether the binding is kept.
        if (binding.action.IsEmpty() || codes.empty() || states.empty())
            report(number, "a line needs an action, its inputs and their states");
        while (!codes.empty())
        {
            const AsciiString name = Take(codes, ',');
            if (const int code = InputCode::Find(name.View()))
                binding.codes.push_back(code);
            else
                report(number, Format("there is no input \"{0}\"", name));
        }
        while (!states.empty())
        {
            const AsciiString name = Take(states, ',');
            const uint32_t state = FindState(name);
            binding.states |= state;
            if (!state)
                report(number, Format("there is no state \"{0}\"", name));
        }
        if (!binding.action.IsEmpty() && !binding.codes.empty() && binding.states)
            bindings.push_back(std::move(binding));
    }
    return bindings;
}
}
