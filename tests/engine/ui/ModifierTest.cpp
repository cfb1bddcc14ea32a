#include "engine/ui/animation/GentleChanges.h"
#include "engine/ui/components/ComponentText.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/UIModifierFade.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Tavrel::VelloUI
{
using Modifiers = InterfaceFixture;

TEST_F(Modifiers, ChangeTheirParentWhileTheyPlay)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='panel'><property name='position' value='100,50,0'/>"
        "  <property name='rotation' value='0,0,10'/>"
        "  <component type='UIModifierGroup' Id='group'>"
        "    <component type='UIModifierRotate' Id='rotate'><property name='animationTime' value='-2'/></component>"
        "  </component>"
        "  <component type='UIModifierShake' Id='shake'><property name='animationTime' value='0.5'/></component>"
        "  <component type='UIModifierSineWave' Id='wave'><property name='property' value='width'/></component>"
        "  <component type='UIModifierPropertyCopy' Id='copy'><property name='targetComponent' value=':other'/>"
        "    <property name='targetProperty' value='height'/><property name='sourceProperty' value='position'/>"
        "    <property name='sourcePropertyComponent' value='Y'/></component>"
        "</component><component type='ComponentVisual' Id='other'/>"
        "<component type='ComponentTrigger' Id='stop'><event name='OnTrigger'>"
        "  <command name='StopModifier'><parameter value=':panel.group'/></command></event></component>"
        "<component type='ComponentTrigger' Id='play'><event name='OnTrigger'>"
        "  <command name='PlayModifier'><parameter value=':other'/></command>"
        "  <command name='PlayModifier'><parameter value=':panel.shake'/></command></event></component>");
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("panel"));
    const auto* shake = panel.FindComponent<UIModifier>("shake");
    ASSERT_TRUE(shake);

    const float angle = panel.rotation->z;
    RunFrames(15);
    EXPECT_NEAR(panel.rotation->z, angle - 45, 0.1f);
    EXPECT_NE(panel.position->x, 100);
    EXPECT_NE(panel.width, 100);
    EXPECT_EQ(static_cast<ComponentVisual*>(screen.FindChild("other"))->height, 50);
    panel.position = Vector3{100, 70, 0}; // takes effect although the shake also writes the position
    RunFrames(2);
    EXPECT_EQ(panel.position->y, 70);

    // The shake ends by itself, the others when they are stopped. Then everything is as before.
    panel.FindComponent<UIModifier>("wave")->toggle = true;
    screen.FindComponent<ComponentTrigger>("stop")->Fire();
    EXPECT_TRUE(shake->IsActive());
    RunFrames(20);
    EXPECT_FALSE(shake->IsActive());
    EXPECT_EQ(*panel.position, (Vector3{100, 70, 0}));
    EXPECT_EQ(panel.rotation->z, 10);
    EXPECT_EQ(panel.width, 100);

    screen.FindComponent<ComponentTrigger>("play")->Fire();
    RunFrames(2);
    EXPECT_TRUE(shake->IsActive());
    EXPECT_NE(panel.position->x, 100);
}

TEST_F(Modifiers, OfTheSamePropertyAddUp)
{
    const auto& panel = static_cast<ComponentVisual&>(
        *ShowContents("<component type='ComponentVisual' Id='panel'><property name='position' value='100,50,0'/>"
                      "<component type='UIModifierSineWave' Id='x'><property name='minAmplitude' value='10'/>"
                      "<property name='frequency' value='0'/></component>"
                      "<component type='UIModifierSineWave' Id='y'><property name='axis' value='y'/></component>"
                      "</component>")
             .FindChild("panel"));
    for (int i = 0; i < 5; ++i)
    {
        RunFrames();
        EXPECT_EQ(panel.position->x, 110);
    }
    EXPECT_NE(panel.position->y, 50);
}

TEST_F(Modifiers, FadeTheirParentInAndOut)
{
    auto& panel = static_cast<ComponentVisual&>(
        *ShowContents("<component type='ComponentVisual' Id='panel'><property name='visible' value='false'/>"
                      "<property name='colour' value='255,0,0,200'/><component type='UIModifierFade' Id='fade'/>"
                      "</component>")
             .FindChild("panel"));
    RunFrames(2);
    ASSERT_FALSE(panel.visible);
    for (const bool isShown : {true, false, true})
    {
        int alpha = isShown ? 0 : 200;
        panel.visible = isShown;
        for (int frames = 0; panel.GetDerivedColour().Alpha() != (isShown ? 200 : 0) || frames == 0; ++frames)
        {
            ASSERT_LT(frames, 12);
            EXPECT_TRUE(panel.visible);
            EXPECT_LT(std::abs(panel.GetDerivedColour().Alpha() - alpha), 30); // no jump, not even in the first frame
            alpha = panel.GetDerivedColour().Alpha();
            RunFrames();
        }
        RunFrames(2);
        EXPECT_EQ(panel.visible, isShown);
        EXPECT_EQ(panel.GetDerivedColour().Alpha(), isShown ? 200 : 0);
    }
}

