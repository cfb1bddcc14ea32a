#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace App
{

// Receives links while the program runs. When it is started again, the second program passes on its link, or an empty
// one, and ends.
class LinkPort
{
public:
    LinkPort() = default;
    LinkPort(const LinkPort&) = delete;
    LinkPort& operator=(const LinkPort&) = delete;
    ~LinkPort() { Close(); }

    void Open(const std::filesystem::path& folder); // the program's own one
    void Close();                                   // from now on, a second program has to wait for the end of this one
    std::optional<std::string> Take();              // the next link

    static bool Send(const std::filesystem::path& folder, const std::string& link); // false if no program listens

private:
    std::filesystem::path file;
    int port = -1;
};

}
