/*
 * Plays whole runs of the game through RunSeries and checks what comes of them: how far a hero
 * gets with given upgrades, which waves he meets, and how score, power-ups, results and the saved
 * profile agree. A test gives RunSeries a function from the run's number to a RunRequest, sets its
 * hooks and then calls Play, which returns the PlayedRun records. The hooks reach the running game
 * through the GameplayController singleton and the global profile, and keep what they learn from
 * one frame to the next in captured locals. Tests that need only one moment of a run end it
 * themselves with EndReason::Quit.
 */
#include "engine/platform/ios/TavrelViewController.h"
#include "game/defs/DefBossRush.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/background/ScrollingBackground.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/waves/WowRide.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/GameSections.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/MenuScript.h"
#include "tests/support/RunSeries.h"

#include <set>

using namespace Tavrel;

// Complete runs in the unmodified game, with no player or with one who dodges.
namespace
{
// The seed is the number plus one, so run 0 plays seed 1 and run 9 plays seed 10. The runs of a
// series differ from each other, yet a failing one can be repeated.
RunRequest InFirstLab(int number) { return {.lab = GetDefs<DefLab>().GetStoryLab(0), .seed = uint32_t(number) + 1}; }

// The result is cast to int so that it can be compared with the tests' int limits without mixing
// types.
template <typename Condition>
int Count(const std::vector<PlayedRun>& runs, Condition condition)
{
    return int(std::count_if(runs.begin(), runs.end(), condition));
}
}

TEST(Run, IsOverSoonForWhoeverDoesNothing)
{
    // Ten runs with the seeds 1 to 10. The limits below hold for each run, not for their average,
    // so one unlucky start is enough to fail.
    RunSeries series(InFirstLab);
    series.isSteered = false;
    for (const PlayedRun& run : series.Play(10))
    {
        EXPECT_GT(run.seconds, 5);
        EXPECT_LT(run.seconds, 40);
    }
}

// Several tests, so that they can run at the same time.
class RunsInFirstLab : public testing::TestWithParam<int>
{
protected:
    // The parameter picks a batch of this size: 0 plays the seeds 1 to 8, 1 plays 9 to 16. The
    // limits below are fractions of it in whole numbers, so a change of size also moves them.
    static constexpr int Runs = 8;

    std::vector<PlayedRun> Play(int upgradesOfEach) const
    {
        // The first number of the batch is captured by value. With parameter 1 it is 8, so the
        // series' run 0 becomes InFirstLab(8), which has seed 9.
        RunSeries series([first = GetParam() * Runs](int number) { return InFirstLab(first + number); });
        series.onStart = [=] { GetProfile()->jetpacks.SetUpgradeLevels(upgradesOfEach, upgradesOfEach); };
        return series.Play(Runs);
    }
};

TEST_P(RunsInFirstLab, AreSeldomWonWithoutUpgrades)
{
    const std::vector<PlayedRun> runs = Play(0);
    // Of eight runs, at least four must reach the miniboss and two the boss, while at most two (8
    // / 3, rounded down) may be won. Each batch must keep these limits by itself.
    EXPECT_GE(Count(runs, [](const PlayedRun& run) { return run.hasMetMiniboss; }), Runs / 2);
    EXPECT_GE(Count(runs, [](const PlayedRun& run) { return run.hasMetBoss; }), Runs / 4);
    EXPECT_LE(Count(runs, [](const PlayedRun& run) { return run.isWon; }), Runs / 3);
}

TEST_P(RunsInFirstLab, AreWonWithEighteenUpgrades)
{
    // Nine levels of each of the two upgrades make the eighteen. Four wins out of eight are
    // enough.
    EXPECT_GE(Count(Play(9), [](const PlayedRun& run) { return run.isWon; }), Runs / 2);
}

// The end of the range is excluded, so there are two batches. A third one would need only Range(0,
// 3) and would play the seeds 17 to 24.
INSTANTIATE_TEST_SUITE_P(Run, RunsInFirstLab, testing::Range(0, 2));

// Attacks that can't be seen in time, or avoided, keep everybody from getting that far.
class RunInLab : public testing::TestWithParam<int>
{
};

