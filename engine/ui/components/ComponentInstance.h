#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Shows a copy of another component, usually from another screen, so that layouts can share parts.
class ComponentInstance : public ComponentVisual
{
public:
    Property<AsciiString> rootComponentPath{this, "rootComponentPath"}; // "screen.panel.header", or with "@" before it
    Property<AsciiString> playAnimationOnInstance{this, "playAnimationOnInstance"};
    Property<bool> unloadSourceAfterClone{this, "unloadSourceAfterClone", false};
    // The copy only exists while this is enabled, and not before "enabled" has changed once
    Property<bool> onlyInstanceWhenEnabled{this, "onlyInstanceWhenEnabled", false};

    void Update(float seconds) override;
    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    void CreateInstance();
    void RemoveInstance();
    Component* FindSource() const;
    bool IsInOwnCopy() const;

    GameCore::GameCoreEntityWeakPtr<Component> instance;
    bool isOutdated = false;
};
}
