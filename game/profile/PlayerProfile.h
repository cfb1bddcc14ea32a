#pragma once

#include "engine/core/Singleton.h"
#include "game/profile/SaveRecord.h"
#include "game/profile/parts/PartList.h"

namespace Tavrel
{
class Advertising;
class ArcadeRecords;
class BadgeCase;
class BossRushProgress;
class ChallengeProgress;
class ControlTunings;
class DailyMissions;
class EndlessRecords;
class Energy;
class Experience;
class Factory;
class GameSections;
class JetpackProgress;
class LoginCalendar;
class Materials;
class PlayStatistics;
class PlayerIdentity;
class PlayerPrompts;
class Powerups;
class Research;
class SavedBags;
class Seasons;
class ShopState;
class StickerAlbum;
class StoryProgress;
class Wallet;
class Wardrobe;
class WowMoments;

// Everything that the player owns and has achieved, by subject. Each part has its fields, its saving, its merging and
// its operations in one place. Operations marked "saves" request a save themselves; after others, the caller does.
// Without a record, operations change nothing and return 0, false or null.
//
// Include the headers of the parts that you use. For a new field, add one line to ListFields of its part. For a new
// part, add it here and to the constructor.
class PlayerProfile final : public SaveRecord
{
public:
    PlayerProfile();
    explicit PlayerProfile(int64_t now); // seconds since 1970

    void Load(int slot, bool fetchesCloud = true);
    void NewProfile(); // starts the slot over; saves
    void ApplyProfileDef(const DefProfile& definition);
    void BeginGameSession(); // saves
    void Reset() override;
    void Bind(JsonSerializer& json) override;

    // Merges another copy of the game into this one, so that nobody who plays on two devices loses anything. Returns
    // true when this game now differs from the copy.
    bool Merge(const PlayerProfile& other);

    // Prestige: starts the story over, but keeps the collections. Saves.
    void PrestigeReset();
    void UnlockEverything();

private:
    PartList parts; // comes first because the references below lead into it

public:
    // The player's way through the game
    StoryProgress& story;
    PlayStatistics& statistics;
    GameSections& sections;
    PlayerIdentity& identity;
    PlayerPrompts& prompts;
    Advertising& advertising;

    // Things to spend
    Wallet& wallet;
    const Experience& experience;
    Materials& materials;
    Research& research;
    Energy& energy;

    // Equipment, and the shop
    JetpackProgress& jetpacks;
    Powerups& powerups;
    WowMoments& wowMoments;
    BadgeCase& badges;
    Wardrobe& wardrobe;
    ShopState& shop;

    // Missions, collections and game modes
    DailyMissions& missions;
    LoginCalendar& calendar;
    Seasons& seasons;
    StickerAlbum& album;
    Factory& factory;
    ArcadeRecords& arcade;
    EndlessRecords& endless;
    BossRushProgress& bossRush;
    ChallengeProgress& challenges;

    // For the next run
    SavedBags& bags;
    ControlTunings& controls;

private:
    void StartAnew() override;
    bool MergeCopy(JsonSerializer& copy) override;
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