TEST_F(Modifiers, FadeWhatCommandsChange)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='panel'><property name='inputEnabled' value='true'/></component>"
        "<component type='ComponentTrigger' Id='go'><event name='OnTrigger'>"
        "  <command name='SetProperty'><parameter value=':panel'/><parameter value='colour'/>"
        "    <parameter value='0,255,255,255'/></command>"
        "  <command name='DisableComponent'><parameter value=':panel'/></command></event></component>"
        "<component type='ComponentTrigger' Id='back'><event name='OnTrigger'>"
        "  <command name='EnableComponent'><parameter value=':panel'/></command></event></component>");
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("panel"));
    RunFrames(2);
    static_cast<ComponentTrigger*>(screen.FindChild("go"))->Fire();
    RunFrames(4);
    const Colour half = panel.GetDerivedColour();
    EXPECT_TRUE(panel.IsShown());
    EXPECT_FALSE(panel.IsInputEnabled());
    EXPECT_TRUE(half.Red() > 50 && half.Red() < 200 && half.Alpha() > 50 && half.Alpha() < 200);
    RunFrames(10);
    EXPECT_FALSE(panel.IsEnabled());

    static_cast<ComponentTrigger*>(screen.FindChild("back"))->Fire();
    RunFrames(4);
    const int alpha = panel.GetDerivedColour().Alpha();
    EXPECT_TRUE(alpha > 50 && alpha < 200) << alpha;
}

TEST_F(Modifiers, ExchangeContentsThatHaveFadedOut)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='panel'/>");
    auto& panel = static_cast<ComponentVisual&>(*screen.FindChild("panel"));
    RunFrames(2);
    for (const float width : {200.0f, 300.0f})
        UIModifierFade::Exchange(panel,
                                 [width](Component& found) { static_cast<ComponentVisual&>(found).width = width; });
    int alpha = 255;
    while (panel.width == 100)
    {
        alpha = panel.GetDerivedColour().Alpha();
        RunFrames();
    }
    EXPECT_LT(alpha, 80);
    EXPECT_EQ(panel.width, 300);
    RunFrames(10);
    EXPECT_EQ(panel.GetDerivedColour().Alpha(), 255);

    screen.SetEnabled(false);
    UIModifierFade::Exchange(panel, [](Component& found) { static_cast<ComponentVisual&>(found).width = 400; });
    EXPECT_EQ(panel.width, 400) << "nobody sees it";
}

TEST_F(Modifiers, ChangeAtOnceWhatOnlyBeginsToAppear)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='card'><property name='visible' value='false'/>"
                     "<component type='ComponentVisual' Id='part'/></component>");
    auto& card = static_cast<ComponentVisual&>(*screen.FindChild("card"));
    auto& part = static_cast<ComponentVisual&>(*card.FindChild("part"));
    RunFrames(2);
    ChangeGently(card, card.visible, "true");
    UIModifierFade::Exchange(part, [](Component& found) { static_cast<ComponentVisual&>(found).width = 400; });
    EXPECT_EQ(part.width, 400);
}

TEST_F(Modifiers, TakeOnlyOtherWordsForOtherContents)
{
    auto& text =
        static_cast<ComponentText&>(*ShowContents("<component type='ComponentText' Id='text'/>").FindChild("text"));
    struct Case
    {
        const char *before, *after;
        bool isOther;
    };
    for (const Case& c : {Case{"Lost Boot", "Old Hat", true},
                          {"?", "Pinch", true},
                          {"1 min 0 s", "59 s", false},
                          {"106 → 111", "1.2K → 2K", false},
                          {"He<unsaid>llo</>", "Hell<unsaid>o</>", false}})
    {
        text.text = AsciiString(c.before);
        EXPECT_EQ(ShowsOtherContents(text, text.text, c.after), c.isOther) << c.before << " / " << c.after;
    }
}

TEST_F(Modifiers, DontFadeWhatChangesBeforeTheScreenReturns)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='panel'><component type='UIModifierFade' Id='fade'/>"
                     "</component>");
    Component& panel = *screen.FindChild("panel");
    RunFrames(2);
    for (const bool isShown : {false, true})
    {
        screen.SetEnabled(false);
        RunFrames();
        screen.SetEnabled(true);
        panel.visible = isShown;
        EXPECT_EQ(panel.visible, isShown);
        RunFrames();
        EXPECT_EQ(panel.visible, isShown);
    }
}

TEST_F(Modifiers, ShowInAliasesToo)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='a'/>"
                                           "<component type='ComponentVisual' Id='b'/>");
    auto& a = static_cast<ComponentVisual&>(*screen.FindChild("a"));
    auto& b = static_cast<ComponentVisual&>(*screen.FindChild("b"));
    b.width.SetAliasTarget(&a.width);
    a.width.SetFrameOverride(400);
    RunFrames();
    EXPECT_EQ(b.GetScreenRect().Width(), 400);
    RunFrames(3);
    EXPECT_EQ(b.GetScreenRect().Width(), 100);
}

TEST_F(Modifiers, FollowTheirParentsChanges)
{
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentVisual' Id='smooth'><property name='inputEnabled' value='true'/>"
        "  <component type='UIModifierInterpolator'><property name='lerpProperty' "
        "value='width'/></component></component>"
        "<component type='ComponentVisual' Id='runner'><component type='UIModifierVelocitySquish'/></component>");
    auto& smooth = static_cast<ComponentVisual&>(*screen.FindChild("smooth"));
    auto& runner = static_cast<ComponentVisual&>(*screen.FindChild("runner"));
    RunFrames(2);
    EXPECT_EQ(*runner.scale, Vector3::One);

    smooth.width = 200;
    for (int i = 0; i < 31; ++i)
    {
        runner.position = runner.position.GetLiveValue() + Vector3{3500 / 60.0f, 0, 0};
        RunFrames();
    }
    EXPECT_NEAR(smooth.width, 150, 0.1f);
    EXPECT_FALSE(smooth.inputEnabled);
    EXPECT_NEAR(runner.scale->x, 1, 0.01f);
    EXPECT_NEAR(runner.scale->y, 0.25f, 0.01f);

    RunFrames(40);
    EXPECT_EQ(smooth.width, 200);
    EXPECT_TRUE(smooth.inputEnabled);
    EXPECT_NEAR(runner.scale->y, 1, 0.01f);
}
}
