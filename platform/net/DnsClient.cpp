/*
 * Runs each question as a Query with its own TCP connection, which Update moves forward by at most
 * one send or receive per call. A Query first sends its length and message, then collects bytes
 * until the answer is complete, and is over after an answer, an error or a missed deadline. Update
 * takes the finished ones off the list before it runs their callbacks, so failures are reported
 * the same way as answers.
 */
#include "platform/net/DnsClient.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>

namespace Net
{

namespace
{

using Clock = std::chrono::steady_clock;

constexpr uint16_t NameServerPort = 53;

// Accepts numeric addresses only, because inet_pton doesn't resolve host names. Without a colon,
// substr(0, npos) is the whole text and the port is 53.
std::optional<sockaddr_in> ReadAddress(const std::string& server)
{
    const size_t colon = server.find(':');
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port =
        htons(colon == std::string::npos ? NameServerPort : uint16_t(std::atoi(server.c_str() + colon + 1)));
    if (inet_pton(AF_INET, server.substr(0, colon).c_str(), &address.sin_addr) != 1)
        return {};
    return address;
}

}

class DnsClient::Query
{
public:
    Query(const DnsClient& client, const DnsPacket& message, Callback callback)
        : request(message), callback(std::move(callback)), patience(client.patience)
    {
        const std::optional<std::string> written = request.Write();
        const std::optional<sockaddr_in> address = ReadAddress(client.server);
        // The connection stays -1 here, so the first Step ends the query and the callback gets an
        // empty packet.
        if (!written || !address)
            return;
        // Over TCP the message follows its length in two bytes, high byte first: 300 bytes are
        // announced as 1, 44.
        outgoing = {char(written->size() >> 8), char(written->size())};
        outgoing += *written;
        connection = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        connect(connection, reinterpret_cast<const sockaddr*>(&*address), sizeof *address); // poll reports the result
    }
    ~Query()
    {
        if (connection >= 0)
            close(connection);
    }
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    void Step()
    {
        // Whether outgoing is empty tells the phase: while bytes are left, wait until the socket
        // can be written, which also means it is connected; then wait for the answer.
        pollfd state{connection, short(outgoing.empty() ? POLLIN : POLLOUT), 0};
        // A negative descriptor must be caught here, since poll ignores it and the query would
        // only end at its deadline.
        if (connection < 0 || Clock::now() > deadline)
            isOver = true;
        else if (poll(&state, 1, 0) > 0)
            isOver = outgoing.empty() ? !Receive() : !Send();
    }
    bool IsOver() const { return isOver; }
    void Report() const { callback(response); }

private:
    // Both return false when there is nothing left to do.
    bool Send()
    {
        // The socket may take only a part, so the rest stays in outgoing for the next Step.
        // MSG_NOSIGNAL turns a closed connection into an error instead of a signal that ends the
        // program.
        const ssize_t sent = send(connection, outgoing.data(), outgoing.size(), MSG_NOSIGNAL);
        if (sent <= 0)
            return sent < 0 && errno == EAGAIN;
        outgoing.erase(0, size_t(sent));
        deadline = Clock::now() + patience;
        return true;
    }

    // An answer starts with its length and may arrive in pieces.
    bool Receive()
    {
        char buffer[4096];
        const ssize_t received = recv(connection, buffer, sizeof buffer, 0);
        // 0 means that the server closed the connection before the answer was complete.
        if (received <= 0)
            return received < 0 && errno == EAGAIN;
        const bool hadLength = incoming.size() >= 2;
        incoming.append(buffer, size_t(received));
        if (incoming.size() < 2)
            return true;
        // Only the arrival of the full length restarts the clock, so a server can't prolong the
        // wait by sending single bytes.
        if (!hadLength)
            deadline = Clock::now() + patience;
        // The casts keep bytes from 0x80 on from becoming negative. The bytes 1, 44 give 300, so
        // the answer is complete at 302 bytes.
        const size_t length = size_t(uint8_t(incoming[0])) << 8 | uint8_t(incoming[1]);
        if (incoming.size() < 2 + length)
            return true;
        std::optional<DnsPacket> read = DnsPacket::Read(std::string_view(incoming).substr(2, length));
        // An answer that is damaged or has another identifier leaves the response empty, and the
        // query ends all the same.
        if (read && read->identifier == request.identifier)
            response = std::move(*read);
        return false;
    }

    const DnsPacket request;
    const Callback callback;
    const std::chrono::milliseconds patience;
    DnsPacket response;
    int connection = -1;
    std::string outgoing; // bytes still to be sent
    std::string incoming;
    // Initialised from patience, which must therefore be declared before it.
    Clock::time_point deadline = Clock::now() + patience;
    bool isOver = false;
};

DnsClient::DnsClient(std::string server, std::chrono::milliseconds patience)
    : server(std::move(server)), patience(patience)
{
}

// Defined here because the vector of unique_ptr needs the complete Query to delete it.
DnsClient::~DnsClient() = default;

void DnsClient::Ask(const DnsPacket& message, Callback callback)
{
    queries.push_back(std::make_unique<Query>(*this, message, std::move(callback)));
}

void DnsClient::Update()
{
    for (const auto& query : queries)
        query->Step();
    // Stable, so queries that finish in the same call report in the order in which they were
    // asked.
    const auto over = std::stable_partition(queries.begin(), queries.end(), [](const auto& q) { return !q->IsOver(); });
    const std::vector<std::unique_ptr<Query>> finished(std::make_move_iterator(over),
                                                       std::make_move_iterator(queries.end()));
    // Must come before the callbacks: they may call Ask, which adds to queries and could move its
    // elements during a loop.
    queries.erase(over, queries.end());
    for (const auto& query : finished)
        query->Report();
}

}
