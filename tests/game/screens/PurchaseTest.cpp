/*
 * Presses each purchase button twice in one frame and checks that it counts once. A table lists
 * how to reach the button and how to measure the result; the test turns its rows into one script
 * of frames, which Play runs afterwards. ComeFar prepares the profile as soon as it is loaded,
 * before the purchases start. Results are measured as differences, so it doesn't matter what
 * earlier rows left behind.
 */
#include "game/defs/DefCollection.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefFactory.h"
#include "game/defs/DefWowMoment.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/WowMoments.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

using namespace Tavrel;

namespace
{
constexpr int PressesOfBosses = 36;

void ComeFar()
{
    PlayerProfile& profile = *GetProfile();
    OpenEverything(profile);
    profile.wallet.Add(Currency::XP, 20000, EarnReason::LevelRewards);
    profile.bossRush.RaiseScore(PressesOfBosses, 1);
    profile.seasons.SetCurrency(profile.seasons.GetCurrent(), 60);
}

void PressTwice(ScreenId screen, const char* name)
{
    // The first click may already have hidden the button, so a missing button is a failure just on
    // the first try.
    for (int i = 0; i < 2; ++i)
        if (ComponentButton* button = FindVisibleButton(screen, name))
            button->Click();
        else if (i == 0)
            ADD_FAILURE() << name;
}

int CountRideLevels()
{
    int levels = 0;
    for (const DefWowMoment& ride : GetDefs<DefWowMoment>())
        levels += GetProfile()->wowMoments.GetLevel(&ride);
    return levels;
}

int CountBuildingLevels()
{
    int levels = 0;
    for (const DefFactoryBuilding& building : GetDefs<DefFactoryBuilding>())
        levels += GetProfile()->factory.GetLevel(&building);
    return levels;
}

int CountStickers()
{
    int count = 0;
    for (const DefSticker& sticker : GetDefs<DefSticker>())
        count += GetProfile()->album.stickers.IsUnlocked(&sticker);
    return count;
}

int CountBundles() { return RewardQueue::GetInstance()->CountBundles(RewardSource::BossRush); }
// Measures the claim by the coin balance, which is why its row expects 430 and not 1; a second
// payment of the same size would make it 860.
int CountClaimedGames() { return GetProfile()->wallet.Get(Currency::Coins); }

// A purchase that must happen only once, even with two presses in one frame
struct Purchase
{
    ScreenId canvas;
    const char* way; // the button that opens the popup, if there is one
    // With NoScreen the button is on the canvas itself.
    ScreenId popup;
    const char* button;
    int (*count)();
    int change;
};
constexpr Purchase Purchases[] = {
    {CanvasGarage, "button_wow", PopupGarageUpgrade, "buy", CountRideLevels, 1},
    {CanvasFactory, "plate", PopupFactoryUpgrade, "button_buy", CountBuildingLevels, 1},
    {CanvasStickers, "slot_3", NoScreen, "button_buy", CountStickers, 1},
    {CanvasBossRush, nullptr, NoScreen, "gift", CountBundles, 1},
    {CanvasArcade, nullptr, NoScreen, "button_claim", CountClaimedGames, 430},
};
}

TEST(Menu, CountsTwoPressesInOneFrameOnce)
{
    // Within its 160 frames a purchase opens its canvas at 0, presses the way at 60, buys at 120
    // and is checked at 130. The second row thus buys at 280 and is checked at 290.
    constexpr int FramesForOne = 160;
    MenuScript script{{FrameOfLoadedProfile - FrameOfOpenMenu, ComeFar}};
    int start = 0;
    int before = 0;
    for (const Purchase& purchase : Purchases)
    {
        script[start] = [&purchase]
        {
            GameScreenManager::GetInstance().CloseAll();
            GameScreenManager::GetInstance().Open(purchase.canvas);
        };
        script[start + 60] = [&purchase]
        {
            if (purchase.way)
                FindVisibleButton(purchase.canvas, purchase.way)->Click();
        };
        script[start + 120] = [&purchase, &before]
        {
            // All rows share this variable, which works because each one reads it before the next
            // one writes it. Being captured by reference, it must outlive Play.
            before = purchase.count();
            PressTwice(purchase.popup == NoScreen ? purchase.canvas : purchase.popup, purchase.button);
        };
        script[start + 130] = [&purchase, &before]
        { EXPECT_EQ(purchase.count() - before, purchase.change) << purchase.canvas.GetLayoutName(); };
        start += FramesForOne;
    }
    Play(script);
}
