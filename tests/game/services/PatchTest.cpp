/*
 * Takes a content patch through its whole life against a local web server: the question whether
 * there is one, the download, the installation and the next start. Ask() publishes a signed answer
 * and waits for PatchQuery, Fetch() publishes the archive and waits for PatchDownload, and
 * ReadText() mounts the content again and shows which version is in use. Fetch() takes its patch
 * from the query, so an Ask() that ends in PatchReady has to come first. The answers carry
 * signatures made with the fixture's own key, which MakersKeys is told to accept.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/ServiceRegistry.h"
#include "engine/platform/ios/ServiceSettings.h"
#include "game/services/PatchDownload.h"
#include "tests/support/Archive.h"
#include "tests/support/TestDevice.h"
#include "tests/support/TestFolder.h"
#include "tests/support/TestServer.h"
#include "tools/signing/SignedDocuments.h"

#include <gtest/gtest.h>
#include <json/writer.h>
#include <zlib.h>

#include <fstream>

using namespace Tavrel;
using Answer = PatchQuery::Answer;
using State = PatchDownload::State;

namespace
{
// The content in the bundle has the first GUID, and the patch that is normally offered the second.
// The third stands for whatever doesn't belong to them: another patch, another content or an
// updated program.
constexpr const char* BundleGuid = "11111111-1111-1111-1111-111111111111";
constexpr const char* PatchGuid = "22222222-2222-2222-2222-222222222222";
constexpr const char* OtherGuid = "33333333-3333-3333-3333-333333333333";

// A device with some content, and makers who offer a patch for it.
class PatchTest : public testing::Test
{
protected:
    PatchTest()
    {
        std::filesystem::create_directory(folder / "bundle");
        Write("bundle/guid", BundleGuid);
        Write("bundle/text", "old");
        FileSystem& files = FileSystem::GetInstance();
        files.UnmountAll();
        files.Mount(MakeFolderRoot((folder / "bundle").c_str(), true), "base", 1);
        files.Mount(MakeFolderRoot((folder / "save").c_str(), false), "save", 2);
        // The keys must be set before Configure(), whose document is signed with them. Only a
        // pointer is passed, so the destructor has to take it back before keys is destroyed.
        MakersKeys::Set(&keys);
        installed.Mount();

        Json::Value settings(Json::objectValue);
        settings["patch_server"] = web.GetUrl("/");
        device.settings.SetSection("Services", settings);
        Configure(R"({"ota": {"db": "patches"}})");
    }
    ~PatchTest() override
    {
        FileSystem::GetInstance().UnmountAll();
        MakersKeys::Set(nullptr);
    }

    void Write(const char* file, std::string_view text) const { std::ofstream(folder / file) << text; }

    // Replaces the registry and waits until the configuration has come from the server, for 2000
    // rounds of a millisecond or more. An empty object ends the wait too, as it isn't null.
    void Configure(const char* configuration)
    {
        registry.reset();
        registry.emplace();
        const std::string name = "game" + std::to_string(++configurationCount); // none is kept from before
        web.SetBody("/" + name + ".json", Signing::MakeDocument(key, keys.configuration, configuration, 100));
        registry->InstallConfiguration({name, {web.GetUrl("/"), ""}, ""});
        const ServiceConfiguration* current = registry->GetConfiguration();
        for (int i = 0; i < 2000 && current->Get().isNull(); ++i)
        {
            registry->Update(0, Timing::GetWallClockSeconds());
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // The result is signed twice: OfferPatch() signs the offer of this one archive, and Sign() the
    // answer around it. With "none" as the patch, the answer says that there is none.
    std::string MakeAnswer(std::string_view archive, const char* patch = PatchGuid, const char* bundle = BundleGuid)
    {
        return Sign(Signing::OfferPatch(key, std::as_bytes(std::span(archive)), patch, bundle));
    }

    // The content is the one that the answer is meant for. The date is read at the time of the
    // call, so a test can make an answer, raise date, and have an old answer at hand.
    std::string Sign(const Json::Value& answer, const char* content = BundleGuid)
    {
        return Signing::MakeAnswer(key, {}, answer, content, date);
    }

    Answer Ask(const std::string& answer)
    {
        // The query asks for a file named after the bundle, followed by "_" and the patch if one
        // is in use. The answer must be put under the same name, in the folder that the
        // configuration gives as db.
        std::string name = std::string("/patches/") + installed.GetBundle().ToString().CString();
        if (installed.GetPatch().IsValid())
            name += std::string("_") + installed.GetPatch().ToString().CString();
        web.SetBody(name + ".json", answer);
        query.Restart();
        for (int i = 0; i < 7000 && query.GetAnswer() == Answer::None; ++i)
        {
            query.Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // If nothing has come after 7000 rounds, this is still None, which no test expects.
        return query.GetAnswer();
    }

    State Fetch(const std::string& archive)
    {
        // The name is the same for every archive, including those whose content has another GUID.
        // Whether they fit the offer is thus left to the download to find out.
        web.SetBody(std::string("/Patches/iOS/") + BundleGuid + "_" + PatchGuid + ".patch", archive);
        download.Start(query.GetPatch());
        for (int i = 0; i < 5000 && download.GetState() == State::Running; ++i)
        {
            download.Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return download.TakeOutcome();
    }

    std::string ReadText()
    {
        // Mounting is what the game does when it starts. An installed patch comes into use here,
        // or is passed over if it doesn't fit.
        installed.Mount();
        return std::string(AsText(*FileSystem::GetInstance().Load("text")));
    }

    const TestFolder folder;
    TestDevice device;
    InstalledContent installed;
    std::optional<ServiceRegistry> registry;
    PatchQuery query;
    PatchDownload download;
    const Signing::PrivateKey key = Signing::PrivateKey::Generate();
    // This needs key, so it must stay declared after it.
    const MakersKeys keys{key.GetPublicKey(), {}};
    HttpTestServer web;
    int64_t date = 1000;
    int configurationCount = 0;
};
}

TEST_F(PatchTest, ComesStaysAndGoes)
{
    const std::string archive = MakeArchive({{"guid", PatchGuid}, {"text", "new"}});
    EXPECT_EQ(Ask(MakeAnswer(archive)), Answer::PatchReady);
    EXPECT_EQ(Fetch(archive), State::Finished);
    EXPECT_EQ(ReadText(), "new");
    // The same offer is no news any more, since this patch is in use.
    EXPECT_EQ(Ask(MakeAnswer(archive)), Answer::UpToDate);

    installed.TrustPatch();
    // The answer "none" withdraws a patch that is in use. Without one, as in the last line of this
    // test, it only means that nothing is new.
    EXPECT_EQ(Ask(MakeAnswer("x", "none")), Answer::PatchWithdrawn);
    installed.DeletePatch();
    EXPECT_EQ(ReadText(), "old");
    EXPECT_EQ(Ask(MakeAnswer("x", "none")), Answer::UpToDate);
}

// Saved games lose what isn't in the content, so there must be no start without a patch.
TEST_F(PatchTest, IsReplacedWithoutAGap)
{
    // Installs without a server. The size and the checksum are computed from the archive itself,
    // so they fit.
    const auto install = [](const char* patch, const char* text)
    {
        const std::string archive = MakeArchive({{"guid", patch}, {"text", text}});
        const uLong crc = crc32(0, reinterpret_cast<const Bytef*>(archive.data()), uInt(archive.size()));
        return InstalledContent::Install({Guid::FromString(patch), {}, uint32_t(archive.size()), uint32_t(crc)},
                                         std::as_bytes(std::span(archive)));
    };
    const std::filesystem::path saves = folder / "save";
    ASSERT_TRUE(install(PatchGuid, "first"));
    EXPECT_EQ(ReadText(), "first");
    installed.TrustPatch();

    ASSERT_TRUE(install(OtherGuid, "second"));
    // Of the second patch only the archive is there now, and that isn't enough to replace the
    // first. It isn't deleted either, as it comes into use when the other file returns.
    std::filesystem::rename(saves / "patchcrc.new.bin", saves / "later"); // a crash before this file is written
    EXPECT_EQ(ReadText(), "first");
    std::filesystem::rename(saves / "later", saves / "patchcrc.new.bin");
    EXPECT_EQ(ReadText(), "second");
    EXPECT_TRUE(installed.SetPatchAside());
    // This reads without mounting again, so SetPatchAside() itself must have brought the first
    // patch back. The next line checks that a new start agrees.
    EXPECT_EQ(AsText(*FileSystem::GetInstance().Load("text")), "first");
    EXPECT_EQ(ReadText(), "first");

    ASSERT_TRUE(install(OtherGuid, "second"));
    // The archive has its final name already, but its checksum file still has the new one. The
    // first reading must recognise this state, and the second shows that it left the files in
    // order.
    std::filesystem::rename(saves / "patch.new.zip", saves / "patch.zip"); // a crash while it becomes the trusted one
    EXPECT_EQ(ReadText(), "second");
    EXPECT_EQ(ReadText(), "second");
}

TEST_F(PatchTest, ChangesNothingUnlessItIsWhole)
{
    const std::string archive = MakeArchive({{"guid", PatchGuid}, {"text", "new"}});
    std::string damaged = archive;
    damaged[archive.size() / 2] ^= 1;
    ASSERT_EQ(Ask(MakeAnswer(archive)), Answer::PatchReady);
    // One flipped bit keeps the size and changes the checksum; the others are a byte short, a byte
    // too long and empty. None of them may leave anything that a later start would use.
    for (const std::string& received : {damaged, archive.substr(1), archive + "x", std::string()})
    {
        EXPECT_EQ(Fetch(received), State::Failed);
        EXPECT_EQ(ReadText(), "old");
    }

    // The data in the database's answer must match, too.
    const Signing::PrivateKey stranger = Signing::PrivateKey::Generate();
    const std::string other = MakeArchive({{"guid", OtherGuid}, {"text", "new"}});
    // Ask() accepts these offers, and only the download refuses them. The first is signed with a
    // stranger's key inside a properly signed answer, the second leads to an archive with another
    // GUID than the offer's, and the third fits in size and checksum but is no archive.
    const std::pair<std::string, std::string> answers[] = {
        {Sign(Signing::OfferPatch(stranger, std::as_bytes(std::span(archive)), PatchGuid, BundleGuid)), archive},
        {MakeAnswer(other), other},
        {MakeAnswer("no archive"), "no archive"},
    };
    for (const auto& [answer, received] : answers)
    {
        device.settings.SetSection("Patches", {}); // otherwise it isn't offered again
        EXPECT_EQ(Ask(answer), Answer::PatchReady);
        EXPECT_EQ(Fetch(received), State::Failed);
        EXPECT_EQ(ReadText(), "old");
    }

    device.settings.SetSection("Patches", {});
    ASSERT_EQ(Ask(MakeAnswer(archive)), Answer::PatchReady);
    ASSERT_EQ(Fetch(archive), State::Finished);
    // The patch was made for the former GUID of the bundle, so it must not be laid over the new
    // content.
    Write("bundle/guid", OtherGuid); // the program has been updated
    EXPECT_EQ(ReadText(), "old");
}

// Somebody who controls the server has old answers and those for other players.
TEST_F(PatchTest, OnlyTheMakersDecideWhatIsOffered)
{
    const std::string archive = MakeArchive({{"guid", PatchGuid}});
    // Made while date is 1000. Once an answer of 2000 has been accepted, this one is too old,
    // though its signature is right.
    const std::string old = MakeAnswer(archive);
    date = 2000;
    EXPECT_EQ(Ask(MakeAnswer("x", "none")), Answer::UpToDate);

    const Signing::PrivateKey stranger = Signing::PrivateKey::Generate();
    // An offer for another content than the installed one is the kind that leads to NewVersion, so
    // nobody else may be able to send it.
    const Json::Value lockout = Signing::OfferPatch(stranger, {}, PatchGuid, OtherGuid);
    const std::pair<std::string, int> answers[] = {
        {old, 8023},
        {Sign(lockout, OtherGuid), 8022},
        {Signing::MakeAnswer(stranger, {}, lockout, BundleGuid, date), 8021},
        {Json::writeString(Json::StreamWriterBuilder(), lockout), 8021},
    };
    for (const auto& [answer, error] : answers)
    {
        EXPECT_EQ(Ask(answer), Answer::Failed) << error;
        EXPECT_EQ(query.GetError(), error);
    }
}

TEST_F(PatchTest, TellsWhatIsWrongWithTheAnswer)
{
    const char* const Good = R"("app": "none", "patch": "22222222222222222222222222222222", "size": 1, "crc": 1)";
    const auto group = [](const std::string& members) { return R"({"groups": {"_default_": {)" + members + "}}}"; };
    // The answers are signed properly below, so the errors come from what is in them. From row to
    // row more of the members are right: the groups, the default group, app, patch, size and crc.
    // A size of 4294967295, the largest number in 32 bits, is refused like a missing one.
    const std::pair<std::string, int> answers[] = {
        {"{}", 8013},
        {R"({"groups": {"other": {}}})", 8020},
        {group(""), 8014},
        {group(R"("app": "x")"), 8015},
        {group(R"("app": "none", "patch": "x", "size": 1, "crc": 1)"), 8016},
        {group(R"("app": "none", "patch": "22222222222222222222222222222222")"), 8017},
        {group(R"("app": "none", "patch": "22222222222222222222222222222222", "size": 4294967295)"), 8017},
        {group(R"("app": "none", "patch": "22222222222222222222222222222222", "size": 1)"), 8018},
        {group(Good), 8021},
    };
    for (const auto& [answer, error] : answers)
    {
        Json::Value parsed;
        ASSERT_TRUE(ParseJsonText(answer, parsed)) << answer;
        EXPECT_EQ(Ask(Sign(parsed)), Answer::Failed) << answer;
        EXPECT_EQ(query.GetError(), error) << answer;
    }
    EXPECT_EQ(Ask(""), Answer::Failed);
    EXPECT_EQ(query.GetError(), 8012);
    EXPECT_EQ(Ask(MakeAnswer("x", PatchGuid, OtherGuid)), Answer::NewVersion);

    // Here the configuration is at fault, before any answer counts: without ota, with a text in
    // its place that is no object, and without the name of the database.
    for (const auto& [configuration, error] :
         {std::pair(R"({})", 8011), {R"({"ota": "{"})", 8008}, {R"({"ota": {}})", 8009}})
    {
        Configure(configuration);
        EXPECT_EQ(Ask(""), Answer::Failed) << configuration;
        EXPECT_EQ(query.GetError(), error) << configuration;
    }
    device.settings.SetSection("Services", Json::Value());
    EXPECT_EQ(Ask(""), Answer::UpToDate); // there is no server to ask
}
