/*
 * Runs whole screens through the manager: loading, showing, hiding, layout, drawing layers, data
 * bindings and notifications. A test usually adds screen files or contents, shows them, changes
 * something and then runs frames, because many changes take effect in a later frame and not in the
 * call itself. The manager, the renderer and the device properties are the state the tests work
 * on.
 */
#include "engine/core/WorkerPool.h"
#include "engine/entity/DataSource.h"
#include "engine/platform/ios/DeviceProperties.h"
#include "engine/render/IRenderer.h"
#include "engine/ui/components/ComponentTrigger.h"
#include "engine/ui/components/ComponentVisual.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <thread>

namespace Tavrel
{
using InterfaceScreen = InterfaceFixture;

TEST_F(InterfaceScreen, FreesEverythingWhenItCloses)
{
    AddScreen("menu", "<component type='ComponentFlow' Id='flow'><component type='ComponentButton' Id='a'/>"
                      "<component type='ComponentDataSource' Id='not here'/></component>");
    for (int i = 0; i < 200; ++i)
    {
        // The weak pointer does not keep the button alive, so it turns null once the last owner
        // has let go. A reference cycle or a forgotten list entry would keep it set. Many rounds
        // also show that a removed screen can be shown again under its name.
        const GameCore::GameCoreEntityWeakPtr<Component> button(Show("menu").FindDescendant("a"));
        ASSERT_TRUE(button.Get());
        manager.RemoveScreenByName("menu");
        RunFrames();
        ASSERT_FALSE(button.Get());
    }
    EXPECT_EQ(manager.GetRoot()->GetFirstChild(), nullptr);
    EXPECT_EQ(manager.FindScreen("menu"), nullptr);
}

TEST_F(InterfaceScreen, LoadsInTheBackground)
{
    int loaded = 0;
    const ScreenEntry::Listener count = [&](ScreenEntry& entry)
    {
        EXPECT_TRUE(entry.screen->FindChild("a"));
        ++loaded;
    };
    // Sleeps to give the worker time and runs a frame so that the manager can take over the
    // result. The loop is bounded: a load that hangs ends it after 1000 rounds, and the state
    // Loading then fails the comparison.
    const auto loadInBackground = [&](bool isShown)
    {
        using State = ScreenEntry::State;
        manager.LoadScreen("later", isShown, true, count);
        for (int i = 0; i < 1000 && manager.FindScreenEntry("later")->state == State::Loading; ++i)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            RunFrames();
        }
        return manager.FindScreenEntry("later")->state;
    };
    // There is no file for "later" yet, so the load fails and the listener must not be called.
    // Adding the file afterwards has to be enough for a second attempt.
    EXPECT_EQ(loadInBackground(true), ScreenEntry::State::Failed);
    EXPECT_EQ(loaded, 0);
    AddScreen("later", "<component type='ComponentVisual' Id='a'/>");
    EXPECT_EQ(loadInBackground(false), ScreenEntry::State::Loaded);
    EXPECT_EQ(loaded, 2); // earlier listeners are notified, too
    // The second request passed false for isShown, but the first had passed true, and the screen
    // is enabled.
    EXPECT_TRUE(manager.FindScreen("later")->IsEnabled());
}

TEST_F(InterfaceScreen, IsShownEmptyWithoutAFile)
{
    manager.LoadScreen("notes", true, false);
    const ComponentScreen* shown = manager.ShowScreen("notes");
    ASSERT_TRUE(shown);
    EXPECT_TRUE(shown->IsEnabled());
    // Showing it again must return the same screen, not build a second one.
    EXPECT_EQ(manager.ShowScreen("notes"), shown);
}

