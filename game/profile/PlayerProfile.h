#pragma once

#include "engine/core/Event.h"
#include "engine/core/Singleton.h"
#include "game/defs/DefShopItem.h"
#include "game/profile/ProfileData.h"
#include "game/profile/SaveRecord.h"

namespace Tavrel
{
// Everything that the player owns and has done between runs. Screens, runs and services change it by its operations,
// which keep it sound; those marked "saves" ask for a save themselves, after all others the caller does. An operation
// on no record at all changes nothing, and gives 0, false or null.
class PlayerProfile final : public SaveRecord
{
public:
    PlayerProfile(); // empty, as after Reset

    void Load(int slot, bool fetchesCloud = true);
    void NewProfile(); // begins the slot's game again; saves
    void ApplyProfileDef(const DefProfile& definition);
    void BeginGameSession(); // saves
    void Reset() override;
    void Bind(JsonSerializer& json) override;

    // Takes over what another copy of the game has more of, so that nobody loses anything who plays on two devices.
    // True when this game is now another one than the copy.
    bool Merge(const PlayerProfile& other);

    ProfileFacts facts;                      // set them and request a save
    DailyMissions missions;                  // the missions' service keeps them
    Event<const Transaction&> onTransaction; // all that is earned and spent

    // Currencies
    int GetCurrency(Currency currency) const { return own.currencies[size_t(currency)]; }
    int GetSpentCurrency(Currency currency) const { return own.spent[size_t(currency)]; }
    int GetPendingCurrency(Currency currency) const { return own.pending[size_t(currency)]; }
    void AddCurrency(Currency currency, int amount, EarnReason reason);
    void SpendCurrency(Currency currency, int amount, SpendReason reason); // as much as there is
    void AddPendingCurrency(Currency currency, int amount); // earned, and given when an advertisement was watched
    void ClearPendingCurrency(Currency currency) { own.pending[size_t(currency)] = 0; }
    int RollPendingReward(Currency currency, bool isScaled) const;
    void UpdateLifetimeExpectations();
    LifetimeCurrency& GetLifetimeCurrency(Currency currency) { return own.lifetime[size_t(currency)]; }

    // What a reward's animation has still to bring to a bar
    float GetDisplayPending(Currency currency) const { return own.displayPending[size_t(currency)]; }
    void SetDisplayPending(Currency currency, float amount);
    void DrainDisplayPending(Currency currency, float amount);

    // Experience; without what is unshown it is what the bar shows
    int GetXp(bool excludesUnshown = false) const;
    int GetXpLevel(bool excludesUnshown = false) const;
    int GetXpForNextLevel(bool excludesUnshown = false) const;    // 0 at the highest
    float GetXpLevelProgress(bool excludesUnshown = false) const; // percent
    int GetXpThreshold(int level) const;
    int GetMaxXp() const;

    // Other things that are counted
    int GetGachaTokens() const { return own.gachaTokens; }
    void AddGachaTokens(int amount, EarnReason reason);
    void SpendGachaTokens(bool areFive = false); // else what a draw costs
    bool CanAffordGacha() const;
    int GetGachaPlays() const { return own.gachaPlays; }
    void IncrementGachaPlays() { ++own.gachaPlays; }
    int GetGachaTier() const;
    int GetRarityCounter(PowerupRarity rarity) const;
    void IncrementRarityCounter(PowerupRarity rarity);
    void ResetRarityCounter(PowerupRarity rarity);
    int GetBlueprints() const { return own.blueprints; }
    void AddBlueprints(int amount);
    void SpendBlueprints(int amount);
    int GetStickies() const { return own.stickies; }
    void AddStickies(int amount);
    void SpendStickies(int amount);
    int GetDailyStickies() const { return own.dailyStickies; }
    void AddDailyStickies(int amount) { own.dailyStickies += amount; }
    int GetBadgeMaterial(int material) const { return own.materials[size_t(std::clamp(material, 0, 5))]; } // "A" to "F"
    void AddBadgeMaterial(int material, int amount, EarnReason reason);
    void SpendBadgeMaterial(int material, int amount, SpendReason reason);
    bool TakeMaterialsChanged() { return std::exchange(haveMaterialsChanged, false); }
    int GetKudos() const { return own.kudos; }
    void RaiseKudos(int value);
    int GetEndlessHighscore() const { return own.endlessHighscore; }
    void RaiseEndlessHighscore(int score);

