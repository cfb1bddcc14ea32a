/*
 * Keeps separate accounts of coins and gems beside a profile while random input drives one run
 * after another. The accounts are set from the wallet before each start, rise with rewards granted
 * on the way, and are settled when the run's end is announced. They are then compared with the
 * live profile and with a copy loaded from its slot. The random numbers come from a fixed seed, so
 * the same choices can be played again.
 */
#include "engine/platform/ios/AppEventHub.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

#include <random>

using namespace Tavrel;

// A player who presses random buttons, looks away and dies, all at random moments. Each run must pay exactly what its
// results say, each refill must cost once, and the saved game must agree.
namespace
{
class RestlessPlayer
{
public:
    explicit RestlessPlayer(unsigned seed) : random(seed) {}

    void Look(int frame)
    {
        if (frame < FrameOfOpenMenu)
            return;
        GameplayController& runs = *GameplayController::GetInstance();
        if (frame == FrameOfOpenMenu)
        {
            GetProfile()->SetSaveAllowed(true);
            GetProfile()->wallet.Add(Currency::HC, 500, EarnReason());
            // The events keep a pointer to this object, so it has to outlive the frames that are
            // played. They are joined before the first start, so no run goes unchecked.
            runs.onEnded.Add({this, &RestlessPlayer::Check});
            RewardQueue::GetInstance()->onGranted.Add({this, &RestlessPlayer::AddReward});
        }
        if (runs.IsRunning())
        {
            // Noted in each frame with a hero, so that Check can use the last count without
            // needing the world.
            if (runs.GetWorld()->GetHeroController())
                revives = runs.GetWorld()->GetHeroController()->GetReviveCount();
            if (Draw(50) == 0)
                runs.GetWorld()->GetScore().AddCoins(1 + Draw(9));
            if (Draw(2000) == 0)
                runs.End(GameplayController::EndReason::Win);
            else if (Draw(12) == 0)
                Act(*runs.GetWorld());
        }
        else if (!runs.IsStarting() && Draw(60) == 0)
        {
            revives = 0;
            // The balance is taken before the start, so that everything from then on has to be
            // explained by refills, rewards and results.
            coins = GetProfile()->wallet.Get(Currency::Coins);
            gems = GetProfile()->wallet.Get(Currency::HC);
            runs.StartRun({.kind = Draw(3) == 0 ? RunKind::Endless : RunKind::Story});
        }
    }

    int endedRuns = 0;
    int paidRevives = 0;
    int wonCoins = 0;

private:
    // The count must be above zero. Results run from 0 to count - 1, so Draw(50) == 0 happens
    // about once in 50 calls.
    int Draw(int count) { return int(random() % unsigned(count)); }

    void Act(GameplayWorld& world)
    {
        // Of 30 draws, one looks away, one goes back, two kill the hero and the other 26 press
        // something.
        switch (Draw(30))
        {
        case 0: GetAppEventHub().resignedActive(); return GetAppEventHub().enteredBackground();
        case 1: return GameScreenManager::GetInstance().HandleBackKey();
        case 2:
        case 3:
            if (GameEntity* hero = world.GetHero())
                hero->SetHealth(0);
            return;
        default:
            PressAny();
            if (Draw(4) == 0)
                PressAny();
        }
    }

    void PressAny()
    {
        const Component* layout = ScreenFlow::GetInstance().GetLayout(HudGame);
        std::vector<ComponentButton*> buttons;
        for (Component* found = layout ? layout->GetFirstChild() : nullptr; found; found = found->GetNextInTree(layout))
            if (auto* button = GameCore::Cast<ComponentButton>(found); button && button->IsShown())
                buttons.push_back(button);
        if (buttons.empty())
            return;
        ComponentButton& button = *buttons[size_t(Draw(int(buttons.size())))];
        // Buttons that carry a run on are always clicked when drawn, the others once in ten times.
        const bool isOnward = button.GetName() == "resume" || button.GetName() == "button_revive_gems";
        if (isOnward || Draw(10) == 0) // rarely presses others, otherwise no run would last
            button.Click();
    }

    void AddReward(const GrantedReward& reward) // for a new level
    {
        coins += reward.type == RewardType::Gold ? reward.amount : 0;
        gems += reward.type == RewardType::HC ? reward.amount : 0;
    }

    void Check(GameplayController::EndReason)
    {
        // Endless refills all cost the same, while those of a story are priced by their number:
        // two of them cost GetReviveCost(0) + GetReviveCost(1).
        for (int i = 0; i < revives; ++i)
            gems -= GameplayController::GetInstance()->GetRequest().kind == RunKind::Endless
                        ? GetMetaTables()->endlessReviveCost
                        : GetMetaTables()->GetReviveCost(i);
        coins += RunResults::GetInstance().coins;
        gems += RunResults::GetInstance().gems;
        // A fresh profile, loaded from the same slot, shows what has really been saved by the time
        // the end is announced.
        PlayerProfile saved;
        saved.Load(GetProfile()->GetSlot(), false);
        for (const PlayerProfile* profile : {GetProfile(), &saved})
        {
            EXPECT_EQ(profile->wallet.Get(Currency::Coins), coins) << "run " << endedRuns;
            EXPECT_EQ(profile->wallet.Get(Currency::HC), gems) << "run " << endedRuns << ", refills " << revives;
        }
        ++endedRuns;
        wonCoins += RunResults::GetInstance().coins;
        paidRevives += revives;
    }

    std::mt19937 random;
    int revives = 0;
    int coins = 0; // before the run
    int gems = 0;
};
}

TEST(RunAccounts, AreRightWhateverThePlayerDoes)
{
    RestlessPlayer player(7);
    GameRun().Play(FrameOfOpenMenu + 12000, [&](int frame) { player.Look(frame); });
    // These bounds make sure that enough has happened: with no runs or refills, the accounts would
    // agree without having been tested.
    EXPECT_GT(player.endedRuns, 5);
    EXPECT_GT(player.paidRevives, 2);
    EXPECT_GT(player.wonCoins, 20);
}