TEST_F(InterfaceScreen, StaysWhenItIsShownAgainAtTheEndOfItsLeaving)
{
    // Firing "hide" runs HideScreen, whose third parameter is the path of the trigger "again", and
    // that trigger displays the same menu. The screen is thus asked to come back by its own
    // leaving.
    AddScreen("menu", "<component type='ComponentTrigger' Id='again'><event name='OnTrigger'>"
                      "  <command name='DisplayScreen'><parameter value='menu'/></command></event></component>"
                      "<component type='ComponentTrigger' Id='hide'><event name='OnTrigger'>"
                      "  <command name='HideScreen'><parameter value=''/><parameter value='false'/>"
                      "    <parameter value=':again'/></command></event></component>");
    const ComponentScreen& screen = Show("menu");
    RunFrames();
    screen.FindComponent<ComponentTrigger>("hide")->Fire();
    RunFrames(10);
    EXPECT_TRUE(screen.IsEnabled());
    EXPECT_FALSE(screen.IsTransitioningOut());
}

TEST_F(InterfaceScreen, ComesFromTheStartAfterItWasHiddenOnItsWayIn)
{
    // Builds a component whose way in widens it from 0 to 50 within the given time.
    const auto growing = [](const std::string& id, const std::string& milliseconds)
    {
        return "<component type='ComponentVisual' Id='" + id +
               "'><animation name='TransitionIn'><keyframe timeMillis='0'><keyframeValue property='width' value='0'/>"
               "</keyframe><keyframe timeMillis='" +
               milliseconds + "'><keyframeValue property='width' value='50'/></keyframe></animation></component>";
    };
    // "shade" is finished after 50 ms, but "panel" needs 2000 ms and so keeps the screen on its
    // way in when it is hidden.
    ComponentScreen& screen = ShowContents(growing("shade", "50") + growing("panel", "2000"));
    auto& shade = *screen.FindComponent<ComponentVisual>("shade");
    RunFrames(10);
    EXPECT_EQ(shade.width, 50);
    screen.SetEnabled(false);
    // Clears the width by hand, so that a width of 50 at the end can come just from the animation
    // playing once more from its start.
    shade.width = 0;
    screen.SetEnabled(true);
    RunFrames(10);
    EXPECT_EQ(shade.width, 50);
}

TEST_F(InterfaceScreen, FollowsTheSizeOfTheWindow)
{
    ComponentScreen& screen =
        ShowContents("<component type='ComponentVisual' Id='all'><property name='dock' value='Fill'/></component>");
    EXPECT_EQ(screen.FindChild("all")->GetScreenRect(), (Rectangle{0, 0, 800, 600}));
    GetRenderer().SetViewport({0, 0, 1600, 1200});
    RunFrames(3);
    EXPECT_EQ(screen.FindChild("all")->GetScreenRect(), (Rectangle{0, 0, 1600, 1200}));
    // Sets the window back to the size it had at first, which also covers the case of a window
    // that shrinks.
    GetRenderer().SetViewport({0, 0, 800, 600});
    RunFrames(3);
    EXPECT_EQ(screen.FindChild("all")->GetScreenRect(), (Rectangle{0, 0, 800, 600}));
}

TEST_F(InterfaceScreen, IsLaidOutButStandsStillBelowADialog)
{
    AddFile("interfacetest/screens/question.uiscreen", "<component type='ComponentScreenDialog' Id='question'/>");
    ComponentScreen& screen = ShowContents("<component type='ComponentVisual' Id='all'>"
                                           "<property name='dock' value='Fill'/>"
                                           "<component type='UIModifierRotate' Id='rotate'/></component>");
    const auto& all = *screen.FindComponent<ComponentVisual>("all");
    Show("question");
    // Taken after the dialog is shown, because the modifier may still turn the component before
    // that. Exact equality is right below: a component that stands still is not written to.
    const float angle = all.rotation->z;
    GetRenderer().SetViewport({0, 0, 1600, 1200});
    RunFrames(3);
    EXPECT_EQ(all.GetScreenRect().Size(), (Vector2{1600, 1200}));
    EXPECT_EQ(all.rotation->z, angle);
    GetRenderer().SetViewport({0, 0, 800, 600});
    manager.RemoveScreenByName("question");
    RunFrames(3);
    // Once the dialog is gone the modifier has to go on, which also proves that it was working at
    // all and the equality above was no accident.
    EXPECT_NE(all.rotation->z, angle);
}

