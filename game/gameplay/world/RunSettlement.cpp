/*
 * Turns the state of a finished run into results and pays them into the player's profile. Settle
 * drives it: it first adds the run's counts, which a quit run keeps too, then picks one of four
 * computations by game mode and kind of run. Each fills the shared results and ends in
 * GiveCurrencies, which pays the coins, gems and experience found there. Previous bests are read
 * before the records are raised, or the run would be compared with itself. A second settlement
 * would count and pay the run again, as most amounts are added to what the profile holds.
 */
#include "game/gameplay/world/RunSettlement.h"

#include "game/defs/DefBossRush.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefTag.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/gameplay/entity/GameEntity.h"
#include "game/gameplay/hero/JetpackHero.h"
#include "game/gameplay/missions/MissionsService.h"
#include "game/gameplay/waves/BossRush.h"
#include "game/gameplay/waves/EndlessRotation.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunResults.h"
#include "game/gameplay/world/RunScore.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Advertising.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Experience.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/Materials.h"
#include "game/profile/parts/PlayStatistics.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/profile/parts/Wallet.h"
#include "game/profile/parts/Wardrobe.h"
#include "game/profile/parts/WowMoments.h"

#include <cmath>

namespace Tavrel
{
namespace
{
// The smallest fraction counts as a whole unit: 0.25 becomes 1 and 2.1 becomes 3, while 0 stays 0.
int RoundUp(float value) { return int(std::ceil(value)); }

// Arcade games and the boss rush pay according to the player's laboratory in the story.
const DefLab* GetStoryLab() { return GetDefs<DefLab>().GetStoryLab(GetProfile()->story.labIndex); }
}

RunSettlement::RunSettlement(GameplayWorld& world, const RunRequest& request, EndReason reason)
    : world(world), request(request), isWon(reason == EndReason::Win), isQuit(reason == EndReason::Quit),
      profile(*GetProfile()), results(RunResults::GetInstance())
{
}

void RunSettlement::Settle()
{
    AddTally();
    world.GetPowerups().SavePools(profile.bags);
    if (request.IsStoryRun()) // gems drop in every second run
        profile.story.dropsHC = !profile.story.dropsHC;
    // Blanks the shared results in place and returns the old ones, from which three fields are
    // carried over. Without this, fields that the new kind of run doesn't set would still show the
    // last run's values.
    const RunResults previous = std::exchange(results, {});
    results.isAdSkipped = previous.isAdSkipped;
    results.keepsXp = previous.keepsXp;
    results.xp = previous.keepsXp ? previous.xp : 0;
    if (!isQuit)
    {
        ReportToMissions();
        results.isMiniEvent = request.isMiniEvent;
        if (const DefGameMode* gameMode = world.GetGameMode())
            ComputeGameModeRun(*gameMode);
        else if (world.GetKind() == RunKind::BossRush)
            ComputeBossRush();
        else if (world.GetKind() == RunKind::Endless)
            ComputeEndlessRun();
        else
            ComputeLabRun();
        // Kept experience lasts for one settled run, whatever its kind. After a quit the flag
        // stays set, so the experience waits for the next run.
        results.keepsXp = false;
        profile.advertising.IncrementInterstitialCounters();
    }
    MissionsService::GetInstance()->EndRun();
    profile.badges.MarkEquippedTried();
    profile.RequestSave();
    profile.FinishSaving(); // so that nothing is lost if the program is killed now
}

void RunSettlement::AddTally() const
{
    for (const RunScore::Count& each : world.GetScore().GetStatistics())
        if (const DefEnemyTag* tag = GetDefs<DefEnemyTag>().FindById(each.name); profile.album.IsEnemyTagTracked(tag))
            profile.album.AddEnemyKills(tag, each.amount);
    const RunScore::Tally& tally = world.GetScore().tally;
    profile.statistics.enemiesDefeated += tally.enemies;
    profile.statistics.powerupsUsed += tally.powerups;
    // The order has to match the indices of the tally's specialWaves, with a pointer for each of
    // its four entries, because the loop below runs to the size of that array.
    int* const specialWaves[] = {&profile.endless.defeatedElites, &profile.endless.defeatedPinatas,
                                 &profile.endless.defeatedMinibosses, &profile.endless.defeatedBosses};
    for (size_t i = 0; i < tally.specialWaves.size(); ++i)
        *specialWaves[i] += tally.specialWaves[i];
    for (const DefWowMoment* ride : tally.rides)
        profile.wowMoments.AddUse(ride);
    if (!world.GetGameMode())
        profile.statistics.wowsUsed += int(tally.rides.size());
    profile.badges.SetCoinsUntilGem(tally.coinsUntilGem);
}

// The arcade points are reported without a limit; ComputeGameModeRun caps its own copy at maxScore
// later.
void RunSettlement::ReportToMissions() const
{
    MissionsService& missions = *MissionsService::GetInstance();
    const DefGameMode* gameMode = world.GetGameMode();
    if (gameMode && gameMode->IsArcade())
    {
        missions.ReportEvent(MissionType::PlayRunsArcade);
        missions.ReportArcadeRun(gameMode, profile.wardrobe.ResolveHeroSkin());
        missions.ReportArcadePoints(world.GetScore().ComputeChallengeScore().total);
    }
    else if (world.IsInLab())
        missions.ReportEvent(world.GetKind() == RunKind::Endless ? MissionType::PlayRunsEndless
                                                                 : MissionType::PlayRuns);
}

// Laboratories

void RunSettlement::ComputeLabRun()
{
    const MetaTables& tables = *GetMetaTables();
    const RunScore& score = world.GetScore();
    const DefLab* lab = world.GetLab();
    results.coins = score.GetCoins();
    results.gems = score.GetPickups(RunScore::Pickup::HardCurrency);
    if (lab)
    {
        // Kept experience replaces the base and the progress bonus. Otherwise a bonus of 50 at 45
        // percent of the way adds 22, as the fraction is dropped.
        if (!results.keepsXp)
            results.xp = tables.GetLabExperience(lab) +
                         int(float(tables.GetLabBonusExperience(lab) * score.GetLabProgress()) / 100);
        // A win earns the boss's experience in place of the pick-ups, not on top of them. With
        // kept experience the pick-ups count even after a win.
        results.xp += isWon && !results.keepsXp ? tables.GetLabBossExperience(lab)
                                                : score.GetPickups(RunScore::Pickup::Experience);
        results.xp = std::min(results.xp, tables.GetLabBase(lab));
        results.kudosGoal = lab->bossKudos;
        results.lab = lab;
    }
    results.kudos = std::min(score.GetPoints(), results.kudosGoal);
    // Rounding up keeps a boss who is barely alive above zero: 0.5 of 200 health gives 1 percent.
    // The lower limit for the maximum avoids a division by zero.
    if (const GameEntity* boss = world.GetWaves().GetBoss())
        results.bossHealth = RoundUp(100 * boss->GetHealth() / std::max(boss->GetMaxHealth(), 1.0f));
    // Has to be worked out before UnlockNextLab moves the story on. The stored best is written
    // only for the laboratory that the story has reached, so a replay of another one leaves it
    // alone.
    const bool isReached = lab == GetDefs<DefLab>().GetStoryLab(profile.story.labIndex);
    results.kudosPreviousBest = lab ? profile.story.GetBestPoints(*lab) : 0;
    results.kudosBest = std::max(results.kudosPreviousBest, results.kudos);
    profile.jetpacks.RaiseKudos(results.kudos);
    if (isReached)
        profile.story.bestPoints = results.kudosBest;
    if (isWon)
        UnlockNextLab();

    ++profile.statistics.playedRaces;
    // Counts the runs since the last win, until the reminder has been shown.
    if (!profile.prompts.isUpgradeReminderShown)
        profile.prompts.upgradeReminderPlays = isWon ? 0 : profile.prompts.upgradeReminderPlays + 1;
    profile.wallet.UpdateLifetimeExpectations();
    GiveCurrencies(EarnReason::EndRace);
}

void RunSettlement::UnlockNextLab()
{
    const DefLabsList& labs = GetDefs<DefLab>();
    const int reached = profile.story.labIndex;
    results.isLabCompleted = true;
    // The range check comes first, so that GetStoryLab isn't asked for an index past the last
    // laboratory.
    if (reached >= labs.GetStoryLabCount() || labs.GetStoryLab(reached) != world.GetLab())
        return; // the player has already beaten it
    MissionsService::GetInstance()->ReportLabCompleted(reached);
    profile.story.EnterNextLab();
    // reached still holds the index from before EnterNextLab. With ten laboratories, a win at
    // index 9 gives 9 + 1 == 10: all are completed and there is no next one to unlock.
    results.areAllLabsCompleted = reached + 1 == labs.GetStoryLabCount();
    results.isNextLabUnlocked = !results.areAllLabsCompleted;
}

// Endless

void RunSettlement::ComputeEndlessRun()
{
    const RunScore& score = world.GetScore();
    results.coins = score.GetCoins();
    results.gems = score.GetPickups(RunScore::Pickup::HardCurrency);
    results.xp = world.GetWaves().GetEndless().GetExperience();
    results.stickies = score.GetPickups(RunScore::Pickup::Sticker);
    profile.materials.AddStickies(results.stickies);
    profile.materials.AddDailyStickies(results.stickies);
    // The fraction is dropped after the factor: 1001 points at 0.5 give 500. The highscore is kept
    // in these kudos, not in raw points.
    results.kudos = int(GetMetaTables()->endlessKudosFactor * float(score.GetPoints()));
    results.kudosPreviousBest = profile.endless.GetHighscore();
    results.kudosBest = std::max(results.kudosPreviousBest, results.kudos);
    profile.endless.RaiseHighscore(results.kudos);
    ++profile.endless.played;
    GiveCurrencies(EarnReason::EndRace);
}

// Arcade games and challenges

void RunSettlement::ComputeGameModeRun(const DefGameMode& gameMode)
{
    const int most = gameMode.score.maxScore;
    results.gameMode = &gameMode;
    results.previousBestScore = profile.arcade.GetScore(&gameMode);
    if (gameMode.IsChallenge())
    {
        const ChallengeModeMeta& meta = GetMetaTables()->challengeMode;
        results.score = isWon ? most : 0;
        results.seconds = int(world.GetRunTime());
        if (isWon)
        {
            profile.challenges.Complete(gameMode);
            results.coins = RoundUp(meta.goldFactor * GetMetaTables()->GetLabFactor(GetStoryLab()) * float(meta.gold));
            results.xp = RoundUp(meta.xpFactor * float(GetMetaTables()->GetLabBase(GetStoryLab())));
        }
    }
    else
    {
        results.score = std::min(world.GetScore().ComputeChallengeScore().total, most);
        profile.arcade.SetScore(&gameMode, results.score);
        // The order matters: AwardMedals needs the capped score and sets the bonus that
        // ComputeArcadeRewards puts into the materials, which GiveMaterials then pays.
        AwardMedals(gameMode);
        ComputeArcadeRewards(gameMode);
        GiveMaterials(EarnReason::EndArcade);
        profile.arcade.IncrementPlays(&gameMode);
    }
    results.bestScore = std::max(results.previousBestScore, results.score);
    GiveCurrencies(EarnReason::EndArcade);
}

void RunSettlement::AwardMedals(const DefGameMode& gameMode)
{
    if (!GameProperties::Get().hasMedals)
        return;
    std::optional<Medal> best;
    // There is no early exit, so the last medal reached wins and its bonus replaces the earlier
    // one. With thresholds of 100, 200 and 300, a score of 250 ends at index 1. A threshold of
    // zero is skipped.
    for (size_t i = 0; i < gameMode.medalScores.size(); ++i)
        if (const int needed = gameMode.medalScores[i]; needed > 0 && results.score >= needed)
        {
            results.medalScores[i] = needed;
            results.medalBonus = float(GameProperties::Get().medalsIncreasePercent[i]);
            best = Medal(i);
        }
    if (!best)
        return;
    profile.arcade.IncrementMedals(&gameMode, *best);
    if (*best >= Medal::Gold)
        MissionsService::GetInstance()->ReportArcadeMedal(&gameMode);
}

void RunSettlement::ComputeArcadeRewards(const DefGameMode& gameMode)
{
    constexpr int WholeScoreOfEvents = 100000;
    const MetaTables& tables = *GetMetaTables();
    const ArcadeRewardSetMeta* rewards = tables.FindRewardSet(&gameMode);
    int wholeScore = gameMode.score.maxScore;
    const DefEvent* event = request.isMiniEvent ? profile.seasons.GetCurrent() : nullptr;
    // An event's own reward set replaces the game mode's, and the score is then measured against
    // 100000 instead of maxScore: 25000 points give a share of 0.25.
    if (const auto* own = event ? tables.FindRewardSet(event->endlessRewardSetId) : nullptr)
    {
        rewards = own;
        wholeScore = WholeScoreOfEvents;
    }
    results.rewardSet = rewards;
    if (!rewards || wholeScore <= 0)
        return;
    const float share = float(results.score) / float(wholeScore);
    const float xp = float(tables.GetLabBase(GetStoryLab()));
    results.coins = RoundUp(share * tables.GetLabFactor(GetStoryLab()) * rewards->goldFactor * float(rewards->gold));
    // Part of the experience doesn't depend on the score. With a base of 1000, a sure share of 0.2
    // and half the score, 0.8 * 0.5 * 1000 + 0.2 * 1000 gives 600 before the factor; a score of
    // zero still gets 200.
    results.xp = RoundUp(((1 - rewards->xpSureShare) * share * xp + rewards->xpSureShare * xp) * rewards->xpFactor);

    const int whole = rewards->GetTotal();
    const int reached = int(share * float(whole));
    for (int i = 0; i < int(results.materials.size()) && whole > 0; ++i)
    {
        const int value = rewards->GetValue(i);
        // The first part rounds up in whole numbers: a value of 3 in a whole of 10 with 5 reached
        // gives (15 + 9) / 10 = 2. The medal bonus is a percentage of the full value, not of the
        // share reached, so 50 percent adds int(1.5) = 1.
        results.materials[size_t(i)] =
            (value * reached + whole - 1) / whole + int(float(value) * results.medalBonus / 100);
    }
}

// Boss rush

void RunSettlement::ComputeBossRush()
{
    constexpr int DrawsPerBoss = 3;
    const BossRushMeta& meta = GetMetaTables()->bossRush;
    const int defeated = results.bossesDefeated = world.GetWaves().GetBossRush().GetDefeated();
    results.coins = int(GetMetaTables()->GetLabFactor(GetStoryLab()) * float(defeated * meta.gold));
    results.gems = world.GetScore().GetPickups(RunScore::Pickup::HardCurrency);
    results.xp = int(meta.xpMultiplier * float(GetMetaTables()->GetLabBase(GetStoryLab()) * defeated));
    const int amounts[DrawsPerBoss] = {meta.materialsHigh, meta.materialsMedium, meta.materialsLow};
    for (int i = 0; i < defeated * DrawsPerBoss; ++i)
    {
        // Each boss gives a high, a medium and a low draw, for slots 0 or 1, 2 or 3, and 4 or 5.
        // Draw 4, for instance, is pair 1 and adds materialsMedium to slot 2 or 3.
        const int pair = i % DrawsPerBoss; // one of two kinds is drawn
        results.materials[size_t(2 * pair + Random::GetGlobal().NextBetween(0, 1))] += amounts[pair];
    }
    GiveMaterials(EarnReason::EndBossRush);
    // The time is set only when all bosses are beaten, in hundredths of a second: 83.5 seconds
    // become 8350.
    if (defeated >= int(GetDefs<DefBossRushBoss>().GetCount()))
        results.bossRushTime = int(world.GetRunTime() * 100);
    results.previousBestScore = profile.bossRush.bestScore;
    profile.bossRush.RaiseScore(defeated, results.bossRushTime);
    results.bestScore = profile.bossRush.bestScore;
    GiveCurrencies(EarnReason::EndBossRush);
}

// Giving it to the player

void RunSettlement::GiveMaterials(EarnReason earned) const
{
    // The index is also the material's number in the profile, so reordering the slots would pay
    // the wrong kinds.
    for (size_t i = 0; i < results.materials.size(); ++i)
        if (results.materials[i] > 0)
            profile.materials.Add(int(i), results.materials[i], earned);
}

void RunSettlement::GiveCurrencies(EarnReason earned)
{
    results.event = profile.seasons.GetCurrent(); // before a new level can open the events
    results.eventPoints = world.GetScore().GetPickups(RunScore::Pickup::EventCurrency);
    const bool isCounted =
        results.event && results.eventPoints > 0 && !(results.gameMode && results.gameMode->IsChallenge());
    if (isCounted)
        profile.seasons.SetCurrency(results.event.Get(),
                                    profile.seasons.GetCurrency(results.event.Get()) + results.eventPoints);

    // Read before the experience is paid below, since the level rewards need the levels from
    // before and after.
    const int levelBefore = profile.experience.GetLevel();
    for (const auto& [currency, amount] :
         {std::pair{Currency::Coins, results.coins}, {Currency::HC, results.gems}, {Currency::XP, results.xp}})
    {
        const int before = profile.wallet.Get(currency);
        profile.wallet.Add(currency, amount, earned);
        // With room for just 50 more coins, a payment of 100 counts as 50, so the figures below
        // follow what really arrived.
        const int added = std::max(profile.wallet.Get(currency) - before, 0); // the wallet has a limit
        profile.wallet.SetUnshown(currency, profile.wallet.GetUnshown(currency) + float(added));
        // Challenge earnings are in the wallet by now, but stay out of the pending and lifetime
        // amounts.
        if (results.gameMode && results.gameMode->IsChallenge())
            continue;
        profile.wallet.AddPending(currency, added);
        profile.wallet.GetLifetime(currency).reality += added;
    }
    RewardQueue::GetInstance()->AddLevelRewards(levelBefore, profile.experience.GetLevel(),
                                                profile.story.GetPrestige());
}
}
