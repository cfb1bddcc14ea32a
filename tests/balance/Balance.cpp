/*
 * Runs the game without a person at the controls to measure its balance. The command line picks a
 * story with purchases between runs, a series with fixed equipment, or a simulation by days. The
 * first two hand callbacks to a RunSeries: one prepares the request, one runs during play and one
 * at the end. A Report is created on the first playing call, because it needs the world, and is
 * printed and discarded when the run ends. Results go to standard output and the usage text to
 * standard error, so the two don't mix.
 */
#include "engine/platform/ios/FrameDriver.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefUpgrade.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/HeroUpgrades.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayController.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunResults.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "tests/support/RunSeries.h"
#include "tests/support/TablePlayer.h"
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>
#include <json/json.h>

#include <iostream>
#include <map>
#include <numeric>
#include <set>

using namespace Tavrel;

// Plays many runs with simulated players of different skill, and prints a line of JSON for each; balance.py makes
// tables of them.
namespace
{
const char* const Usage =
    "quillmere_balance story PLAYER SEED [MODE]            the whole story, spending what it brings, and after a new\n"
    "                                                      beginning the second laboratory; with MODE only until the\n"
    "                                                      second boss, and in turn with it after the first one\n"
    "quillmere_balance days SEED                            sixty days of twenty minutes\n"
    "quillmere_balance runs PLAYER SEED COUNT MODE JETPACK HEALTH ATTACK LABS [CARD | POWERUP]\n"
    "PLAYER is careful, average or clumsy. MODE is the number of a laboratory from 1, endless, rush, or a game in\n"
    "game_modes.json. JETPACK counts from 1, HEALTH and ATTACK from 0. LABS is how many laboratories are beaten.\n";

// Fields that aren't named keep the defaults of Skill. At the sixty frames a second that Report
// counts with, 12 frames are 0.2 seconds and 30 are half a second.
const std::map<std::string, SimulatedPlayer::Skill> Players = {
    {"careful", {.framesToReact = 12, .misjudgement = 0.2f}},
    {"average", {}}, // the one of the other tests
    {"clumsy", {.framesToReact = 30, .misjudgement = 0.8f, .framesToMove = 8, .slip = 20}},
};

// A limit for players who never get far enough for PlayStory to stop by itself.
constexpr int MostRunsOfStory = 100;
constexpr int MostMinutes = 30; // of a run

// main fills this by position from the command line, so the order of the fields must stay that of
// JETPACK HEALTH ATTACK LABS.
struct Equipment
{
    int jetpack = 1;
    int health = 0;
    int attack = 0;
    int beatenLabs = 0;
};

void PrintLine(const Json::Value& json)
{
    // An empty indentation keeps the whole value on one line. endl flushes, so each result can be
    // read as soon as its run is over.
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    std::cout << Json::writeString(writer, json) << std::endl;
}

// Needs a controller with a world, so call it only while a run exists.
GameplayWorld& GetWorld() { return *GameplayController::GetInstance()->GetWorld(); }

// Gives the hero a card at the start, or the same power-up every half minute.
class Helper
{
public:
    // A name is looked up as a card first, and as a power-up only if there is no such card. If
    // neither is found, Update gives nothing.
    explicit Helper(const std::string& name)
        : card(GetDefs<DefUpgrade>().FindById(name)), powerup(card ? nullptr : GetDefs<DefPowerup>().FindById(name))
    {
    }

    void Update()
    {
        JetpackHero* hero = GetWorld().GetHeroController();
        // nextTime starts at 0, so the first gift comes as soon as the hero is flying.
        if (!hero || hero->GetState() != JetpackHero::State::Flying || GetWorld().GetRunTime() < nextTime)
            return;
        if (card)
            hero->GetUpgrades().Take(*card);
        if (powerup)
            GetWorld().GetPowerups().Give(powerup);
        // The huge time makes a card a single gift. For a power-up the half minute counts from the
        // actual gift: one at 2.5 seconds is followed by one at 32.5.
        nextTime = card ? 1e9f : GetWorld().GetRunTime() + 30;
    }

private:
    // Must stay declared before powerup, whose initializer reads it.
    const DefUpgrade* card;
    const DefPowerup* powerup;
    float nextTime = 0;
};

// What happens in a run, as far as its results don't say.
class Report
{
public:
    // Records the state at the start, because the end of a run can change the place in the story
    // and the purchases after it change the levels. A run without a laboratory has lab 0, others
    // count from 1.
    Report()
    {
        const JetpackProgress& jetpacks = GetProfile()->jetpacks;
        json["beginning"] = GetProfile()->story.GetPrestige() + 1;
        json["lab"] = GetWorld().GetLab() ? GetDefs<DefLab>().IndexOfStoryLab(GetWorld().GetLab()) + 1 : 0;
        json["jetpack"] = jetpacks.GetSelectedIndex() + 1;
        json["health"] = jetpacks.GetHealthLevel();
        json["attack"] = jetpacks.GetCannonLevel();
    }

