#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

TEST(StickersScreen, GivesTheRewardForAnAlbumThatWasCompletedOnSeveralDevices)
{
    Play({{0,
           []
           {
               GetProfile()->album.stickers.SetAll(true);
               Screens().Open(CanvasStickers);
           }},
          {60, []
           {
               EXPECT_TRUE(GetProfile()->wardrobe.IsUnlocked(GetDefs<DefHeroSkin>().FindById("nightcap")));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupReward));
           }}});
}
