/*
 * Runs ServiceConfiguration against local web and name servers and checks what it accepts, keeps
 * and overrides. The fixture signs documents with a key generated for the test and makes the
 * matching public key the makers' key. A test puts an answer on a server, calls Fetch, which
 * drives Update until the attempt has ended, and then looks at Get. Log lines are gathered in a
 * string that the tests check or print on failure. The last test does without the fixture and its
 * key.
 */
#include "engine/platform/ios/ServiceConfiguration.h"

#include "engine/core/Base64.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "engine/platform/ios/UserDeviceSettings.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestServer.h"
#include "tools/signing/SignedDocuments.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <json/writer.h>

#include <fstream>

using namespace Tavrel;

namespace
{
// Emptied by SetUp, so it holds the lines of one test.
std::string logged;

// A maker with his own key, two servers, and a device that uses them.
class ServiceConfigurationTest : public testing::Test
{
protected:
    // The folder must be mounted as "save" before the settings are made, which is why they are
    // optional and not built with the other fields.
    void SetUp() override
    {
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / "").c_str(), false), "save", 1);
        settings.emplace(HashName("save"));
        MakersKeys::Set(&keys);
        GetWorkerPool().EnsureWorkers(1);
        logged.clear();
        SetLogSink([](std::string_view line) { logged += std::string(line) + "\n"; });
    }
    void TearDown() override
    {
        // The sink and the keys are global, and the keys belong to this fixture, so both are taken
        // back before it goes.
        SetLogSink(nullptr);
        MakersKeys::Set(nullptr);
        FileSystem::GetInstance().Unmount("save");
    }

    std::string MakeDocument(std::string_view configuration, int lifetime = 100) const
    {
        return Signing::MakeDocument(key, keys.configuration, configuration, lifetime);
    }

    // Runs until one fetch has ended, successfully or not.
    void Fetch(ServiceConfiguration& configuration)
    {
        // Jumps 10000 seconds ahead so that the next attempt is due without really waiting.
        now += 10000;
        // Update has to run once before IsBusy is asked, because it is what starts the attempt.
        do
        {
            configuration.Update(now);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        } while (configuration.IsBusy());
    }

    // The order of the fields matters: the folder outlives the settings, the key exists before its
    // public half is taken, and the servers run before their addresses are asked for.
    const TestFolder folder;
    std::optional<UserDeviceSettings> settings;
    const Signing::PrivateKey key = Signing::PrivateKey::Generate();
    const MakersKeys keys{key.GetPublicKey(), {}};
    int64_t now = Timing::GetWallClockSeconds();
    HttpTestServer web;
    DnsTestServer names;
    const ServiceConfiguration::Addresses webOnly{"game.example", {web.GetUrl("/"), ""}, ""};
    const ServiceConfiguration::Addresses namesOnly{"game.example", {"", ""}, names.GetAddress()};
};
}

TEST_F(ServiceConfigurationTest, IsFetchedKeptAndOverridden)
{
    // An override is merged member by member: with {"a": {"c": 7}} on top, "c" changes from 2 to
    // 7, while "b" stays 1.
    web.SetBody("/game.example.json", MakeDocument(R"({"a": {"b": 1, "c": 2}, "update": 3})"));
    {
        ServiceConfiguration configuration(webOnly);
        Fetch(configuration);
        EXPECT_EQ(configuration.Get()["a"]["b"], 1) << logged;
        EXPECT_EQ(configuration.GetUpdate(), 3);

        Json::Value store;
        // Here the signed document is stored as a string; further down the same member holds it as
        // a JSON object, and both forms must work.
        store["configOverride"] = MakeDocument(R"({"a": {"c": 7}, "d": "x"})");
        UserDeviceSettings::GetInstance().SetSection("UserStore", store);
        Fetch(configuration);
        EXPECT_EQ(configuration.Get()["a"]["c"], 7);
        // Somebody edits the file, and doesn't make a text of the document
        Json::Value file;
        ParseJsonText(MakeDocument(R"({"a": {"c": 3}, "d": "x"})"), file["UserStore"]["configOverride"]);
        std::ofstream(folder / "TavrelUserDeviceSettings.json") << file;
        // Changing another section must not bring back the old override from memory: "c" has to be
        // 3 afterwards, not 7.
        settings->SetSection("Volume", 5);
        Fetch(configuration);
        EXPECT_EQ(configuration.Get()["a"]["b"], 1);
        EXPECT_EQ(configuration.Get()["a"]["c"], 3);
        EXPECT_EQ(configuration.Get()["d"], "x");
    }
    while (!FileSystem::GetInstance().Exists("game.example..sig")) // a worker saves what was received
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    web.Set("/game.example.json", {}); // for the next start, which has no network
    ServiceConfiguration configuration(webOnly);
    // No Fetch here: "b" can only come from the saved document, and "c" from the override in the
    // settings.
    configuration.FinishReading();
    EXPECT_EQ(configuration.Get()["a"]["b"], 1);
    EXPECT_EQ(configuration.Get()["a"]["c"], 3);
}