    // Energy
    int GetEnergy() const { return own.energy; }
    int GetMaxEnergy() const;
    bool IsEnergyFull() const { return GetEnergy() >= GetMaxEnergy(); }
    void RefillEnergy(); // by the clock; saves when there is more
    void AddEnergy(int amount, EarnReason reason);
    void SpendEnergy(int amount); // saves
    void SpendEnergyForRun();     // saves
    int64_t SecondsUntilNextEnergy() const;
    int64_t SecondsUntilFullEnergy() const;

    // Jetpacks
    int GetNumUnlocked() const { return own.jetpack.unlocked; }
    void SetNumUnlocked(int count);
    int GetNumPurchased() const { return own.jetpack.purchased; }
    void SetNumPurchased(int count);
    const DefJetpack* GetSelectedJetpack() const; // the first one when none is selected
    int GetSelectedJetpackIndex() const;
    void SelectJetpack(const DefJetpack* jetpack);
    int GetHealthLevel() const { return own.jetpack.health; }
    int GetCannonLevel() const { return own.jetpack.cannon; }
    void SetUpgradeLevels(int health, int cannon);
    void ClearUpgradeLevels() { SetUpgradeLevels(0, 0); }
    int GetNextJetpackPrice() const; // in gems
    int GetNextJetpackKudos() const;
    bool CanAffordHealthUpgrade() const;
    bool CanAffordCannonUpgrade() const;
    bool CanBuyNextJetpack() const;
    bool HasAffordableJetpackAction() const;

    // Power-ups; a level of -1 is not owned
    int GetPowerupLevel(const DefPowerup* powerup) const { return own.powerups.GetLevel(powerup); }
    void SetPowerupLevel(const DefPowerup* powerup, int level);
    int GetPowerupCards(const DefPowerup* powerup) const;
    void AddPowerupCards(const DefPowerup* powerup, int count);
    void RemovePowerupCards(const DefPowerup* powerup, int count);
    bool IsPowerupDiscovered(const DefPowerup* powerup) const;
    void SetPowerupDiscovered(const DefPowerup* powerup, bool isDiscovered); // saves
    int CountUnlockedPowerups() const { return own.powerups.CountOwned(); }
    bool CanUpgradeAnyPowerup() const;
    bool IsPowerupTierComplete(PowerupRarity tier) const; // all at their highest level

    // Wow moments
    int GetWowMomentLevel(const DefWowMoment* moment) const { return own.wowMoments.GetLevel(moment); }
    void SetWowMomentLevel(const DefWowMoment* moment, int level);
    bool IsWowMomentDiscovered(const DefWowMoment* moment) const;
    void SetWowMomentDiscovered(const DefWowMoment* moment, bool isDiscovered); // saves
    int GetWowMomentUses(const DefWowMoment* moment) const;
    void AddWowMomentUse(const DefWowMoment* moment); // saves
    int CountUnlockedWowMoments() const { return own.wowMoments.CountOwned(); }
    bool CanUpgradeAnyWowMoment() const;

    // Badges
    int GetBadgeLevel(const DefBadge* badge) const { return own.badges.GetLevel(badge); }
    void SetBadgeLevel(const DefBadge* badge, int level);
    bool IsBadgeUnlocked(const DefBadge* badge) const { return GetBadgeLevel(badge) >= 0; }
    bool IsBadgeDiscovered(const DefBadge* badge) const;
    void SetBadgeDiscovered(const DefBadge* badge, bool isDiscovered); // saves
    int CountUnlockedBadges() const { return own.badges.CountOwned(); }
    float GetBadgeValue(const DefBadge* badge) const; // 0 unless it is worn
    bool CanUpgradeAnyBadge() const;
    bool HasUndiscoveredBadge() const;
    int CountTriedBadges() const;
    void MarkEquippedBadgesTried(); // saves
    void UpdateGemology(bool keepsProgress = false);
    void IncrementGemologyCounter();
    int GetGemologyTarget() const { return own.gemologyTarget; } // coins until one is a gem
    int GetGemologyCounter() const { return own.gemologyCounter; }

