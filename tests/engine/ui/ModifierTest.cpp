/*
 * Checks modifiers, child components that change a property of their parent, or of another
 * component, while they play. The tests run a known number of frames, compare the displayed value
 * with one worked out from the time passed, and then check that the property's own value shows
 * again once the modifier ends. Showing a screen already runs two frames, so modifiers have
 * started before a test takes its first reading.
 */
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/components/ComponentVisual.h"
#include "engine/ui/components/UIModifier.h"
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

    // The rotation has already moved on from the 10 in the file during the frames of ShowContents,
    // so the test measures from here.
    const float angle = panel.rotation->z;
    RunFrames(15);
    // A time of -2 is one turn in two seconds, backwards. 15 frames are 0.25 s, an eighth of that,
    // which makes 45 degrees.
    EXPECT_NEAR(panel.rotation->z, angle - 45, 0.1f);
    EXPECT_NE(panel.position->x, 100);
    EXPECT_NE(panel.width, 100);
    // The copy takes Y of the panel's position, 50, and writes it to the height of a component
    // outside the panel.
    EXPECT_EQ(static_cast<ComponentVisual*>(screen.FindChild("other"))->height, 50);
    panel.position = Vector3{100, 70, 0}; // takes effect although the shake also writes the position
    RunFrames(2);
    EXPECT_EQ(panel.position->y, 70);

    // The shake ends by itself, the others when they are stopped. Then everything is as before.
    panel.FindComponent<UIModifier>("wave")->toggle = true;
    screen.FindComponent<ComponentTrigger>("stop")->Fire();
    // 19 frames have run since the start, about 0.32 s of the shake's 0.5 s. Stopping the group
    // must not end it, as the shake isn't in that group.
    EXPECT_TRUE(shake->IsActive());
    // Brings the total to 39 frames, 0.65 s, which is past the end of the shake.
    RunFrames(20);
    EXPECT_FALSE(shake->IsActive());
    // The value set in the middle of the shake is the one that remains, not the 50 from the file
    // and not a shaken position.
    EXPECT_EQ(*panel.position, (Vector3{100, 70, 0}));
    EXPECT_EQ(panel.rotation->z, 10);
    EXPECT_EQ(panel.width, 100);

    // The first command names a component that isn't a modifier. The second must run all the same
    // and start the finished shake again.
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
    // With frequency 0 the first wave is a constant offset of 10, so x is 100 + 10 = 110 in each
    // frame. If a modifier built on the displayed value of the last frame, x would grow to 120,
    // 130 and so on. The second wave moves y of the same property and must not displace the first.
    for (int i = 0; i < 5; ++i)
    {
        RunFrames();
        EXPECT_EQ(panel.position->x, 110);
    }
    EXPECT_NE(panel.position->y, 50);
}

TEST_F(Modifiers, ShowInAliasesToo)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='a'/>"
                                           "<component type='ComponentVisual' Id='b'/>");
    auto& a = static_cast<ComponentVisual&>(*screen.FindChild("a"));
    auto& b = static_cast<ComponentVisual&>(*screen.FindChild("b"));
    b.width.SetAliasTarget(&a.width);
    // The override is set on the target, and the alias has to be laid out with it. Nothing removes
    // it here: it has to run out by itself, and the alias must then be back at the default width
    // of 100.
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
    // A component that stands still isn't squished.
    EXPECT_EQ(*runner.scale, Vector3::One);

    smooth.width = 200;
    for (int i = 0; i < 31; ++i)
    {
        // 3500 pixels per second, about 58.3 in each frame. The position has to change in each
        // one, as the squish depends on the speed.
        runner.position = runner.position.GetLiveValue() + Vector3{3500 / 60.0f, 0, 0};
        RunFrames();
    }
    // The width was set to 200 at once, but is shown halfway from 100 after 31 frames. Input is
    // off while it is on its way.
    EXPECT_NEAR(smooth.width, 150, 0.1f);
    EXPECT_FALSE(smooth.inputEnabled);
    // Movement along x squishes only the height, here down to a quarter.
    EXPECT_NEAR(runner.scale->x, 1, 0.01f);
    EXPECT_NEAR(runner.scale->y, 0.25f, 0.01f);

    // The runner no longer moves, so its scale recovers. By now, 71 frames after the change, the
    // width has arrived and input is on again.
    RunFrames(40);
    EXPECT_EQ(smooth.width, 200);
    EXPECT_TRUE(smooth.inputEnabled);
    EXPECT_NEAR(runner.scale->y, 1, 0.01f);
}
}
