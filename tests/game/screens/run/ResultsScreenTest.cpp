/*
 * Ends runs in different ways and checks what the results say, what they cost and which screen
 * follows them. The scripts start a run at frame 0 and mostly end it at 200, then leave the
 * results time to open and count before they look or press. Some steps change the profile just
 * before a start or just after an end, since the results are drawn from it and from the run.
 */
#include "game/screens/run/ResultsScreen.h"

#include "engine/ui/components/ComponentText.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefLab.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/MenuScript.h"

using namespace Tavrel;

namespace
{
// Ends a run, waits until everything has been counted, and checks which screen comes next.
void LeaveResults(const RunRequest& request, DefAppCommand::EndReason reason, ScreenId next)
{
    // The first press, at 320, comes while the results still count and must not close them, which
    // is checked at 350 before the counting is skipped. The press at 1110 is the one that leaves,
    // and the next screen has 190 frames to open.
    MenuScript script{{0, [=] { GameplayController::GetInstance()->StartRun(request); }},
                      {200, [=] { GameplayController::GetInstance()->End(reason); }},
                      {320, [] { Press(CanvasResults, "button_ok"); }},
                      {350,
                       []
                       {
                           EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasResults))
                               << "it still counts";
                           Press(CanvasResults, "button_skip");
                       }},
                      {1110, [] { Press(CanvasResults, "button_ok"); }},
                      {1300, [=] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(next)); }}};
    // The span for taking rewards lies between the skip at 350 and the last press at 1110, so that
    // no reward is left lying over the button.
    TakeRewards(script, 400, 1100);
    Play(script);
}

void ExpectTitle(const char* title)
{
    const auto* found =
        GameCore::Cast<ComponentText>(ScreenFlow::GetInstance().FindElement(CanvasResults, "title_story"));
    // Leaves only this function if the title is missing, which keeps the next line from using a
    // null; the script that called it goes on.
    ASSERT_TRUE(found);
    EXPECT_EQ(found->text, title);
}
}

TEST(Results, LeadToTheMenuAfterADefeat) { LeaveResults({}, DefAppCommand::EndReason::Die, CanvasMain); }

TEST(Results, LeadToTheMapAfterAVictory) { LeaveResults({}, DefAppCommand::EndReason::Win, CanvasMap); }

TEST(Results, NameTheBossOfAnEarlierLaboratory)
{
    const auto flyAgain = []
    {
        const DefLabsList& labs = GetDefs<DefLab>();
        // Laboratories count from 0, so an index equal to their number means that all are beaten.
        // Laboratory 1 is then an earlier one, and it has to be asked for in the request.
        GetProfile()->story.labIndex = labs.GetStoryLabCount();
        RunRequest request;
        request.lab = labs.GetStoryLab(1);
        GameplayController::GetInstance()->StartRun(request);
    };
    Play({{0, flyAgain},
          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Win); }},
          {320, [] { ExpectTitle("Tantrunk is beaten!"); }}});
}

TEST(Results, TellHowMuchHealthTheBossHadLeft)
{
    const auto meetBoss = []
    {
        WaveDirector& waves = GameplayController::GetInstance()->GetWorld()->GetWaves();
        // The wave under way is dropped first, so that the boss is the next to come. He has 300
        // frames to appear before the fall needs him.
        waves.AbortWave();
        waves.Queue({.wave = GetDefs<DefLab>().GetStoryLab(0)->bossWave, .kind = WavesType::Shoot, .isBoss = true});
    };
    const auto fall = []
    {
        GameEntity* boss = GameplayController::GetInstance()->GetWorld()->GetWaves().GetBoss();
        ASSERT_TRUE(boss);
        // A quarter of the full health gives the 25% in the title. It must be set before the run
        // ends, as the title tells of that moment.
        boss->SetHealth(boss->GetMaxHealth() / 4);
        GameplayController::GetInstance()->End(DefAppCommand::EndReason::Die);
    };
    Play({{0, [] { GameplayController::GetInstance()->StartRun({}); }},
          {300, meetBoss},
          {600, fall},
          {720, [] { ExpectTitle("Belchior had 25% health left"); }}});
}

TEST(Results, CelebrateNoRecordsInABeatenLaboratory)
{
    const auto flyAgain = []
    {
        // With all laboratories beaten, the best to compare with is the kudos of the last one's
        // boss, so a poor run has no record to celebrate.
        GetProfile()->story.labIndex = GetDefs<DefLab>().GetStoryLabCount();
        GameplayController::GetInstance()->StartRun({});
    };
    const auto checkBest = []
    { EXPECT_EQ(RunResults::GetInstance().kudosPreviousBest, GetDefs<DefLab>().storyLabs.back()->bossKudos); };
    Play({{0, flyAgain},
          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Die); }},
          {320, checkBest}});
}

TEST(Results, TellAScriptThatTheyWaitForIt)
{
    const auto takeOver = []
    {
        auto* results = Screens().Find<ResultsScreen>();
        results->StopAdvancing();
        // Taking a step also clears it. Without this call, a step that ended before the script
        // took over could answer the check at 600, and the test would prove nothing.
        results->TakeFinishedStep(); // steps that ended before
    };
    Play({{0, [] { GameplayController::GetInstance()->StartRun({}); }},
          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Die); }},
          {300, takeOver},
          {600, [] { EXPECT_TRUE(Screens().Find<ResultsScreen>()->TakeFinishedStep()); }}});
}

