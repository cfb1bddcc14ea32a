#pragma once

#include "game/defs/DefBossRush.h"

namespace Tavrel
{
// One step of an event's reward track.
struct DefEventReward : LookReward
{
    enum class UnlockMethod
    {
        VisitUrl,
        CompleteAllMissions
    };
    void Bind(JsonSerializer& json);

    Picture icon;
    DefRef<DefDialogue> dialogue;
    std::vector<DefRef<DefTrophy>> trophies;
    std::vector<AsciiString> factoryEvents;
    int coins = 0;
    int hc = 0;
    int gachaTokens = 0;
    bool hasBigIcon = false;
    AsciiString title;
    UnlockMethod unlockMethod = UnlockMethod::VisitUrl;
};

// A season or a smaller event, with missions for every day and rewards along the way.
class DefEvent : public DefRecord
{
public:
    enum class Type
    {
        Event,
        MiniEvent
    };
    struct Icons
    {
        void Bind(JsonSerializer& json);

        Picture title;
        Picture token;
        Picture background;
        Picture pattern;
        AsciiString mainMenuSpineAtlas;
        AsciiString mainMenuSpineSkeleton;
        AsciiString mainMenuSpineAnim;
        AsciiString mainMenuSpineAnimNextEvent;
    };

    struct Day
    {
        void Bind(JsonSerializer& json);

        DefRef<DefSeasonMission> mission;
    };

    void Bind(JsonSerializer& json) override;
    const DefSeasonMission* GetDayMission(int day) const; // null outside the event's days

    // A mini event has three missions with a reward each. The fourth reward is for all of them together, or for a visit
    // to another game, if that has a page.
    static constexpr size_t BonusReward = 3;
    bool IsBonusForVisit() const;

    struct Period
    {
        bool Contains(int64_t time) const { return time >= start && time < end; }

        int64_t start = 0;
        int64_t end = 0;
    };
    Period GetPeriod(int64_t time) const; // the one at that time, or the next; at the end, the last one

    Type type = Type::Event;
    AsciiString name; // keys in the text tables
    AsciiString description;
    std::array<DefEventReward, 15> rewards;
    DefRef<DefEntity> spawnFlyingEntity;
    AsciiString uiTriggerScreen;
    AsciiString uiTriggerSwipie;
    Icons icons;
    bool isEnabled = true;
    int numDaysCurrency = 28;
    int64_t startTime = 0; // seconds since 1970
    int64_t endTime = 0;
    int repeatDays = 0; // from one start to the next; 0: happens only once
    std::array<Day, 20> days;
    DefRef<DefDialogue> startDialogue;
    Picture mainMenuBack;
    Picture popup;
    AsciiString popupTitle;
    AsciiString popupDescription;
    DefRef<DefGameMode> gameMode;
    AsciiString leaderboardId;
    AsciiString endlessRewardSetId;
    struct XPromo
    {
        AsciiString title;
        AsciiString description;
        Picture iconApp;
        Picture iconReward;
        AsciiString url;
    } xpromo;
};

class DefEventsList : public DefList<DefEvent>
{
public:
    bool isEnabled = true;
    int defaultCoinsReward = 0;
    float spawnFlyingCurrencyTime = 0;
    AsciiString xpromoDescription;

private:
    void BindSettings(JsonSerializer& json) override;
};
template <>
struct DefListOf<DefEvent>
{
    using Type = DefEventsList;
};
}
