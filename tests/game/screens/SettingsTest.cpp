/*
 * Drives the settings popup and the screens around it through a running game, then checks what the
 * profile, the sound manager, the data sources and the files hold. A test sets up a GameRun, gives
 * it a timetable of steps counted in frames from the open menu, and the steps send events, touches
 * or pad input. The effect of one step is looked at in a later one, so the gaps between frame
 * numbers are waiting time for popups and fades. Values needed by several steps live in locals of
 * the test that the lambdas capture by reference. Some tests go on after the play has ended, to
 * read a saved file or to play the same run again.
 */
#include "engine/audio/SoundBank.h"
#include "engine/entity/DataSource.h"
#include "engine/platform/ios/AppEventHub.h"
#include "engine/ui/components/ComponentSwipie.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/Handles.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/defs/DefCollection.h"
#include "game/defs/DefJetpack.h"
#include "game/defs/DefSprite.h"
#include "game/gameplay/skeleton/ComponentSpine.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/SaveSlots.h"
#include "game/profile/parts/JetpackProgress.h"
#include "tests/support/MenuScript.h"

#include <gmock/gmock.h>
#include <json/reader.h>

#include <fstream>
#include <thread>

using namespace Tavrel;

namespace
{
constexpr int FramesForStep = 20;

struct MinimisedWindow
{
    // Called by the hub when the game enters the background. It sleeps twice on the calling
    // thread, 600 ms in all: the first sleep lets the sound run out, the second is the span in
    // which the position must stand still.
    void Listen()
    {
        const auto wait = [] { std::this_thread::sleep_for(std::chrono::milliseconds(300)); };
        wasHeard = true;
        // The music still counts as playing here, so a frozen position can't be explained by music
        // that was never started.
        EXPECT_TRUE(SoundBank::GetInstance().IsMusicPlaying());
        wait(); // covers the fade, and what was mixed in advance
        const float position = SoundBank::GetInstance().GetMusicPosition();
        wait();
        // The comparison is exact on purpose: 300 ms of playing on would show even as a small
        // difference.
        EXPECT_EQ(SoundBank::GetInstance().GetMusicPosition(), position);
    }

    // The expectations in Listen say nothing if it is never called, so the test checks this flag
    // at the end.
    bool wasHeard = false;
};
}

TEST(Settings, ShowHowToFlyAndComeBackAfterwards)
{
    GameRun().Play(FrameOfOpenMenu + 8 * FramesForStep,
                   [](int frame)
                   {
                       GameScreenManager& screens = GameScreenManager::GetInstance();
                       // Most frames match no case and simply pass; the steps are 20 frames apart
                       // so that a popup has time to come or go.
                       switch (frame - FrameOfOpenMenu)
                       {
                       case 0: screens.Open(PopupSettings); break;
                       // This is frame 15, five frames before the controls are asked for, so two
                       // buttons of the same popup are pressed close together. The last step
                       // expects the settings to be there in spite of it.
                       case FramesForStep - 5:
                           SendEvent(PopupSettings, "credits_pressed");
                           break; // with another finger
                       case FramesForStep: SendEvent(PopupSettings, "controls_pressed"); break;
                       case 2 * FramesForStep: SendEvent(PopupInfoTutorial, "skip_pressed"); break;
                       // The tutorial takes the same event on each page: the one at frame 40 turns
                       // to the second page, this one at frame 60 leaves it.
                       case 3 * FramesForStep:
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupInfoTutorial)) << "there is a second page";
                           SendEvent(PopupInfoTutorial, "skip_pressed");
                           break;
                       // Frame 160 leaves five steps, 100 frames, for the way back to the main
                       // canvas with the settings on top of it.
                       case 8 * FramesForStep:
                           EXPECT_TRUE(screens.IsOpenOrPending(CanvasMain));
                           EXPECT_TRUE(screens.IsOpenOrPending(PopupSettings));
                           break;
                       }
                   });
}

