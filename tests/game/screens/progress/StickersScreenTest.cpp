/*
 * Checks the sticker screen's two dealings with the profile: the reward for a complete album and
 * the price of each purchase. Both tests prepare the profile before the screen opens and then
 * compare what it holds afterwards.
 */
#include "game/defs/DefCollection.h"
#include "game/defs/DefSkin.h"
#include "game/defs/DefSticker.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wardrobe.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

TEST(StickersScreen, GivesTheRewardForAnAlbumThatWasCompletedOnSeveralDevices)
{
    Play({{0,
           []
           {
               // Fills the album directly, with no purchase that could have given the reward on
               // the way, so opening the screen has to notice that it's complete.
               GetProfile()->album.stickers.SetAll(true);
               Screens().Open(CanvasStickers);
           }},
          {60, []
           {
               EXPECT_TRUE(GetProfile()->wardrobe.IsUnlocked(GetDefs<DefHeroSkin>().FindById("nightcap")));
               EXPECT_TRUE(Screens().IsOpenOrPending(PopupReward));
           }}});
}

TEST(StickersScreen, TakesThePriceOfEachSticker)
{
    constexpr int Stickies = 500;
    MenuScript script{{0, []
                       {
                           OpenEverything(*GetProfile());
                           // Spends the surplus to leave exactly 500: from 2000, it would spend
                           // 1500. The profile must hold at least 500 by then.
                           GetProfile()->materials.SpendStickies(GetProfile()->materials.GetStickies() - Stickies);
                           Screens().Open(CanvasStickers);
                       }}};
    for (int slot = 1; slot <= 10; ++slot) // the whole first page
    {
        // Each slot gets 20 frames, with the purchase 14 after the selection: slot 1 at 80 and 94,
        // slot 10 at 260 and 274, all before the check at 300. slot is captured by value, as the
        // loop is over when the steps run.
        script[60 + 20 * slot] = [slot] { Press(CanvasStickers, Format("slot_{0}", slot).CString()); };
        script[74 + 20 * slot] = [] { Press(CanvasStickers, "button_buy"); };
    }
    script[300] = []
    {
        int price = 0;
        for (const DefSticker& sticker : GetDefs<DefSticker>())
            if (GetProfile()->album.stickers.IsUnlocked(&sticker))
                price += GetMetaTables()->GetStickerPrice(sticker.priceTier);
        // Without this, a run that bought nothing would pass, because 500 - 0 is still 500.
        EXPECT_GT(price, 0) << "some can be bought";
        EXPECT_EQ(GetProfile()->materials.GetStickies(), Stickies - price);
    };
    Play(script);
}
