/*
 * Checks how lists keep records and references together when files come in any order or more than
 * once. Read passes a text to the list of that name in the fixture's database, and GetDefs shows
 * the result. AddUnreadFaults comes last, because a reference is only broken once no later file
 * can bring its record.
 */
#include "engine/core/Format.h"
#include "game/defs/DefDatabase.h"
#include "game/defs/DefSprite.h"
#include "game/defs/DefWave.h"
#include "game/defs/JsonFiles.h"

#include <gtest/gtest.h>

using namespace Tavrel;

namespace
{
constexpr const char* A = "00000000-0000-0000-0000-00000000000a";
constexpr const char* B = "00000000-0000-0000-0000-00000000000b";
constexpr const char* C = "00000000-0000-0000-0000-00000000000c";

class DefListTest : public testing::Test
{
protected:
    // A name that fits no list reads nothing and reports nothing. Faults of several calls gather
    // in the same reading.
    void Read(const char* list, const AsciiString& text)
    {
        const JsonPtr file = ParseJson(text, list);
        ASSERT_TRUE(file);
        for (const DefDatabase::Entry& entry : database.GetEntries())
            if (std::string_view(entry.name) == list)
                database.Read(entry, file.get(), reading);
    }

    DefDatabase database;
    DefReading reading;
};
}

TEST_F(DefListTest, ReferencesMayComeBeforeTheirRecords)
{
    Read("wave_families",
         Format(R"({"wave_families": [{"guid": "{0}", "variations": [{"wave_tier_2": "{1}"}]}]})", A, B));
    // The reference alone has created an empty record for B. Reading the waves fills that same
    // object, so the pointer taken here sees the new values.
    const DefWave* wave = GetDefs<DefWaveFamily>()[0].variations[0].tiers[2].Get();
    ASSERT_TRUE(wave);
    EXPECT_EQ(wave, GetDefs<DefWave>().Find(Guid::FromString(B)));

    Read("waves", Format(R"({"waves": [{"guid": "{0}", "id": "rush", "time_stretch": 2}]})", B));
    EXPECT_EQ(wave->GetId(), "rush");
    EXPECT_EQ(wave->timeStretch, 2);
    reading.AddUnreadFaults();
    EXPECT_TRUE(reading.GetFaults().empty());
}

TEST_F(DefListTest, ReportsBrokenReferences)
{
    Read(
        "wave_families",
        Format(R"({"wave_families": [{"guid": "{0}", "id": "shoot", "variations": [{"wave_tier_2": "{1}"}]}]})", A, B));
    reading.AddUnreadFaults();
    ASSERT_EQ(reading.GetFaults().size(), 1u);
    // The fault is reported for the file with the reference, not for the one that lacks the
    // record.
    EXPECT_EQ(reading.GetFaults()[0].file, "json/wave_families.json");
    EXPECT_EQ(reading.GetFaults()[0].text, Format("\"shoot\", wave_tier_2: \"{0}\" names nothing", B));
}

TEST_F(DefListTest, KeepsTheFilesOrderWithMissingRecordsLast)
{
    const auto record = [](const char* guid) { return Format(R"({"guid": "{0}"})", guid); };
    Read("waves", Format(R"({"waves": [{0}, {1}, {2}]})", record(A), record(B), record(C)));
    const DefWave* first = &GetDefs<DefWave>()[0];
    // The second file reorders B and C and leaves out A. A moves to the end but keeps its address,
    // so references to it stay valid.
    Read("waves", Format(R"({"waves": [{0}, {1}]})", record(C), record(B)));
    std::vector<AsciiString> guids;
    for (const DefWave& wave : GetDefs<DefWave>())
        guids.push_back(wave.GetGuid().ToString());
    EXPECT_EQ(guids, (std::vector<AsciiString>{C, B, A}));
    EXPECT_EQ(&GetDefs<DefWave>()[2], first);
}

TEST(DefRef, IsEmptyOnceItsRecordIsGone)
{
    auto sprite = std::make_unique<DefSprite>();
    DefRef<DefSprite> one = sprite.get();
    std::vector<DefRef<DefSprite>> more(3, one);
    // Erasing shifts the remaining references by assignment, so assigned ones have to follow their
    // record just as copied ones do.
    more.erase(more.begin());
    sprite.reset();
    EXPECT_FALSE(one);
    EXPECT_FALSE(more[0] || more[1]);
}
