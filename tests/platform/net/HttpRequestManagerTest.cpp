/*
 * Runs the request manager against a local server whose handlers answer properly, badly or not at
 * all. A test registers handlers by path, then sends requests and polls Update until the callbacks
 * have run; Get does this for a single request and returns its response. Failures must arrive
 * through the same callback as good answers, with a status below 200 and a problem text. Update is
 * expected to return quickly, and callbacks to follow the order of sending.
 */
#include "platform/net/HttpRequestManager.h"

#include "tests/support/TestServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>

using namespace Net;
using namespace std::chrono_literals;
using Connection = TestServer::Connection;
using Received = HttpTestServer::Request;

namespace
{

class HttpRequestManagerTest : public testing::Test
{
protected:
    // Checks that no single call delays a frame.
    void Update()
    {
        const auto start = std::chrono::steady_clock::now();
        manager.Update();
        longestCall = std::max(longestCall, std::chrono::steady_clock::now() - start);
    }

    HttpResponse Get(HttpRequest request)
    {
        HttpResponse response;
        int calls = 0;
        manager.Send(std::move(request),
                     [&](const HttpRequest&, const HttpResponse& answer)
                     {
                         response = answer;
                         ++calls;
                     });
        // Allows at least 5 seconds, well above the timeout of 1 second that the tests of bad
        // answers set.
        for (int i = 0; i < 5000 && manager.HasPendingRequests(); ++i)
        {
            std::this_thread::sleep_for(1ms);
            Update();
        }
        // This Update runs even if nothing was pending to begin with, and it would reveal a
        // callback that is delivered twice.
        Update();
        EXPECT_EQ(calls, 1);
        return response;
    }

    // The server is declared before the manager and so outlives it when the fixture is destroyed.
    HttpTestServer server;
    HttpRequestManager manager;
    std::chrono::steady_clock::duration longestCall{};
};

}

TEST_F(HttpRequestManagerTest, SendsRequestsAndReadsAnswers)
{
    // The spaces around z are there to be trimmed: the header must come back as X-Y: z.
    server.Set("/good", [](const Received&, Connection& connection)
               { connection.Send(HttpTestServer::Format(201, "body", "Content-Type: text/plain\r\nX-Y:  z \r\n")); });
    manager.cookies = {"a=1", "b=2"};
    for (const auto& [method, name, body] : {std::tuple(HttpMethod::Get, "GET", ""),
                                             {HttpMethod::Post, "POST", "sent"},
                                             {HttpMethod::Put, "PUT", "sent"},
                                             {HttpMethod::Delete, "DELETE", ""}})
    {
        HttpRequest request{server.GetUrl("/good"), method};
        // X-Two has a second colon in its value, and X-Three contains a line break that would add
        // X-Four as a header of its own. These must be dropped while X-One still goes out.
        request.headers = {"X-One:1", "X-Two:http://b", "X-Three:1\r\nX-Four:4"};
        // The body is set for all four methods, but only POST and PUT are expected to deliver it.
        request.body = "sent";
        const HttpResponse response = Get(request);
        EXPECT_EQ(response.status, 201) << response.problem;
        EXPECT_EQ(response.body, "body");
        EXPECT_EQ(response.contentType, "text/plain");
        EXPECT_THAT(response.headers, testing::Contains("X-Y: z"));

        // Taking the requests also empties the list, so each round sees just its own.
        const std::vector<Received> received = server.TakeRequests();
        ASSERT_EQ(received.size(), 1u);
        EXPECT_EQ(received[0].method, name);
        EXPECT_EQ(received[0].body, body);
        EXPECT_THAT(received[0].head, testing::HasSubstr("X-One:1\r\n"));
        EXPECT_THAT(received[0].head, testing::HasSubstr("Cookie: a=1;b=2\r\n"));
        for (const char* refused : {"X-Two", "X-Three", "X-Four"})
            EXPECT_THAT(received[0].head, testing::Not(testing::HasSubstr(refused)));
    }
    EXPECT_LT(longestCall, 20ms); // much longer than needed, because the machine may be busy
}