TEST(Results, ShowEachNewLevelWithItsOwnReward)
{
    std::vector<int> shown;
    MenuScript script{{0, [] { GameplayController::GetInstance()->StartRun({}); }},
                      {200,
                       []
                       {
                           GameplayController::GetInstance()->End(DefAppCommand::EndReason::Die);
                           PlayerProfile& profile = *GetProfile();
                           // One point more than the threshold of level 3, whatever the profile
                           // has: with a threshold of 500 and 20 points it adds 481. That leads
                           // from level 1 to level 4 in one go.
                           const int experience = Experience::GetThreshold(3) - profile.experience.Get() + 1;
                           // Read before the experience is added, because the rewards need the
                           // level from before and the one from after.
                           const int level = profile.experience.GetLevel();
                           profile.wallet.Add(Currency::XP, experience, EarnReason::EndRace);
                           // Marks all experience as not shown yet, so that the bar climbs through
                           // the levels one after another instead of starting at the last.
                           profile.wallet.SetUnshown(Currency::XP, float(profile.experience.Get()));
                           RewardQueue::GetInstance()->AddLevelRewards(level, profile.experience.GetLevel(), 0);
                       }},
                      {350, [] { Press(CanvasResults, "button_skip"); }}};
    // Looks every 25 frames, as the moment at which a reward opens depends on the counting before
    // it.
    for (int frame = 400; frame < 2400; frame += 25)
        script[frame] = [&shown]
        {
            const RewardBundle* reward = RewardQueue::GetInstance()->GetFirst();
            // A popup can stay open for several looks, so a level is noted only if it differs from
            // the last one noted.
            if (reward && GameScreenManager::GetInstance().IsOpenOrPending(PopupReward) &&
                (shown.empty() || shown.back() != reward->level))
            {
                shown.push_back(reward->level);
                EXPECT_EQ(GetProfile()->experience.GetLevel(true), reward->level) << "on the bar";
                const auto* level = GameCore::Cast<ComponentText>(
                    ScreenFlow::GetInstance().FindElement(PopupWheel, "wheel_total_value"));
                EXPECT_EQ(*level->text, Format("{0}", reward->level)) << "on the wheel";
            }
            // Comes after the checks, since taking the reward removes what they look at.
            TakeRewards();
        };
    Play(script);
    EXPECT_EQ(shown, (std::vector{2, 3, 4}));
}

TEST(Results, AreLeftOutAfterARunThatIsQuit)
{
    // The quit run must lead straight to the endless lobby. From there two back keys, 60 frames
    // apart, must reach the main screen.
    Play({{0, [] { GameplayController::GetInstance()->StartRun({.kind = RunKind::Endless}); }},
          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Quit); }},
          {300,
           []
           {
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasEndless));
               EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(BarMain)) << "it has the way on";
               GameScreenManager::GetInstance().HandleBackKey();
           }},
          {360, [] { GameScreenManager::GetInstance().HandleBackKey(); }},
          {420, [] { EXPECT_TRUE(GameScreenManager::GetInstance().IsOpenOrPending(CanvasMain)); }}});
}

TEST(Results, LeadToTheLobbyAfterAnEndlessRun)
{
    LeaveResults({.kind = RunKind::Endless}, DefAppCommand::EndReason::Die, CanvasEndless);
}

TEST(Results, CostNothingIfThePlayerHurriesWithKeys)
{
    for (const App::Key key : {App::Key::Space, App::Key::Escape})
    {
        int energy = 0;
        const auto play = [&]
        {
            // Read before the start, so that a price taken for the first game would show up as
            // well as one for a second game started by mistake.
            energy = GetProfile()->energy.Get();
            GameplayController::GetInstance()->StartRun({.gameMode = GetDefs<DefGameMode>().FindById("glove_storm")});
        };
        const auto press = [&]
        {
            // Escape is pressed only while the results are open, as it would go on to leave the
            // arcade screen too. Space is pressed there as well, and must not start another game.
            if (key == App::Key::Space || Screens().IsOpenOrPending(CanvasResults)) // also where a game costs energy
                TavrelAppDelegate::sharedInstance()->KeyChanged(key, true, false);
        };
        MenuScript script{{0, play},
                          {200, [] { GameplayController::GetInstance()->End(DefAppCommand::EndReason::Die); }},
                          {1200, [&]
                           {
                               EXPECT_TRUE(Screens().IsOpenOrPending(CanvasArcade));
                               EXPECT_EQ(GetProfile()->energy.Get(), energy);
                           }}};
        // Presses at 230, 250 and so on up to 1190, each released three frames later, so no key is
        // down when the check comes at 1200.
        for (int frame = 230; frame < 1200; frame += 20)
        {
            script[frame] = press;
            script[frame + 3] = [&] { TavrelAppDelegate::sharedInstance()->KeyChanged(key, false, false); };
        }
        Play(script);
    }
}