    // Expects one call per frame at sixty frames a second: 90 calls with a living boss make a
    // fight of 1.5 seconds.
    void Watch()
    {
        const WaveDirector& waves = GetWorld().GetWaves();
        const GameEntity* boss = waves.IsBossFight() ? waves.GetBoss() : nullptr;
        if (!boss || !boss->IsAlive())
            return;
        fightSeconds += 1 / 60.0f;
        // The set counts different attacks, not how often they are used: attack1, attack2, attack1
        // make 2.
        if (const std::string animation(boss->GetAnimation(0).View()); animation.starts_with("attack"))
            attacks.insert(animation);
    }

    void Print(const PlayedRun& run)
    {
        const RunResults& results = RunResults::GetInstance();
        json["seconds"] = run.seconds;
        json["points"] = run.points;
        json["waves"] = run.waves;
        json["won"] = run.isWon;
        json["miniboss"] = run.hasMetMiniboss;
        json["boss"] = run.hasMetBoss;
        json["fight"] = fightSeconds;
        json["attacks"] = int(attacks.size());
        json["coins"] = results.coins;
        json["xp"] = results.xp;
        json["gems"] = results.gems;
        json["materials"] = std::accumulate(results.materials.begin(), results.materials.end(), 0);
        json["bosses"] = results.bossesDefeated;
        json["score"] = results.score;
        json["level"] = GetProfile()->experience.GetLevel();
        PrintLine(json);
    }

