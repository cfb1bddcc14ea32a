#pragma once

#include "game/defs/DefControlScheme.h"
#include "game/defs/DefEvent.h"
#include "game/defs/DefGameMode.h"
#include "game/defs/DefMission.h"
#include "game/defs/MetaRows.h"
#include "game/defs/ProgressList.h"
#include "game/defs/RandomBag.h"
#include "game/profile/MaskedInt.h"
#include "game/profile/UnlockList.h"

namespace Tavrel
{
// What a player's profile consists of; see PlayerProfile. All values begin as those of a new player.

// An array whose places files tell by their names: {"id": "gold", "amount": 3}. Names that it doesn't know are passed
// by.
template <typename E, typename T, size_t Count, typename Function>
void BindByName(JsonSerializer& json, const char* key, const char* nameKey, std::array<T, Count>& places, Function bind)
{
    if (json.IsReading())
    {
        const json_t* array = json.Find(key);
        for (size_t i = 0; i < json_array_size(array); ++i)
        {
            JsonSerializer item(json_array_get(array, i), JsonSerializer::Mode::Read);
            E name = E(Count);
            item.Field(nameKey, name);
            if (size_t(name) < Count)
                bind(item, places[size_t(name)]);
        }
        return;
    }
    json_t* array = json.Add(key, json_array());
    for (size_t i = 0; i < Count; ++i)
    {
        json_t* object = json_object();
        json_array_append_new(array, object);
        JsonSerializer item(object, JsonSerializer::Mode::Write);
        E name = E(i);
        item.Field(nameKey, name);
        bind(item, places[i]);
    }
}

enum class Currency
{
    Coins,
    HC,
    XP
};
template <>
inline constexpr auto NamesOf<Currency> = MakeNames("coins", "hc", "xp");
constexpr size_t CurrencyCount = 3;

enum class EarnReason
{
    EndRace,
    EndArcade,
    EndBossRush,
    LevelRewards,
    AdResults,
    GachaRoll,
    DebugReason,
    CustomerSupport,
    AdShop,
    PurchaseWithHC,
    PurchaseIap,
    MissionComplete,
    DailyLoginClaim,
    ArcadeModeClaim,
    FactoryBuildingCollect,
    FactoryQuestCollect,
    FactoryEventCollect
};
template <>
inline constexpr auto
    NamesOf<EarnReason> = MakeNames("end_race", "end_arcade", "end_boss_rush", "level_rewards", "ad_results",
                                    "gacha_roll", "debug_reason", "customer_support", "ad_shop", "purchase_with_hc",
                                    "purchase_iap", "mission_complete", "daily_login_claim", "arcade_mode_claim",
                                    "factory_building_collect", "factory_quest_collect", "factory_event_collect");

enum class SpendReason
{
    PowerupUpgrade,
    UpgradeWowMoment,
    BadgeUpgrade,
    JetpackPurchase,
    JetpackUpgrade,
    Revive,
    ShopPurchase,
    StartRun,
    StartRunArcade,
    PlayGacha,
    UpgradeFactoryBuilding,
    SkinHero,
    SkinJetpack
};
template <>
inline constexpr auto NamesOf<SpendReason> = MakeNames("powerup_upgrade", "upgrade_wow_moment", "badge_upgrade",
                                                       "jetpack_purchase", "jetpack_upgrade", "revive", "shop_purchase",
                                                       "start_run", "start_run_arcade", "play_gacha",
                                                       "upgrade_factory_building", "skin_hero", "skin_jetpack");

// Something earned or spent, for whoever keeps account of it.
struct Transaction
{
    std::string_view currency; // "coins", "energy", "gacha_token"; of badge materials "A" to "F"
    bool isSpent = false;
    int amount = 0;
    std::string_view reason;
};

// The parts of the game that open one after another.
enum class GameSection
{
    Powerups,
    Garage,
    Shop,
    XpRoad,
    Missions,
    Badges,
    Arcade,
    Factory,
    Skins,
    Endless,
    Stickers,
    Challenges
};
template <>
inline constexpr auto NamesOf<GameSection> = MakeNames("powerups", "garage", "shop", "xp_road", "missions", "badges",
                                                       "arcade", "factory", "skins", "endless", "stickers",
                                                       "challenges");
constexpr size_t GameSectionCount = 12;

struct SectionState
{
    bool isUnlocked = false;
    bool isDiscovered = false;
};

enum class Medal
{
    Bronze,
    Silver,
    Gold,
    Platinum
};
template <>
inline constexpr auto NamesOf<Medal> = MakeNames("bronze", "silver", "gold", "platinum");

struct JetpackProgress
{
    static constexpr int LevelsPerJetpack = 15; // of health and of cannon