TEST(Settings, KeepVolumesFollowTheStickAndAreSilentInAMinimisedWindow)
{
    // An empty rectangle stands for "nothing has the focus", so the callers needn't test for null.
    const auto getFocus = []
    {
        const ComponentVisual* focused = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
        return focused ? focused->GetScreenRect() : Rectangle();
    };
    const auto expectVolumes = [](float music, float effects)
    {
        EXPECT_NEAR(GameSoundManager::GetInstance()->GetMusicVolume(), music, 0.05f);
        EXPECT_NEAR(GameSoundManager::GetInstance()->GetEffectsVolume(), effects, 0.05f);
    };
    GameRun run;
    // The two volumes differ, so a mix-up of music and effects would show in the first check.
    run.SetDeviceSettings(R"({"Sound": {"music": 0.5, "effects": 0.25}})");
    // The stick is pushed down for two frames only, 71 and 72, between the reading of the focus at
    // 70 and the comparison at 80. Minimising at 90 comes after the listener is added at 80.
    run.input =
        Format("{0} pad lefty 0\n{1} pad lefty 1\n{2} pad lefty 0\n{3} minimise\n{4} restore\n", FrameOfOpenMenu + 60,
               FrameOfOpenMenu + 71, FrameOfOpenMenu + 73, FrameOfOpenMenu + 90, FrameOfOpenMenu + 91)
            .CString();

    MinimisedWindow window;
    Rectangle former;
    // Keys count from the open menu, so 1 - FrameOfOpenMenu is frame 1 of the run: the music is in
    // its folder well before the menu opens.
    Play({{1 - FrameOfOpenMenu,
           [music = run.GetDocuments().parent_path() / "bundle/music"]
           {
               using std::filesystem::copy_options;
               // Without overwrite_existing the copy would fail on a file that is already there,
               // and without recursive it would leave out the subfolders.
               copy(std::filesystem::path(PROJECT_FOLDER "/content/music"), music,
                    copy_options::recursive | copy_options::overwrite_existing);
           }},
          {0,
           [&]
           {
               expectVolumes(0.5f, 0.25f);
               Tap(BarMain, "settings");
           }},
          {30, [] { Touch(App::TouchPhase::Began, PopupSettings, "slider_music"); }},
          {32, [] { Touch(App::TouchPhase::Moved, PopupSettings, "slider_music", 1000); }},
          {34, [] { Touch(App::TouchPhase::Ended, PopupSettings, "slider_music"); }},
          {60, [&] { expectVolumes(1, 0.25f); }},
          {70, [&] { former = getFocus(); }},
          {80,
           [&]
           {
               // Screen coordinates grow downwards, so a greater top means that the focus has
               // moved to something lower.
               EXPECT_GT(getFocus().top, former.top) << "down is down";
               GetAppEventHub().enteredBackground.Add({&window, &MinimisedWindow::Listen});
           }},
          {100, [] {}}},
         std::move(run));
    // The hub is given a pointer to a local object, so the same pair of object and method has to
    // be taken out before the window goes out of scope.
    GetAppEventHub().enteredBackground.Remove({&window, &MinimisedWindow::Listen});
    EXPECT_TRUE(window.wasHeard);
    // The file is read, not the sound manager, to show that the dragged volume was kept. Both
    // numbers can be held exactly in a float, so no tolerance is needed.
    Json::Value kept;
    std::ifstream(run.GetDocuments() / "TavrelUserDeviceSettings.json") >> kept;
    EXPECT_EQ(kept["Sound"]["music"].asFloat(), 1);
    EXPECT_EQ(kept["Sound"]["effects"].asFloat(), 0.25f);
}