    // The three places for badges; an index beyond them means the nearest
    const BadgeSlot& GetBadgeSlot(int index) const { return own.badgeSlots[size_t(std::clamp(index, 0, 2))]; }
    bool IsBadgeSlotUnlocked(int index) const { return GetBadgeSlot(index).isUnlocked; }
    void UnlockBadgeSlot(int index);                                        // saves
    void EquipBadge(int index, const DefBadge* badge, bool isJustEquipped); // saves; null empties the place
    void ClearBadgeSlotFlags();
    bool IsBadgeEquipped(const DefBadge* badge) const;
    int CountEquippedBadges() const;
    int CountUnlockedBadgeSlots() const;
    void AppendEquippedBadgeNames(AsciiString& text) const;

    // Collections
    bool IsStickerUnlocked(const DefSticker* sticker) const { return own.stickers.IsUnlocked(sticker); }
    void SetStickerUnlocked(const DefSticker* sticker, bool isUnlocked) { own.stickers.Set(sticker, isUnlocked); }
    void SetAllStickersUnlocked(bool areUnlocked) { own.stickers.SetAll(areUnlocked); }
    bool IsTrophyUnlocked(const DefTrophy* trophy) const { return own.trophies.IsUnlocked(trophy); }
    void SetTrophyUnlocked(const DefTrophy* trophy, bool isUnlocked) { own.trophies.Set(trophy, isUnlocked); }
    void SetAllTrophiesUnlocked(bool areUnlocked) { own.trophies.SetAll(areUnlocked); }
    bool IsAvatarUnlocked(const DefAvatar* avatar) const { return own.avatars.IsUnlocked(avatar); }
    void SetAvatarUnlocked(const DefAvatar* avatar, bool isUnlocked) { own.avatars.Set(avatar, isUnlocked); }
    void SetAllAvatarsUnlocked(bool areUnlocked) { own.avatars.SetAll(areUnlocked); }
    bool IsHeroSkinUnlocked(const DefHeroSkin* skin) const { return own.heroSkins.IsUnlocked(skin); }
    void SetHeroSkinUnlocked(const DefHeroSkin* skin, bool isUnlocked); // saves
    int CountUnlockedHeroSkins() const { return own.heroSkins.CountUnlocked(); }
    bool IsJetpackSkinUnlocked(const DefJetpackSkin* skin) const { return own.jetpackSkins.IsUnlocked(skin); }
    void SetJetpackSkinUnlocked(const DefJetpackSkin* skin, bool isUnlocked); // saves
    int CountUnlockedJetpackSkins() const { return own.jetpackSkins.CountUnlocked(); }
    bool IsWowSkinUnlocked(const DefWowSkin* skin) const { return own.wowSkins.IsUnlocked(skin); }
    void SetWowSkinUnlocked(const DefWowSkin* skin, bool isUnlocked); // saves
    void UnlockEverything();

    // What the hero wears
    const DefHeroSkin* GetHeroSkin() const;    // the game's first one when none is selected
    void SetHeroSkin(const DefHeroSkin* skin); // saves
    const DefHeroSkin* GetLastRandomHeroSkin() const;
    void SetLastRandomHeroSkin(const DefHeroSkin* skin) { own.lastRandomHeroSkin = skin; }
    const DefHeroSkin* ResolveHeroSkin(const DefHeroSkin* skin = nullptr) const; // for a random one the last drawn
    bool AreGroupHeroSkinsUnlocked(const DefCharacterSkin* group) const;
    const DefJetpackSkin* GetJetpackSkin() const;
    void SetJetpackSkin(const DefJetpackSkin* skin); // saves
    const DefJetpackSkin* GetLastRandomJetpackSkin() const;
    void SetLastRandomJetpackSkin(const DefJetpackSkin* skin) { own.lastRandomJetpackSkin = skin; }
    const DefWowSkin* GetEquippedWowSkin(const DefWowMoment* moment) const;
    void EquipWowSkin(const DefWowMoment* moment, const DefWowSkin* skin); // saves; null gives the first one back
    const DefAvatar* GetUserAvatar() const;
    void SetUserAvatar(const DefAvatar* avatar); // saves

