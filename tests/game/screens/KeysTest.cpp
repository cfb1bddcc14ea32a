/*
 * Proves that the game can be played without a pointer, first by keyboard and then by controller.
 * KeyPlayer gets a Device and a list of goals; on each frame it releases a held key, follows the
 * first flight's story or moves the focus one press closer to the next goal and selects it.
 * PlayAllWith runs the same long session with either device, from a new player to the deleted
 * game, and differs only in how the name is written. The last test uses the keyboard with a fixed
 * script to claim an event's missions and rewards.
 */
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/profile/parts/Seasons.h"
#include "platform/app/InputScript.h"
#include "tests/support/CompiledRecords.h"
#include "tests/support/MenuScript.h"
#include "tests/support/PlayerProgress.h"

#include <fstream>
#include <optional>
#include <set>

using namespace Tavrel;

namespace
{
struct Goal
{
    ScreenId screen;
    std::string_view element;
    const char* text = nullptr; // text to type into a field that has the focus
    // Tells elements with the same name apart, such as the letters of the name popup. Empty
    // accepts the first one that is shown.
    std::string_view userData{};
};

// What the player presses: arrow keys and return, or the same on a controller
class Device
{
public:
    enum Button
    {
        // The order is used as an index into Keys and Names below, so a change here must be made
        // in both arrays too.
        Up,
        Down,
        Left,
        Right,
        Select,
        Back
    };

    virtual ~Device() = default;
    virtual void Change(Button button, bool isDown) = 0;
};

class Keyboard final : public Device
{
public:
    void Change(Button button, bool isDown) override
    {
        constexpr App::Key Keys[] = {App::Key::Up,    App::Key::Down,   App::Key::Left,
                                     App::Key::Right, App::Key::Return, App::Key::Escape};
        TavrelAppDelegate::sharedInstance()->KeyChanged(Keys[button], isDown, false);
    }
};

class Controller final : public Device
{
public:
    void Change(Button button, bool isDown) override
    {
        constexpr const char* Names[] = {"dpup", "dpdown", "dpleft", "dpright", "a", "b"};
        // Writes a script of one line, for example "1 pad a down", and plays its frame 1 at once.
        // The temporary stream closes the file at the end of this statement, before it is loaded.
        std::ofstream(folder / "press") << "1 pad " << Names[button] << (isDown ? " down" : " up");
        std::string problem;
        auto script = App::InputScript::Load(folder / "press", problem);
        ASSERT_TRUE(script) << problem;
        script->Play(1, TavrelAppDelegate::sharedInstance()->application().GetWindow());
    }

private:
    const TestFolder folder;
};

// A player without a pointer, who moves the focus and presses what has it.
class KeyPlayer
{
public:
    KeyPlayer(Device& device, std::vector<Goal> goals) : device(device), goals(std::move(goals)) {}

    // The result is used as a C string, so the elements must be views of whole literals.
    const char* GetNextGoal() const { return next < goals.size() ? goals[next].element.data() : "none"; }
    // Called on every frame. A press at frame 100 is released at 101, and the next one comes at
    // 104 at the earliest, or at 160 after a goal was selected.
    void Play(int frame)
    {
        constexpr int FramesForKey = 4;
        constexpr int FramesForScreen = 60;
        // The key is forgotten before its release, so Change isn't called for it again on the next
        // frame.
        if (held)
            return Change(*std::exchange(held, {}), false);
        if (frame < nextFrame || next == goals.size())
            return;
        if (!isShownAround)
            return FollowStory(frame);
        nextFrame = frame + FramesForKey;
        const Goal& goal = goals[next];
        const ComponentVisual* wanted = Find(goal);
        const ComponentVisual* focused = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
        if (!wanted)
            return; // the screen isn't open yet
        if (!focused)
            return Change(Device::Left, true); // shows where the focus is
        // One press per call: where the focus went is seen on a later frame, and the way is chosen
        // anew from there.
        if (focused != wanted)
            return Change(ChooseDirection(*focused, *wanted), true);
        // The text needs the focus, which the field has by now; the selection after it finishes
        // the input.
        if (goal.text)
            TavrelAppDelegate::sharedInstance()->TextEntered(goal.text);
        Change(Device::Select, true);
        // The directions were tried on the way to this goal and say nothing about the next one.
        tried.clear();
        nextFrame = frame + FramesForScreen;
        ++next;
    }

private:
    // New players press what is offered, until they have flown and know the menu. They leave the gear by themselves.
    void FollowStory(int frame)
    {
        constexpr int FramesForStory = 60;
        // Both are needed: the story can be finished while another screen is still open. From then
        // on Play works through the goals.
        isShownAround = GetProfile()->isOnboardingFinished && Screens().IsIdleAtHome();
        nextFrame = frame + FramesForStory;
        // Once the cannon has a level, selecting again would stay in the shop, so the player goes
        // back.
        const bool isShopping = Screens().IsOpenOrPending(PopupJetpack) && GetProfile()->jetpacks.GetCannonLevel() > 0;
        if (!isShownAround)
            Change(isShopping ? Device::Back : Device::Select, true);
    }