TEST_F(InterfaceScreen, DrawsWhatLiesBelowARenderTargetOnItsLayer)
{
    ComponentScreen& screen = ShowContents("<component type='ComponentRenderTarget' Id='target'><property "
                                           "name='renderTargetLayerName' value='top'/><component type='ComponentQuad' "
                                           "Id='box'/></component>");
    const std::vector<Component*> box{screen.FindDescendant("box")};
    EXPECT_EQ(manager.GetLayers().Find(2)->GetComponents(), box);
    // Without a layer name the target no longer puts its descendants on layer 2, which must be
    // empty after the next frame. The box then gets there by a layer name of its own.
    screen.FindChild("target")->FindProperty("renderTargetLayerName")->FromString("");
    RunFrames();
    EXPECT_TRUE(manager.GetLayers().Find(2)->IsEmpty());
    box[0]->FindProperty("layerName")->FromString("Notices"); // the same layer's other name
    RunFrames();
    EXPECT_EQ(manager.GetLayers().Find(2)->GetComponents(), box);

    const GameCore::GameCoreEntity* layer = manager.FindEntityByPath("$ROOT_Layer$.top");
    ASSERT_TRUE(layer);
    EXPECT_EQ(layer->GetPropertyMap().Find(PropertyId("layerIndex"))->ToString(), "2");

    // The copy is added but no frame is run, so its rectangle has to be right straight away.
    const auto copy = StaticCast<Component>(screen.FindChild("target")->Clone());
    screen.AddChild(copy);
    EXPECT_EQ(copy->GetScreenRect(), screen.FindChild("target")->GetScreenRect()) << "before it is loaded";
}

TEST_F(InterfaceScreen, ShowsDataFromADataSource)
{
    const SmartPtr<VelloUI::DataSource> player = VelloUI::DataSource::GetOrCreate("player");
    player->Edit().Child("size").Set(30);
    // The data source is created and given a size before the screen exists, so the binding must
    // pick up a value that is already there. "isShown" and "colours" do not exist yet and are
    // added later.
    ComponentScreen& screen = ShowContents(
        "<component type='ComponentDataSource' Id='data'><property name='dataSource' value='player'/></component>"
        "<component type='ComponentVisual' Id='a'><DataSourceBindings>"
        "  <Property name='width' path='@(data).size'/><Property name='enabled' path='@(data).isShown'/>"
        "  <Property name='colour' path='@(data).colours[1]'/></DataSourceBindings></component>");
    const auto& a = static_cast<ComponentVisual&>(*screen.FindChild("a"));
    EXPECT_EQ(a.width, 30);

    player->Edit().Child("isShown").Set(false);
    RunFrames(2);
    EXPECT_FALSE(a.IsEnabled());
    {
        // The block ends the life of the edit object before frames are run. The size is set as the
        // text "70" and must arrive as the number 70.
        VelloUI::DataSourceEdit edit = player->Edit();
        edit.Child("isShown").Set(true);
        edit.Child("size").Set("70");
        edit.Child("colours").Append("blue");
        // Indices in a path count from 0, so colours[1] is this second entry and not "blue".
        edit.Child("colours").Append("255,0,0,255");
    }
    RunFrames(3);
    EXPECT_TRUE(a.IsEnabled());
    EXPECT_EQ(a.width, 70);
    EXPECT_EQ(a.colour, ColourRed);
}

TEST_F(InterfaceScreen, NotifiesItsComponentsOfANewLanguage)
{
    // A component that does nothing but count the calls, which makes a missing and a repeated
    // notification both visible.
    struct Listener : Component
    {
        void OnStringTableChanged() override { ++count; }
        int count = 0;
    };
    ComponentScreen& screen = ShowContents("");
    const SmartPtr<Listener> listener = GameCore::MakeEntity<Listener>();
    screen.AddChild(listener);
    DeviceProperties::GetInstance().Set(DeviceProperties::LANGUAGE, "xx");
    EXPECT_EQ(listener->count, 0); // the tables are updated first
    RunFrames();
    EXPECT_EQ(listener->count, 1);
    RunFrames();
}
}
