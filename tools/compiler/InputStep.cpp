/*
 * Checks the file of input bindings and writes no output. Faults that the reader finds and actions
 * that the game doesn't have go through the same report function, and so become errors of the job
 * with their line.
 */
#include "engine/core/Format.h"
#include "game/gameplay/world/GameInput.h"
#include "tools/compiler/Step.h"

namespace Tavrel::ContentCompiler
{
namespace
{
std::string TakeBindings(const std::string& path) { return path == GameInput::BindingFile ? path : std::string(); }

// The copy step puts the file into the bundle.
void CheckBindings(Job& job)
{
    const auto report = [&job](int line, const AsciiString& fault) { job.Error(job.GetSource(), line, fault.View()); };
    for (const ActionBinding& binding : ReadActionBindings(job.ReadText(job.GetSource()), report))
        if (!GameInput::HasAction(binding.action))
            report(binding.line, Format("the game has no action \"{0}\"", binding.action));
}

const RegisterStep step({.name = "inputs", .groupOf = TakeBindings, .compile = CheckBindings});
}
}
