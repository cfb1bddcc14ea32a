/*
 * Does the file access of a compile job and records what it depended on: size, time and hash of
 * the files it read or wrote, and the answer to each question whether a file exists. FileState::Of
 * takes such a record from the disk, and IsStillTrue compares one with the disk later. Mistakes
 * are gathered as text and don't stop the job.
 */
#include "tools/compiler/Job.h"

#include "engine/core/Format.h"
#include "engine/core/Utf8.h"

#include <algorithm>
#include <fstream>

namespace Tavrel::ContentCompiler
{
namespace
{
uint64_t HashOf(std::span<const std::byte> bytes) // FNV-1a
{
    // No bytes at all give this start value, not 0, so an empty file differs from the all-zero
    // state of a missing one.
    uint64_t hash = 0xcbf29ce484222325;
    for (const std::byte byte : bytes)
        hash = (hash ^ uint64_t(byte)) * 0x100000001b3;
    return hash;
}

FileBytes LoadFile(const std::filesystem::path& file)
{
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    // A file that can't be found gives no bytes, just like an empty one. Callers tell them apart
    // by TimeOf, which is 0 for a missing file.
    FileBytes bytes(error ? 0 : size);
    std::ifstream(file, std::ios::binary).read(reinterpret_cast<char*>(bytes.data()), std::streamsize(bytes.size()));
    return bytes;
}

int64_t TimeOf(const std::filesystem::path& file)
{
    std::error_code error;
    const auto time = std::filesystem::last_write_time(file, error);
    return error ? 0 : int64_t(time.time_since_epoch().count());
}
}

FileState FileState::Of(const std::filesystem::path& file)
{
    const int64_t time = TimeOf(file);
    if (time == 0)
        return {};
    const FileBytes bytes = LoadFile(file);
    return {bytes.size(), time, HashOf(bytes)};
}

bool FileState::IsStillTrue(const std::filesystem::path& file)
{
    std::error_code error;
    const int64_t now = TimeOf(file);
    // A file that was missing and still is counts as unchanged, without asking for its size.
    if (now == time && (now == 0 || std::filesystem::file_size(file, error) == size))
        return true;
    // A new time alone proves nothing, so the content decides. Storing the time afterwards spares
    // the next check from hashing again.
    const FileState state = Of(file);
    if (state.hash != hash || state.size != size)
        return false;
    time = now;
    return true;
}

Job::Job(std::filesystem::path sourceFolder, std::filesystem::path outputFolder, std::string group,
         std::vector<std::string> sources)
    : sourceFolder(std::move(sourceFolder)), outputFolder(std::move(outputFolder)), group(std::move(group)),
      sources(std::move(sources))
{
}

FileBytes Job::ReadFrom(const std::filesystem::path& folder, const std::string& path,
                        std::map<std::string, FileState>& states)
{
    FileBytes bytes = LoadFile(folder / path);
    states[path] = {bytes.size(), TimeOf(folder / path), HashOf(bytes)};
    // Clears the hash of no bytes. If it stayed, an empty file that appears later would have the
    // same size and hash, and IsStillTrue would miss the change.
    if (states[path].time == 0)
        states[path] = {};
    return bytes;
}

FileBytes Job::Read(const std::string& path) { return ReadFrom(sourceFolder, path, readSources); }

std::string Job::ReadText(const std::string& path)
{
    constexpr std::string_view ByteOrderMark = "\xEF\xBB\xBF"; // spreadsheets begin UTF-8 files with it
    const FileBytes bytes = Read(path);
    std::string_view text = AsText(bytes);
    text.remove_prefix(text.starts_with(ByteOrderMark) ? ByteOrderMark.size() : 0);
    for (size_t at = 0; at < text.size();)
        if (const size_t start = at; DecodeUtf8(text, at) == ReplacementCharacter)
        {
            const auto line = std::count(text.begin(), text.begin() + std::ptrdiff_t(start), '\n') + 1;
            Error(path, int(line), "this isn't UTF-8; save the file with that encoding");
            break;
        }
    return std::string(text);
}

FileBytes Job::ReadBuilt(const std::string& path) { return ReadFrom(outputFolder, path, readBuilt); }

bool Job::Exists(const std::string& path)
{
    std::error_code ignored;
    // A folder, or a path that can't be examined, counts as not there.
    return lookedFor[path] = std::filesystem::is_regular_file(sourceFolder / path, ignored);
}

void Job::Write(const std::string& path, std::span<const std::byte> bytes)
{
    std::string name = path;
    std::transform(name.begin(), name.end(), name.begin(), ToLowerAscii);
    const std::filesystem::path file = outputFolder / name;

    // An unchanged file keeps its time, so that jobs that depend on it don't run.
    const uint64_t hash = HashOf(bytes);
    if (const FileState old = FileState::Of(file); old.time == 0 || old.size != bytes.size() || old.hash != hash)
    {
        std::error_code ignored;
        std::filesystem::create_directories(file.parent_path(), ignored);
        std::ofstream stream(file, std::ios::binary);
        stream.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
        // Closing flushes the stream, so a failure at the very end, such as a full disk, still
        // shows in the test below.
        stream.close();
        if (!stream)
            Error(sources.empty() ? name : sources.front(), 0, "can't write " + file.string());
    }
    // The time must be read after the close, when it no longer changes through this write.
    written[name] = {bytes.size(), TimeOf(file), hash};
}

void Job::Write(const std::string& path, std::string_view text)
{
    Write(path, std::as_bytes(std::span(text.data(), text.size())));
}

void Job::Error(const std::string& path, int line, std::string_view message)
{
    const std::string file = (sourceFolder / path).string();
    const AsciiString text = line > 0 ? Format("{0}:{1}: {2}", file, line, message) : Format("{0}: {1}", file, message);
    errors.emplace_back(text.View());
}

void Job::ErrorWithLine(const std::string& path, std::string_view message)
{
    int line = 0;
    if (constexpr std::string_view Mark = "line "; message.starts_with(Mark))
    {
        line = std::atoi(message.data() + Mark.size());
        message.remove_prefix(std::min(message.find(": ") + 2, message.size()));
    }
    Error(path, line, message);
}
}
