/*
 * Checks that a background picture takes on the size of its changed file while callers keep the
 * same reference.
 */
#include "game/gameplay/background/BackgroundPicture.h"

#include "engine/render/TextureLibrary.h"
#include "engine/render/TextureWriter.h"
#include "tests/engine/ui/InterfacePicture.h"

namespace Tavrel
{
using Scenery = InterfacePicture;

TEST_F(Scenery, ShowsAChangedPicture)
{
    const auto save = [this](int width) {
        AddFile("wall.etc",
                AsText(TextureWriter::WriteCompactFormat(AllocatedTextureImage(PixelFormatRgba8, width, 16))));
    };
    BackgroundPictures pictures;
    save(16);
    const BackgroundPicture& wall = pictures.Get("wall");
    // The argument is a height: 16 by 16 gives 100, and 32 by 16 later gives 200.
    EXPECT_EQ(wall.GetWidth(100), 100);
    save(32);
    // The library has to forget the texture first, or the picture would measure the old one again.
    GetTextureLibrary().Forget("wall.etc");
    pictures.OnFileChanged("wall.etc");
    EXPECT_EQ(wall.GetWidth(100), 200);
}
}
