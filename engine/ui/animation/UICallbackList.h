#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/ui/animation/EventCommand.h"

#include <vector>

namespace Tavrel
{
class Component;

namespace VelloUI
{
// A script: a list of function calls, with "else", "endif" and "exit" to control the flow.
class UICallbackList : public RefCountedBase
{
public:
    void Add(EventCommand statement) { statements.push_back(std::move(statement)); }
    void Add(const std::vector<EventCommand>& more) { statements.insert(statements.end(), more.begin(), more.end()); }
    bool IsEmpty() const { return statements.empty(); }
    const std::vector<EventCommand>& GetStatements() const { return statements; }

    bool Execute(Component& self) const; // false if the script ended early

private:
    std::vector<EventCommand> statements;
};
}
}
