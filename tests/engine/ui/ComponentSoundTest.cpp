/*
 * Checks that sounds start and stop with their component and by script commands. The fixture
 * mounts the content folder, starts the shared SoundBank and puts a ComponentSound below a parent;
 * the tests then count the inputs of the effects mixer to learn how many sounds are playing.
 */
#include "engine/ui/components/ComponentSound.h"

#include "engine/audio/SoundBank.h"
#include "engine/core/FileRoots.h"
#include "engine/ui/animation/UICallback.h"
#include "engine/ui/core/UserInterfaceManager.h"
#include "engine/ui/files/VelloUIProjectConfiguration.h"
#include "tests/support/TestDevice.h"

#include <gtest/gtest.h>

namespace Tavrel
{
namespace
{
class ComponentSoundTest : public testing::Test
{
protected:
    ComponentSoundTest()
    {
        // The bank gets its sounds from this folder, so it must be mounted before Init and stay
        // until after Shutdown.
        FileSystem::GetInstance().Mount(MakeFolderRoot(PROJECT_FOLDER "/content", true), "content", 0);
        bank.Init();
        sound->soundEffect = "jetpack_loop";
        parent->AddChild(sound);
        sound->Load(false);
    }
    ~ComponentSoundTest() override
    {
        bank.Shutdown();
        FileSystem::GetInstance().Unmount("content");
    }

    size_t CountSounds() const { return bank.GetEffectsMixer()->GetInputCount(); }

    // Members are created in this order, so the device and the interface manager exist before the
    // components.
    TestDevice device;
    UserInterfaceManager uiManager{VelloUIProjectConfiguration(), "~base"};
    SoundBank& bank = SoundBank::GetInstance();
    SmartPtr<Component> parent = GameCore::MakeEntity<Component>();
    SmartPtr<ComponentSound> sound = GameCore::MakeEntity<ComponentSound>();
};
}

TEST_F(ComponentSoundTest, PlaysOnceEachTimeItIsEnabled)
{
    sound->Update(0.1f);
    sound->Update(0.1f);
    EXPECT_EQ(CountSounds(), 1u);
    sound->soundEffect = "ui_fill_loop"; // takes effect the next time
    sound->enabled = false;
    EXPECT_EQ(CountSounds(), 0u);
    // An update while disabled mustn't start the sound again.
    sound->Update(0.1f);
    EXPECT_EQ(CountSounds(), 0u);
    sound->enabled = true;
    sound->Update(0.1f);
    EXPECT_EQ(CountSounds(), 1u);
    // Leaving the parent silences the sound, although the test still holds the component.
    sound->RemoveFromParent();
    EXPECT_EQ(CountSounds(), 0u);
}

TEST_F(ComponentSoundTest, ScriptsPlayAndStopSoundsByName)
{
    const auto call = [&](const char* function, std::initializer_list<DefaultId> arguments)
    {
        const UICallback* callback = UICallback::Find(EventCommandId(function));
        ASSERT_TRUE(callback) << function;
        // The parent has no sound of its own to play; the names in the arguments decide what is
        // heard.
        callback->Execute(parent.Get(), {arguments.begin(), arguments.size()});
    };
    for (int i = 0; i < 3; ++i)
        call("PlaySound", {DefaultId("jetpack_loop")});
    EXPECT_EQ(CountSounds(), 3u);
    // Without a second argument one of the three sounds stops; with "true" the remaining two stop
    // together.
    call("StopSound", {DefaultId("jetpack_loop")});
    EXPECT_EQ(CountSounds(), 2u);
    call("StopSound", {DefaultId("jetpack_loop"), DefaultId("true")});
    EXPECT_EQ(CountSounds(), 0u);
    call("PlayMusic", {DefaultId("music/menu"), DefaultId("0.1")});
    EXPECT_TRUE(bank.IsMusicPlaying());
}
}
