/*
 * Runs short scripts on live screens and compares what they say. A script in shorthand becomes XML
 * commands inside a trigger, which is put on a new screen named "shown" and fired; Say and
 * SayNumber append to the global string `said`, while IsSo decides which branch runs. Tests then
 * compare `said`, or look at the components and screens that the script changed. Animation events,
 * trigger groups and data bindings are checked through the same string, so it has to be cleared
 * before a test starts.
 */
#include "engine/core/Log.h"
#include "engine/ui/animation/UIAnimationInstance.h"
#include "engine/ui/animation/UIScreen.h"
#include "engine/ui/components/ComponentTriggerGroup.h"
#include "engine/ui/components/ComponentVisual.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel
{
namespace
{
std::string said;

ScriptResult Say(Component*, AsciiString word)
{
    said += word.CString();
    return ScriptResult::Continue;
}
// Skip sends the script on to its `else` or, without one, past its `endif`, so this works as the
// script's if.
ScriptResult IsSo(Component*, bool condition) { return condition ? ScriptResult::Continue : ScriptResult::Skip; }
ScriptResult SayNumber(Component*, int number, std::optional<bool> twice)
{
    // Runs once for a missing or false second argument and twice for true, so the output shows how
    // the optional argument was read.
    for (int i = 0; i <= int(twice.value_or(false)); ++i)
        said += std::to_string(number) + " ";
    return ScriptResult::Continue;
}
const ScriptFunction functions[] = {{"Say", Say, ""}, {"IsSo", IsSo, ""}, {"SayNumber", SayNumber, ""}};

// Converts "Say a; IsSo 0; Say b" to XML: statements with their arguments
std::string Commands(std::string_view script)
{
    std::string xml;
    while (!script.empty())
    {
        // For the last statement find returns npos, and the minimum turns that into the length of
        // the rest. The same clamp is needed when the separator is removed, as remove_prefix
        // mustn't go beyond the end of the view.
        const size_t end = std::min(script.find("; "), script.size());
        std::string_view statement = script.substr(0, end);
        script.remove_prefix(std::min(end + 2, script.size()));
        bool isName = true;
        while (!statement.empty())
        {
            const size_t blank = std::min(statement.find(' '), statement.size());
            const std::string word(statement.substr(0, blank));
            // The first word opens the command and later ones become its parameters: "Say a" gives
            // a command named Say with the parameter a. Words aren't escaped, so a script here
            // can't contain quotation marks or other characters special to XML.
            xml += isName ? "<command name='" + word + "'>" : "<parameter value='" + word + "'/>";
            isName = false;
            statement.remove_prefix(std::min(blank + 1, statement.size()));
        }
        xml += "</command>";
    }
    return xml;
}

std::string Trigger(std::string_view name, std::string_view script)
{
    return "<component type='ComponentTrigger' Id='" + std::string(name) + "'><event name='OnTrigger'>" +
           Commands(script) + "</event></component>";
}
}

class Script : public InterfaceFixture
{
protected:
    // The string outlives the fixture, so words of an earlier test would otherwise still be in it.
    Script() { said.clear(); }

    // Replaces the screen "shown" by a new one and fires the script on it at once. Components of
    // the previous run are gone afterwards, so pointers to them mustn't be kept, but other screens
    // that a script displayed stay.
    std::string Run(std::string_view script)
    {
        said.clear();
        manager.RemoveScreenByName("shown");
        // The old screen has to be gone before a new one of the same name is shown.
        RunFrames();
        ComponentScreen& screen =
            ShowContents(Trigger("go", script) + "<component type='ComponentVisual' Id='panel'/>");
        static_cast<ComponentTrigger*>(screen.FindChild("go"))->Fire();
        return said;
    }
};

TEST_F(Script, StopsAndBranchesByItsResults)
{
    struct Case
    {
        const char* script;
        const char* says;
    };
    // An `exit` in a skipped branch has no effect, while one that is reached ends the script. An
    // unknown command also ends it, and so does a surplus argument, before the function is called:
    // "Say a b" says nothing. Numbers can be hexadecimal (0x10 is 16) or octal (010 is 8), and
    // text behind the digits is dropped (7abc is 7). "many" is no number, so that call is left out
    // but the script goes on; "yes" doesn't count as true here, so 7 is said once.
    const Case cases[] = {
        {"IsSo 1; Say a; else; Say b; endif; Say c", "ac"},
        {"IsSo 0; Say a; else; Say b; endif; Say c", "bc"},
        {"IsSo 0; Say a; exit; endif; Say c", "c"},
        {"Say a; exit; Say b", "a"},
        {"Say a; Nobody; Say b", "a"},
        {"Say a b; Say c", ""},
        {"SayNumber 0x10; SayNumber 010 true; SayNumber many; SayNumber 7abc yes", "16 8 8 7 "},
    };
    for (const Case& c : cases)
        EXPECT_EQ(Run(c.script), c.says) << c.script;
}

TEST_F(Script, EndsIfItRunsItselfAgainAndAgain)
{
    // Two calls in a run double the work with each level: a limit on depth alone would give 2^n -
    // 1 letters, 1023 at ten levels, which is already too many here.
    EXPECT_LT(Run("Say a; InvokeTrigger this; InvokeTrigger this").size(), 1000u);
    // The limit mustn't stay in force for the next script.
    EXPECT_EQ(Run("Say b"), "b");
}

TEST_F(Script, ReportsMissingTargetsOnce)
{
    // Static, so that the lambda can use it without a capture.
    static int count;
    const LogSink former = SetLogSink([](std::string_view line)
                                      { count += line.starts_with("shown: ") && line.find("gone") != line.npos; });
    // The targets have different names, so one report can't suppress that of another script. Both
    // runs use a new screen, which means that the memory of what was reported has to outlive the
    // screen.
    for (const char* script : {"EnableComponent :gone1", "StopAnimation :gone2 grow", "PlayAnimation :panel gone3",
                               "SetCurrentState :panel gone4", "SetProperty :panel gone5 1", "DisplayScreen gone6",
                               "InvokeCodeTrigger gone7", "PlaySound gone8", "gone9"})
    {
        count = 0;
        Run(script);
        Run(script);
        EXPECT_EQ(count, 1) << script;
    }
    // The sink isn't part of the fixture and would otherwise go on counting in later tests.
    SetLogSink(former);
}

TEST_F(Script, ChangesComponents)
{
    // The paths `parent.panel` and `:panel` lead to the same component. Enabling it last shows
    // that this leaves `visible` as it was set.
    Run("SetProperty parent.panel width 300; SetProperty_bool :panel visible no; EnableComponent :panel");
    auto& panel = static_cast<ComponentVisual&>(*manager.FindScreen("shown")->FindChild("panel"));
    EXPECT_EQ(panel.width, 300);
    EXPECT_FALSE(panel.visible.GetLiveValue());
    Run("DisableComponent :panel");
    // Looked up again because the second run replaced the screen that `panel` belonged to.
    EXPECT_FALSE(manager.FindScreen("shown")->FindChild("panel")->IsEnabled());
}

TEST_F(Script, ShowsAndRemovesScreens)
{
    AddScreen("shop", Trigger("opened", "Say opened"));
    Run("DisplayScreen shop; RemoveScreen this; Say still");
    // The script goes on after it has removed its own screen, so the removal has to wait until the
    // script is done. The trigger in "shop" says nothing, as being shown doesn't fire it.
    EXPECT_EQ(said, "still");
    RunFrames(3);
    EXPECT_EQ(manager.FindScreen("shown"), nullptr);
    ASSERT_TRUE(manager.FindScreen("shop"));
    EXPECT_TRUE(manager.FindScreen("shop")->IsEnabled());

    Run("RemoveScreen shop; DisplayScreen shop");
    RunFrames(3);
    EXPECT_TRUE(manager.FindScreen("shop")) << "the later command counts";
}

TEST_F(Script, ScreenReturnsWhileItLeaves)
{
    // Leaving takes 0.2 s, about 12 frames, so the screen is still on its way out when it is
    // displayed again. The 30 frames at the end reach well past that time and would reveal a
    // removal that was still pending.
    AddScreen("shop", "<property name='transitionOut' value='Zoom'/><property name='transitionOutTime' value='0.2'/>");
    Run("DisplayScreen shop");
    RunFrames(3);
    Run("HideScreen shop true");
    RunFrames(3);
    Run("DisplayScreen shop");
    RunFrames(30);
    ASSERT_TRUE(manager.FindScreen("shop"));
    EXPECT_TRUE(manager.FindScreen("shop")->IsEnabled());
}

TEST_F(Script, ScreenHasFunctionsOfItsOwn)
{
    struct Shop : VelloUI::UIScreen
    {
        // Having the name of the screen that Run shows is what connects this object to it.
        Shop() : UIScreen("shown")
        {
            AddCallback(std::make_unique<UICallbackDelegate<AsciiString>>(
                "Say",
                [](Component*, AsciiString word)
                {
                    said += Format("<{0}>", word).CString();
                    return ScriptResult::Continue;
                },
                ""));
        }
        void OnScreenAttached() override { ++attached; }
        void OnScreenDetached() override { ++detached; }
        int attached = 0, detached = 0;
    };
    {
        Shop shop;
        EXPECT_EQ(Run("Say a"), "<a>");
        EXPECT_EQ(Run("Say b"), "<b>");
        // Two runs attach two screens, but only the first has been removed by now.
        EXPECT_EQ(shop.attached, 2);
        EXPECT_EQ(shop.detached, 1);
    }
    // The screen outlives the Shop object. Its script must then find the general Say again, which
    // adds a plain "b" to the "<b>" from before.
    static_cast<ComponentTrigger*>(manager.FindScreen("shown")->FindChild("go"))->Fire();
    EXPECT_EQ(said, "<b>b");
}

TEST_F(Script, AnimationMovesLoopsAndRunsEvents)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='panel'><animation name='grow' loop='+1' nextAnimation='end'>"
        "  <keyframe timeMillis='0'><keyframeValue property='width' value='100'/></keyframe>"
        "  <keyframe timeMillis='100'><keyframeValue property='width' value='200'/></keyframe>"
        "  <keyframeEvent timeMillis='50' type='Say' param='half '/></animation>"
        "  <animation name='start'><keyframeEvent timeMillis='0' type='Say' param='start'/></animation>"
        "  <animation name='end'><keyframe time='0'><keyframeValue property='height' value='7'/></keyframe></animation>"
        "</component>" +
        Trigger("done", "Say done"));
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("panel"));
    auto& done = static_cast<ComponentTrigger&>(*screen.FindChild("done"));
    // `grow` lasts 100 ms and loop '+1' repeats it once. Three frames take about 50 ms, halfway
    // from 100 to 200. Eight frames are at about 133 ms, within the second round, and 18 are past
    // its end at 200 ms. The callback runs once, after both rounds, and `end` then sets the
    // height.
    panel.PlayAnimation({"grow", true, 0, {}, [&](const AsciiString&) { done.Fire(); }});
    RunFrames(3);
    EXPECT_NEAR(panel.width, 150, 1);
    EXPECT_EQ(said, "half ");
    RunFrames(5);
    EXPECT_LT(panel.width, 200);
    RunFrames(10);
    EXPECT_EQ(panel.width, 200);
    EXPECT_EQ(said, "half half done");
    EXPECT_EQ(panel.height, 7);
    EXPECT_FALSE(panel.IsAnimationPlaying("", true));

    // An event at 0 ms must run exactly once even if the animation starts while its speed is 0.
    panel.SetAnimationSpeed(0);
    panel.PlayAnimation("start");
    RunFrames(3);
    panel.SetAnimationSpeed(1);
    RunFrames(3);
    EXPECT_EQ(said, "half half donestart");
}

