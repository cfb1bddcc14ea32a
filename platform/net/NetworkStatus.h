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

// Whether a request to the internet has a chance. Only checks the system's routes; doesn't send anything.
NetworkStatus GetNetworkStatus(const std::filesystem::path& routes = "/proc/net");

// Takes a URL or the address of a name server. A local server can be reached without a network.
bool IsOnThisMachine(std::string_view address);

}
