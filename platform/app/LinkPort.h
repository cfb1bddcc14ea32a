#pragma once

#include <filesystem>
#include <string>

namespace App
{

// Receives links while the program runs: when the desktop starts it again with one, the second program passes it on.
class LinkPort
{
public:
    LinkPort() = default;
    LinkPort(const LinkPort&) = delete;
    LinkPort& operator=(const LinkPort&) = delete;
    ~LinkPort();

    void Open(const std::filesystem::path& folder); // the program's own one
    std::string Take();                             // the next link; empty if there is none

    static bool Send(const std::filesystem::path& folder, const std::string& link); // false if no program listens

private:
    std::filesystem::path file;
    int port = -1;
};

}
