#include "engine/ui/text/FontSystem.h"
#include "tests/engine/ui/InterfacePicture.h"

namespace Tavrel
{
class TextPicture : public InterfacePicture
{
protected:
    void SetUp() override
    {
        InterfacePicture::SetUp();
        FontSystem::GetInstance().GetFamily({}).defaultFont = "fonts/dosis.otf";
        FontSystem::GetInstance().AddFallbackFont("fonts/dosis.otf", "fonts/comfortaa.ttf");
        FontSystem::GetInstance().AddFallbackFont("fonts/cherrybomb.otf", "fonts/comfortaa.ttf");
    }
};

TEST_F(TextPicture, ShowsTheGallery)
{
    const auto file = MakeFolderRoot(PROJECT_FOLDER "/tests/content/ui/screens", true)->Load("textgallery.uiscreen");
    ASSERT_TRUE(file);
    AddFile("interfacetest/screens/textgallery.uiscreen", AsText(*file));
    Show("textgallery");
    Draw();
}
}
