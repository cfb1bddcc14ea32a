/*
 * Checks DNS messages as bytes and then a client that asks over a connection. The packet tests
 * write and read messages, follow name references and try shortened or damaged input. The client
 * tests start a server for each case, which collects one whole question and serves a good, broken
 * or missing reply, while the test calls Update until the callback has run. On the connection each
 * message is preceded by its length in two bytes, which Reply removes from the question and adds
 * to the answer.
 */
#include "platform/net/DnsClient.h"
#include "tests/support/TestServer.h"

#include <gtest/gtest.h>

#include <random>

using namespace Net;
using Connection = TestServer::Connection;

TEST(DnsPacket, ReadsWhatItWrites)
{
    DnsPacket packet = DnsPacket::MakeTextQuery("conf.game.example");
    // The first byte of the text data is its length, 5 for hello. The second record covers the
    // root name, which has no labels.
    packet.answers = {{"conf.game.example.", 16, 1, 300, "\5hello"}, {".", 1, 1, 0, ""}};
    packet.authorities = {{"example.", 2, 1, 70000, "x"}};
    const std::string bytes = packet.Write().value();
    const DnsPacket read = DnsPacket::Read(bytes).value();
    EXPECT_EQ(read.identifier, packet.identifier);
    EXPECT_EQ(read.flags, 0x100);
    ASSERT_EQ(read.questions.size(), 1u);
    // The query was made without the final dot, but names are always read back with one.
    EXPECT_EQ(read.questions[0].name, "conf.game.example.");
    ASSERT_EQ(read.answers.size(), 2u);
    EXPECT_EQ(read.answers[0].GetText(), "hello");
    // 70000 does not fit in 16 bits, so this fails if the time to live is cut to two bytes.
    EXPECT_EQ(read.authorities[0].secondsToLive, 70000u);

    // No shortened message may pass for a complete one, wherever the cut falls.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(DnsPacket::Read(std::string_view(bytes).substr(0, length))) << length;
    // A name may not contain an empty label or a label of more than 63 bytes. Such names are
    // refused by Write, not when the query is made.
    for (const std::string& name : {std::string("a..b"), std::string(64, 'a'), std::string(300, '.')})
        EXPECT_FALSE(DnsPacket::MakeTextQuery(name).Write()) << name;
}

TEST(DnsPacket, FollowsReferencesToEarlierNames)
{
    // The header takes 12 bytes, so the question's name a.b starts at offset 12, its label b at
    // 14, and the answer's name at 21. The explicit lengths are needed because the text contains
    // zero bytes.
    const std::string start("\0\1\x81\x80\0\1\0\1\0\0\0\0\1a\1b\0\0\x10\0\1", 21);
    const auto read = [&](const std::string& name)
    { return DnsPacket::Read(start + name + std::string("\0\x10\0\1\0\0\0\x3c\0\2\1x", 12)); };
    // A reference has the two top bits set and holds an offset: 0x0c leads to a.b., and the label
    // z followed by 0x0e gives z.b.
    EXPECT_EQ(read("\xc0\x0c")->answers[0].name, "a.b.");
    EXPECT_EQ(read(std::string("\1z\xc0\x0e", 4))->answers[0].name, "z.b.");
    EXPECT_FALSE(read("\xc0\x15")); // refers to itself
    // Offset 255 lies beyond the end of this message of 35 bytes. The next case has only the
    // highest bit set, which marks neither a label length nor a reference.
    EXPECT_FALSE(read("\xc0\xff"));
    EXPECT_FALSE(read("\x80\x0c"));

    // The fixed seed damages the same bytes in every run, so a failure can be repeated.
    std::mt19937 random(1); // damaged messages must not cause endless loops or reads beyond the end
    for (int i = 0; i < 20000; ++i)
    {
        std::string bytes = start + "\xc0\x0c" + std::string("\0\x10\0\1\0\0\0\x3c\0\2\1x", 12);
        for (int change = 0; change < 3; ++change)
            bytes[random() % bytes.size()] = char(random());
        DnsPacket::Read(bytes);
    }
}

