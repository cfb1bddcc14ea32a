/*
 * Converts name server messages between DnsPacket and their bytes, with numbers high byte first.
 * Write puts a header of 12 bytes before the questions and three lists of records, and gives up at
 * the first entry that doesn't fit the format. Read goes through the same order with a Reader,
 * which remembers the first failure, so that one check at the end covers the whole message.
 */
#include "platform/net/DnsPacket.h"

#include <algorithm>
#include <random>

namespace Net
{

namespace
{

constexpr size_t LongestLabel = 63;
constexpr size_t LongestName = 253;

// Keeps only the low 16 bits of the value.
void Append16(std::string& to, size_t value) { to.append({char(value >> 8), char(value)}); }

void Append32(std::string& to, uint32_t value)
{
    Append16(to, value >> 16);
    Append16(to, value & 0xffff);
}

// Writes each label after its length and ends with a zero: "game.example." becomes 4 "game" 7
// "example" 0. The final dot is optional, and an empty name gives just the zero. After a failure
// the text may hold part of the name, so callers must discard it.
bool AppendName(std::string& to, std::string_view name)
{
    if (name.ends_with('.'))
        name.remove_suffix(1);
    if (name.size() > LongestName)
        return false;
    while (!name.empty())
    {
        const std::string_view label = name.substr(0, name.find('.'));
        // An empty label, as in "a..b", would be written as length 0 and end the name early.
        // Lengths above 63 would set the two top bits, which mark a reference to an earlier name.
        if (label.empty() || label.size() > LongestLabel)
            return false;
        to.push_back(char(label.size()));
        to.append(label);
        // The last label has no dot after it, so the step is limited to what is left.
        name.remove_prefix(std::min(label.size() + 1, name.size()));
    }
    to.push_back('\0');
    return true;
}

bool AppendRecords(std::string& to, const std::vector<DnsPacket::Record>& records)
{
    for (const DnsPacket::Record& record : records)
    {
        // The length of the data has to fit into 16 bits.
        if (!AppendName(to, record.name) || record.data.size() > 0xffff)
            return false;
        Append16(to, record.type);
        Append16(to, record.recordClass);
        Append32(to, record.secondsToLive);
        Append16(to, record.data.size());
        to.append(record.data);
    }
    return true;
}

// Reading beyond the end sets isSound to false. From then on everything is read as 0.
class Reader
{
public:
    explicit Reader(std::string_view bytes) : bytes(bytes) {}

    bool isSound = true;

    uint8_t Take8()
    {
        isSound &= position < bytes.size();
        return isSound ? uint8_t(bytes[position++]) : 0;
    }
    uint16_t Take16()
    {
        // Read in a statement of its own, because the order in which the operands of | are
        // evaluated isn't fixed.
        const int high = Take8();
        return uint16_t(high << 8 | Take8());
    }
    uint32_t Take32()
    {
        const uint32_t high = Take16();
        return high << 16 | Take16();
    }
    std::string TakeBytes(size_t count)
    {
        // Compares with the bytes left instead of adding to position, so that a large count can't
        // overflow. Once isSound is false, the &= keeps it so whatever the subtraction gives.
        isSound &= count <= bytes.size() - position;
        if (!isSound)
            return {};
        position += count;
        return std::string(bytes.substr(position - count, count));
    }

