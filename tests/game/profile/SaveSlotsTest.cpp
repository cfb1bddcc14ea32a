/*
 * Plays two scripted menu sessions against the save slots: one leaves a game and clears it from
 * another slot, the other clears the game that is being played. A test hands a list of steps to
 * PlaySteps, which runs one on its frame and then waits as long as that step asks. Button events
 * go straight to the popups. Results come from the live profile or, for the slot that was left,
 * from its save.
 */
#include "game/profile/SaveSlots.h"

#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
constexpr int SlotsAreShown = 90;    // frames after the popup has opened
constexpr int QuestionIsShown = 30;  // after the button
constexpr int MenuIsOpenAgain = 340; // after the answer that restarts the game

void Answer(const char* button)
{
    EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(PopupInfo));
    SendEvent(PopupInfo, button);
}

// Loads the slot into a profile of its own, so it sees what was saved and not what GetProfile()
// holds. That is why earn requests a save.
int GetCoinsInSlot(int slot)
{
    PlayerProfile game;
    game.Load(slot, false);
    return game.wallet.Get(Currency::Coins);
}

struct Step
{
    // Must be at least 1. With 0 the due frame would already be over, the remaining steps would
    // never run and the count at the end of PlaySteps would fail.
    int frames; // until the next one
    std::function<void()> act;
};

void PlaySteps(const std::vector<Step>& steps)
{
    int total = FrameOfOpenMenu;
    for (const Step& step : steps)
        total += step.frames;
    size_t next = 0;
    int due = FrameOfOpenMenu;
    SaveSlotIndex(0); // the previous test may have ended in another slot
    const FailForMissingNames check;
    GameRun().Play(total,
                   [&](int frame)
                   {
                       // After the last step due equals total, so the size check keeps that frame
                       // from reading past the end.
                       if (frame != due || next == steps.size())
                           return;
                       steps[next].act();
                       due += steps[next++].frames;
                   });
    EXPECT_EQ(next, steps.size());
}
}

TEST(SaveSlots, KeepTheGameThatIsLeftUntilThreeAnswersClearIt)
{
    const auto openSlots = [] { GameScreenManager::GetInstance().Open(PopupSaveSlots); };
    const auto earn = [&]
    {
        GetProfile()->wallet.Add(Currency::Coins, 100, EarnReason::EndRace);
        GetProfile()->RequestSave();
        openSlots();
    };
    const auto expectNewGame = [&]
    {
        EXPECT_EQ(GetProfile()->GetSlot(), 2);
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), 100);
        openSlots();
    };
    const auto deleteFirst = [] { SendEvent(PopupSaveSlots, "delete_game_pressed", "0"); };
    const auto yes = [] { Answer("button_2_pressed"); };
    const auto no = [] { Answer("button_1_pressed"); };
    const auto expectKept = [&]
    {
        EXPECT_EQ(GetCoinsInSlot(0), 200);
        deleteFirst();
    };

    // Slot 0 is left with 100 + 100 = 200 coins. The first round answers yes, a quick yes that
    // must not count, yes, then no; if the quick one counted, that would make three and the coins
    // would be gone. The second round gives three real answers.
    PlaySteps({{SlotsAreShown, earn},
               {QuestionIsShown, [] { SendEvent(PopupSaveSlots, "slot_pressed", "7"); }}, // the last one
               {MenuIsOpenAgain, yes},
               {SlotsAreShown, expectNewGame},
               {QuestionIsShown, deleteFirst},
               {2, yes}, // a second quick press doesn't skip the next warning
               {QuestionIsShown, yes},
               {QuestionIsShown, yes},
               {QuestionIsShown, no},
               {QuestionIsShown, expectKept},
               {QuestionIsShown, yes},
               {QuestionIsShown, yes},
               {SlotsAreShown, yes},
               {1, []
                {
                    EXPECT_EQ(GetCoinsInSlot(0), 100);
                    EXPECT_EQ(GetProfile()->GetSlot(), 2);
                }}});
}

TEST(SaveSlots, ClearingTheGameThatIsPlayedBeginsItAgain)
{
    const auto yes = [] { Answer("button_2_pressed"); };
    PlaySteps({{SlotsAreShown,
                []
                {
                    GetProfile()->wallet.Add(Currency::Coins, 100, EarnReason::EndRace);
                    GameScreenManager::GetInstance().Open(PopupSaveSlots);
                }},
               {QuestionIsShown, [] { SendEvent(PopupSaveSlots, "delete_game_pressed", "0"); }},
               {QuestionIsShown, yes},
               {QuestionIsShown, yes},
               {MenuIsOpenAgain, yes},
               {1, []
                {
                    EXPECT_TRUE(GameScreenManager::GetInstance().IsIdleAtHome());
                    // The player had 200 before the clearing, so 100 is a new player's purse.
                    EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), 100);
                    EXPECT_EQ(GetProfile()->GetClearCounter(), 1);
                }}});
}
