#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Net
{

// A message to or from a name server (RFC 1035). Names end with a point: "game.example."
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

        bool operator==(const Question&) const = default;
    };
    struct Record
    {
        std::string name;
        uint16_t type = TypeTxt;
        uint16_t recordClass = ClassInternet;
        uint32_t secondsToLive = 0;
        std::string data;

        std::string GetText() const; // of a TXT record: its first text
    };

    static DnsPacket MakeTextQuery(std::string name); // with a random identifier

    uint16_t identifier = 0;
    uint16_t flags = 0;
    std::vector<Question> questions;
    std::vector<Record> answers;
    std::vector<Record> authorities;
    std::vector<Record> additional;

    // Nothing when a name can't be written: labels have 1 to 63 letters, names 253 at most.
    std::optional<std::string> Write() const;
    // Nothing when the message is damaged or followed by further bytes.
    static std::optional<DnsPacket> Read(std::string_view bytes);
};

}
