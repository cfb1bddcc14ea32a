#pragma once

#include "engine/ui/components/ComponentTexture.h"

namespace Tavrel
{
// Shows one cell of a picture that is divided into equal cells, counted row by row. Animate the frame to play them.
class ComponentSprite : public ComponentTexture
{
public:
    Property<int32_t> spriteSheetColumns{this, "spriteSheetColumns", 1};
    Property<int32_t> spriteSheetRows{this, "spriteSheetRows", 1};
    Property<int32_t> spriteSheetFrameCount{this, "spriteSheetFrameCount", 1}; // -1: all cells
    Property<int32_t> spriteSheetCurrentFrame{this, "spriteSheetCurrentFrame", 0};

    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

protected:
    Vector2 GetTexCoordPos() const override;
    Vector2 GetTexCoordSize() const override;

private:
    bool IsSheetValid() const;
};
}
