/*
 * Narrows the texture coordinates of the base class to one cell of the sheet. If the sheet's
 * numbers are invalid, the whole picture is shown.
 */
#include "engine/ui/components/ComponentSprite.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentSprite, ComponentTexture> registration("ComponentSprite");
}

bool ComponentSprite::IsSheetValid() const
{
    // A frame count of 0 is refused because GetTexCoordPos divides by it.
    return spriteSheetColumns > 0 && spriteSheetRows > 0 && spriteSheetFrameCount >= -1 && spriteSheetFrameCount != 0;
}

void ComponentSprite::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentTexture::OnPropertyChanged(property);
    for (const Property<int32_t>* sheet :
         {&spriteSheetColumns, &spriteSheetRows, &spriteSheetFrameCount, &spriteSheetCurrentFrame})
        if (&property == sheet)
            MarkClipDirty();
}

Vector2 ComponentSprite::GetTexCoordSize() const
{
    const Vector2 whole = ComponentTexture::GetTexCoordSize();
    return IsSheetValid() ? Vector2{whole.x / float(spriteSheetColumns), whole.y / float(spriteSheetRows)} : whole;
}

Vector2 ComponentSprite::GetTexCoordPos() const
{
    const Vector2 start = ComponentTexture::GetTexCoordPos();
    if (!IsSheetValid())
        return start;
    // 64 bits, so that large columns and rows can't overflow.
    const int64_t cells = int64_t(spriteSheetColumns) * spriteSheetRows;
    const int64_t count = spriteSheetFrameCount == -1 ? cells : std::min<int64_t>(spriteSheetFrameCount, cells);
    // Frames past the end start over. With 4 columns, 2 rows and 6 frames, frame 11 is cell 5:
    // column 1, row 1.
    const int64_t cell = spriteSheetCurrentFrame % count;
    return start + GetTexCoordSize() * Vector2{float(cell % spriteSheetColumns), float(cell / spriteSheetColumns)};
}
}