// Asks whether the boss can be reached with the upgrades that the laboratory requires, not how
// often: one successful seed out of ten is enough.
TEST_P(RunInLab, LeadsToTheBossWithGoodUpgrades)
{
    constexpr uint32_t Tries = 10;
    // Plays one run in a series of its own, so that the search can stop after any seed. The
    // laboratory's number is captured by value and passed on to the request and to onStart.
    const auto meetsBoss = [lab = GetParam()](uint32_t seed)
    {
        RunSeries series([=](int) { return RunRequest{.lab = GetDefs<DefLab>().GetStoryLab(lab), .seed = seed}; });
        series.onStart = [lab]
        {
            const DefLab& definition = *GetDefs<DefLab>().GetStoryLab(lab);
            const int upgrades = definition.requiredJetpackUpgrades; // of health and attack together
            GetProfile()->jetpacks.Select(definition.requiredJetpack.Get());
            // An odd number gives its extra level to the first argument: 7 upgrades become 4 and
            // 3, which add up to 7 again.
            GetProfile()->jetpacks.SetUpgradeLevels((upgrades + 1) / 2, upgrades / 2);
        };
        const std::vector<PlayedRun> runs = series.Play(1, 7);
        // The size is checked first, because without a completed run there is no element to look
        // at.
        return runs.size() == 1 && runs[0].hasMetBoss;
    };
    uint32_t seed = 1;
    // Stops at the first seed that succeeds. The limit is tested before the run, so an eleventh
    // one is never played; if all ten fail, the seed ends at 11 and the check below fails.
    while (seed <= Tries && !meetsBoss(seed))
        ++seed;
    EXPECT_LE(seed, Tries);
}

// These are the laboratories 1, 2 and 3. Number 0 has its own tests above.
INSTANTIATE_TEST_SUITE_P(Run, RunInLab, testing::Range(1, 4));

TEST(Run, LeadsOverOneMiniBossToTheBoss)
{
    // Holds copies of what the checks need, since a WaveInstance can't be relied on once the next
    // wave has begun. The points are those of the frame in which the wave was first seen.
    struct Played
    {
        const DefWave* wave;
        std::optional<WavesType> kind;
        bool isBoss;
        int points;
    };
    std::vector<Played> waves;
    std::pair<const WaveInstance*, const DefWave*> last; // the next wave may have the same address
    RunSeries series(InFirstLab);
    int bossKudos = 0;
    series.onStart = [&]
    {
        // Far more upgrades than the eighteen above, because the checks after the run make sense
        // only if it is won.
        GetProfile()->jetpacks.SetUpgradeLevels(15, 13);
        bossKudos = GetDefs<DefLab>().GetStoryLab(0)->bossKudos;
    };
    series.onPlaying = [&]
    {
        GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
        const WaveInstance* wave = world.GetWaves().GetCurrent();
        const std::pair now(wave, wave ? wave->wave.Get() : nullptr);
        // The exchange stores the current pair and returns the former one, so a wave is recorded
        // only in the first frame in which it is current. A pause without a wave changes the pair
        // too but records nothing; if the same wave followed it, that would be a second entry,
        // which the check for neighbours finds.
        if (std::exchange(last, now) != now && wave)
            waves.push_back({wave->wave.Get(), wave->kind, wave->isBoss, world.GetScore().GetPoints()});
    };
    const std::vector<PlayedRun> runs = series.Play(1);
    // Everything below describes a complete run, so the test stops here if it wasn't won.
    ASSERT_TRUE(runs.size() == 1 && runs[0].isWon);

    // The kind is optional. An empty one is equal to no value, so waves without a kind aren't
    // counted.
    const auto isMiniboss = [](const Played& played) { return played.kind == WavesType::Miniboss; };
    EXPECT_EQ(std::count_if(waves.begin(), waves.end(), isMiniboss), 1);
    // Getting the end back means that no two neighbours have the same definition. A wave may
    // return later in the run.
    EXPECT_EQ(std::adjacent_find(waves.begin(), waves.end(),
                                 [](const Played& a, const Played& b) { return a.wave == b.wave; }),
              waves.end());
    ASSERT_GT(waves.size(), 10u);
    const auto isAnnouncement = [](const Played& played) { return played.kind == WavesType::Preboss; };
    const auto announcement = std::find_if(waves.begin(), waves.end(), isAnnouncement);
    // The iterator is dereferenced in the next check, so the test must stop if no such wave was
    // found.
    ASSERT_NE(announcement, waves.end());
    // The boss may be announced only after the score has reached the laboratory's bossKudos.
    EXPECT_GE(announcement->points, bossKudos);
    EXPECT_TRUE(waves.back().isBoss);
}