TEST(Settings, MoveOneVolumeAndSwitchOnWhatIsRaised)
{
    // Posts the slider's event straight to the popup's layout, which gives an exact value where a
    // dragged finger gives only an approximate one.
    const auto slide = [](const char* slider, float value)
    {
        ScreenFlow& flow = ScreenFlow::GetInstance();
        flow.PostEvent({.kind = ScreenEvent::Kind::SliderMoved,
                        .layout = flow.GetLayout(PopupSettings),
                        .name = slider,
                        .value = value});
    };
    // The switch is held twice, in the profile and in the sound manager, and both must be off for
    // the later checks to mean anything.
    const auto switchMusicOff = []
    {
        GetProfile()->isMusicOn = false;
        GameSoundManager::GetInstance()->SetMusicOn(false);
    };
    GameRun run;
    run.SetDeviceSettings(R"({"Sound": {"music": 0.5}})");
    Play({{0,
           [&]
           {
               switchMusicOff();
               Screens().Open(PopupSettings);
           }},
          {40, [&] { slide("slider_sound", 0.25f); }},
          {70,
           [&]
           {
               // The effects slider moved at frame 40 must not wake the music. Switching it on by
               // hand then shows that its volume of 0.5 was kept behind the 0; after that it is
               // switched off again for the music slider.
               EXPECT_EQ(GameSoundManager::GetInstance()->GetMusicVolume(), 0);
               GameSoundManager::GetInstance()->SetMusicOn(true);
               EXPECT_EQ(GameSoundManager::GetInstance()->GetMusicVolume(), 0.5f);
               switchMusicOff();
               slide("slider_music", 0.75f);
           }},
          {73, // at once
           []
           {
               // Raising the music slider to 0.75 is enough to switch the music on, in the profile
               // as well as in the sound manager, within three frames.
               EXPECT_TRUE(GetProfile()->isMusicOn);
               EXPECT_EQ(GameSoundManager::GetInstance()->GetMusicVolume(), 0.75f);
           }}},
         std::move(run));
}

TEST(Settings, NameWhoHasMadeTheGame)
{
    GameRun run;
    // The sample has a line with attributes, a line without, an element of another name and an
    // empty block, one for each rule checked below.
    run.Write("xml/credits.xml", R"(<credits>
        <block><credit colour="1,2,3,255" localise="false">CREDITS</credit><credit>Ada</credit><other/></block>
        <block/></credits>)");
    run.Play(FrameOfOpenMenu + FramesForStep,
             [](int frame)
             {
                 if (frame == FrameOfOpenMenu)
                     GameScreenManager::GetInstance().Open(PopupCredits);
                 if (frame != FrameOfOpenMenu + FramesForStep)
                     return;
                 const Json::Value& rows = VelloUI::DataSource::GetOrCreate("zv2_credits")->GetRoot()["allRows"];
                 // That makes 20 rows: the two credits, a gap for each of the two blocks even
                 // though one is empty, and 16 at the end. The other element adds none. ASSERT
                 // leaves the lambda on a wrong count, before rows are read by index.
                 ASSERT_EQ(rows.size(), 2u + 2 + 16) << "lines, a gap after each block, gaps at the end";
                 EXPECT_EQ(rows[0]["colour"].asString(), "1,2,3,255");
                 // This line has the localise attribute with the value false and is still expected
                 // to be localised; the line without the attribute isn't.
                 EXPECT_TRUE(rows[0]["localiseText"].asBool());
                 EXPECT_EQ(rows[1]["name"].asString(), "Ada");
                 // A credit without a colour is shown in opaque white.
                 EXPECT_EQ(rows[1]["colour"].asString(), "255,255,255,255");
                 EXPECT_FALSE(rows[1]["localiseText"].asBool());
             });
}

TEST(Settings, ClaimNoSaveThatFailed)
{
    GameRun run;
    // A folder takes the place of the save file, and it has a folder inside, so it can't be
    // replaced by writing or renaming a file over it.
    std::filesystem::create_directories(run.GetDocuments() / "Quillmere/user_profile_slot_0.json/in the way");
    const auto getMessage = []
    {
        const Component* message = ScreenFlow::GetInstance().FindElement(PopupInfo, "popup_message");
        return std::string(static_cast<const ComponentText*>(message)->text->View());
    };
    Play({{0, [&] { EXPECT_THAT(getMessage(), testing::HasSubstr("be written")); }},
          {1, [] { Screens().Close(PopupInfo); }},
          {40, [] { Screens().Open(PopupSettings); }},
          {80,
           []
           {
               // Slot 1 gets a minimal profile, and its saving succeeds just before the player
               // quits. That success must not hide the failure of the current profile, so the
               // message is expected once more at frame 120.
               SaveJson(GetProfileFileName(1), ParseJson(R"({"user_profile": {}})", "").get());
               PlayerProfile other;
               other.Load(1, false);
               other.FinishSaving(); // its backup can be written
               SendEvent(PopupSettings, "quit_pressed");
           }},
          {120, [&] { EXPECT_THAT(getMessage(), testing::HasSubstr("be written")); }}},
         std::move(run));
}

