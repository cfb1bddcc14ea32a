#pragma once

#include "game/defs/DefGameMode.h"
#include "game/profile/parts/ProfileContext.h"
#include "game/profile/parts/ProfileFields.h"

namespace Tavrel
{
enum class Medal
{
    Bronze,
    Silver,
    Gold,
    Platinum
};
template <>
inline constexpr auto NamesOf<Medal> = MakeNames("bronze", "silver", "gold", "platinum");

// The player's records in the arcade games.
class ArcadeRecords
{
public:
    explicit ArcadeRecords(ProfileContext& profile);
    void ListFields(ProfileFields<ArcadeRecords>& fields);

    int GetScore(const DefGameMode* mode) const { return Get(mode).score; }
    bool SetScore(const DefGameMode* mode, int score);        // true for a record; saves then
    bool IsNew(const DefGameMode* mode, int64_t start);       // its coins haven't been taken since then
    void SetClaimTime(const DefGameMode* mode, int64_t time); // saves
    int GetPlays(const DefGameMode* mode) const { return Get(mode).plays; }
    int GetTotalPlays() const;
    void IncrementPlays(const DefGameMode* mode); // saves
    int GetMedals(const DefGameMode* mode, Medal medal) const;
    void IncrementMedals(const DefGameMode* mode, Medal medal); // saves

    // The three games that were on offer when the player last looked
    void SetPanel(int panel, const DefGameMode* mode, int64_t startTime);
    bool HasNews() const; // there are others now, or a new one whose coins haven't been taken

private:
    struct Record
    {
        void ListFields(ProfileFields<Record>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        DefRef<DefGameMode> mode;
        int score = 0;
        int64_t claimTime = 0;
        int plays = 0;
        std::array<int, 4> medals{}; // by Medal
    };
    struct Panel
    {
        void ListFields(ProfileFields<Panel>& fields);
        void Bind(JsonSerializer& json) { BindFields(*this, json); }

        DefRef<DefGameMode> mode;
        int64_t startTime = 0;
    };

    static void BindRecords(JsonSerializer& json, const char* key, std::vector<Record>& records);
    Record* Find(const DefGameMode* mode);
    const Record& Get(const DefGameMode* mode) const; // empty for unknown modes

    Neighbour<ProfileContext> profile;
    std::vector<Record> records; // one for each mode
    std::array<Panel, 3> panels;
};
}
