#pragma once

#include "engine/core/Singleton.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaRows.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/services/AnalyticsEvent.h"
#include "platform/services/BackgroundQueue.h"

#include <map>
#include <optional>

namespace Tavrel
{
enum class RunEndReason
{
    Completed,
    Died,
    Quit
};
template <>
inline constexpr auto NamesOf<RunEndReason> = MakeNames("completed", "died", "quit");

enum class ReviveDecision
{
    Timeout,
    HC,
    Ad
};
template <>
inline constexpr auto NamesOf<ReviveDecision> = MakeNames("timeout", "hc", "ad");

// The current run so far
struct RunFigures
{
    const DefLab* lab = nullptr; // null outside the story
    int difficulty = 0;
    int kudos = 0;
    int revives = 0;
    int reviveCost = 0; // price of the revive that is offered
    int coins = 0;
    int hc = 0;
    float seconds = 0; // duration of the flight
};

// The result of an arcade game
struct ArcadeFigures
{
    AsciiString rewardSet{};
    AsciiString reason{};
    int score = 0;
    int coins = 0;
    int xp = 0;
    std::array<int, 6> materials{};
    float seconds = 0;
};

// What the player gets for watching an advertisement
struct VideoReward
{
    bool isAccepted = true;
    int coins = 0;
    int xp = 0;
    int hc = 0;
    int tokens = 0;
    int energy = 0;
};

// Creates analytics events for what the player does, including his progress at that moment. The counts for them are
// stored in "analytics.json". Events describe how somebody plays, never who he is.
class AnalyticsRecorder : public Singleton<AnalyticsRecorder>
{
public:
    AnalyticsRecorder(); // loads the counts from the save folder

    // Set by the code that runs the game; returns nothing between runs.
    std::function<std::optional<RunFigures>()> getRun;

    void SetCurrentScreen(const AsciiString& screen);
    void RefreshUserProperties();
    void SetDayClock(int newDay, int newDayCount);

    // Outside of runs
    void SendNamedEvent(const AsciiString& name) { Send(AnalyticsEvent(name.View())); }
    void SendExperiment();
    void SendDiscovery(const AsciiString& screen, const AsciiString& argument = {});
    void SendTransaction(const Transaction& transaction);
    // Also counts the purchase in the profile
    void SendPurchase(const AsciiString& product, std::string_view shopSource);
    void SendMissionClaimed(const MissionSlot& slot, DefMission::Difficulty difficulty);
    void SendMissionRefresh(const MissionSlot& slot, DefMission::Difficulty difficulty);
    void SendDailyReward(RewardType type, int amount);
    void SendUnlocked(RewardType type, const AsciiString& id);
    void SendPowerupUnlocked(const PowerupMeta& powerup);
    void SendPowerupUpgrade(const PowerupMeta& powerup, int level);
    // Events: "wow_upgrade", "badge_upgrade"...
    void SendUpgrade(const char* event, const AsciiString& id, int level);
    void SendBuildingCollect(const AsciiString& id, int level, const AsciiString& quest, bool isStorageFull);
    void SendQuestActivated(const AsciiString& quest);
    // Events: "factory_event_triggered", "..._completed"
    void SendFactoryEvent(const char* event, const AsciiString& id);
    void SendPurchasedJetpack(int index);
    void SendXpLevelUp(int level); // the reason is what last earned experience
    void SendVideo(const VideoReward& reward, InterstitialPlacement placement);
    void SendInterstitial(InterstitialPlacement placement, bool isShown);

    // In runs
    void SendStartRun();
    void SendEndRun(RunEndReason reason, int xp);
    void SendRevive(ReviveDecision decision);
    void SendStartArcade(const DefGameMode& mode);
    void SendEndArcade(const DefGameMode& mode, const ArcadeFigures& figures);

private:
    using Counts = std::map<AsciiString, int>;

    void Send(const AnalyticsEvent& event);
    void SendWithCurrencies(AnalyticsEvent& event); // and with the player's progress
    void SendRunDetails(const char* moment);
    void SendSkins(const AsciiString& event);
    void SetUserProperty(const char* name, const AsciiString& value);
    void SetUserProperty(const char* name, int value);
    void UpdateDayClock();
    void CountLabRun();
    void SaveState();
    void BindState(JsonSerializer& json);

    // Parameters that many events share, in this order
    void AddProgress(AnalyticsEvent& event) const;
    void AddDifficulty(AnalyticsEvent& event) const;
    void AddKudos(AnalyticsEvent& event) const;
    std::optional<RunFigures> GetRun() const { return getRun ? getRun() : std::nullopt; }

    AsciiString lastXpReason; // the last reason for earning experience
    std::map<AsciiString, AsciiString> userProperties;
    Counts playedRuns;  // by laboratory
    Counts discoveries; // by screen
    int day = 0;        // day of the year when dayCount last increased
    int dayCount = 0;   // days on which the game was played
    int lastEnergy = 0;
    int lastRunTime = 0; // when the last run ended, in seconds since 1970; 0 before the first
    int64_t runStart = 0;
    Services::BackgroundQueue writer;
};

inline AnalyticsRecorder& GetAnalytics() { return AnalyticsRecorder::GetInstance(); }
}