namespace
{

// Builds a framed answer to a framed question. Identifier, flags and question are kept from the
// question; change runs after the text record has been added, so it can alter any part before the
// length is computed.
std::string Reply(const std::string& question, const std::function<void(DnsPacket&)>& change = {})
{
    DnsPacket packet = DnsPacket::Read(std::string_view(question).substr(2)).value();
    packet.answers.push_back({packet.questions[0].name, DnsPacket::TypeTxt, 1, 60, "\4text"});
    if (change)
        change(packet);
    const std::string bytes = packet.Write().value();
    return std::string{char(bytes.size() >> 8), char(bytes.size())} + bytes;
}

}

TEST(DnsClient, AcceptsOnlyMatchingAnswers)
{
    struct Case
    {
        const char* what;
        std::function<void(Connection&, const std::string& question)> serve;
        const char* text;
        std::chrono::milliseconds patience{4000};
    };
    // A reply must survive arriving byte by byte and may leave out the question, but its
    // identifier must match. The rubbish reply has a correct length of 5 and too few bytes for a
    // header. The silent server waits for 10 seconds, far longer than the half second the client
    // is given.
    const Case cases[] = {
        {"good", [](Connection& to, const std::string& question) { to.Send(Reply(question)); }, "text"},
        {"in pieces",
         [](Connection& to, const std::string& question)
         {
             for (const char letter : Reply(question))
             {
                 to.Send({&letter, 1});
                 to.Wait(1);
             }
         },
         "text"},
        {"cut off", [](Connection& to, const std::string& question) { to.Send(Reply(question).substr(0, 20)); }, ""},
        {"without the question",
         [](Connection& to, const std::string& question)
         { to.Send(Reply(question, [](DnsPacket& packet) { packet.questions.clear(); })); },
         "text"},
        {"with another number",
         [](Connection& to, const std::string& question)
         { to.Send(Reply(question, [](DnsPacket& packet) { ++packet.identifier; })); },
         ""},
        {"rubbish", [](Connection& to, const std::string&) { to.Send(std::string("\0\x05zzzzz", 7)); }, ""},
        {"silence", [](Connection& to, const std::string&) { to.Wait(10000); }, "", std::chrono::milliseconds(500)},
    };
    for (const Case& entry : cases)
    {
        const TestServer server(
            [&](Connection& connection)
            {
                std::string question;
                // A question may arrive in pieces. Only the low byte of the length is used, which
                // is enough because this question is far shorter than 256 bytes; the cast keeps
                // values above 127 from turning negative.
                while (question.size() < 2 || question.size() < 2 + size_t(uint8_t(question[1])))
                    if (!connection.Receive(question))
                        return;
                entry.serve(connection, question);
            });
        DnsClient client(server.GetAddress(), entry.patience);
        int calls = 0;
        client.Ask(DnsPacket::MakeTextQuery("conf.example."),
                   [&](const DnsPacket& packet)
                   {
                       ++calls;
                       EXPECT_EQ(packet.answers.empty() ? "" : packet.answers[0].GetText(), entry.text) << entry.what;
                   });
        // 1000 rounds of 5 ms last at least 5 seconds, longer than the default patience of 4, so a
        // client that gives up in time is still heard.
        for (int i = 0; i < 1000 && calls == 0; ++i)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            client.Update();
        }
        // The callback must run whether or not a usable reply came, or the asker would wait
        // forever.
        EXPECT_EQ(calls, 1) << entry.what;
    }
    DnsClient nowhere("no address");
    int calls = 0;
    nowhere.Ask(DnsPacket::MakeTextQuery("a."), [&](const DnsPacket&) { ++calls; });
    // An unusable address must be reported through the callback too, no later than the first
    // Update.
    nowhere.Update();
    EXPECT_EQ(calls, 1);
}
