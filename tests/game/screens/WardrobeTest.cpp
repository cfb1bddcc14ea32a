/*
 * Plays the screens for badges, skins and events, and compares what the profile holds with what
 * the player has pressed. The tests are lists of small steps that PlaySteps runs six frames apart,
 * and many of these steps come from lambdas that take a name and return the step. Opening steps
 * first give the profile what the case needs and then open the popup, so the order within them
 * counts. Empty steps in the lists only let six more frames pass.
 */
#include "game/profile/parts/Wardrobe.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/Wallet.h"
#include "game/screens/events/CrossPromotionPopup.h"
#include "game/screens/gear/BadgesScreen.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

// The player's skins, chosen on the screens
namespace
{
constexpr int FramesForStep = 6;

// Runs the steps one after another in the open menu.
void PlaySteps(const std::vector<std::function<void()>>& steps)
{
    // The run is long enough for every step: four steps take 24 frames after the menu is open, and
    // the last one starts at frame 18.
    GameRun().Play(FrameOfOpenMenu + FramesForStep * int(steps.size()),
                   [&](int frame)
                   {
                       const int sinceStart = frame - FrameOfOpenMenu;
                       // The test for a negative number has to come first, since -6 % 6 is 0 as
                       // well and would give a huge index after the cast. Step 2 runs at frame 12.
                       if (sinceStart >= 0 && sinceStart % FramesForStep == 0 &&
                           size_t(sinceStart / FramesForStep) < steps.size())
                           steps[size_t(sinceStart / FramesForStep)]();
                   });
}

// Writes the three slots as one line, with "-" for an empty one and a space after the first two
// only, such as "gem_nose - big_burp".
std::string GetBadges()
{
    std::string ids;
    for (int slot = 0; slot < 3; ++slot)
        ids += (GetProfile()->badges.GetSlot(slot).badge ? GetProfile()->badges.GetSlot(slot).badge->GetId().CString()
                                                         : "-") +
               std::string(slot < 2 ? " " : "");
    return ids;
}
}

TEST(Wardrobe, PutsBadgesIntoThePlaceThatWasChosen)
{
    const auto open = []
    {
        GameScreenManager::GetInstance().Close(PopupInfo);
        for (int slot = 0; slot < 3; ++slot)
            GetProfile()->badges.UnlockSlot(slot);
        // Level 0 is enough to own a badge. The fast_boots pressed later get no level here.
        for (const char* id : {"gem_nose", "big_burp"})
            GetProfile()->badges.SetLevel(GetDefs<DefBadge>().FindById(id), 0);
        GameScreenManager::GetInstance().Open(PopupBadges);
    };
    // The step runs long after this call, so it keeps the pointer; the names passed in are
    // literals, which last as long as the program.
    const auto pressSlot = [](const char* slot)
    { return [slot] { SendEvent(PopupBadges, "badge_slot_pressed", slot); }; };
    const auto pressBadge = [](const char* badge)
    { return [badge] { SendEvent(PopupBadges, "badge_pressed", badge); }; };
    const auto expect = [](const char* badges) { return [badges] { EXPECT_EQ(GetBadges(), badges); }; };
    const auto goBack = [] { GameScreenManager::GetInstance().HandleBackKey(); };
    const auto expectOpen = [](bool isOpen)
    { return [isOpen] { EXPECT_EQ(GameScreenManager::GetInstance().IsOpenOrPending(PopupBadges), isOpen); }; };

    // A slot is chosen first, then its badge. A badge already worn elsewhere changes places with
    // the one in the chosen slot. After the refused badge, slot 1 is still chosen, so the first
    // back key only drops the choice and the popup stays; pressing slot 0 twice empties it, and
    // the next back key closes the popup. Opened with BadgesRequest{1}, the popup has slot 1
    // chosen already.
    PlaySteps({open,
               [] {},
               pressSlot("0"),
               pressBadge("gem_nose"),
               expect("gem_nose - -"),
               pressSlot("2"),
               pressBadge("big_burp"),
               expect("gem_nose - big_burp"),
               pressSlot("2"),
               pressBadge("gem_nose"),
               expect("big_burp - gem_nose"),
               pressSlot("1"),
               pressBadge("fast_boots"),
               expect("big_burp - gem_nose"), // the player doesn't own it
               goBack,
               expectOpen(true),
               pressSlot("0"),
               pressSlot("0"),
               expect("- - gem_nose"),
               goBack,
               expectOpen(false),
               [] { GameScreenManager::GetInstance().Open(PopupBadges, BadgesRequest{1}); }, // as the menu's places do
               [] {},
               pressBadge("big_burp"),
               expect("- big_burp gem_nose")});
}

