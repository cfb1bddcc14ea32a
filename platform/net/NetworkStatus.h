#pragma once

#include <filesystem>
#include <string_view>

namespace Net
{

enum class NetworkStatus
{
    NotReachable,
    ReachableByLocalNetwork,
    ReachableByMobileNetwork
};

// Whether it is worth trying to reach the internet, by the routes that the system has. Nothing is sent.
NetworkStatus GetNetworkStatus(const std::filesystem::path& routes = "/proc/net");

// A server on this machine needs no network.
bool IsOnThisMachine(std::string_view address); // of a URL, or of a name server

}