    void Bind(JsonSerializer& json);

    int unlocked = 0; // in the order of the jetpacks' list
    int purchased = 0;
    DefRef<DefJetpack> selected;
    int health = 0;
    int cannon = 0;
};

struct LifetimeCurrency
{
    void Bind(JsonSerializer& json);

    int expectation = 0; // what a player should have got by now
    int reality = 0;
};

struct BadgeSlot
{
    void Bind(JsonSerializer& json);

    bool isUnlocked = false;
    DefRef<DefBadge> badge;
    bool isJustEquipped = false;
};

struct FactoryQuestSlot
{
    void Bind(JsonSerializer& json);

    DefRef<DefFactoryQuest> quest;
    bool isRunning = false;
    int64_t acceptTime = 0;
};

struct FactoryEventUnlock
{
    void Bind(JsonSerializer& json);

    AsciiString event;
    bool isUnlocked = false;
};

struct EnemyKills
{
    void Bind(JsonSerializer& json);

    AsciiString tag;
    int amount = 0;
};

// How often an advertisement of the shop may still be watched, or how far an offer has come.
struct ShopItemState
{
    enum class Type
    {
        Ad,
        Offer
    };
    static constexpr int64_t Bought = 0; // the time of an offer that is over for good
    void Bind(JsonSerializer& json);

    AsciiString id; // of the row in the shop's table
    Type type = Type::Ad;
    int adsLeft = 0;
    int64_t lastTime = 0; // from which the next advertisement, or the offer's end, is counted
    bool isPopupPending = true;
    bool isDiscovered = false;
    bool isFinished = false;
};
template <>
inline constexpr auto NamesOf<ShopItemState::Type> = MakeNames("ad", "offer");

struct GameModeRecord
{
    void Bind(JsonSerializer& json);

    DefRef<DefGameMode> mode;
    int score = 0;
    int64_t claimTime = 0;
    int lifetimePlayed = 0;
    std::array<int, 4> medals{}; // by Medal
};

// One of the three arcade games that were on offer when the player last looked.
struct GameModePanel
{
    void Bind(JsonSerializer& json);

    DefRef<DefGameMode> mode;
    int64_t startTime = 0;
};

struct SeasonMissionProgress
{
    enum class State
    {
        Completed,
        Uncompleted,
        Claimed
    };
    void Bind(JsonSerializer& json);

    int progress = 0;
    int progressSinceNotification = 0;
    State state = State::Uncompleted;
    bool isNotificationPending = false;
};
template <>
inline constexpr auto NamesOf<SeasonMissionProgress::State> = MakeNames("completed", "uncompleted", "claimed");

struct SeasonProgress
{
    static constexpr int MaxPoints = 15000;

    struct Reward
    {
        void Bind(JsonSerializer& json);

        bool isClaimed = false;
    };
    void Bind(JsonSerializer& json);

    DefRef<DefEvent> event;
    int64_t startTime = 0; // of the event: when it comes again, all begins anew
    int currency = 0;
    int shownPoints = 0;
    bool isStartDialogueShown = false;
    int64_t lastInteraction = 0;
    std::array<Reward, 15> rewards;
    std::array<SeasonMissionProgress, 20> missions;
};

// A reward that the player has for good and that is told apart by its kind.
struct SpecialReward
{
    void Bind(JsonSerializer& json);

