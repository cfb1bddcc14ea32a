#include "platform/app/Device.h"

#include <SDL.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <netinet/in.h>
#include <sys/utsname.h>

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

// Distributions without numbered releases have none.
std::string DistributionVersion()
{
    std::ifstream stream("/etc/os-release");
    for (std::string line; std::getline(stream, line);)
        if (line.starts_with("VERSION_ID="))
        {
            std::erase(line, '"');
            return line.substr(line.find('=') + 1);
        }
    return {};
}

void ReadLocale(DeviceFacts& facts)
{
    SDL_Locale* locales = SDL_GetPreferredLocales();
    if (locales && locales->language)
    {
        facts.locale = facts.preferredLanguage = locales->language;
        if (locales->country)
        {
            facts.country = locales->country;
            facts.locale += "_" + facts.country;
            facts.preferredLanguage += "-" + facts.country;
        }
    }
    else
        facts.locale = facts.preferredLanguage = "en";
    SDL_free(locales);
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
