/*
 * Collects facts about a Linux system and its user's language, and lists the IPv4 addresses of its
 * interfaces. DeviceFacts::Read combines uname, /etc/os-release, a DMI file, SDL's memory size and
 * the locale variables of the environment. Text files that can't be read give empty strings; the
 * kernel's release then stands in for the distribution's version, and "en" for a missing locale.
 */
#include "platform/app/Device.h"

#include <SDL.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <netinet/in.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <fstream>

namespace App
{

namespace
{

std::string FirstLine(const char* file)
{
    std::string line;
    std::ifstream stream(file);
    std::getline(stream, line);
    return line;
}

// Distributions without numbered releases have no version.
std::string DistributionVersion()
{
    std::ifstream stream("/etc/os-release");
    for (std::string line; std::getline(stream, line);)
        if (line.starts_with("VERSION_ID="))
        {
            // VERSION_ID="12" loses its quotes first, so that the part after the equals sign is a
            // plain 12.
            std::erase(line, '"');
            return line.substr(line.find('=') + 1);
        }
    return {};
}

// Returns "es_MX" for "es_MX.UTF-8:es"
std::string FirstLocale(const char* variable)
{
    const char* value = std::getenv(variable);
    const std::string locales = value ? value : "";
    // Without one of these characters the search gives npos, and the whole value is kept.
    return locales.substr(0, locales.find_first_of(".@:"));
}

// Like other programs: LC_ALL takes precedence over LANG, and LANGUAGE over both unless they are "C".
std::string MessageLocale()
{
    std::string locale;
    // The first variable with a value wins; one that is set but empty counts as unset.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (locale.empty())
            locale = FirstLocale(variable);
    // "C.UTF-8" ends up here too, since FirstLocale has cut it to "C". LANGUAGE isn't looked at in
    // this case.
    if (locale.empty() || locale == "C" || locale == "POSIX")
        return "en";
    const std::string preferred = FirstLocale("LANGUAGE");
    return preferred.empty() ? locale : preferred;
}

void ReadLocale(DeviceFacts& facts)
{
    const std::string locale = MessageLocale();
    facts.locale = facts.preferredLanguage = locale;
    // For "es_MX" the line is at 2, which gives "MX" and "es-MX". A plain "en" leaves the country
    // empty and both names alike.
    if (const size_t line = locale.find('_'); line != std::string::npos)
    {
        facts.country = locale.substr(line + 1);
        facts.preferredLanguage[line] = '-';
    }
}

}

DeviceFacts DeviceFacts::Read()
{
    DeviceFacts facts;
    utsname kernel{};
    uname(&kernel);
    facts.systemVersion = DistributionVersion();
    if (facts.systemVersion.empty())
        facts.systemVersion = kernel.release;
    facts.kernelName = kernel.sysname;
    facts.kernelRelease = kernel.release;
    facts.kernelVersion = kernel.version;
    facts.name = kernel.nodename;
    facts.machine = kernel.machine;
    facts.manufacturer = FirstLine("/sys/class/dmi/id/sys_vendor");
    facts.memoryMebibytes = uint64_t(SDL_GetSystemRAM());
    ReadLocale(facts);
    return facts;
}

std::vector<std::string> LocalAddresses()
{
    std::vector<std::string> addresses;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return addresses;
    // Interfaces without an address have a null ifa_addr, so it is tested before its family.
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next)
        if (entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET)
        {
            char text[INET_ADDRSTRLEN];
            inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr, text, sizeof text);
            addresses.emplace_back(text);
        }
    freeifaddrs(interfaces);
    return addresses;
}

}