TEST(Run, GivesAPowerupForItsTimeAndMoreForWhatItBrings)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    series.onStart = [] { GetProfile()->powerups.SetLevel(GetDefs<DefPowerup>().FindById("magnet"), 3); };
    // Lives outside the hook so that the last check can tell whether the measurement took place:
    // it is still 0 if the hook never got that far.
    float seconds = 0;
    series.onPlaying = [&]
    {
        GameplayController& controller = *GameplayController::GetInstance();
        GameplayWorld& world = *controller.GetWorld();
        RunPowerups& powerups = world.GetPowerups();
        const DefPowerup* magnet = GetDefs<DefPowerup>().FindById("magnet");
        // Until a second of the run has passed the hook does nothing and waits for its next call.
        if (world.GetRunTime() < 1)
            return;
        powerups.Give(magnet);
        ASSERT_EQ(powerups.GetActive(), magnet);
        // The level set in onStart is 3, so three times the extra is added to the base. A base of
        // 10 seconds with 2 more per level would give 16.
        EXPECT_FLOAT_EQ(powerups.GetDuration(), magnet->duration + 3 * magnet->extraDurationPerUpgrade);

        // Only the difference counts, so coins that the power-up has already brought don't disturb
        // the check.
        const int coins = world.GetScore().GetCoins(RunScore::CoinSource::Powerup);
        world.GetScore().AddCoins(100);
        // The bonus is booked under its own source. With a factor of 0.25 and 0.25 more per level,
        // the 100 coins would bring 100 * (0.25 + 0.75) = 100 extra.
        EXPECT_EQ(world.GetScore().GetCoins(RunScore::CoinSource::Powerup) - coins,
                  int(100 * (magnet->coinsFactor + 3 * magnet->extraCoinsFactor)));
        const float duration = powerups.GetDuration();
        // Nobody steers, so without this the hero could die before the power-up has run out, and
        // the time measured would be that of his life.
        world.GetHero()->isInvulnerable = true;
        // Advances the game from within the hook, one fixed step at a time, and adds up the steps
        // until no power-up is active. The limit of 60 seconds turns one that never ends into a
        // failed check instead of an endless loop.
        for (seconds = 0; powerups.GetActive() && seconds < 60; seconds += RunClock::Step)
            controller.Update(RunClock::Step);
        EXPECT_NEAR(seconds, duration, 0.1f);
        // Without this the next frame would call the hook again and repeat the whole measurement.
        controller.End(GameplayController::EndReason::Quit);
    };
    series.Play(1);
    EXPECT_GT(seconds, 0);
}

TEST(Run, BeginsWithNothingOfTheOneBefore)
{
    int number = 0;
    RunSeries series(InFirstLab);
    series.isSteered = false;
    series.onPlaying = [&]
    {
        GameplayController& controller = *GameplayController::GetInstance();
        GameplayWorld& world = *controller.GetWorld();
        // Lets the first run go on for four seconds, so that it has a state of its own that could
        // be carried over. The second run must not wait: it is examined at the first call.
        if (number == 0 && world.GetRunTime() < 4)
            return;
        // The first pass finds 0 and leaves 1, so the second run skips this block, goes on to the
        // checks and leaves 2.
        if (number++ == 0) // in the middle of the run
        {
            world.GetScore().AddCoins(5);
            world.GetPowerups().Give(GetDefs<DefPowerup>().FindById("magnet"));
            world.GetWaves().GetRide().Start(*GetDefs<DefWowMoment>().GetNearest(0));
            // Shows that the moment has really begun; otherwise its absence in the second run
            // would prove nothing.
            EXPECT_TRUE(world.GetWaves().GetWowMoment());
            return controller.End(GameplayController::EndReason::Quit);
        }
        // This is the second run's first call of the hook, before the hero could have earned or
        // lost anything. Whatever isn't at its initial value comes from the run before.
        EXPECT_EQ(world.GetScore().GetPoints(), 0);
        EXPECT_EQ(world.GetScore().GetCoins(), 0);
        EXPECT_EQ(world.GetWaves().GetCompletedWaves(), 0);
        EXPECT_FALSE(world.GetWaves().GetWowMoment());
        EXPECT_FALSE(world.GetPowerups().GetActive());
        EXPECT_EQ(world.GetHero()->GetHealthPercent(), 100);
        controller.End(GameplayController::EndReason::Quit);
    };
    series.Play(2);
    // Each run must have reached its End exactly once. A run that went on after it would have
    // counted further.
    EXPECT_EQ(number, 2);
}

