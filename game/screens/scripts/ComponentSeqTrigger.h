#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Starts one of the game's scripted sequences from a layout, without code.
class ComponentSeqTrigger : public Component
{
public:
    Property<AsciiString> sequenceTrigger{this, "sequenceTrigger"}; // its id, or any name followed by its guid
    Property<bool> run{this, "run", false};                         // set it to start the sequence; it resets itself

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void Run() const;
};
}
