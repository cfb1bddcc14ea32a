/*
 * Runs small TCP servers on the loopback interface for tests. One thread accepts connections and
 * hands each to a thread of its own, which calls the given function and then closes the
 * connection. Waiting is cut into short slices, so that every thread soon notices isEnding and the
 * destructor can join it. The HTTP and DNS servers supply that function and guard their answers
 * with a mutex, because tests change them while connections are being served.
 */
#include "tests/support/TestServer.h"

#include "platform/net/DnsPacket.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <utility>

// Also returns false when the server is stopping, even if all bytes were sent.
bool TestServer::Connection::Send(std::string_view bytes)
{
    while (!bytes.empty() && !isEnding)
    {
        pollfd state{descriptor, POLLOUT, 0};
        if (poll(&state, 1, 10) == 0)
            continue;
        // MSG_DONTWAIT sends only what fits now, so the loop continues with the rest. MSG_NOSIGNAL
        // turns a closed connection into an error instead of a signal that would end the test
        // program.
        const ssize_t sent = send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
        if (sent <= 0)
            return false;
        bytes.remove_prefix(size_t(sent));
    }
    return !isEnding;
}

// Adds up to 4096 bytes per call, so callers repeat it until they have enough. False means closed,
// failed or stopping.
bool TestServer::Connection::Receive(std::string& to)
{
    pollfd state{descriptor, POLLIN, 0};
    while (poll(&state, 1, 10) == 0)
        if (isEnding)
            return false;
    char buffer[4096];
    const ssize_t received = recv(descriptor, buffer, sizeof buffer, 0);
    if (received > 0)
        to.append(buffer, size_t(received));
    return received > 0;
}

// Sleeps in steps of 5 ms and rounds up: 12 ms become three steps, or 15 ms.
void TestServer::Connection::Wait(int milliseconds)
{
    for (int passed = 0; passed < milliseconds && !isEnding; passed += 5)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

TestServer::TestServer(std::function<void(Connection&)> serve) : serve(std::move(serve))
{
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 16);
    // The address was bound with port 0, which lets the system choose a free one; this reads its
    // choice. The thread starts last, when listener and port are set.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    acceptor = std::thread(&TestServer::Accept, this);
}

// The acceptor is joined first because it alone adds to threads; after that, the list can be
// walked without a lock.
TestServer::~TestServer()
{
    isEnding = true;
    acceptor.join();
    for (std::thread& thread : threads)
        thread.join();
    close(listener);
}

void TestServer::Accept()
{
    while (!isEnding)
    {
        pollfd state{listener, POLLIN, 0};
        if (poll(&state, 1, 10) <= 0)
            continue;
        const int descriptor = accept(listener, nullptr, nullptr);
        // Several connections can be in serve at once, so it must protect whatever they share.
        threads.emplace_back(
            [this, descriptor]
            {
                Connection connection(descriptor, isEnding);
                serve(connection);
                shutdown(descriptor, SHUT_RDWR);
                close(descriptor);
            });
    }
}

// Each line in headers must end with \r\n, because the next header follows directly.
std::string HttpTestServer::Format(int status, std::string_view body, std::string_view headers)
{
    return "HTTP/1.1 " + std::to_string(status) + " Said\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" +
           std::string(headers) + "Connection: close\r\n\r\n" + std::string(body);
}

void HttpTestServer::Set(const std::string& path, Answer answer)
{
    const std::lock_guard lock(mutex);
    answers[path] = std::move(answer);
}

void HttpTestServer::SetBody(const std::string& path, std::string body)
{
    Set(path, [body = std::move(body)](const Request&, TestServer::Connection& connection)
        { connection.Send(Format(200, body)); });
}

std::vector<HttpTestServer::Request> HttpTestServer::TakeRequests()
{
    const std::lock_guard lock(mutex);
    return std::exchange(requests, {});
}

// Only a request that arrived completely is recorded and answered.
void HttpTestServer::Serve(TestServer::Connection& connection)
{
    std::string received;
    size_t end = std::string::npos;
    while ((end = received.find("\r\n\r\n")) == std::string::npos)
        if (!connection.Receive(received))
            return;
    Request request;
    // The head keeps its last line end; the body may already have begun in the same bytes.
    request.head = received.substr(0, end + 2);
    request.body = received.substr(end + 4);
    request.method = request.head.substr(0, request.head.find(' '));
    // For "GET /a HTTP/1.1", the path starts at 4 and ends before the space at 6.
    const size_t path = request.method.size() + 1;
    request.path = request.head.substr(path, request.head.find(' ', path) - path);
    // The header must be spelled exactly like this, otherwise the body counts as empty. 16 is the
    // length of the searched text.
    const size_t length = request.head.find("Content-Length: ");
    const size_t size = length == std::string::npos ? 0 : std::strtoul(request.head.c_str() + length + 16, nullptr, 10);
    while (request.body.size() < size)
        if (!connection.Receive(request.body))
            return;

    // The answer is copied under the lock but called without it, so a slow one doesn't block other
    // connections, and it may call Set itself.
    Answer answer;
    {
        const std::lock_guard lock(mutex);
        requests.push_back(request);
        if (const auto found = answers.find(request.path); found != answers.end())
            answer = found->second;
    }
    if (answer)
        answer(request, connection);
    else
        connection.Send(Format(404, "nothing here"));
}

void DnsTestServer::Set(std::map<std::string, std::string> newRecords)
{
    const std::lock_guard lock(mutex);
    records = std::move(newRecords);
}

// DNS over TCP puts the length in front, high byte first: the bytes 1 and 44 mean 300, so 302 are
// awaited. The question packet becomes the reply, without added answers if the name is unknown.
void DnsTestServer::Serve(TestServer::Connection& connection)
{
    std::string received;
    while (received.size() < 2 || received.size() < 2 + (size_t(uint8_t(received[0])) << 8 | uint8_t(received[1])))
        if (!connection.Receive(received))
            return;
    Net::DnsPacket packet = Net::DnsPacket::Read(std::string_view(received).substr(2)).value();
    {
        const std::lock_guard lock(mutex);
        if (const auto found = records.find(packet.questions[0].name); found != records.end())
        {
            constexpr uint16_t Alias = 5;
            // The alias target is in wire format: a length byte, five letters and a final zero, 7
            // bytes in all. The explicit size keeps that zero.
            packet.answers.push_back({found->first, Alias, Net::DnsPacket::ClassInternet, 60, {"\5other\0", 7}});
            // A single length byte precedes the text, which limits it to 255 bytes.
            packet.answers.push_back({"other.", Net::DnsPacket::TypeTxt, Net::DnsPacket::ClassInternet, 60,
                                      char(found->second.size()) + found->second});
        }
    }
    const std::string bytes = packet.Write().value();
    connection.Send(std::string{char(bytes.size() >> 8), char(bytes.size())} + bytes);
}