TEST(Run, IsTheSameForTheSameSeedAndTouches)
{
    // Each call builds a new series with the same seed and the usual steering, so nothing but the
    // game itself could make the results differ.
    const auto play = [] { return RunSeries([](int) { return RunRequest{.seed = 7}; }).Play(1); };
    const std::vector<PlayedRun> run = play();
    // Two empty lists would be equal as well, so the run must have taken place.
    ASSERT_EQ(run.size(), 1u);
    EXPECT_EQ(run, play());
}

TEST(Run, IsAnotherOneWhenPlayedAgain)
{
    // The second run uses the request that the controller still holds from the first, as a player
    // does who starts again. It must not repeat the first run exactly.
    const auto request = [](int number)
    { return number == 0 ? RunRequest{.kind = RunKind::Endless} : GameplayController::GetInstance()->GetRequest(); };
    RunSeries series(request);
    series.isSteered = false;
    const std::vector<PlayedRun> runs = series.Play(2);
    ASSERT_EQ(runs.size(), 2u);
    EXPECT_NE(runs[0], runs[1]);
}

TEST(Run, IsWonWhenBossAndHeroFallTogether)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    // The hook is called again and again: this flag lets the boss be queued only once, the next
    // one lets him be killed only once.
    bool isQueued = false;
    bool hasFallen = false;
    series.onPlaying = [&]
    {
        GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
        WaveDirector& waves = world.GetWaves();
        if (!isQueued && world.GetHeroController()->AcceptsWaves())
        {
            isQueued = true;
            // Ends the current wave first, so that the queued one doesn't have to wait for it.
            waves.AbortWave();
            waves.Queue({.wave = GetDefs<DefWave>().FindById("belchior"), .kind = WavesType::Shoot, .isBoss = true});
        }
        GameEntity* boss = waves.GetBoss();
        // There is no boss until his wave has brought him in, so the hero isn't touched before
        // that.
        if (!boss || hasFallen)
            return;
        // Repeated in each frame until the controller reports that the hero is dying. Only then is
        // the boss killed, so the hero falls first and the run must still count as won.
        world.GetHero()->SetHealth(0);
        if (world.GetHeroController()->IsDying())
        {
            hasFallen = true;
            boss->Kill();
        }
    };
    const std::vector<PlayedRun> runs = series.Play(1);
    // A win alone wouldn't show that the two deaths came together.
    EXPECT_TRUE(hasFallen);
    EXPECT_TRUE(runs.size() == 1 && runs[0].isWon);
}

TEST(Run, IsLostByWhoeverStandsStillBeforeTheMiniBoss)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    bool isQueued = false;
    series.onPlaying = [&]
    {
        GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
        WaveDirector& waves = world.GetWaves();
        if (!isQueued && world.GetHeroController()->AcceptsWaves())
        {
            isQueued = true;
            waves.AbortWave();
            waves.QueueWave(*GetDefs<DefWave>().FindById("vendetta"), WavesType::Miniboss, true);
        }
        // Checked in each frame of his fall: the wave must not count as finished while he is
        // dying, or he would seem to have got past her.
        if (world.GetHeroController()->IsDying())
            EXPECT_TRUE(waves.IsMinibossWave()) << "she is still there";
    };
    EXPECT_EQ(series.Play(1).size(), 1u);
    EXPECT_TRUE(isQueued);
}

