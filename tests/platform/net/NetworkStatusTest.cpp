/*
 * Writes small route tables into a temporary folder and checks which kind of network
 * GetNetworkStatus reads from them, then checks which addresses IsOnThisMachine takes for this
 * machine.
 */
#include "platform/net/NetworkStatus.h"

#include "tests/support/TestFolder.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace Net;

TEST(NetworkStatus, FollowsTheSystemsRoutes)
{
    const char* const Head = "Iface\tDestination\tGateway\tFlags\n";
    const char* const Local = "00000000000000000000000000000001 80 0 00 0 0 0 0 80200001 lo\n";
    const char* const Rejected = "00000000000000000000000000000000 00 0 00 0 0 0 0 00200200 lo\n";
    const char* const Version6 = "00000000000000000000000000000000 00 0 00 0 0 0 0 00000003 eth0\n";
    const struct
    {
        std::string version4, version6;
        NetworkStatus status;
    } cases[] = {
        {"", "", NetworkStatus::NotReachable},
        {"eth0\t000200C0\t00000000\t0001\n", std::string(Local) + Rejected, NetworkStatus::NotReachable},
        {"eth0\t00000000\t010200C0\t0003\n", "", NetworkStatus::ReachableByLocalNetwork},
        {"eth0\t00000000\t010200C0\t0000\n", Version6, NetworkStatus::ReachableByLocalNetwork},
        {"wwan0\t00000000\t010200C0\t0003\n", Version6, NetworkStatus::ReachableByMobileNetwork},
    };
    const TestFolder folder;
    // The last case has wwan0 in the first table and eth0 in the second and still expects the
    // mobile network, so the first table decides when both have a route.
    for (const auto& [version4, version6, status] : cases)
    {
        // Each temporary stream is closed at the end of its statement, so both files are complete,
        // and free of the previous case's rows, before they are read.
        std::ofstream(folder / "route") << Head << version4;
        std::ofstream(folder / "ipv6_route") << version6;
        EXPECT_EQ(GetNetworkStatus(folder / ""), status) << version4 << version6;
    }
}

TEST(NetworkStatus, KnowsThisMachine)
{
    for (const char* address : {"http://127.0.0.1:80/conf/", "https://localhost/", "127.0.0.1:53"})
        EXPECT_TRUE(IsOnThisMachine(address)) << address;
    // Some of these merely begin like 127. or localhost, so comparing prefixes isn't enough.
    for (const char* address : {"http://127.example/", "https://localhost.example/", "192.0.2.1", ""})
        EXPECT_FALSE(IsOnThisMachine(address)) << address;
}