    AsciiString id;
    RewardType type = RewardType::SkinHero;
    bool isFromDailyLogin = true;
};

struct DailyLogin
{
    void Bind(JsonSerializer& json);

    int day = 0;
    int completedMonths = 0;
    int64_t lastCheckTime = 0;
    bool isRewardClaimed = false;
    int timesUntilClaimed = 1;
    std::vector<SpecialReward> specialRewards;
};

struct MissionSlot
{
    enum class State
    {
        InProgress,
        Completed,
        Claimed,
        Unknown
    };
    void Bind(JsonSerializer& json);

    DefRef<DefMission> mission;
    int progress = 0;
    int shownProgress = 0; // that the player was told of last
    State state = State::InProgress;
    int runsToComplete = 0;
    int runsClaimForgotten = 0;
    bool hasChanged = false; // since the menus last showed it
};
template <>
inline constexpr auto NamesOf<MissionSlot::State> = MakeNames("in_progress", "completed", "claimed");

// The missions of the day: an easy one, a medium one and a hard one.
struct DailyMissions
{
    std::array<MissionSlot, 3> slots; // by DefMission::Difficulty
    std::array<int, 3> claims{};
    int64_t refreshTime = 0;
    int day = 0;
    bool hasNewToCheck = false;
    int totalCompleted = 0;
    RandomBag<const DefMission*> bag; // the next ones come from here
    SavedBag savedBag;                // its state in the saved game
};

struct BossRushProgress
{
    void Bind(JsonSerializer& json);

    int bestTime = 0; // hundredths of a second; 0 is none
    int bestScore = 0;
    bool isUnlockedPopupShown = false;
    std::array<bool, 3> rewardsClaimed{};
};

struct ChallengeProgress
{
    struct Challenge
    {
        void Bind(JsonSerializer& json);

        bool isCompleted = false;
        bool isDialogueShown = false;
    };
    struct Set
    {
        void Bind(JsonSerializer& json);

        bool isRewardClaimed = false;
        bool isDialogueShown = false;
    };
    void Bind(JsonSerializer& json);

    std::array<Challenge, 30> challenges;
    std::array<Set, 6> sets;
};

// A way to steer whose feel was tuned on the device.
struct ControlTuning
{
    void Bind(JsonSerializer& json);

    DefRef<DefControlScheme> scheme;
    float dragMultiplier = 1;
    float inertiaDeceleration = 0.9f;
};

// The state of a bag of the gameplay between two runs.
struct NamedBag
{
    void Bind(JsonSerializer& json);

    AsciiString type;
    AsciiString id;
    SavedBag elements;
};

// Plain facts, which whoever brings them about counts or marks.
struct ProfileFacts
{
    int storyLabIndex = 0; // the laboratory that the player has come to
    bool isLabDialoguePending = true;

    // Counted for good
    int playedRaces = 0;
    int powerupsUsed = 0;
    int wowsUsed = 0;
    int factoryEventsDone = 0;
    int factoryQuestsDone = 0;
    int enemiesDefeated = 0;
    int revivedTimes = 0;
    int totalPurchases = 0;
    int racesAtXpLevelUp = 0;
    int endlessPlayed = 0;
    int endlessPinatas = 0;
    int endlessElites = 0;
    int endlessMinibosses = 0;
    int endlessBosses = 0;

    // News that the menus still have to show, and what the player has seen
    int stickersLastStoryLabChecked = 0;
    bool isStickersNotificationPending = false;
    int endlessLastStoryLabChecked = 0;
    bool isEndlessNotificationPending = false;
    bool isEndlessLeaderboardDiscovered = false;
    bool isChallengesNotificationPending = false;
    bool areChallengesDiscovered = false;
    int lastChallengeSetDiscovered = -1;
    bool isBossRushLeaderboardDiscovered = false;
    bool isRandomHeroSkinDiscovered = false;
    bool isRandomJetpackSkinDiscovered = false;
    bool isFactoryEventDiscovered = false;
    bool isEndgamePopupShown = false;
    bool isAnniversaryGiftGiven = false;