    // Walks the layout's tree and returns the first shown element that matches, or null while the
    // screen or the element isn't there. Play then simply tries again.
    static const ComponentVisual* Find(const Goal& goal)
    {
        const Component* layout = ScreenFlow::GetInstance().GetLayout(goal.screen);
        for (Component* found = layout ? layout->GetFirstChild() : nullptr; found; found = found->GetNextInTree(layout))
            if (found->GetName().View() == goal.element && found->IsShown() &&
                (goal.userData.empty() || found->userData->View() == goal.userData))
                return GameCore::Cast<ComponentVisual>(found);
        return nullptr;
    }

    // Tries the direct way first. If that leads nowhere, goes around.
    Device::Button ChooseDirection(const ComponentVisual& from, const ComponentVisual& to)
    {
        const Vector2 way = to.GetScreenRect().Centre() - from.GetScreenRect().Centre();
        const Device::Button across = way.x < 0 ? Device::Left : Device::Right;
        const Device::Button along = way.y < 0 ? Device::Up : Device::Down;
        const bool isWide = std::abs(way.x) > std::abs(way.y);
        // For a goal 300 to the right and 100 above, the order is right, up, left, down; the
        // repeated ones are skipped because the set already holds them. Directions are remembered
        // for each component, so a press that didn't move the focus isn't repeated from there.
        for (const Device::Button button :
             {isWide ? across : along, isWide ? along : across, Device::Left, Device::Right, Device::Up, Device::Down})
            if (tried.insert({&from, button}).second)
                return button;
        // All four have been tried from here, so the search begins again with the vertical
        // direction.
        tried.clear();
        return along;
    }

    void Change(Device::Button button, bool isDown)
    {
        device.Change(button, isDown);
        if (isDown)
            held = button;
    }

    Device& device;
    std::vector<Goal> goals;
    size_t next = 0;
    int nextFrame = FrameOfOpenMenu;
    bool isShownAround = false;
    std::optional<Device::Button> held;
    std::set<std::pair<const ComponentVisual*, Device::Button>> tried;
};

// Looks for Ada anywhere in the name, so other characters around it don't matter. Without a
// profile the answer is false.
bool IsNamedAda() { return GetProfile() && GetProfile()->identity.name.View().find("Ada") != std::string_view::npos; }

// A new player flies, buys something, takes the name Ada, and deletes his game.
void PlayAllWith(Device& device, std::initializer_list<Goal> waysToWriteAda)
{
    std::vector<Goal> goals{{CanvasMain, "button_jetpack"},
                            {PopupJetpack, "buy"},
                            {BarMain, "back"},
                            {BarMain, "open"}, // the profile's
                            {PopupProfile, "edit_name"}};
    // The ways to write the name go between opening its popup and leaving the profile, so they
    // must end with the name popup closed.
    goals.insert(goals.end(), waysToWriteAda);
    goals.insert(goals.end(), {{PopupProfile, "back"},
                               {BarMain, "settings"},
                               {PopupSettings, "button_slots"},
                               {PopupSaveSlots, "button_delete_game"},
                               {PopupInfo, "button_2"},
                               {PopupInfo, "button_2"},
                               {PopupInfo, "button_2"}});
    KeyPlayer player(device, std::move(goals));
    constexpr int End = 16000;
    bool hasBought = false, hasName = false;
    GameRun run;
    run.link = "quillmere://play";
    run.Play(End,
             [&](int frame)
             {
                 player.Play(frame);
                 if (const PlayerProfile* profile = GetProfile())
                 {
                     // Kept once true, because deleting the game takes both the purchase and the
                     // name away before the end.
                     hasBought |= profile->jetpacks.GetHealthLevel() > 0;
                     hasName |= IsNamedAda();
                 }
                 if (frame == End)
                 {
                     EXPECT_STREQ(player.GetNextGoal(), "none");
                     EXPECT_TRUE(hasBought);
                     EXPECT_TRUE(hasName);
                     // hasName shows that the name was there, so its absence now means that the
                     // deletion worked.
                     EXPECT_FALSE(IsNamedAda()) << "the game is deleted";
                 }
             });
}
}

