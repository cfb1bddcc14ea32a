/*
 * Checks that the values in a CloudKeyStore belong to the player's account and not to the device.
 * A folder mounted as "save" plays the device, and the path given to the store plays the account,
 * where an empty path means that nobody is signed in. The test changes both in turn and looks at
 * which values follow.
 */
#include "engine/platform/ios/CloudKeyStore.h"

#include "engine/core/FileRoots.h"
#include "engine/core/MainThreadQueue.h"
#include "engine/platform/ios/UserDeviceSettings.h"
#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <thread>

using namespace Tavrel;

namespace
{
// Sixty short rounds: the sleep lets other threads work, and RunPending then runs what they have
// posted to the main thread.
void PassTime(CloudKeyStore& store)
{
    for (int i = 0; i < 60; ++i)
    {
        store.Update(0);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        MainThreadQueue::GetInstance().RunPending();
    }
}
}

TEST(CloudKeyStore, FollowsThePlayerNotTheDevice)
{
    const TestFolder folder;
    UserDeviceSettings settings;
    const auto useDevice = [&](const char* name)
    {
        FileSystem::GetInstance().Unmount("save");
        FileSystem::GetInstance().Mount(MakeFolderRoot((folder / name).c_str(), false), "save", 1);
    };
    useDevice("one");
    {
        CloudKeyStore store{std::filesystem::path()};
        store.SetValue("User", "ana");
        store.SetValue("Users", "ana,ben");
        EXPECT_EQ(store.GetValue("User"), "ana");
    }
    {
        CloudKeyStore store(folder / "cloud"); // now she has an account, which gets the values that are known so far
        PassTime(store);
        EXPECT_TRUE(store.HasAccount());
        EXPECT_EQ(store.GetAccountChange(), CloudKeyStore::AccountChange::SignedIn);
        EXPECT_EQ(store.GetValue("User"), "ana");
        store.SetValue("User2", "7");
        PassTime(store);
    }
    // This device has no values of its own yet, so both must come from the cloud folder.
    useDevice("two");
    {
        CloudKeyStore store(folder / "cloud");
        PassTime(store);
        EXPECT_EQ(store.GetValue("User"), "ana");
        EXPECT_EQ(store.GetValue("User2"), "7");
    }
    // Device one last saw an account. Starting without one counts as signing out, and the values
    // kept there must not show any more.
    useDevice("one");
    CloudKeyStore store{std::filesystem::path()}; // signed out
    EXPECT_EQ(store.GetAccountChange(), CloudKeyStore::AccountChange::SignedOut);
    EXPECT_EQ(store.GetValue("User"), "");
    EXPECT_EQ(store.GetValue("Users"), "");
    FileSystem::GetInstance().Unmount("save");
}
