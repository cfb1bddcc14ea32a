#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Net
{

// A message to or from a name server (RFC 1035). Names end with a dot: "game.example."
struct DnsPacket
{
    static constexpr uint16_t TypeTxt = 16;
    static constexpr uint16_t ClassInternet = 1;
    static constexpr uint16_t RecursionDesired = 0x0100; // a flag

    struct Question
    {
        std::string name;
        uint16_t type = TypeTxt;
        uint16_t recordClass = ClassInternet;
    };
    struct Record
    {
        std::string name;
        uint16_t type = TypeTxt;
        uint16_t recordClass = ClassInternet;
        uint32_t secondsToLive = 0;
        std::string data;

        std::string GetText() const; // the first text of a TXT record
    };

    static DnsPacket MakeTextQuery(std::string name); // has a random identifier

    const Record* FindText() const; // null if there is no TXT record among the answers; aliases come before it

    uint16_t identifier = 0;
    uint16_t flags = 0;
    std::vector<Question> questions;
    std::vector<Record> answers;
    std::vector<Record> authorities;
    std::vector<Record> additional;

    // Returns nothing if a name is invalid: labels have 1 to 63 letters, names at most 253.
    std::optional<std::string> Write() const;
    // Returns nothing if the message is damaged.
    static std::optional<DnsPacket> Read(std::string_view bytes);
};

}