TEST_F(ServiceConfigurationTest, IsAcceptedOnlyWithAValidSignature)
{
    const std::string good = MakeDocument(R"({"a": 1})");
    Json::Value parsed;
    ParseJsonText(good, parsed);
    // Replaces one member of a valid document and leaves the rest, including the signature, as it
    // was.
    const auto change = [&](const char* member, const Json::Value& value)
    {
        Json::Value changed = parsed;
        changed[member] = value;
        return changed.toStyledString();
    };
    const std::string signature = parsed["signature"].asString();
    const Signing::PrivateKey stranger = Signing::PrivateKey::Generate();
    // In turn: a foreign key, altered, empty and non-text data, a signature that is too short or
    // too long, an expiry that isn't a number, signed data that isn't JSON, and answers that are
    // no complete document at all.
    const std::string answers[] = {
        Signing::MakeDocument(stranger, keys.configuration, R"({"a": 1})", 100),
        change("data", "AAAA" + parsed["data"].asString().substr(4)),
        change("data", ""),
        change("data", 7),
        change("signature", signature.substr(4)),
        change("signature", "AAAA" + signature),
        change("expire", "soon"),
        MakeDocument("no JSON"),
        "[]",
        "{",
        "",
        good.substr(0, good.size() / 2),
    };
    for (const std::string& answer : answers)
    {
        web.SetBody("/game.example.json", answer);
        // A new object for each answer, so that no result is carried over from the one before.
        ServiceConfiguration configuration(webOnly);
        Fetch(configuration);
        EXPECT_TRUE(configuration.Get().isNull()) << answer;
    }
    // The log tells the two kinds of failure apart: a document with a wrong signature, and an
    // answer that has no such form.
    EXPECT_THAT(logged, testing::HasSubstr("it isn't signed with the makers' key"));
    EXPECT_THAT(logged, testing::HasSubstr("the server's answer isn't a signed document"));
}

TEST_F(ServiceConfigurationTest, IsReadInPiecesFromANameServer)
{
    // Long enough to be split over more than four records, so that there are pieces to lose.
    std::string text = R"({"a": ")" + std::string(1000, 'x') + R"("})";
    const auto records = Signing::MakeTextRecords(key, keys.configuration, text, "game.example.");
    ASSERT_GT(records.size(), 4u);
    for (const auto& [name, unused] : records)
    {
        auto damaged = records;
        // Leaves out a different record in each round. Whichever is missing, the root or a piece,
        // nothing may be accepted, not even in part.
        damaged.erase(name);
        names.Set(damaged);
        ServiceConfiguration configuration(namesOnly);
        Fetch(configuration);
        EXPECT_TRUE(configuration.Get().isNull()) << name;
    }
    // Root records with fields that are empty, missing or not a number. The third is well formed,
    // but the records it needs aren't there.
    for (const char* root : {"", ";", "key.game.example.;100;x", "key.game.example.;z;x", "key.game.example.;1"})
    {
        names.Set({{"game.example.", root}});
        ServiceConfiguration configuration(namesOnly);
        Fetch(configuration);
        EXPECT_TRUE(configuration.Get().isNull()) << root;
    }
    names.Set(records);
    ServiceConfiguration configuration(namesOnly);
    Fetch(configuration);
    EXPECT_EQ(configuration.Get()["a"].asString().size(), 1000u) << logged;
}

// The first attempt goes to a web server, the next four to the name server, and so on.
TEST_F(ServiceConfigurationTest, TriesItsServersInTurn)
{
    ServiceConfiguration configuration({"game.example", {web.GetUrl("/1/"), web.GetUrl("/2/")}, names.GetAddress()});
    std::string asked;
    for (int attempt = 0; attempt < 6; ++attempt)
    {
        Fetch(configuration);
        // TakeRequests also empties the list, so each digit counts the web requests of one
        // attempt. "100001" means that attempts 1 and 6 went to the web and 2 to 5 did not.
        asked += std::to_string(web.TakeRequests().size());
    }
    EXPECT_EQ(asked, "100001");
}

// A plain TEST, so the fixture's key isn't set and the sample is checked against the program's
// own.
TEST(MakersKeys, VerifyTheMakersSignature)
{
    // Generated once with the makers' key: sign configuration KEY {"hello":"there"}
    SignedConfiguration sample = SignedConfiguration::FromBase64(
        "wHviGBx+Zxa7r85fTo+pJlixADtETDNBzB2aNTvlvic=",
        "ghTxEn0q1xBVge3/ubnJYZ+40LF/jDomJndsCdEHCDL9ak8On5kqRSTEjZIXWtdJtY263o2LCKbOwi+Al6qh1iGa"
        "QOytyva8XWrcaBt7ZTaw2/EtXnAv8Fjzn5OVunO2HOcuJlaDZPG9LjAPwXMCWmBuCnq78qctuDrFRT6m6VA=");
    const SmartPtr<ConfigurationReader> reader = ConfigurationReader::Start(std::move(sample));
    // The reader works in the background; its result may be asked for only after Wait.
    reader->Wait();
    EXPECT_EQ(reader->GetConfiguration()["hello"], "there");
}
