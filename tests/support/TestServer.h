#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A server on a free port of this machine that gives any answer that a test needs. Every connection has its own thread,
// so an answer can take a long time or never end.
class TestServer
{
public:
    class Connection
    {
    public:
        Connection(int descriptor, const std::atomic<bool>& isEnding) : descriptor(descriptor), isEnding(isEnding) {}

        bool Send(std::string_view bytes); // false if the other side has disconnected
        bool Receive(std::string& to);     // appends the next bytes
        void Wait(int milliseconds);       // returns early if the server is stopped

    private:
        const int descriptor;
        const std::atomic<bool>& isEnding;
    };

    explicit TestServer(std::function<void(Connection&)> serve);
    ~TestServer();

    int port = 0;
    std::string GetAddress() const { return "127.0.0.1:" + std::to_string(port); }

private:
    void Accept();

    const std::function<void(Connection&)> serve;
    int listener = -1;
    std::atomic<bool> isEnding = false;
    std::mutex mutex;
    std::vector<std::thread> threads;
    std::thread acceptor;
};

// Answers requests by path; all other paths are not found. Paths can be changed at any time.
class HttpTestServer
{
public:
    struct Request
    {
        std::string method;
        std::string path;
        std::string head; // all lines before the body
        std::string body;
    };
    using Answer = std::function<void(const Request&, TestServer::Connection&)>;

    static std::string Format(int status, std::string_view body, std::string_view headers = "");

    void Set(const std::string& path, Answer answer);
    void SetBody(const std::string& path, std::string body);
    std::string GetUrl(const std::string& path) const { return "http://" + server.GetAddress() + path; }
    std::vector<Request> TakeRequests(); // requests since the last call

private:
    void Serve(TestServer::Connection& connection);

    std::mutex mutex;
    std::map<std::string, Answer> answers;
    std::vector<Request> requests;
    TestServer server{[this](TestServer::Connection& connection) { Serve(connection); }};
};

// A name server with one text per name. Each name is an alias, so that the text comes second.
class DnsTestServer
{
public:
    void Set(std::map<std::string, std::string> newRecords);
    std::string GetAddress() const { return server.GetAddress(); }

private:
    void Serve(TestServer::Connection& connection);

    std::mutex mutex;
    std::map<std::string, std::string> records;
    TestServer server{[this](TestServer::Connection& connection) { Serve(connection); }};
};