TEST(Wardrobe, SellsTheNextLevelOfABadge)
{
    // Filled by the first step and read by the last, so both must outlive the single lambdas.
    const DefBadge* badge = nullptr;
    int material = 0;
    const auto open = [&]
    {
        PlayerProfile& profile = *GetProfile();
        badge = GetDefs<DefBadge>().FindById("gem_nose");
        profile.badges.SetLevel(badge, 0);
        const BadgeUpgrade upgrade = profile.badges.GetUpgrade(badge);
        // The last step counts just one material, so the upgrade must not need several.
        ASSERT_EQ(upgrade.GetMaterials().size(), 1u);
        // Only the difference is added: with 100 coins and a price of 500 it is 407, so 507 are
        // there and 7 remain after one purchase.
        profile.wallet.Add(Currency::Coins, upgrade.price + 7 - profile.wallet.Get(Currency::Coins),
                           EarnReason::EndRace);
        material = upgrade.materials[0].material;
        // One piece more than needed, so the rest shows that the right amount was taken and not
        // simply all.
        profile.materials.Add(material, upgrade.materials[0].amount + 1, EarnReason::EndRace);
        GameScreenManager::GetInstance().Close(PopupInfo);
        GameScreenManager::GetInstance().Open(PopupBadges);
    };
    // Both presses come in the same frame, before the popup can react to the first. Only one level
    // may be sold.
    const auto buyTwice = []
    {
        SendEvent(PopupBadgeUpgrade, "buy_pressed");
        SendEvent(PopupBadgeUpgrade, "buy_pressed");
    };
    const auto expectSold = [&]
    {
        EXPECT_EQ(GetProfile()->badges.GetLevel(badge), 1);
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), 7);
        EXPECT_EQ(GetProfile()->materials.Get(material), 1);
    };
    PlaySteps({open, [] {}, [] { SendEvent(PopupBadges, "badge_pressed", "gem_nose"); }, [] {}, buyTwice, expectSold});
}

TEST(Wardrobe, LetsThePlayerTryOnEverythingAndWearWhatIsHis)
{
    const auto open = []
    {
        GameScreenManager::GetInstance().Close(PopupInfo);
        // Of the two skins tried on, the player is given only boo; wenna stays locked.
        GetProfile()->wardrobe.SetUnlocked(GetDefs<DefHeroSkin>().FindById("boo"), true);
        GameScreenManager::GetInstance().Open(PopupSkins);
    };
    // Trying on and equipping are sent in one step, so the second event has to act on the skin
    // chosen by the first.
    const auto wear = [](const char* skin)
    {
        return [skin]
        {
            SendEvent(PopupSkins, "hero_pressed", skin);
            SendEvent(PopupSkins, "equip_pressed");
        };
    };
    const auto expect = [](const char* skin)
    { return [skin] { EXPECT_EQ(GetProfile()->wardrobe.GetHeroSkin()->GetId(), skin); }; };

    // After wenna the hero still wears telmo: pressing equip on a locked skin changes nothing.
    PlaySteps({open, [] {}, wear("wenna"), expect("telmo"), wear("boo"), expect("boo")});
}

TEST(Wardrobe, EventsPayTheirOwnersTheCoinsThatTheyPromise)
{
    const auto getEvent = [] { return GetDefs<DefEvent>().FindById("birthday"); };
    const auto open = [=]
    {
        // The player owns the skin beforehand, so the event has to pay coins in its place;
        // insteadOf in the reward names what they replace.
        GetProfile()->wardrobe.SetUnlocked(GetDefs<DefHeroSkin>().FindById("boo"), true);
        // With all three missions claimed, the button can hand over the reward.
        for (int mission = 0; mission < 3; ++mission)
            GetProfile()->seasons.SetMission(getEvent(), mission, {.state = SeasonMissionProgress::State::Claimed});
        GameScreenManager::GetInstance().Open(PopupCrossPromotion, CrossPromotionRequest{getEvent()});
    };
    int coins = 0, gems = 0;
    const auto claim = [&]
    {
        // The balances are noted just before the press, so the check works with whatever the
        // profile starts with.
        coins = GetProfile()->wallet.Get(Currency::Coins);
        gems = GetProfile()->wallet.Get(Currency::HC);
        SendEvent(PopupCrossPromotion, "go_pressed");
        SendEvent(PopupCrossPromotion, "go_pressed"); // it's given once
    };
    const auto expectPaid = [&]
    {
        // The gain must equal one reward although go_pressed was sent twice, and the gems must
        // stay as they were.
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins) - coins, GetDefs<DefEvent>().defaultCoinsReward);
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::HC), gems);
        // An empty queue stops the step here, before its first entry is dereferenced.
        ASSERT_TRUE(RewardQueue::GetInstance()->GetFirst());
        EXPECT_EQ(RewardQueue::GetInstance()->GetFirst()->rewards[0].insteadOf, "SKIN_BOO");
    };
    PlaySteps({open, [] {}, claim, expectPaid});
}

TEST(Wardrobe, TellsOnceOfSurprisesForHeroesAndForJetpacks)
{
    const auto open = []
    {
        // Every skin of both kinds is unlocked, so that both surprises are due when the popup
        // opens.
        for (const DefHeroSkin& skin : GetDefs<DefHeroSkin>())
            GetProfile()->wardrobe.SetUnlocked(&skin, true);
        for (const DefJetpackSkin& skin : GetDefs<DefJetpackSkin>())
            GetProfile()->wardrobe.SetUnlocked(&skin, true);
        GameScreenManager::GetInstance().Open(PopupRandomSkinUnlock);
    };
    const auto expect = [](bool isHeroKnown, bool isJetpackKnown, bool isOpen)
    {
        return [=]
        {
            EXPECT_EQ(GetProfile()->wardrobe.isRandomHeroSkinDiscovered, isHeroKnown);
            EXPECT_EQ(GetProfile()->wardrobe.isRandomJetpackSkinDiscovered, isJetpackKnown);
            EXPECT_EQ(GameScreenManager::GetInstance().IsOpenOrPending(PopupRandomSkinUnlock), isOpen);
        };
    };
    const auto close = [] { SendEvent(PopupRandomSkinUnlock, "close_pressed"); };
    // Opening tells of the heroes and marks only them as known. The first close moves on to the
    // jetpacks with the popup still open, the second one really closes it.
    PlaySteps(
        {open, [] {}, expect(true, false, true), close, expect(true, true, true), close, expect(true, true, false)});
}
