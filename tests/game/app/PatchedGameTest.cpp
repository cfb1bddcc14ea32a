/*
 * Plays whole runs of the game against a local web server and checks which patch it ends up with.
 * A patch reaches the game in one of two ways: Offer puts a signed offer on the server, so that
 * the running game asks the player, while InstallPatch stores an archive in the save folder
 * between runs. The runs of one test share a documents folder, so what one run leaves there
 * decides how the next begins. The tests judge the outcome by the installed patch, the files in
 * the save folder and the menu.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Timing.h"
#include "engine/platform/ios/SignedConfiguration.h"
#include "game/defs/JsonFiles.h"
#include "game/services/InstalledContent.h"
#include "tests/support/Archive.h"
#include "tests/support/MenuScript.h"
#include "tests/support/TestServer.h"
#include "tools/signing/SignedDocuments.h"

#include <zlib.h>

#include <fstream>

using namespace Tavrel;

namespace
{
constexpr const char* PatchGuid = "22222222-2222-2222-2222-222222222222";
constexpr const char* OtherGuid = "33333333-3333-3333-3333-333333333333";

// Makers with a server for patches, and a player who agrees to everything.
class PatchedGameTest : public testing::Test
{
protected:
    // Both the configuration and the patches are fetched from the test server. The key has to be
    // known before the first run, which checks signed documents against it.
    PatchedGameTest()
    {
        MakersKeys::Set(&keys);
        web.SetBody("/game.json", Signing::MakeDocument(key, {}, R"({"ota": {"db": "patches"}})", 1000));
        run.SetDeviceSettings(Format(R"({"Services": {"configuration_name": "game", "configuration_server": "{0}",
                                                      "patch_server": "{0}"}})",
                                     web.GetUrl("/"))
                                  .View());
    }
    // The constructor handed out the address of a member, so it is withdrawn before the members
    // are destroyed.
    ~PatchedGameTest() override { MakersKeys::Set(nullptr); }

    // The content names the bundle that the patch is made for; any other than the installed one
    // announces a new version. The same answer lies under two addresses, so it is found whether a
    // request names only the bundle or the patch as well. Without isOnServer the offer still
    // stands, but the archive can't be fetched.
    void Offer(const std::string& archive, std::string_view content, bool isOnServer = true)
    {
        const std::string bundle = InstalledContent::Get().GetBundle().ToString().CString();
        const Json::Value offer = Signing::OfferPatch(key, std::as_bytes(std::span(archive)), PatchGuid, content);
        const std::string answer = Signing::MakeAnswer(key, {}, offer, bundle, Timing::GetWallClockSeconds());
        web.SetBody("/patches/" + bundle + ".json", answer);
        web.SetBody("/patches/" + bundle + "_" + PatchGuid + ".json", answer);
        if (isOnServer)
            web.SetBody("/Patches/iOS/" + bundle + "_" + PatchGuid + ".patch", archive);
    }

    // Returns how often the game has asked the player.
    int Play(int frames, const std::string& archive, bool isOnServer = true)
    {
        int questions = 0;
        bool wasAsking = false;
        run.Play(frames,
                 [&](int frame)
                 {
                     std::this_thread::sleep_for(std::chrono::milliseconds(2)); // frames run faster than the server
                     // Offer needs the bundle of the running game, so it is called from inside the
                     // run, on its first frame.
                     if (frame == 1)
                         Offer(archive, InstalledContent::Get().GetBundle().ToString().View(), isOnServer);
                     const bool isAsking = Screens().IsOpenOrPending(PopupInfo);
                     // Counts the moments at which the popup appears, not the frames it stays:
                     // open from frame 100 to 159, it adds 1.
                     questions += isAsking && !wasAsking;
                     wasAsking = isAsking;
                     // The button is looked for only every 60 frames, so a popup that opens in
                     // frame 61 isn't answered before frame 120.
                     if (ComponentButton* ok = frame % 60 == 0 ? FindVisibleButton(PopupInfo, "button_1") : nullptr)
                         ok->Click();
                     // The game's screens and content are looked at while it still runs. A run
                     // that ends early leaves the values of the run before.
                     if (frame == frames)
                         LookAtTheEnd();
                 });
        return questions;
    }

    // Searches the main canvas for the first component called "name". If the layout, the component
    // or its property is missing, labelSize becomes 0, which no test takes for a patched size.
    void LookAtTheEnd()
    {
        patch = InstalledContent::Get().GetPatch();
        isOnTrial = std::filesystem::exists(saves / "patch.trial");
        const Component* label = ScreenFlow::GetInstance().GetLayout(CanvasMain);
        while (label && label->GetName().View() != "name")
            label = label->GetNextInTree(nullptr);
        const auto* size = label ? label->FindProperty<float>("fontSize") : nullptr;
        labelSize = size ? size->GetValue() : 0;
    }

    // Stores a patch without server or question, as if it had just been downloaded. The save
    // folder is mounted only for the installation, since no run is there to do it. A failed
    // assertion ends this method, not the test that called it.
    void InstallPatch(const std::string& file, const std::string& contents) const
    {
        const std::string bytes = MakeArchive({{"guid", PatchGuid}, {file, contents}});
        FileSystem& files = FileSystem::GetInstance();
        files.UnmountAll(); // the last run's
        files.Mount(MakeFolderRoot(saves.c_str(), false), "save", 2);
        // Size and checksum are taken from the finished archive, as they have to describe exactly
        // the bytes that are installed.
        const uLong crc = crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), uInt(bytes.size()));
        ASSERT_TRUE(InstalledContent::Install({Guid::FromString(PatchGuid), {}, uint32_t(bytes.size()), uint32_t(crc)},
                                              std::as_bytes(std::span(bytes))));
        files.Unmount("save");
    }

    // Works on its own copy, because ScrambleData changes the bytes in place. The JSON records of
    // a patch are packed in this form; the tests pack layouts, XML and tables as plain text.
    static std::string Scramble(std::string records)
    {
        ScrambleData(std::as_writable_bytes(std::span(records)));
        return records;
    }

    // Members are initialized in the order of their declaration: keys needs key, and saves needs
    // run.
    const Signing::PrivateKey key = Signing::PrivateKey::Generate();
    const MakersKeys keys{key.GetPublicKey(), {}};
    HttpTestServer web;
    GameRun run;
    const std::filesystem::path saves = run.GetDocuments() / "Quillmere";

    // At the end of a run
    Guid patch;
    bool isOnTrial = false;
    float labelSize = 0;
};
}

// The offer names other content than the installed one, so its one-byte archive doesn't matter.
// Once the player agrees, the game has to end by itself, which shows as a last frame below the
// number asked for.
TEST_F(PatchedGameTest, ANewVersionIsToldOfAndLeftFor)
{
    int lastFrame = 0;
    run.Play(FrameOfOpenMenu + 400,
             [&](int frame)
             {
                 lastFrame = frame;
                 std::this_thread::sleep_for(std::chrono::milliseconds(2));
                 if (frame == 1)
                     Offer("x", OtherGuid);
                 if (ComponentButton* ok = FindVisibleButton(PopupInfo, "button_1"))
                     ok->Click();
             });
    EXPECT_LT(lastFrame, FrameOfOpenMenu + 400);
}

TEST_F(PatchedGameTest, AGoodPatchActsAtOnceAndStays)
{
    const std::string archive = MakeArchive(
        {{"guid", PatchGuid},
         {"ui/styles/label.uistyle",
          R"(<component type="ComponentText" style="text"><property name="fontSize" value="20"/></component>)"}});
    // The first run asks once and takes the patch; the second starts with it, and the same offer
    // raises no question. After both the menu has opened, so no trial is left, and the label has
    // the patched size.
    for (const int questions : {1, 0})
    {
        EXPECT_EQ(Play(FrameOfOpenMenu + 800, archive), questions);
        EXPECT_EQ(patch, Guid::FromString(PatchGuid));
        EXPECT_FALSE(isOnTrial);
        EXPECT_EQ(labelSize, 20);
    }

    run.Write("xml/credits.xml", "<credits/>"); // the next version has other content
    run.Play(5, [](int) { EXPECT_FALSE(InstalledContent::Get().GetPatch().IsValid()); });
}

// The player agrees, but the archive isn't on the server. The second run gets the same offer and
// must stay silent, so the failure has to outlast the run.
TEST_F(PatchedGameTest, APatchThatFailsIsOfferedOnlyOnce)
{
    const std::string good = MakeArchive({{"guid", PatchGuid}});
    EXPECT_EQ(Play(1200, good, false), 1);
    EXPECT_EQ(Play(600, good, false), 0);
}

// Here the download succeeds, and the fault lies inside: "nobody" isn't a guid.
TEST_F(PatchedGameTest, AFaultyPatchIsOfferedOnlyOnce)
{
    const std::string faulty = MakeArchive(
        {{"guid", PatchGuid}, {"json/profiles.json", Scramble(R"({"profiles": [{"id": "x", "guid": "nobody"}]})")}});
    EXPECT_EQ(Play(1200, faulty), 1);
    EXPECT_EQ(Play(600, faulty), 0);
    EXPECT_FALSE(patch.IsValid());
}

TEST_F(PatchedGameTest, APatchStaysOnceTheMenuHasOpenedWithIt)
{
    constexpr int Title = 5; // the player ends the program while it starts
    // Installs a patch, starts the game once for each number of frames, and tells whether a patch
    // was active in the last frame played.
    const auto play = [this](std::initializer_list<int> starts)
    {
        InstallPatch("stringtables/nothing.csv", "");
        for (const int frames : starts)
            run.Play(frames, [this](int) { patch = InstalledContent::Get().GetPatch(); });
        return patch.IsValid();
    };
    // The second start reaches the menu, so the three short ones after it no longer count against
    // the patch.
    EXPECT_TRUE(play({Title, FrameOfOpenMenu, Title, Title, Title}));
    run.cutFile = "csv/shop.csv"; // of the installed game, which is then repaired
    // With a damaged table of its own the game mustn't play a single frame. The run after the
    // repair shows that this start wasn't blamed on the patch.
    run.Play(Title, [](int) { ADD_FAILURE(); });
    run.cutFile.clear();
    run.Play(Title, [](int) { EXPECT_TRUE(InstalledContent::Get().GetPatch().IsValid()); });
    EXPECT_TRUE(play({Title, Title, Title})); // with the first patch again, as the new one never led to the menu
    EXPECT_TRUE(std::filesystem::exists(saves / "patch.faulty.zip"));
}

TEST_F(PatchedGameTest, APatchWithoutAMenuToPlayFromIsSetAsideAtOnce)
{
    for (const auto& [file, text] : {std::pair("ui/screens/canvas_main.uiscreen", "damaged"),
                                     {"ui/screens/canvas_main.uiscreen", "<component type=\"ComponentScreen\"/>"},
                                     {"xml/dtm_velloui.xml", "damaged"}})
    {
        InstallPatch(file, text);
        // A patch may still be active early in the run. Twice the usual length leaves time to set
        // it aside and open the installed menu, so only the last frame is checked.
        run.Play(2 * FrameOfOpenMenu,
                 [](int frame)
                 {
                     if (frame < 2 * FrameOfOpenMenu)
                         return;
                     EXPECT_FALSE(InstalledContent::Get().GetPatch().IsValid());
                     EXPECT_TRUE(FindVisibleButton(CanvasMain, "button_play"));
                 });
        EXPECT_GT(std::filesystem::file_size(saves / "patch.faulty.zip"), 0u);
        // Otherwise the next case could pass with the file of this one.
        std::filesystem::remove(saves / "patch.faulty.zip");
    }
}

// The counterpart of the test above: no button is called button_play, but one sends play_pressed,
// and that makes the menu playable.
TEST_F(PatchedGameTest, APatchMayNameTheButtonsOfItsMenuAsItLikes)
{
    InstallPatch("ui/screens/canvas_main.uiscreen",
                 R"(<component type="ComponentScreen"><component type="ComponentButton" Id="fly">
                    <component type="ComponentTrigger"><property name="triggerOut" value="play_pressed"/></component>
                    </component></component>)");
    run.Play(2 * FrameOfOpenMenu, [](int) { EXPECT_TRUE(InstalledContent::Get().GetPatch().IsValid()); });
    EXPECT_FALSE(std::filesystem::exists(saves / "patch.faulty.zip"));
}

// A record that can't be referred to makes a patch useless; a single wrong value doesn't.
TEST_F(PatchedGameTest, AFaultyPatchNeverKeepsTheGameFromStarting)
{
    // The control scheme has a guid that can be read, so the patch is played despite an unknown
    // key; the profile's guid can't be read, so the patch is dropped.
    for (auto [file, records, isPlayed] :
         {std::tuple{"json/control_schemes.json",
                     R"({"control_schemes": [{"id": "a", "guid": "44444444444444444444444444444444",
                                              "control_type": "tilt", "no_key": {}}]})",
                     true},
          {"json/profiles.json", R"({"profiles": [{"id": "new_player", "guid": "nobody"}]})", false}})
    {
        InstallPatch(file, Scramble(records));

        run.Play(FrameOfOpenMenu,
                 [isPlayed = isPlayed](int) { EXPECT_EQ(InstalledContent::Get().GetPatch().IsValid(), isPlayed); });
        EXPECT_EQ(std::filesystem::exists(saves / "patch.faulty.zip"), !isPlayed);
        // The result of remove is a check too: a played patch still lies in patch.zip, a rejected
        // one no longer does.
        EXPECT_EQ(std::filesystem::remove(saves / "patch.zip"), isPlayed); // the next one begins without a patch
    }
}