    // The sticker album
    bool IsStickerUnlockConditionMet(const DefSticker* sticker, bool reportsFaults = false) const;
    bool HasAffordableSticker() const;
    int GetEnemyKills(const DefEnemyTag* tag) const;
    void AddEnemyKills(const DefEnemyTag* tag, int amount);
    bool IsEnemyTagTracked(const DefEnemyTag* tag) const; // some sticker asks for it
    struct AlbumCount
    {
        int unlocked = 0;
        int total = 0;
    };
    AlbumCount CountAlbum(const DefAlbum& album) const;
    AlbumCount CountAlbumPage(const DefAlbumPage& page) const;
    bool IsAlbumAvailable(const DefAlbum& album) const;
    bool IsAlbumPageComplete(const DefAlbumPage& page) const;
    bool IsAlbumComplete() const;                 // all albums
    const DefHeroSkin* GetDueAlbumReward() const; // null unless the album is complete and the skin still missing

    // Seasons
    struct EventSupply
    {
        int available = 0; // tokens to be found now
        int64_t secondsUntilMore = -1;
    };
    const DefEvent* GetCurrentEvent(EventSupply* supply = nullptr) const;
    const DefEvent* GetUpcomingEvent(int64_t* secondsUntilStart = nullptr) const; // within a week
    int GetEventDay(const DefEvent* event) const; // missions that are open; 0 before the start
    int GetEventCurrency(const DefEvent* event) const;
    void SetEventCurrency(const DefEvent* event, int amount);
    int GetEventXpBar(const DefEvent* event) const; // the points that the screen showed last
    void SetEventXpBar(const DefEvent* event, int points);
    int GetEventPoints(const DefEvent* event, int& points) const; // gives the steps reached
    bool IsEventStartDialogueShown(const DefEvent* event) const;
    void SetEventStartDialogueShown(const DefEvent* event, bool isShown);
    bool IsEventRewardClaimed(const DefEvent* event, int index) const;
    void SetEventRewardClaimed(const DefEvent* event, int index, bool isClaimed);
    bool HasUnclaimedEventReward(const DefEvent* event) const;
    int CountEventRewardsClaimed(const DefEvent* event) const;
    SeasonMissionProgress GetEventMission(const DefEvent* event, int index) const;
    void SetEventMission(const DefEvent* event, int index, const SeasonMissionProgress& mission);
    void AddEventMissionProgress(const DefEvent* event, int index, int amount, int target);
    void ClaimEventMission(const DefEvent* event, int index);
    int CountEventMissions(const DefEvent* event, SeasonMissionProgress::State state) const;
    int64_t GetEventLastInteraction(const DefEvent* event) const;
    void SetEventLastInteraction(const DefEvent* event, int64_t time);
    bool IsCurrentEventIdle() const; // nobody looked at it for two days
    void TouchCurrentEvent();        // saves

    // The calendar
    const DailyLogin& GetDailyLogin() const { return own.dailyLogin; }
    bool AdvanceLoginDay(); // true on the first call of a day; saves
    void ClaimLoginReward();
    void CountLoginRewardShown() { ++own.dailyLogin.timesUntilClaimed; }
    void AddSpecialReward(const AsciiString& id, RewardType type);
    bool HasSpecialReward(const AsciiString& id, RewardType type) const;
    int GetDay() const { return own.day; }
    int GetAutoIncrementDay() const { return own.autoIncrementDay; }
    const AsciiString& GetInstallVersion() const { return own.installVersion; } // with which the game was begun
    void SetDayCounters(int day, int autoIncrement);
    int GetGameSessions() const { return own.gameSessions; }

    // Advertising and questions to the player
    int GetAdSet() const { return own.adSet; }
    void NextAdSet(); // saves
    bool IsInterstitialDue(InterstitialPlacement placement) const;
    void ResetInterstitialCounter(InterstitialPlacement placement); // saves
    void ResetAllInterstitialCounters();                            // saves
    void IncrementInterstitialCounters();                           // saves
    bool IsRatingPromptDue() const;
    void CountRatingRequest();      // saves
    void SetAppRated(bool isRated); // saves
    bool IsEarlyAccessPopupShown() const { return own.isEarlyAccessPopupShown; }
    void SetEarlyAccessPopupShown(bool isShown); // saves
    int GetNotificationPrompts() const { return own.notificationPrompts; }
    int64_t HoursSinceNotificationPrompt() const;
    void MarkNotificationPrompt();

