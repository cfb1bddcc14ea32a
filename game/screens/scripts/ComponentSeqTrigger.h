#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Starts one of the game's scripted sequences from a screen's file, without code.
class ComponentSeqTrigger : public Component
{
public:
    Property<AsciiString> sequenceTrigger{this, "sequenceTrigger"}; // its id; or any name, and its guid behind it
    Property<bool> run{this, "run", false};                         // starts it, and is false again

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void Run() const;
};
}
