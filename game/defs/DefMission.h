#pragma once

#include "game/defs/DefBlocks.h"
#include "game/defs/DefDatabase.h"

namespace Tavrel
{
enum class MissionType
{
    Revive,
    PlayGacha,
    PlayRuns,
    PlayRunsEndless,
    PlayRunsArcade,
    PlayRunsArcadeWithSkin,
    PlayRunsArcadeWithMedal,
    DestroyEntities,
    WatchAds,
    UpgradeJetpack,
    UpgradePowerup,
    UpgradeWowMoment,
    AvoidDamage,
    PickItem,
    PickPowerup,
    PickWow,
    ScientistsKnockDown,
    ScientistsHighFive,
    ClaimFactoryReward,
    ScoreArcadePoints,
    CompleteMission,
    CustomEvent,
    CompleteLab
};
template <>
inline constexpr auto
    NamesOf<MissionType> = MakeNames("revive", "play_gacha", "play_runs", "play_runs_endless", "play_runs_arcade",
                                     "play_runs_arcade_with_skin", "play_runs_arcade_with_medal", "destroy_entities",
                                     "watch_ads", "upgrade_jetpack", "upgrade_powerup", "upgrade_wow_moment",
                                     "avoid_damage", "pick_item", "pick_powerup", "pick_wow", "scientists_knock_down",
                                     "scientists_high_five", "claim_factory_reward", "score_arcade_points",
                                     "complete_mission", "custom_event", "complete_lab");

// Which entities a mission counts: by record or by tag. Without either, all of them.
struct EntityFilter
{
    void Bind(JsonSerializer& json);
    bool Matches(const DefEntity& entity) const;

    std::vector<DefRef<DefEntity>> entities;
    std::vector<DefRef<DefEntityTag>> tags;
};

// A mission for one day. The reward depends on its difficulty.
class DefMission : public DefRecord
{
public:
    enum class Difficulty
    {
        Easy,
        Medium,
        Hard
    };
    struct Tier
    {
        void Bind(JsonSerializer& json);

        bool isEnabled = false; // not every mission has all difficulties
        int progressRequired = 1;
        int time = 0; // seconds or points for each count
    };

    void Bind(JsonSerializer& json) override;
    const Tier& GetTier(Difficulty difficulty) const { return tiers[size_t(difficulty)]; }
    // Challenges and boss rush never count.
    bool CountsInArcade() const { return type != MissionType::DestroyEntities && type != MissionType::AvoidDamage; }

    AsciiString title; // keys in the text tables
    AsciiString description;
    Picture icon;
    MissionType type = MissionType::Revive;
    bool isPlayedInRun = false;
    bool isSingleRun = false; // must be done within one run
    DefRef<DefGameMode> gameMode;
    DefRef<DefHeroSkin> heroSkin;
    DefRef<DefCustomEvent> customEvent;
    int storyLab = 0;
    EntityFilter filter;
    std::array<Tier, 3> tiers; // by Difficulty
};
template <>
inline constexpr auto NamesOf<DefMission::Difficulty> = MakeNames("Easy", "Medium", "Hard");

class DefMissionsList : public DefList<DefMission>
{
public:
    bool isEnabled = true;
    DefRef<DefMission> forcedSecondMission;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefMission>
{
    using Type = DefMissionsList;
};

// A mission of a season.
class DefSeasonMission : public DefRecord
{
public:
    void Bind(JsonSerializer& json) override;
    bool CountsInArcade() const
    {
        return type != MissionType::AvoidDamage && (type != MissionType::DestroyEntities || runsInArcadeMode);
    }

    AsciiString description;
    Picture icon; // if empty, that of the daily mission with the same description
    MissionType type = MissionType::Revive;
    int progressRequired = 1;
    int time = 0;
    EntityFilter filter;
    DefRef<DefGameMode> gameMode;
    DefRef<DefGameMode> gameModeExtra;
    DefRef<DefHeroSkin> heroSkin;
    bool runsInArcadeMode = false;
    DefRef<DefCustomEvent> customEvent;
};
}
