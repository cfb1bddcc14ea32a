#pragma once

#include "platform/net/DnsPacket.h"

#include <chrono>
#include <functional>
#include <memory>

namespace Net
{

// Queries a name server over TCP without blocking.
class DnsClient
{
public:
    // The message is empty if no valid answer came in time.
    using Callback = std::function<void(const DnsPacket&)>;

    // An IPv4 address with an optional port: "192.0.2.1", "127.0.0.1:5353". The patience applies to connecting, to
    // the answer's length and to the answer separately.
    explicit DnsClient(std::string server, std::chrono::milliseconds patience = std::chrono::seconds(4));
    ~DnsClient(); // drops pending queries without calling back

    void Ask(const DnsPacket& message, Callback callback);

    // Call it once a frame. It runs the callbacks, which can send more queries but mustn't destroy the client.
    void Update();

private:
    class Query;

    const std::string server;
    const std::chrono::milliseconds patience;
    std::vector<std::unique_ptr<Query>> queries;
};

}