TEST(Keys, AreEnoughToBuyToTakeANameAndToDeleteAGame)
{
    Keyboard keyboard;
    PlayAllWith(keyboard, {{PopupProfileName, "user_name_input", "Ada"}});
}

TEST(Keys, AreNotNeededWithAController)
{
    Controller controller;
    // The name is put together from the letters on the screen, so this way needs its own goal to
    // accept it.
    PlayAllWith(controller, {{.screen = PopupProfileName, .element = "letter", .userData = "A"},
                             {.screen = PopupProfileName, .element = "letter", .userData = "d"},
                             {.screen = PopupProfileName, .element = "letter", .userData = "a"},
                             {PopupProfileName, "accept"}});
}

namespace
{
// Lasts for ever, with three missions to claim and their rewards
void BeginFair()
{
    // The event must exist before the seasons are asked for the current one.
    AddRecords("events", R"({"events": [{
        "id": "fair", "start_time": {"h": 0, "l": 1}, "end_time": {"h": 1, "l": 0},
        "missions": [{"value": {"mission": "glove_pop"}}, {"value": {"mission": "glove_play"}},
                     {"value": {"mission": "glove_coins"}}],
        "rewards": [{"value": {"coins": 1}}, {"value": {"coins": 1}}, {"value": {"coins": 1}}]}]})");
    OpenEverything(*GetProfile());
    Seasons& seasons = GetProfile()->seasons;
    // Completed but not yet claimed, so the claiming is left to the keys and no flight is needed.
    for (int mission = 0; mission < 3; ++mission)
        seasons.SetMission(seasons.GetCurrent(), mission, {.state = SeasonMissionProgress::State::Completed});
}
}

TEST(Keys, ClaimEverythingThatAnEventGives)
{
    // Looked up when it is called, since the event is only added by the script's first action.
    const auto getFair = [] { return GetDefs<DefEvent>().FindById("fair"); };
    Keyboard keyboard;
    MenuScript script;
    // Adds a press and its release three frames later. An entry on the same frame would be
    // replaced, so the frames must not meet. The button is captured by value because the parameter
    // is gone when the script plays.
    const auto press = [&](int frame, Device::Button button)
    {
        script[frame] = [&keyboard, button] { keyboard.Change(button, true); };
        script[frame + 3] = [&keyboard, button] { keyboard.Change(button, false); };
    };
    script[0] = []
    {
        BeginFair();
        Screens().GoTo(CanvasEvents);
    };
    script[60] = [] { Press(CanvasEvents, "tab_missions"); };
    press(80, Device::Up); // only shows the focus
    press(90, Device::Down);
    // Presses at 120, 160 and 200 with no arrow between them, so after a claim the focus must be
    // on another mission that can be claimed.
    for (int claim = 0; claim < 3; ++claim)
        press(120 + 40 * claim, Device::Select);
    script[250] = [&]
    {
        EXPECT_EQ(GetProfile()->seasons.CountMissions(getFair(), SeasonMissionProgress::State::Claimed), 3);
        Press(CanvasEvents, "tab_rewards");
    };
    // The other tab starts over: one arrow to show the focus and one to move it.
    press(270, Device::Up);
    press(280, Device::Down);
    press(300, Device::Select); // takes all that are ready
    script[320] = [&]
    {
        const Seasons& seasons = GetProfile()->seasons;
        // A single press must have claimed more than one reward and left none behind.
        EXPECT_GT(seasons.CountRewardsClaimed(getFair()), 1);
        EXPECT_FALSE(seasons.HasUnclaimedReward(getFair()));
    };
    Play(script);
}
