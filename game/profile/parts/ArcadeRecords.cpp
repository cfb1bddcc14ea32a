/*
 * Keeps a record for each arcade mode and remembers which games the panels last showed. The
 * constructor creates the records from the definitions, and loading only fills in those that
 * exist. Changes go through Find, which gives null for an unknown mode; reading goes through Get,
 * which gives an empty record instead. HasNews compares the remembered panels and the claim times
 * with the current schedule.
 */
#include "game/profile/parts/ArcadeRecords.h"

#include "game/defs/MetaTables.h"

namespace Tavrel
{
void ArcadeRecords::Record::ListFields(ProfileFields<Record>& fields)
{
    fields.Add("game_mode", &Record::mode, Merge::Local);
    fields.Add("score_record", &Record::score, Merge::Larger);
    fields.Add("claim_time", &Record::claimTime, Merge::OfLongerPlayed);
    fields.Add("lifetime_played", &Record::plays, Merge::OfLongerPlayed);
    fields.Add("medals", &Record::medals, Merge::Larger, PlacesByName<Medal>("id", "amount"));
    // A damaged file could hold negative amounts.
    if (fields.IsReading())
        for (int& amount : medals)
            amount = std::max(amount, 0);
}

void ArcadeRecords::Panel::ListFields(ProfileFields<Panel>& fields)
{
    fields.Add("game_mode", &Panel::mode, Merge::Local);
    fields.Add("start_time", &Panel::startTime, Merge::OfLongerPlayed);
}

ArcadeRecords::ArcadeRecords(ProfileContext& profile) : profile(profile)
{
    for (const DefGameMode& mode : GetDefs<DefGameMode>())
        records.emplace_back().mode = &mode;
}

void ArcadeRecords::ListFields(ProfileFields<ArcadeRecords>& fields)
{
    fields.Add("game_mode_records", &ArcadeRecords::records, Merge::UnitedBy(&Record::mode), BindRecords);
    fields.Add("game_mode_uis", &ArcadeRecords::panels, Merge::ByField);
}

// The content decides which modes there are. Records of others are ignored.
void ArcadeRecords::BindRecords(JsonSerializer& json, const char* key, std::vector<Record>& records)
{
    // Reading goes through a separate list, so that modes missing from the file keep their fresh
    // record and the vector keeps one entry for each mode.
    if (!json.IsReading())
        return json.List(key, records);
    std::vector<Record> saved;
    json.List(key, saved);
    for (Record& record : saved)
        for (Record& known : records)
            if (known.mode == record.mode)
                known = std::move(record);
}

ArcadeRecords::Record* ArcadeRecords::Find(const DefGameMode* mode)
{
    // A null mode finds nothing, even if a record's own reference is empty.
    for (Record& record : records)
        if (mode && record.mode == mode)
            return &record;
    return nullptr;
}

const ArcadeRecords::Record& ArcadeRecords::Get(const DefGameMode* mode) const
{
    static const Record none;
    // Find isn't const because others change what it returns; here the record is only read.
    const Record* record = const_cast<ArcadeRecords*>(this)->Find(mode);
    return record ? *record : none;
}

bool ArcadeRecords::SetScore(const DefGameMode* mode, int score)
{
    Record* record = Find(mode);
    // Equalling the old score is no record.
    if (!record || record->score >= score)
        return false;
    record->score = score;
    profile->RequestSave();
    return true;
}

// Turning the clock back doesn't make it new again.
bool ArcadeRecords::IsNew(const DefGameMode* mode, int64_t start)
{
    Record* record = Find(mode);
    if (!record)
        return false;
    // This may change the claim time, which is why the method isn't const and may have to save.
    if (profile->ForgetFuture(record->claimTime))
        profile->RequestSave();
    return record->claimTime < start;
}

void ArcadeRecords::SetClaimTime(const DefGameMode* mode, int64_t time)
{
    if (Record* record = Find(mode))
        record->claimTime = time;
    profile->RequestSave();
}

int ArcadeRecords::GetTotalPlays() const
{
    // Added in 64 bits, since two modes with 2,000,000,000 plays each would overflow an int. The
    // result is capped at 2,147,483,647.
    int64_t plays = 0;
    for (const Record& record : records)
        plays += record.plays;
    return int(std::min<int64_t>(plays, INT32_MAX));
}

void ArcadeRecords::IncrementPlays(const DefGameMode* mode)
{
    if (Record* record = Find(mode))
        ++record->plays;
    profile->RequestSave();
}

int ArcadeRecords::GetMedals(const DefGameMode* mode, Medal medal) const
{
    const Record& record = Get(mode);
    // The cast turns a negative value into a huge one, so one comparison covers both ends.
    return size_t(medal) < record.medals.size() ? record.medals[size_t(medal)] : 0;
}

void ArcadeRecords::IncrementMedals(const DefGameMode* mode, Medal medal)
{
    if (Record* record = Find(mode); record && size_t(medal) < record->medals.size())
        ++record->medals[size_t(medal)];
    profile->RequestSave();
}

// Doesn't request a save, unlike the other setters here. Panels out of range are ignored.
void ArcadeRecords::SetPanel(int panel, const DefGameMode* mode, int64_t startTime)
{
    if (size_t(panel) < panels.size())
        panels[size_t(panel)] = {mode, startTime};
}

bool ArcadeRecords::HasNews() const
{
    const MetaTables& tables = *GetMetaTables();
    const MetaTables::ScheduleTime schedule = tables.GetScheduleTime(uint64_t(profile->Now()));
    const ArcadeSnapshot* snapshot = tables.FindSnapshot(schedule.time);
    if (!snapshot)
        return false;
    // Compared position by position, so the same games in another order are news too. The snapshot
    // needs a slot for each panel.
    for (size_t i = 0; i < panels.size(); ++i)
    {
        const ArcadeSnapshot::Slot& offer = snapshot->slots[i];
        // A negative index means that nothing is offered in this slot, which matches only an empty
        // panel.
        const DefGameMode* mode = offer.mode < 0 ? nullptr : tables.arcadeGameModes[size_t(offer.mode)].mode.Get();
        // Offers start relative to their cycle: a cycle from 1000 and an offer at 200 give 1200,
        // so coins claimed at 1100 belong to an earlier offer and the game is news.
        const auto start = int64_t(schedule.cycleStart + offer.start);
        if (panels[i].mode.Get() != mode || (mode && (panels[i].startTime != start || Get(mode).claimTime < start)))
            return true;
    }
    return false;
}
}
