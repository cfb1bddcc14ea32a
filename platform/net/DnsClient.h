#pragma once

#include "platform/net/DnsPacket.h"

#include <chrono>
#include <functional>
#include <memory>

namespace Net
{

// Asks a name server over TCP, from frame to frame: no call waits for it.
class DnsClient
{
public:
    // With an empty message when no sound answer to the question came in time.
    using Callback = std::function<void(const DnsPacket&)>;

    // An IPv4 address, with a port or without: "192.0.2.1", "127.0.0.1:5353". The time is for each step of a query.
    explicit DnsClient(std::string server, std::chrono::milliseconds patience = std::chrono::seconds(4));
    ~DnsClient(); // what is under way is forgotten

    void Ask(const DnsPacket& message, Callback callback);

    // Once a frame: calls the callbacks of what is over, each once. They may ask more, but not end the client.
    void Update();

private:
    class Query;

    const std::string server;
    const std::chrono::milliseconds patience;
    std::vector<std::unique_ptr<Query>> queries;
};

}