// Each of these requests must end by itself, with a status that shows the error.
TEST_F(HttpRequestManagerTest, EndsEveryBadAnswer)
{
    // A redirect must not lead from the web to a local file.
    server.Set("/moved", [](const Received&, Connection& connection)
               { connection.Send(HttpTestServer::Format(302, "", "Location: file:///etc/hostname\r\n")); });
    // This path redirects to itself, so it ends only if the manager limits how far it follows or
    // how long it takes.
    server.Set("/ring", [this](const Received&, Connection& connection)
               { connection.Send(HttpTestServer::Format(302, "", "Location: " + server.GetUrl("/ring") + "\r\n")); });
    // Announces 1000 bytes, sends 9 and closes.
    server.Set("/cut", [](const Received&, Connection& connection)
               { connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nonly this"); });
    server.Set("/silent", [](const Received&, Connection& connection) { connection.Wait(10000); });
    server.Set("/slow",
               [](const Received&, Connection& connection)
               {
                   connection.Send("HTTP/1.1 200 OK\r\n\r\n");
                   // A byte every 50 ms means the connection is never idle for long, so the
                   // timeout has to cover the whole request and not just the gaps. The loop ends
                   // when the client has closed and Send fails.
                   while (connection.Send("."))
                       connection.Wait(50);
               });
    server.Set("/endless",
               [](const Received&, Connection& connection)
               {
                   connection.Send("HTTP/1.1 200 OK\r\n\r\n");
                   // The answer has no announced length, so the size limit must be applied while
                   // the data arrives.
                   while (connection.Send(std::string(10000, '.')))
                       ;
               });
    server.Set("/rubbish", [](const Received&, Connection& connection) { connection.Send("\1\2\3\r\n\r\n"); });
    for (const char* path : {"/moved", "/ring", "/cut", "/silent", "/slow", "/endless", "/rubbish"})
    {
        HttpRequest request{server.GetUrl(path)};
        request.timeoutSeconds = 1;
        const HttpResponse response = Get(request);
        EXPECT_LT(response.status, 0) << path;
        EXPECT_LE(response.body.size(), request.sizeLimit) << path;
        EXPECT_FALSE(response.problem.empty()) << path;
    }
    // A URL that is not accepted gives status 0, which sets it apart from the negative status of a
    // request that was tried and failed. A 404 is a complete answer and keeps its status.
    for (const char* url : {"", "file:///etc/hostname", "no url", "ftp://127.0.0.1/"})
        EXPECT_EQ(Get({url}).status, 0) << url;
    EXPECT_EQ(Get({server.GetUrl("/missing")}).status, 404);
    EXPECT_LT(Get({"http://127.0.0.1:1/"}).status, 0); // there is no server
}

TEST_F(HttpRequestManagerTest, AnswersInOrderExceptCancelledRequests)
{
    std::atomic<bool> isHeldBack = true;
    server.Set("/first",
               [&](const Received&, Connection& connection)
               {
                   // Sending nothing serves to notice a closed connection, so that the handler
                   // also ends after a cancelled request.
                   while (isHeldBack && connection.Send(""))
                       connection.Wait(5);
                   connection.Send(HttpTestServer::Format(200, "1"));
               });
    server.SetBody("/second", "2");
    std::string heard;
    const auto listen = [&](const HttpRequest&, const HttpResponse& response) { heard += response.body; };
    for (const char* path : {"/first", "/second"})
        manager.Send({server.GetUrl(path)}, listen);
    // Only the second answer can have arrived at this point, because the first is held back.
    // Update is not called during these waits, so transfers must make progress without it.
    while (manager.GetReceivedBytes() == 0)
        std::this_thread::sleep_for(1ms);
    isHeldBack = false;
    while (manager.GetReceivedBytes() < 2)
        std::this_thread::sleep_for(1ms);
    // The bytes may be counted slightly before the requests are complete, and only a single Update
    // follows.
    std::this_thread::sleep_for(20ms);
    manager.Update();
    // The answer 2 arrived first but must wait for 1, as callbacks keep the order of sending.
    EXPECT_EQ(heard, "12");

    isHeldBack = true;
    manager.Send({server.GetUrl("/first")}, listen);
    // Cancelling must take effect at once and without a callback, so the text heard stays the same
    // even after the server is released.
    manager.CancelAll();
    EXPECT_FALSE(manager.HasPendingRequests());
    isHeldBack = false;
    std::this_thread::sleep_for(20ms);
    manager.Update();
    EXPECT_EQ(heard, "12");
}