    // The parts of the game
    bool IsSectionUnlocked(GameSection section) const;
    bool IsSectionDiscovered(GameSection section) const;
    void SetSectionUnlocked(GameSection section, bool isUnlocked);     // saves when it changes
    void SetSectionDiscovered(GameSection section, bool isDiscovered); // saves when it changes

    // The arcade
    int GetGameModeScore(const DefGameMode* mode) const;
    bool SetGameModeScore(const DefGameMode* mode, int score); // true for a record; saves then
    int64_t GetGameModeClaimTime(const DefGameMode* mode) const;
    void SetGameModeClaimTime(const DefGameMode* mode, int64_t time); // saves
    int GetGameModeLifetimePlayed(const DefGameMode* mode) const;
    int GetTotalGameModePlays() const;
    void IncrementGameModePlays(const DefGameMode* mode); // saves
    int GetGameModeMedal(const DefGameMode* mode, Medal medal) const;
    void IncrementGameModeMedal(const DefGameMode* mode, Medal medal); // saves
    void SetGameModeUi(int panel, const DefGameMode* mode, int64_t startTime);
    bool HaveGameModeUisChanged() const; // since the player looked

    // Boss rush and challenges
    bool IsBossRushUnlocked() const;
    const BossRushProgress& GetBossRush() const { return own.bossRush; }
    void RaiseBossRushScore(int score, int time); // more bosses count first, then less time
    bool IsBossRushRewardAvailable(int index) const;
    void SetBossRushRewardClaimed(int index);
    bool HasBossRushNews() const;
    bool IsBossRushPopupPending() const;
    void SetBossRushPopupShown() { own.bossRush.isUnlockedPopupShown = true; }
    ChallengeProgress& GetChallenges() { return own.challenges; }
    bool IsChallengeCompleted(int index) const;
    void CompleteChallenge(int index); // saves
    void CompleteChallenge(const DefGameMode& challenge);
    int CountChallengesCompleted() const;
    int CountChallengeSetCompleted(int set) const;
    void CompleteAllChallenges();

    // Factory
    static bool IsFactoryDisabled(); // the game has none
    int GetFactoryBuildingLevel(const DefFactoryBuilding* building) const { return own.buildings.GetLevel(building); }
    void SetFactoryBuildingLevel(const DefFactoryBuilding* building, int level);
    bool IsFactoryBuildingUnlocked(const DefFactoryBuilding* building) const;
    void SetFactoryBuildingUnlocked(const DefFactoryBuilding* building, bool isUnlocked);
    int64_t SecondsSinceCollect(const DefFactoryBuilding* building) const;
    void CollectFactoryBuilding(const DefFactoryBuilding* building);
    void SetFactoryBuildingCollectTime(const DefFactoryBuilding* building, int64_t time);
    int GetBuildingStock(const DefFactoryBuilding* building) const;
    int64_t SecondsUntilBuildingFull(const DefFactoryBuilding* building) const;
    int64_t GetBuildingSecondsByName(std::string_view id) const;
    bool HasFactoryNews() const;
    void FixFactoryClocks(); // after the clock was set back; saves when it was

    const FactoryQuestSlot& GetQuestSlot(int index) const { return own.questSlots[size_t(std::clamp(index, 0, 2))]; }
    const FactoryQuestSlot* GetRunningQuestSlot() const;
    void EnsureFactoryQuests();
    void RollFactoryQuests();    // saves
    void AcceptQuest(int index); // saves
    bool IsQuestDone(const FactoryQuestSlot& quest) const { return SecondsUntilQuestDone(quest) <= 0; }
    int64_t SecondsUntilQuestDone(const FactoryQuestSlot& quest) const;