TEST_F(Script, TriggerGroupFiresTheChosenOne)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentTriggerGroup' Id='group'><property name='triggerIndex' value='1'/>" +
                     Trigger("first", "Say a") + Trigger("second", "Say b") + "</component>");
    EXPECT_EQ(said, "b"); // the choice in the file fires once
    auto& group = static_cast<ComponentTriggerGroup&>(*screen.FindChild("group"));
    group.triggerName = AsciiString("first");
    // The index goes back to -1 after firing, so setting the same number again counts as a new
    // choice and says "b" twice.
    group.triggerIndex = 1;
    group.triggerIndex = 1;
    EXPECT_EQ(said, "babb");
    EXPECT_EQ(group.triggerIndex, -1);
    // Two triggers have the indices 0 and 1, so 2 is refused.
    EXPECT_FALSE(group.FireByIndex(2));

    group.deferTriggerUntilUpdate = true;
    group.triggerIndex = 0;
    EXPECT_EQ(said, "babb");
    RunFrames();
    EXPECT_EQ(said, "babba");
}

TEST_F(Script, DataFiresTriggers)
{
    const SmartPtr<VelloUI::DataSource> game = VelloUI::DataSource::GetOrCreate("game");
    // Set before the screen exists, so the binding already fires the second trigger while the
    // screen is shown.
    game->Edit().Child("outcome").Set(1);
    ShowContents(
        "<component type='ComponentDataSource' Id='data'><property name='dataSource' value='game'/></component>"
        "<component type='ComponentTriggerGroup' Id='group'><DataSourceBindings>"
        "  <Property name='triggerIndex' path='@(data).outcome'/></DataSourceBindings>" +
        Trigger("first", "Say a") + Trigger("second", "Say b") + "</component>");
    EXPECT_EQ(said, "b");
    game->Edit().Child("outcome").Set(0);
    RunFrames(3);
    EXPECT_EQ(said, "ba");
    // Sources are found by name and would carry their values into later tests.
    VelloUI::DataSource::ForgetAll();
}
}
