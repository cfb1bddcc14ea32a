#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace App
{

// Facts about the device and its owner's settings.
struct DeviceFacts
{
    std::string systemVersion; // version of the distribution, or else of the kernel
    std::string kernelName;    // "Linux"
    std::string kernelRelease; // "6.1.0-13-amd64"
    std::string kernelVersion; // when and how it was built
    std::string name;          // name of the host
    std::string machine;       // the processor's architecture
    std::string manufacturer;
    std::string country;           // "MX"; empty when unknown
    std::string locale;            // "es_MX"
    std::string preferredLanguage; // "es-MX"
    uint64_t memoryMebibytes = 0;

    static DeviceFacts Read();
};

std::vector<std::string> LocalAddresses(); // IPv4, of all interfaces

}
