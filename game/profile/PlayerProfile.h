#pragma once

#include "engine/core/Singleton.h"
#include "game/profile/SaveRecord.h"
#include "game/profile/parts/Advertising.h"
#include "game/profile/parts/ArcadeRecords.h"
#include "game/profile/parts/BadgeCase.h"
#include "game/profile/parts/BossRushProgress.h"
#include "game/profile/parts/ChallengeProgress.h"
#include "game/profile/parts/ControlTunings.h"
#include "game/profile/parts/DailyMissions.h"
#include "game/profile/parts/EndlessRecords.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/Factory.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/LoginCalendar.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/PlayerPrompts.h"
#include "game/profile/parts/Powerups.h"
#include "game/profile/parts/Research.h"
#include "game/profile/parts/SavedBags.h"
#include "game/profile/parts/Seasons.h"
#include "game/profile/parts/ShopState.h"
#include "game/profile/parts/StickerAlbum.h"
#include "game/profile/parts/WowMoments.h"

namespace Tavrel
{
// Everything that the player owns and has achieved, by subject. Each part has its fields, its saving, its merging and
// its operations in one place. Operations marked "saves" request a save themselves; after others, the caller does.
// Without a record, operations change nothing and return 0, false or null.
//
// For a new field, add one line to ListFields of its part. For a new part, add it here and to ForEachPart.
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

    // The player's way through the game
    StoryProgress story;
    PlayStatistics statistics;
    GameSections sections{*this};
    PlayerIdentity identity{*this};
    PlayerPrompts prompts{*this, story};
    Advertising advertising{*this};

    // Things to spend, and the shop
    Wallet wallet{*this, statistics};
    const Experience experience{wallet};
    Materials materials{*this};
    Research research{*this};
    Energy energy{*this, story};
    ShopState shop{*this, story, wardrobe};

    // Equipment
    JetpackProgress jetpacks{wallet};
    Powerups powerups{*this, wallet};
    WowMoments wowMoments{*this, wallet, materials};
    BadgeCase badges{*this, wallet, materials, sections};
    Wardrobe wardrobe{*this};

    // Missions, collections and game modes
    DailyMissions missions;
    LoginCalendar calendar{*this, materials};
    Seasons seasons{*this, sections};
    StickerAlbum album{*this};
    Factory factory{*this, wallet, experience, sections};
    ArcadeRecords arcade{*this};
    EndlessRecords endless;
    BossRushProgress bossRush{story};
    ChallengeProgress challenges{*this};

    // For the next run
    SavedBags bags;
    ControlTunings controls;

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
