#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel
{
// Plays a sound once each time it is enabled, and stops it when it is disabled or removed.
class ComponentSound : public Component
{
public:
    Property<AsciiString> soundEffect{this, "soundEffect"};

    UIPropertyMapEntryGeneric* GetStandardProperty(int kind) override { return kind == 4 ? &enabled : nullptr; }
    void Update(float seconds) override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    void OnRemovedFromTree(GameCoreEntity& formerParent, GameCore::AttachReason reason) override;

private:
    void StopSound();

    std::optional<AsciiString> playedSound; // empty until something was played
};
}
