#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
// Selects the area that a layer's texture shows. Components below it are drawn on that layer. It draws nothing itself;
// other components show the texture as "@" and the layer's name.
class ComponentRenderTarget : public ComponentVisual
{
public:
    Property<AsciiString> renderTargetLayerName{this, "renderTargetLayerName"};

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    int GetLayerForChildren(int ownLayer) const override;

protected:
    void OnOutlineChanged() override;
};
}