    // To save space, the end of a name may refer to an earlier name in the message.
    std::string TakeName()
    {
        std::string name;
        size_t end = 0; // end of the name's own bytes, if it continues elsewhere
        while (isSound)
        {
            const size_t start = position;
            const uint8_t length = Take8();
            // Also the way out after the end of the bytes, where Take8 gives 0. The root's name is
            // returned as an empty string, without a dot.
            if (length == 0)
                break;
            if (length <= LongestLabel)
                name += TakeBytes(length) + '.';
            else
            {
                // The low 14 bits are an offset from the start of the message: 0xc0 0x0c refers to
                // byte 12, right after the header.
                const size_t earlier = size_t(length & 0x3f) << 8 | Take8();
                // Only the first jump counts, since reading goes on after that reference, however
                // many follow.
                end = end ? end : position;
                isSound &= length >= 0xc0 && earlier < start; // only backwards, so it ends
                position = earlier;
            }
            // The 1 is for the final dot. The limit also stops a name whose reference leads back
            // to one of its own labels, as each round adds at least two characters.
            isSound &= name.size() <= LongestName + 1;
        }
        if (end)
            position = end;
        return name;
    }

private:
    const std::string_view bytes;
    size_t position = 0;
};

std::vector<DnsPacket::Record> TakeRecords(Reader& reader, size_t count)
{
    std::vector<DnsPacket::Record> records;
    // The count comes from the message and may be false, so the loop also ends when the bytes run
    // out. The last record may then be incomplete, but Read drops the whole packet.
    while (reader.isSound && records.size() < count)
    {
        DnsPacket::Record& record = records.emplace_back();
        record.name = reader.TakeName();
        record.type = reader.Take16();
        record.recordClass = reader.Take16();
        record.secondsToLive = reader.Take32();
        record.data = reader.TakeBytes(reader.Take16());
    }
    return records;
}

}

std::string DnsPacket::Record::GetText() const
{
    // The first byte is the text's length: 5 "hello" gives "hello". A length beyond the end is cut
    // by substr, while empty data needs its own case, because substr(1) would throw.
    return data.empty() ? std::string() : data.substr(1, uint8_t(data[0]));
}

DnsPacket DnsPacket::MakeTextQuery(std::string name)
{
    if (!name.ends_with('.'))
        name += '.';
    std::random_device random;
    DnsPacket packet;
    // DnsClient accepts only an answer that repeats this identifier.
    packet.identifier = uint16_t(random());
    packet.flags = RecursionDesired;
    packet.questions.push_back({std::move(name)});
    return packet;
}

const DnsPacket::Record* DnsPacket::FindText() const
{
    // The pointer leads into answers and is valid only until that list changes or the packet is
    // destroyed.
    const auto found = std::ranges::find(answers, TypeTxt, &Record::type);
    return found == answers.end() ? nullptr : &*found;
}

std::optional<std::string> DnsPacket::Write() const
{
    std::string bytes;
    Append16(bytes, identifier);
    Append16(bytes, flags);
    // All four counts come before the first entry, in the order in which the lists follow.
    for (const size_t count : {questions.size(), answers.size(), authorities.size(), additional.size()})
        Append16(bytes, count);
    for (const Question& question : questions)
    {
        if (!AppendName(bytes, question.name))
            return {};
        Append16(bytes, question.type);
        Append16(bytes, question.recordClass);
    }
    if (!AppendRecords(bytes, answers) || !AppendRecords(bytes, authorities) || !AppendRecords(bytes, additional))
        return {};
    return bytes;
}

std::optional<DnsPacket> DnsPacket::Read(std::string_view bytes)
{
    Reader reader(bytes);
    DnsPacket packet;
    packet.identifier = reader.Take16();
    packet.flags = reader.Take16();
    const size_t questions = reader.Take16();
    const size_t answers = reader.Take16();
    const size_t authorities = reader.Take16();
    const size_t additional = reader.Take16();
    while (reader.isSound && packet.questions.size() < questions)
    {
        Question& question = packet.questions.emplace_back();
        question.name = reader.TakeName();
        question.type = reader.Take16();
        question.recordClass = reader.Take16();
    }
    packet.answers = TakeRecords(reader, answers);
    packet.authorities = TakeRecords(reader, authorities);
    packet.additional = TakeRecords(reader, additional);
    // Bytes after the last record are ignored.
    return reader.isSound ? std::optional(std::move(packet)) : std::nullopt;
}

}
