/*
 * Tells the kind of connection from the routing tables that Linux keeps as text. GetNetworkStatus
 * looks for a usable default route in the IPv4 table, then in the IPv6 one, and the name of its
 * interface decides between mobile and local. IsOnThisMachine is independent of this and only
 * examines the text of an address.
 */
#include "platform/net/NetworkStatus.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>

namespace Net
{

namespace
{

constexpr unsigned long IsUp = 0x1;
constexpr unsigned long IsRejected = 0x200;

// Modems have names like "wwan0" and "ppp0".
bool IsMobile(std::string_view interface) { return interface.starts_with("ww") || interface.starts_with("ppp"); }

// The interface of the default route; empty when there is none.
std::string FindDefaultInterface(std::istream& routes, bool isVersion6)
{
    for (std::string line; std::getline(routes, line);)
    {
        std::istringstream stream(line);
        std::string interface, destination, prefix, flags, skipped;
        if (isVersion6)
        {
            stream >> destination >> prefix >> skipped >> skipped >> skipped >> skipped >> skipped >> skipped >>
                flags >> interface;
            // Zeros alone don't make a default route here: ::/8 has the same destination, but the
            // prefix 08.
            if (prefix != "00")
                continue;
        }
        else
            stream >> interface >> destination >> skipped >> flags;
        const unsigned long bits = std::strtoul(flags.c_str(), nullptr, 16);
        // This also drops the heading of the IPv4 table: its word "Flags" parses as 0xF, which
        // contains IsUp, but "Destination" isn't made of zeros.
        const bool leadsAnywhere = destination.find_first_not_of('0') == std::string::npos && !destination.empty();
        if (leadsAnywhere && (bits & IsUp) && !(bits & IsRejected) && interface != "lo")
            return interface;
    }
    return {};
}

}

NetworkStatus GetNetworkStatus(const std::filesystem::path& routes)
{
    std::ifstream version4(routes / "route"), version6(routes / "ipv6_route");
    std::string interface = FindDefaultInterface(version4, false);
    if (interface.empty())
        interface = FindDefaultInterface(version6, true);
    if (interface.empty())
        return NetworkStatus::NotReachable;
    return IsMobile(interface) ? NetworkStatus::ReachableByMobileNetwork : NetworkStatus::ReachableByLocalNetwork;
}

bool IsOnThisMachine(std::string_view address)
{
    if (const size_t scheme = address.find("://"); scheme != std::string_view::npos)
        address.remove_prefix(scheme + 3);
    const std::string_view host = address.substr(0, address.find_first_of(":/"));
    // Without this check, a name like 127.example.com would pass as a loopback address.
    const bool isNumber = host.find_first_not_of("0123456789.") == std::string_view::npos;
    return host == "localhost" || (isNumber && host.starts_with("127."));
}

}