TEST(Run, AnswersInTheFrameOfTheTouch)
{
    RunSeries series(InFirstLab);
    series.isSteered = false;
    int frame = 0;
    series.onPlaying = [&]
    {
        // Both calls use the same touch, because the finger that is lifted must have the id of the
        // one that was put down.
        constexpr App::Touch Finger{.id = 7, .x = 0.6f, .y = 0.6f};
        GameplayController& controller = *GameplayController::GetInstance();
        const JetpackHero& hero = *controller.GetWorld()->GetHeroController();
        if (hero.GetState() != JetpackHero::State::Flying)
            return;
        // Only frames in flight are counted. The finger goes down in the first, must have its
        // effect by the second, where it is lifted, and must have lost it by the third.
        if (++frame == 1)
            TavrelViewController::mainInstance()->touchesBegan(Finger);
        else if (frame == 2)
        {
            EXPECT_TRUE(hero.IsThrusting());
            TavrelViewController::mainInstance()->touchesEnded(Finger);
        }
        else
        {
            EXPECT_FALSE(hero.IsThrusting());
            controller.End(GameplayController::EndReason::Quit);
        }
    };
    series.Play(1);
    // Exactly three, so each of the steps was reached and the run ended after the last.
    EXPECT_EQ(frame, 3);
}

TEST(Run, CoversTheSameDistanceAtEveryFrameRate)
{
    std::vector<float> distances;
    RunSeries series([](int) { return RunRequest{.seed = 3}; });
    series.isSteered = false;
    series.onPlaying = [&]
    {
        constexpr int Seconds = 15;
        constexpr int Rates[] = {30, 60, 144};
        GameplayController& controller = *GameplayController::GetInstance();
        // The number of distances recorded so far is also the number of the run. It stays within
        // the three rates because each call records one distance and then ends its run.
        const int rate = Rates[distances.size()];
        // Simulates the 15 seconds within a single call of the hook: 450 updates at 30 frames per
        // second, 900 at 60 and 2160 at 144.
        for (int frame = 0; frame < Seconds * rate; ++frame)
            controller.Update(1.0f / float(rate));
        distances.push_back(controller.GetWorld()->GetHero()->GetPosition().x);
        controller.End(GameplayController::EndReason::Quit);
    };
    series.Play(3);
    ASSERT_EQ(distances.size(), 3u);
    // Makes sure that he has moved at all, since three heroes at the start would agree perfectly.
    // The other two rates are then compared with 60 frames per second.
    EXPECT_GT(distances[0], 1000);
    EXPECT_NEAR(distances[0], distances[1], 7);
    EXPECT_NEAR(distances[2], distances[1], 7);
}

TEST(Run, EndsInEachGameModeAndIsLostWithoutSteering)
{
    // One boss rush and thirteen runs in game modes, which reaches every mode as long as there are
    // no more than thirteen.
    constexpr int Runs = 14;
    for (const bool isAtCeiling : {false, true}) // otherwise on the floor
    {
        int ended = 0;
        // Belongs to the series, not to a run: the finger goes down once, is never lifted and so
        // stays there for the following runs.
        bool isHeld = false;
        RunSeries series(
            [](int number) // starts with the boss rush
            {
                const DefList<DefGameMode>& modes = GetDefs<DefGameMode>();
                if (number == 0)
                    return RunRequest{.kind = RunKind::BossRush, .seed = 1};
                // Starts again at the first mode after the last one. With five modes, run 6 would
                // play (6 - 1) % 5 = 0.
                return RunRequest{.gameMode = &modes[size_t(number - 1) % modes.GetCount()], .seed = 1};
            });
        series.isSteered = false;
        series.onPlaying = [&]
        {
            // The exchange returns false only the first time, so one touch is sent. On the floor
            // the first condition already fails and nothing is ever touched.
            if (isAtCeiling && !std::exchange(isHeld, true))
                TavrelViewController::mainInstance()->touchesBegan({.id = 7, .x = 0.6f, .y = 0.6f});
        };
        series.onEnded = [&]
        {
            // The boss rush has no mode, so this is null there. The results must say the same, and
            // the message below needs a name of its own for it.
            const DefGameMode* mode = GameplayController::GetInstance()->GetRequest().gameMode;
            EXPECT_EQ(RunResults::GetInstance().gameMode, mode);
            EXPECT_FALSE(series.GetLast().isWon) << (mode ? mode->GetId() : AsciiString("boss rush"));
            ++ended;
        };
        series.Play(Runs);
        EXPECT_EQ(ended, Runs);
    }
}

