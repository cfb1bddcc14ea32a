#pragma once

#include "engine/core/SmartPtr.h"
#include "engine/ui/animation/EventCommand.h"

#include <vector>

namespace Tavrel
{
class Component;

namespace VelloUI
{
// A script: calls of script functions by name, which the words "else", "endif" and "exit" steer.
class UICallbackList : public RefCountedBase
{
public:
    void Add(EventCommand statement) { statements.push_back(std::move(statement)); }
    void Add(const std::vector<EventCommand>& more) { statements.insert(statements.end(), more.begin(), more.end()); }
    bool IsEmpty() const { return statements.empty(); }
    const std::vector<EventCommand>& GetStatements() const { return statements; }

    bool Execute(Component& self) const; // whether the run came to the end of the script

private:
    std::vector<EventCommand> statements;
};
}
}
