/*
 * Passes links from a second run of the program to the first through a Unix datagram socket, whose
 * file lies in a folder known to both. Open binds the socket, Take polls it without blocking, and
 * Send addresses it from the other process. A datagram holds one link, so links need no
 * separators.
 */
#include "platform/app/LinkPort.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <utility>

namespace App
{

namespace
{

constexpr const char* FileName = "links";
// Take cuts longer links to this size, as recv drops the rest of a datagram.
constexpr size_t LongestLink = 2048;

// Socket addresses are short, so long paths go through the folder's descriptor.
template <typename Function>
bool WithAddress(const std::filesystem::path& folder, Function use)
{
    const int descriptor = open(folder.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return false;
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    const std::string path = "/proc/self/fd/" + std::to_string(descriptor) + "/" + FileName;
    // The path, such as "/proc/self/fd/5/links", must fit into sun_path. The zeros around it end
    // the string.
    std::copy(path.begin(), path.end(), address.sun_path);
    const bool isDone = use(reinterpret_cast<const sockaddr*>(&address), socklen_t(sizeof address));
    // The path leads through the descriptor, so it stays open until the call is done.
    close(descriptor);
    return isDone;
}

int OpenSocket() { return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0); }

}

void LinkPort::Close()
{
    if (port < 0)
        return;
    close(std::exchange(port, -1));
    unlink(file.c_str());
}

void LinkPort::Open(const std::filesystem::path& folder)
{
    file = folder / FileName;
    unlink(file.c_str()); // left by a program that was killed
    port = OpenSocket();
    WithAddress(folder, [this](const sockaddr* address, socklen_t size)
                { return port >= 0 && bind(port, address, size) == 0; });
}

std::optional<std::string> LinkPort::Take()
{
    std::string link(LongestLink, '\0');
    const ssize_t size = port < 0 ? -1 : recv(port, link.data(), link.size(), 0);
    // An empty link has size 0 and is returned as such; nothing is returned when none waits.
    if (size < 0)
        return {};
    link.resize(size_t(size));
    return link;
}

bool LinkPort::Send(const std::filesystem::path& folder, const std::string& link)
{
    const int sender = OpenSocket();
    const bool isSent = WithAddress(
        folder, [&](const sockaddr* address, socklen_t size)
        { return sender >= 0 && sendto(sender, link.data(), link.size(), 0, address, size) == ssize_t(link.size()); });
    if (sender >= 0)
        close(sender);
    return isSent;
}

}
