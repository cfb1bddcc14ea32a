#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/input/DpadFocusManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/JetpackProgress.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "tests/support/MenuScript.h"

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
};

// A player without a pointer, who moves the focus with the arrow keys and presses return.
class KeyPlayer
{
public:
    explicit KeyPlayer(std::vector<Goal> goals) : goals(std::move(goals)) {}

    const char* GetNextGoal() const { return next < goals.size() ? goals[next].element.data() : "none"; }
    void Play(int frame)
    {
        constexpr int FramesForKey = 4;
        constexpr int FramesForScreen = 60;
        if (held)
            return Change(*std::exchange(held, {}), false);
        if (frame < nextFrame || next == goals.size())
            return;
        nextFrame = frame + FramesForKey;
        const Goal& goal = goals[next];
        const ComponentVisual* wanted = Find(goal);
        const ComponentVisual* focused = UserInterfaceManager::GetInstance().GetDpadFocus().GetFocusedComponent();
        if (!wanted)
            return; // the screen isn't open yet
        if (!focused)
            return Change(App::Key::Left, true); // shows where the focus is
        if (focused != wanted)
            return Change(ChooseDirection(*focused, *wanted), true);
        if (goal.text)
            TavrelAppDelegate::sharedInstance()->TextEntered(goal.text);
        Change(App::Key::Return, true);
        tried.clear();
        nextFrame = frame + FramesForScreen;
        ++next;
    }

private:
    using Key = App::Key;

    static const ComponentVisual* Find(const Goal& goal)
    {
        const Component* layout = ScreenFlow::GetInstance().GetLayout(goal.screen);
        for (Component* found = layout ? layout->GetFirstChild() : nullptr; found; found = found->GetNextInTree(layout))
            if (found->GetName().View() == goal.element && found->IsShown())
                return GameCore::Cast<ComponentVisual>(found);
        return nullptr;
    }

    // Tries the direct way first. If that leads nowhere, goes around.
    Key ChooseDirection(const ComponentVisual& from, const ComponentVisual& to)
    {
        const Vector2 way = to.GetScreenRect().Centre() - from.GetScreenRect().Centre();
        const Key across = way.x < 0 ? Key::Left : Key::Right;
        const Key along = way.y < 0 ? Key::Up : Key::Down;
        const bool isWide = std::abs(way.x) > std::abs(way.y);
        for (const Key key :
             {isWide ? across : along, isWide ? along : across, Key::Left, Key::Right, Key::Up, Key::Down})
            if (tried.insert({&from, key}).second)
                return key;
        tried.clear();
        return along;
    }

    void Change(Key key, bool isDown)
    {
        TavrelAppDelegate::sharedInstance()->KeyChanged(key, isDown, false);
        if (isDown)
            held = key;
    }

    std::vector<Goal> goals;
    size_t next = 0;
    int nextFrame = FrameOfOpenMenu;
    std::optional<Key> held;
    std::set<std::pair<const ComponentVisual*, Key>> tried;
};

bool IsNamedAda() { return GetProfile() && GetProfile()->identity.name.View().find("Ada") != std::string_view::npos; }
}

TEST(Keys, AreEnoughToBuyToTakeANameAndToDeleteAGame)
{
    KeyPlayer player({{CanvasMain, "button_jetpack"},
                      {PopupJetpack, "buy"},
                      {BarMain, "back"},
                      {BarMain, "open"}, // the profile's
                      {PopupProfile, "edit_name"},
                      {PopupProfileName, "user_name_input", "Ada"},
                      {PopupProfileName, "accept"},
                      {PopupProfile, "back"},
                      {BarMain, "settings"},
                      {PopupSettings, "button_slots"},
                      {PopupSaveSlots, "button_delete_game"},
                      {PopupInfo, "button_2"},
                      {PopupInfo, "button_2"},
                      {PopupInfo, "button_2"}});
    constexpr int End = 1900;
    bool hasBought = false, hasName = false;
    GameRun run;
    run.Play(End,
             [&](int frame)
             {
                 player.Play(frame);
                 if (const PlayerProfile* profile = GetProfile())
                 {
                     hasBought |= profile->jetpacks.GetHealthLevel() > 0;
                     hasName |= IsNamedAda();
                 }
                 if (frame == End)
                 {
                     EXPECT_STREQ(player.GetNextGoal(), "none");
                     EXPECT_TRUE(hasBought);
                     EXPECT_TRUE(hasName);
                     EXPECT_FALSE(IsNamedAda()) << "the game is deleted";
                 }
             });
}