    // The player's wishes
    AsciiString userName = "User";
    bool isUserNameFirstEdit = true;
    bool allowsNotifications = false;

    bool dropsHC = true; // runs may drop gems
    AsciiString countryCode;
    int upgradeReminderPlays = 0; // runs since the player was last reminded of the upgrades
    bool isUpgradeReminderShown = false;
};

// What the player owns and has reached; changed by the profile's operations alone.
struct ProfileHoldings
{
    JetpackProgress jetpack;
    ProgressList<PowerupProgress> powerups;
    ProgressList<WowMomentProgress> wowMoments;
    ProgressList<BadgeProgress> badges;
    ProgressList<BuildingProgress> buildings;
    std::array<BadgeSlot, 3> badgeSlots{BadgeSlot{.isUnlocked = true, .badge = {}, .isJustEquipped = false}};

    std::array<MaskedInt, CurrencyCount> currencies;
    std::array<MaskedInt, CurrencyCount> spent;
    std::array<MaskedInt, CurrencyCount> pending; // earned and not yet given
    std::array<LifetimeCurrency, CurrencyCount> lifetime;
    std::array<float, CurrencyCount> displayPending{}; // given and not yet shown
    MaskedInt kudos;
    MaskedInt energy;
    int64_t energyTime = 0;
    int gachaTokens = 0;
    int gachaPlays = 0;
    std::array<int, 4> rarityCounters{}; // by PowerupRarity
    int blueprints = 0;
    int stickies = 0;
    int dailyStickies = 0;
    std::array<int, 6> materials{};
    int gemologyTarget = 0;
    int gemologyCounter = 0;

    UnlockList<DefSticker> stickers;
    UnlockList<DefTrophy> trophies;
    UnlockList<DefAvatar> avatars;
    UnlockList<DefHeroSkin> heroSkins;
    UnlockList<DefJetpackSkin> jetpackSkins;
    UnlockList<DefWowSkin> wowSkins;
    UnlockList<DefWowSkin> equippedWowSkins;
    std::vector<FactoryEventUnlock> factoryEvents;
    std::vector<EnemyKills> enemyKills;
    DefRef<DefHeroSkin> heroSkin;
    int heroSkinTimes = 0;
    DefRef<DefHeroSkin> lastRandomHeroSkin;
    DefRef<DefJetpackSkin> jetpackSkin;
    int jetpackSkinTimes = 0;
    DefRef<DefJetpackSkin> lastRandomJetpackSkin;
    DefRef<DefAvatar> userAvatar;

    std::array<FactoryQuestSlot, 3> questSlots;
    AsciiString factoryEvent; // the one that is going on
    int64_t factoryEventTime = 0;
    RandomBag<AsciiString> factoryEventBag;
    SavedBag savedFactoryEventBag;

    std::array<SectionState, GameSectionCount> sections; // by GameSection
    std::vector<ShopItemState> shopItems;
    std::array<int, 9> interstitialCounters{}; // by InterstitialPlacement
    int adSet = 0;
    std::vector<GameModeRecord> gameModes;
    std::array<GameModePanel, 3> gameModePanels;
    int endlessHighscore = 0;
    std::vector<SeasonProgress> seasons;
    DailyLogin dailyLogin;
    BossRushProgress bossRush;
    ChallengeProgress challenges;
    int prestige = 0;

    int ratingRequests = 0;
    bool isAppRated = false;
    bool isEarlyAccessPopupShown = false;
    int notificationPrompts = 0;
    int64_t notificationPromptTime = 0;

    std::vector<NamedBag> bags;
    std::vector<ControlTuning> controlTunings;
    AsciiString installVersion;
    int day = 0;
    int autoIncrementDay = 0;
    int gameSessions = 0;
};
}