    // Public so that PlayStory can add its own fields before Print.
    Json::Value json;

private:
    float fightSeconds = 0;
    std::set<std::string> attacks;
};

// Buys the next jetpack as soon as possible, and upgrades health and attack in turn. Returns the number of purchases.
int SpendEverything()
{
    PlayerProfile& profile = *GetProfile();
    JetpackProgress& jetpacks = profile.jetpacks;
    int bought = 0;
    // At most one jetpack is bought per call, and before the upgrades, since buying it sets both
    // levels back to 0.
    if (jetpacks.CanBuyNext() && jetpacks.GetKudos() >= jetpacks.GetNextKudos())
    {
        profile.wallet.Spend(Currency::HC, jetpacks.GetNextPrice(), SpendReason::JetpackPurchase);
        jetpacks.SetNumPurchased(jetpacks.GetNumPurchased() + 1);
        // Jetpacks are selected by an index from 0, while the purchased number counts from 1.
        jetpacks.Select(GetDefs<DefJetpack>().GetNearest(jetpacks.GetNumPurchased() - 1));
        jetpacks.SetUpgradeLevels(0, 0);
        ++bought;
    }
    // Health goes first when the levels are equal: 2 and 2 become 3 and 2, then 3 and 3. The loop
    // ends when the upgrade whose turn it is can't be paid, even if the other one could be.
    for (;; ++bought)
    {
        const int health = jetpacks.GetHealthLevel(), attack = jetpacks.GetCannonLevel();
        const bool isHealth = health <= attack;
        const Upgrade upgrade = isHealth ? jetpacks.GetHealthUpgrade() : jetpacks.GetCannonUpgrade();
        if (!upgrade.IsAffordable())
            return bought;
        profile.wallet.Spend(Currency::Coins, upgrade.price, SpendReason::JetpackUpgrade);
        // The bool adds 1 to one of the levels and 0 to the other.
        jetpacks.SetUpgradeLevels(health + isHealth, attack + !isHealth);
    }
}

// Sets the profile directly, without paying. For jetpack 3, three are unlocked and purchased and
// index 2 is selected.
void Equip(const Equipment& equipment)
{
    PlayerProfile& profile = *GetProfile();
    profile.story.labIndex = equipment.beatenLabs;
    profile.jetpacks.SetNumUnlocked(equipment.jetpack);
    profile.jetpacks.SetNumPurchased(equipment.jetpack);
    profile.jetpacks.Select(GetDefs<DefJetpack>().GetNearest(equipment.jetpack - 1));
    profile.jetpacks.SetUpgradeLevels(equipment.health, equipment.attack);
}

RunRequest MakeRequest(const std::string& mode)
{
    if (mode == "endless")
        return {.kind = RunKind::Endless};
    if (mode == "rush")
        return {.kind = RunKind::BossRush};
    // atoi gives 0 for text that doesn't start with a number, which leads on to the game modes.
    // "3" asks for the story laboratory with index 2.
    if (const int lab = std::atoi(mode.c_str()))
        return {.lab = GetDefs<DefLab>().GetStoryLab(lab - 1)};
    return {.gameMode = GetDefs<DefGameMode>().FindById(mode)};
}

// As the popup after the last laboratory does it. Its coins buy the first upgrades.
void BeginAnew()
{
    // The reset comes first, so that the reward goes to the new beginning. What is bought here
    // isn't counted in the "bought" of any run.
    GetProfile()->PrestigeReset();
    RewardQueue& rewards = *RewardQueue::GetInstance();
    rewards.AddReward(rewards.AddBundle(RewardSource::Prestige), GetMetaTables()->xpLevels[0].rewards[1]);
    SpendEverything();
}

void PlayStory(const SimulatedPlayer::Skill& skill, int seed, const std::string& otherMode)
{
    std::optional<Report> report;
    bool isOther = false;
    RunSeries series(
        [&](int number)
        {
            // Flips from run to run once a laboratory is beaten: story, other mode, story, and so
            // on. Until then the story is played alone.
            isOther = !otherMode.empty() && !isOther && GetProfile()->story.labIndex > 0;
            RunRequest request = isOther ? MakeRequest(otherMode) : RunRequest();
            // Gives each run its own repeatable seed: seed 7 and number 4 make 7005. Numbers from
            // 1000 on would reach into the range of the next seed.
            request.seed = uint32_t(seed * 1000 + number + 1);
            return request;
        });
    series.player.skill = skill;
    series.onStart = [] { GetProfile()->isOnboardingFinished = true; };
    series.onPlaying = [&] { (report ? *report : report.emplace()).Watch(); };
    series.onEnded = [&]
    {
        // Missions are claimed before spending, so that what they bring can be spent at once.
        for (int slot = 0; slot < 3; ++slot)
            MissionsService::GetInstance()->ClaimMission(slot);
        report->json["bought"] = SpendEverything();
        report->json["mode"] = isOther ? otherMode : "story";
        report->Print(series.GetLast());
        report.reset();
        const StoryProgress& story = GetProfile()->story;
        // Two beaten laboratories end the series after a new beginning, or in any case when
        // another mode is being compared. Otherwise the story goes on to its end and starts again.
        if (story.labIndex > 1 && (story.GetPrestige() > 0 || !otherMode.empty()))
            FrameDriver::GetInstance().Stop();
        else if (story.IsPrestigeAvailable())
            BeginAnew();
    };
    series.Play(MostRunsOfStory, MostMinutes);
}

// Nothing is bought between these runs. Each one starts from the same equipment and a new Helper,
// so they differ by their seeds and can be averaged.
void PlayRuns(const SimulatedPlayer::Skill& skill, int seed, int count, const std::string& mode,
              const Equipment& equipment, const std::string& help)
{
    std::optional<Report> report;
    std::optional<Helper> helper;
    RunSeries series(
        [&](int number)
        {
            Equip(equipment); // a victory may have changed the place in the story
            helper.emplace(help);
            RunRequest request = MakeRequest(mode);
            request.seed = uint32_t(seed * 1000 + number + 1);
            return request;
        });
    series.player.skill = skill;
    series.onStart = [] { GetProfile()->isOnboardingFinished = true; };
    series.onPlaying = [&]
    {
        helper->Update();
        (report ? *report : report.emplace()).Watch();
    };
    series.onEnded = [&]
    {
        report->Print(series.GetLast());
        report.reset();
    };
    series.Play(count, MostMinutes);
}

void PlayDays(int seed)
{
    // Loaded before the tables are asked for, and kept until all days are played.
    const std::unique_ptr<GameContent> content = LoadProjectContent();
    // There is no RunRequest here to carry a seed, so it goes to the global generator.
    Random::GetGlobal().Seed(uint32_t(seed));
    DailyPlayer player(*GetMetaTables());
    while (player.days < 60)
    {
        player.PlayDay();
        Json::Value day;
        day["owned"] = player.GetOwnedPart();
        day["lab"] = player.beatenLabs + 1;
        PrintLine(day);
    }
}
}

int main(int count, char** arguments)
{
    testing::InitGoogleTest(&count, arguments);
    // Copied after InitGoogleTest, which removes its own flags from the arguments and lowers the
    // count.
    const std::vector<std::string> words(arguments + 1, arguments + count);
    // A player is only looked up when there are at least three words. A match therefore also
    // proves that words[0] and words[2] exist for the conditions below.
    const auto player = words.size() > 2 ? Players.find(words[1]) : Players.end();
    const auto number = [&](size_t index) { return std::atoi(words[index].c_str()); };
    if (player != Players.end() && words[0] == "story")
        PlayStory(player->second, number(2), words.size() > 3 ? words[3] : "");
    else if (player != Players.end() && words[0] == "runs" && words.size() >= 9)
        PlayRuns(player->second, number(2), number(3), words[4], {number(5), number(6), number(7), number(8)},
                 words.size() > 9 ? words[9] : "");
    else if (words.size() == 2 && words[0] == "days")
        PlayDays(number(1));
    else
    {
        std::cerr << Usage;
        return 1;
    }
    return 0;
}