TEST(Run, PaysInAMiniEventWithoutRewardsOfItsOwn)
{
    RunSeries series([](int)
                     { return RunRequest{.gameMode = &GetDefs<DefGameMode>()[0], .isMiniEvent = true, .seed = 1}; });
    series.isSteered = false;
    series.onStart = []
    {
        // The event has only an id, a type and its times. It names no rewards, which is the case
        // that the test is about.
        AddRecords("events", R"({"events": [{"id": "party", "type": "mini_event", "start_time": {"h": 0, "l": 1},
                                             "end_time": {"h": 1, "l": 0}}]})");
        GetProfile()->isOnboardingFinished = true;
        GetProfile()->sections.SetUnlocked(GameSection::Factory, true);
        // Without a current event this would be an ordinary run, and the checks at its end would
        // say nothing about events. A failure leaves only this hook but still fails the test.
        ASSERT_TRUE(GetProfile()->seasons.GetCurrent());
    };
    series.onEnded = []
    {
        EXPECT_GT(RunResults::GetInstance().coins, 0);
        EXPECT_GT(RunResults::GetInstance().xp, 0);
    };
    EXPECT_EQ(series.Play(1).size(), 1u);
}

TEST(Run, CountsForNoEventThatItsOwnExperienceOpens)
{
    RunSeries series(InFirstLab);
    series.onStart = []
    {
        GetProfile()->isOnboardingFinished = true;
        // One point below the threshold, so the first experience that the run brings crosses it.
        GetProfile()->wallet.Add(Currency::XP, Experience::GetThreshold(9) - 1, EarnReason());
        ASSERT_FALSE(GetProfile()->seasons.GetCurrent());
    };
    series.onEnded = []
    {
        // By now the event is open, but the results must not name it, because it wasn't there when
        // the run began.
        EXPECT_TRUE(GetProfile()->seasons.GetCurrent());
        EXPECT_FALSE(RunResults::GetInstance().event);
    };
    EXPECT_EQ(series.Play(1).size(), 1u);
}

TEST(Run, NeverStandsStillInEndless)
{
    RunSeries series([](int) { return RunRequest{.kind = RunKind::Endless, .seed = 7}; });
    series.onStart = [] { GetProfile()->story.BeginPrestige(); }; // which keeps all laboratories open here
    std::set<const DefLab*> labs;
    int waves = 0;
    int framesOfWave = 0;
    int longest = 0;
    series.onPlaying = [&]
    {
        GameplayWorld* world = GameplayController::GetInstance()->GetWorld();
        // Refilled in each frame, so that a hero without upgrades lives long enough to show
        // whether the waves keep coming.
        world->GetHero()->SetHealth(world->GetHero()->GetMaxHealth());
        labs.insert(world->GetLab());
        const int completed = world->GetWaves().GetCompletedWaves();
        // The exchange stores the new number and returns the old one: if they are equal the wave
        // goes on, otherwise the count starts again. If 2 waves were completed and the next frames
        // report 3, 3, 3 and 4, the count is 0, 1, 2 and 0, and the longest is 2.
        framesOfWave = std::exchange(waves, completed) == completed ? framesOfWave + 1 : 0;
        longest = std::max(longest, framesOfWave);
    };
    series.Play(1, 15);
    EXPECT_EQ(labs.size(), 4);
    // In frames: four minutes at 60 per second, which is 14400.
    EXPECT_LT(longest, 4 * 60 * 60) << "late bosses take a hero without upgrades three minutes";
}

// If the program ends right after a run, the player still has its earnings and the rewards of new levels.
TEST(Run, GivesWhatItHasBroughtOnceAndSavesIt)
{
    // These are the totals that the profile should have. They are carried on through all three
    // runs, so anything paid twice or forgotten in one of them shows at its end.
    int coins = 0;
    int level = 0;
    int tokens = 0;
    RunSeries series(InFirstLab);
    series.onStart = [&]
    {
        GetProfile()->SetSaveAllowed(true);
        coins = GetProfile()->wallet.Get(Currency::Coins);
        EXPECT_EQ(coins, GetMetaTables()->xpLevels[0].rewards[0].amount) << "everybody has reached the first level";
        tokens = GetProfile()->research.GetTokens();
        level = GetProfile()->experience.GetLevel();
    };
    series.onEnded = [&]
    {
        // The run has already ended, so this call must pay nothing. A second payment would make
        // the wallet differ from the total below.
        GameplayController::GetInstance()->End(GameplayController::EndReason::Win); // too late
        coins += RunResults::GetInstance().coins;
        // The entry at index 1 holds the reward for reaching level 2, so the old level is the
        // index of the next reward. A rise from 1 to 3 adds the entries 1 and 2.
        for (; level < GetProfile()->experience.GetLevel(); ++level)
        {
            const Reward& reward = GetMetaTables()->xpLevels[size_t(level)].rewards[0];
            coins += reward.type == RewardType::Gold ? reward.amount : 0;
            tokens += reward.type == RewardType::GachaToken ? reward.amount : 0;
        }
        EXPECT_EQ(GetProfile()->research.GetTokens(), tokens);
        EXPECT_EQ(GetProfile()->wallet.Get(Currency::Coins), coins);
        // A second profile that reads the same slot knows only what has been written, which is
        // what a restarted program would find.
        PlayerProfile saved;
        saved.Load(GetProfile()->GetSlot(), false);
        EXPECT_EQ(saved.wallet.Get(Currency::Coins), coins);
    };
    series.Play(3);
    // Without a new level the loop over the rewards would never have been tested.
    EXPECT_GT(level, 1);
}

