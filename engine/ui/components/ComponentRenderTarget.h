#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Its rectangle is what the texture of a layer shows, turned and scaled with it; what lies below it is drawn on that
// layer. It draws nothing itself: others show the texture as "@" and the layer's name.
class ComponentRenderTarget : public ComponentVisual
{
public:
    ComponentRenderTarget() { SetBuildsOwnClip(); }

    Property<AsciiString> renderTargetLayerName{this, "renderTargetLayerName"};

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    int GetLayerForChildren(int ownLayer) const override;

protected:
    void OnOutlineChanged() override;
};
}