    const AsciiString& GetFactoryEvent() const { return own.factoryEvent; } // empty when none is going on
    void StartFactoryEvent(const AsciiString& event);                       // saves
    void TryStartFactoryEvent();                                            // by the clock; saves when one starts
    void FinishFactoryEvent();                                              // saves
    int64_t SecondsUntilNextFactoryEvent() const;
    bool IsFactoryEventUnlocked(const AsciiString& event) const;
    void SetFactoryEventUnlocked(const AsciiString& event, bool isUnlocked);
    void SetAllFactoryEventsUnlocked(bool areUnlocked);

    // Shop
    void RefreshShopItems();               // begins what is new in the table; saves
    void UpdateShopItems();                // by the clock; saves when something changes
    void UseShopAd(const AsciiString& id); // saves
    const ShopItemState* GetShopItem(const AsciiString& id) const;
    const ShopItemState* GetShopItemOfType(ShopItemState::Type type) const;
    void SetShopOfferDiscovered(const AsciiString& id, bool isDiscovered); // saves when it changes
    void SetShopOfferShown(const AsciiString& id);               // by itself, in its popup; saves when it changes
    int64_t SecondsUntilChange(const ShopItemState& item) const; // the offer's end, or another advertisement
    int64_t SecondsUntilOfferEnds() const;
    bool HasOwnedContent(const ShopItemMeta& row) const; // a skin that the player already has

    // Bags of the gameplay that go on from run to run
    SavedBag& GetRandomBag(const AsciiString& type, const AsciiString& id);
    void ClearRandomBags() { own.bags.clear(); }

    // Prestige: the story begins again, and what was collected stays
    int GetPrestige() const;
    void SetPrestige(int value) { own.prestige = value; }
    bool IsPrestigeAvailable() const;
    void PrestigeReset(); // saves

    // Steering that was tuned on the device; false when the scheme is as the content has it
    bool GetControlScheme(const DefControlScheme* scheme, ControlTuning& tuning) const;
    void SetControlTuning(const ControlTuning& tuning);

private:
    void StartAnew() override;
    bool MergeCopy(JsonSerializer& copy) override;
    struct Comparison;
    void MergeProgress(const PlayerProfile& other, const Comparison& comparison);
    void MergeBalances(const PlayerProfile& other, const Comparison& comparison);
    void MergeCollections(const PlayerProfile& other, const Comparison& comparison);
    void MergeFacts(const ProfileFacts& other, const Comparison& comparison);
    void MergeCalendar(const PlayerProfile& other, const Comparison& comparison);
    void MergeModes(const PlayerProfile& other, const Comparison& comparison);
    void Settle(); // what was read may be from another version of the content, or from no game at all
    void FillMissionBag();
    void FillFactoryEventBag();

    void BindProgress(JsonSerializer& json);
    void BindBalances(JsonSerializer& json);
    void BindCollections(JsonSerializer& json);
    void BindFacts(JsonSerializer& json);
    void BindCalendar(JsonSerializer& json);
    void BindModes(JsonSerializer& json);

    void ReportEarned(std::string_view currency, int amount, EarnReason reason);
    void ReportSpent(std::string_view currency, int amount, SpendReason reason);
    template <typename Function>
    bool AnyAvailableSticker(Function test) const;
    void CapXp();
    void TakeEnergy(int amount, SpendReason reason);
    const SeasonProgress* FindSeason(const DefEvent* event) const;
    SeasonProgress* MakeSeason(const DefEvent* event);
    bool MeetsAll(const std::vector<DefShopItem::Condition>& conditions) const;
    bool IsOfferAvailable(const ShopItemMeta& row) const;
    ShopItemState* FindShopItem(const AsciiString& id);
    GameModeRecord* FindGameMode(const DefGameMode* mode);
    const GameModeRecord& GetGameMode(const DefGameMode* mode) const; // an empty one for a mode without

    ProfileHoldings own;
    bool haveMaterialsChanged = true;
};

// The game that is being played. Other profiles are those of other slots, and copies from the cloud.
struct PlayedGame : OptionalSingleton<PlayedGame>
{
    PlayedGame() = default; // an empty one
    PlayedGame(int slot, bool fetchesCloud);
    ~PlayedGame() { profile.FinishSaving(); }

    PlayerProfile profile;
};

inline PlayerProfile* GetProfile() // null before and after
{
    PlayedGame* game = PlayedGame::GetInstance();
    return game ? &game->profile : nullptr;
}
}