TEST(Run, LeavesGemsToEverySecondStoryRunHoweverItEnds)
{
    struct Case
    {
        // What to play, whether the player quits it at once, and the value that dropsHC must have
        // afterwards. Both story runs change it, even the one that was quit; the endless run
        // leaves it as it is.
        RunKind kind;
        bool isLeft;
        bool nextDropsGems;
    };
    constexpr Case Cases[] = {
        {RunKind::Story, false, false}, {RunKind::Story, true, true}, {RunKind::Endless, false, true}};
    size_t number = 0;
    int experience = 0;
    // Reads the shared number instead of its argument. onEnded advances it, so the next request
    // takes the next case.
    RunSeries series([&](int) { return RunRequest{.kind = Cases[number].kind, .seed = 1}; });
    series.onPlaying = [&]
    {
        GameplayController& controller = *GameplayController::GetInstance();
        GameplayWorld& world = *controller.GetWorld();
        // Kept up to date in each frame, so that the value from the last one can be compared with
        // the results after the run.
        experience = world.GetWaves().GetEndless().GetExperience();
        if (Cases[number].isLeft)
            controller.End(GameplayController::EndReason::Quit);
        else if (world.GetRunTime() > 30)
            world.GetHero()->SetHealth(0);
    };
    series.onEnded = [&]
    {
        const PlayerProfile& profile = *GetProfile();
        const RunResults& results = RunResults::GetInstance();
        EXPECT_EQ(profile.story.dropsHC, Cases[number].nextDropsGems) << number;
        if (number == 0)
        {
            EXPECT_GT(results.coins, 0);
            // The coins of the run must also be the wallet's pending amount, no more and no less.
            EXPECT_EQ(profile.wallet.GetPending(Currency::Coins), results.coins) << "an advertisement can double them";
        }
        if (Cases[number].kind == RunKind::Endless)
            EXPECT_EQ(results.xp, experience);
        // Comes last, because the checks above still need the case of the run that has just ended.
        ++number;
    };
    EXPECT_EQ(series.Play(int(std::size(Cases))).size(), std::size(Cases));
}

TEST(Run, ShowsEachBossOfTheRushInFrontOfItsBackground)
{
    const DefBossRushBoss* last = nullptr;
    int missing = 0;
    RunSeries series([](int) { return RunRequest{.kind = RunKind::BossRush, .seed = 1}; });
    // Counts down from the number of bosses defined. One too few or too many in the rush leaves it
    // off zero.
    series.onStart = [&missing] { missing = int(GetDefs<DefBossRushBoss>().GetCount()); };
    series.onPlaying = [&]
    {
        GameplayWorld& world = *GameplayController::GetInstance()->GetWorld();
        const DefBossRushBoss* boss = world.GetWaves().GetBossRush().GetBoss();
        // True only in the frame in which the boss changes. The background must already be his by
        // then, not some frames later.
        if (std::exchange(last, boss) != boss)
        {
            --missing;
            EXPECT_EQ(world.GetBackground().GetFront(), boss->background.Get()) << boss->GetId();
        }
        // Everything but the hero is killed in each frame, so each boss falls at once and the rush
        // moves on.
        for (GameEntity* entity : world.GetEntitiesWithTag(nullptr))
            if (entity != world.GetHero())
                entity->Kill();
    };
    series.Play(1);
    EXPECT_EQ(missing, 0);
}
