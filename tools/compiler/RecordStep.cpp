#include "engine/core/Digest.h"
#include "engine/core/Format.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MetaTables.h"
#include "tools/compiler/Step.h"

#include <unordered_map>

namespace Tavrel::ContentCompiler
{
namespace
{
// People refer to records by their ids. The guid that such a name stands for is made of the list and the id, so that it
// is the same in every build, and players keep what they own. Parts of a record are named within it.
class SourceReading : public DefReading
{
public:
    SourceReading() { SetStrict(true); }

    Guid ReadGuid(json_t* text, const DefKind& kind) override
    {
        const Guid guid = DefReading::ReadGuid(text, kind);
        if (guid.IsValid())
            return guid;
        const Guid named = GuidOf(json_string_value(text), kind);
        json_string_set(text, named.ToString().CString());
        return named;
    }

    Guid MakeGuid(json_t* record, const DefKind& kind) override
    {
        const char* id = json_string_value(json_object_get(record, "id"));
        if (!id && !GetRecord())
            AddFault(kind.list, "a record has no id");
        const Guid guid = GuidOf(id ? AsciiString(id) : Format("#{0}", ++unnamedCount), kind);
        json_object_set_new(record, "guid", json_string(guid.ToString().CString()));
        return guid;
    }

    AsciiString DescribeGuid(const Guid& guid) const override
    {
        const auto name = names.find(guid);
        return name == names.end() ? guid.ToString() : name->second;
    }

private:
    Guid GuidOf(const AsciiString& name, const DefKind& kind)
    {
        const bool isPart = !kind.records && GetRecord();
        const AsciiString path =
            Format("{0}/{1}/{2}", isPart ? GetRecord()->GetGuid().ToString() : "", kind.list, name);
        const auto digest = Sha256Digest::Of(std::as_bytes(std::span(path.CString(), path.GetLength())));
        AsciiString digits;
        for (size_t i = 0; i < 16; ++i)
            for (const int digit : {int(digest[i]) >> 4, int(digest[i]) & 15})
                digits.AppendChar("0123456789abcdef"[digit]);
        const Guid guid = Guid::FromString(digits);
        names.emplace(guid, name);
        return guid;
    }

    std::unordered_map<Guid, AsciiString> names;
    int unnamedCount = 0;
};

// Records refer to each other across files, and the tables to records: they are one job.
std::string TakeRecords(const std::string& path)
{
    const bool isRecords =
        (path.starts_with("json/") && path.ends_with(".json")) || (path.starts_with("csv/") && path.ends_with(".csv"));
    return isRecords ? "records" : "";
}

void WriteScrambled(Job& job, const std::string& path, FileBytes bytes)
{
    ScrambleData(bytes);
    job.Write(path, bytes);
}

void CompileList(Job& job, const std::string& path, const DefDatabase& database, DefReading& reading)
{
    const std::string text = job.ReadText(path);
    json_error_t error;
    const JsonPtr file(json_loadb(text.data(), text.size(), JSON_REJECT_DUPLICATES, &error));
    if (!file)
        return job.Error(path, error.line, error.text);
    for (const DefDatabase::Entry& entry : database.GetEntries())
    {
        if (path != Format("json/{0}.json", entry.name).View())
            continue;
        database.Read(entry, file.get(), reading);
        const AsciiString written = WriteJson(file.get(), 0);
        const auto bytes = std::as_bytes(std::span(written.CString(), written.GetLength()));
        return WriteScrambled(job, path, {bytes.begin(), bytes.end()});
    }
    job.Error(path, 0, "the game has no records of that name");
}

void CompileRecords(Job& job)
{
    const DefDatabase database;
    SourceReading reading;
    for (const std::string& path : job.GetSources())
        if (path.ends_with(".json"))
            CompileList(job, path, database, reading);
    reading.AddUnreadFaults();

    ContentFaults faults = reading.GetFaults();
    MetaTables tables;
    const std::pair<const char*, void (MetaTables::*)(std::string_view, ContentFaults&)> readers[] = {
        {"csv/meta.csv", &MetaTables::ReadMeta},
        {"csv/ads.csv", &MetaTables::ReadAds},
        {"csv/shop.csv", &MetaTables::ReadShop}};
    for (const auto& [path, read] : readers)
    {
        const FileBytes bytes = job.Read(path);
        (tables.*read)(AsText(bytes), faults);
        WriteScrambled(job, path, bytes);
    }
    for (const ContentFault& fault : faults)
        job.Error(std::string(fault.file.View()), 0, fault.text);
}

const RegisterStep step({.name = "records", .groupOf = TakeRecords, .compile = CompileRecords});
}
}
