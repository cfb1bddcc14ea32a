#include "engine/core/Format.h"
#include "game/defs/DefCollection.h"
#include "game/defs/JsonFiles.h"
#include "game/defs/MetaTables.h"
#include "tools/compiler/SourceReading.h"
#include "tools/compiler/Step.h"

namespace Tavrel::ContentCompiler
{
namespace
{
// Records refer to each other across files, and the tables refer to records, so all of them are one job.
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

// The stickers' screen has a fixed number of places; it would leave out the rest of a page.
void CheckAlbums(Job& job)
{
    constexpr const char* Screen = "ui/screens/canvas_stickers.xml";
    constexpr std::string_view Place = "prefab=\"sticker_slot\"";
    if (!job.Exists(Screen))
        return;
    const std::string screen = job.ReadText(Screen);
    size_t places = 0;
    for (size_t at = screen.find(Place); at != screen.npos; at = screen.find(Place, at + 1))
        ++places;
    for (const DefAlbum& album : GetDefs<DefAlbum>())
        for (const DefAlbumPage& page : album.pages)
            if (page.slots.size() > places)
                job.Error("json/albums.json", 0,
                          Format("\"{0}\" has a page with {1} stickers, but the screen only has places for {2}",
                                 album.GetId(), page.slots.size(), places));
}

void CompileRecords(Job& job)
{
    const DefDatabase database;
    SourceReading reading;
    reading.SetStrict(true);
    for (const std::string& path : job.GetSources())
        if (path.ends_with(".json"))
            CompileList(job, path, database, reading);
    reading.AddUnreadFaults();
    CheckAlbums(job);

    ContentFaults faults = reading.GetFaults();
    MetaTables tables;
    const std::pair<const char*, void (MetaTables::*)(std::string_view, ContentFaults&)> readers[] = {
        {"csv/meta.csv", &MetaTables::ReadMeta},
        {"csv/ads.csv", &MetaTables::ReadAds},
        {"csv/shop.csv", &MetaTables::ReadShop}};
    for (const auto& [path, read] : readers)
    {
        const std::string text = job.ReadText(path);
        (tables.*read)(text, faults);
        const auto bytes = std::as_bytes(std::span(text));
        WriteScrambled(job, path, {bytes.begin(), bytes.end()});
    }
    for (const ContentFault& fault : faults)
        job.Error(std::string(fault.file.View()), 0, fault.text);
}

const RegisterStep step({.name = "records", .groupOf = TakeRecords, .compile = CompileRecords});
}
}
