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

// Whether a request to the internet is worth a try. Only looks at the system's routes and sends nothing.
NetworkStatus GetNetworkStatus(const std::filesystem::path& routes = "/proc/net");

// Takes a URL or the address of a name server. A local server can be reached without a network.
bool IsOnThisMachine(std::string_view address);

}