TEST(Settings, ApplyTheLanguageAtOnceAndKeepTheView)
{
    const auto getCrowns = []
    {
        const Component* value =
            ScreenFlow::GetInstance().FindElement(BarMain, "user_currency_kudos.user_currency_value");
        return *static_cast<const ComponentText*>(value)->text;
    };
    GameRun run;
    Play({{0,
           []
           {
               // 1600 is chosen because its short form has a decimal separator, 1.6K in English
               // and 1,6K in German, so the bar shows whether numbers follow the language too.
               GetProfile()->jetpacks.RaiseKudos(1600);
               Screens().Open(PopupSettings);
           }},
          {30,
           [&]
           {
               EXPECT_EQ(getCrowns(), "1.6K");
               Press(PopupSettings, "view_3d");
           }},
          {31, [] { Screens().Open(PopupSettingsLanguage); }},
          {90, [] { Press(PopupSettingsLanguage, "button_de"); }},
          {95,
           [&]
           {
               // Only five frames after the button, with the menu still running: both the
               // looked-up text and the number already drawn in the bar have changed.
               EXPECT_EQ(GetGameText("SCREEN_TITLE_MISSIONS"), "Aufträge");
               EXPECT_EQ(getCrowns(), "1,6K");
           }}},
         std::move(run));
    // Playing the same run again starts from what the first play left in its documents, so this
    // checks that the choice of view made at frame 30 was saved.
    run.Play(FrameOfOpenMenu,
             [](int frame)
             {
                 if (frame == FrameOfOpenMenu - 1)
                     EXPECT_FALSE(GetProfile()->has3DLayers);
             });
}

TEST(SaveSlots, ShowTheOtherGameAsThePlayerLeftIt)
{
    const auto getJetpack = [] { return GetDefs<DefJetpack>().FindById("jetpack_2"); };
    double played = 0;
    Play({{0,
           [&]
           {
               // The choice is made in slot 0 before the switch, since the card of that slot has
               // to show it once another game is being played.
               GetProfile()->jetpacks.Select(getJetpack());
               Screens().Open(PopupSaveSlots);
           }},
          {120, [] { SendEvent(PopupSaveSlots, "slot_pressed", "1"); }},
          {150,
           [&]
           {
               // Noted just before the switch is confirmed. Time may still pass until the save, so
               // the stored value is only required not to be smaller.
               played = GetProfile()->GetTotalTimePlayed();
               Press(PopupInfo, "button_2");
           }},
          {500, [] { Screens().Open(PopupSaveSlots); }},
          {620, [&]
           {
               EXPECT_EQ(GetProfile()->GetSlot(), 1);
               auto& list = static_cast<ComponentSwipie&>(
                   *ScreenFlow::GetInstance().FindElement(PopupSaveSlots, "swipie_slots"));
               const auto* hero = GameCore::Cast<ComponentSpine>(FindByHandles(*list.GetPage(0), "spine_telmo"));
               // The cast gives null if the handle belongs to another kind of component, so the
               // test stops here before the skin is read.
               ASSERT_TRUE(hero);
               EXPECT_THAT(std::string(hero->spineSkin->View()),
                           testing::EndsWith(getJetpack()->coreSprite->skin.CString()));
               // Slot 0 is loaded into a separate profile, which leaves the running one in slot 1.
               PlayerProfile other;
               other.Load(0, false);
               EXPECT_GE(other.GetTotalTimePlayed(), played);
           }}});
}
