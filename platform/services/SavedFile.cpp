/*
 * Keeps a service's state in a JSON file, read on the caller's thread and written through a queue.
 * Load uses ReadFile, returns null for a missing file and moves an unreadable one aside.
 * CheckLoaded belongs before the first Save, because Save replaces the file that it would copy.
 * Save posts a task that calls ReplaceFile, which writes a temporary file and renames it.
 */
#include "platform/services/SavedFile.h"

#include <fcntl.h>
#include <json/reader.h>
#include <json/writer.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <utility>

namespace Services
{
namespace
{
constexpr off_t LargestFile = 16 << 20; // ours are far smaller
}

std::optional<std::string> ReadFile(const std::filesystem::path& path, std::error_code& error)
{
    error.clear();
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK); // a pipe would keep us waiting
    struct stat status;
    bool isRead = file >= 0 && fstat(file, &status) == 0;
    if (isRead && !S_ISREG(status.st_mode))
    {
        errno = S_ISDIR(status.st_mode) ? EISDIR : ENOTSUP;
        isRead = false;
    }
    if (isRead && status.st_size > LargestFile)
    {
        errno = EFBIG;
        isRead = false;
    }
    std::string contents;
    char buffer[16384];
    ssize_t count = 0;
    // A count of 0 is the end of the file and leaves `isRead` true, so an empty file gives an
    // empty string, not nothing. After a failed read the loop ends without another call that could
    // change errno.
    while (isRead && (count = read(file, buffer, sizeof buffer)) != 0)
    {
        isRead = count > 0;
        contents.append(buffer, isRead ? size_t(count) : 0);
    }
    // Must come before close(), which may change errno.
    if (!isRead)
        error.assign(errno, std::generic_category());
    if (file >= 0)
        close(file);
    return isRead ? std::optional(std::move(contents)) : std::nullopt;
}

bool ReplaceFile(const std::filesystem::path& path, std::string_view contents)
{
    std::error_code error;
    // The error isn't looked at: without the folder, mkstemp() fails.
    std::filesystem::create_directories(path.parent_path(), error);
    // In the same folder, because a rename can't cross file systems.
    std::string temporary = path.string() + ".XXXXXX";
    const int file = mkstemp(temporary.data());
    if (file < 0)
        return false;
    bool isWritten = true;
    // write() may take just a part: if 4096 of 10000 bytes go out, the next turn starts with the
    // other 5904.
    while (isWritten && !contents.empty())
    {
        const ssize_t written = write(file, contents.data(), contents.size());
        isWritten = written > 0;
        contents.remove_prefix(isWritten ? size_t(written) : 0);
    }
    // The data must be on disk before the rename, or a power failure could leave the new name with
    // incomplete contents. `&=` evaluates its right side even after a failure, so the file is
    // closed in either case.
    isWritten &= fsync(file) == 0;
    isWritten &= close(file) == 0;
    if (isWritten && std::rename(temporary.c_str(), path.c_str()) == 0)
        return true;
    std::remove(temporary.c_str());
    return false;
}

std::filesystem::path SavedFile::GetAsidePath() const
{
    std::filesystem::path aside = path;
    return aside += ".damaged";
}

Json::Value SavedFile::Load() const
{
    std::error_code error;
    const std::optional<std::string> contents = path.empty() ? std::nullopt : ReadFile(path, error);
    if (path.empty() || error == std::errc::no_such_file_or_directory)
        return {};
    // Taken now, because the rename below reuses `error`.
    std::string problem = error.message();
    if (contents)
    {
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        Json::Value value;
        try
        {
            if (reader->parse(contents->data(), contents->data() + contents->size(), &value, &problem))
                return value;
        }
        catch (...) // thrown for values that are nested too deeply
        {
        }
        problem = "it is damaged";
    }
    std::filesystem::rename(path, GetAsidePath(), error);
    std::fprintf(stderr, "%s can't be read: %s. %s %s\n", path.c_str(), problem.c_str(),
                 error ? "It can't be set aside, either:" : "It was set aside as",
                 error ? error.message().c_str() : GetAsidePath().c_str());
    return {};
}

void SavedFile::CheckLoaded(const Json::Value& loaded, const Json::Value& understood) const
{
    if (loaded.isNull() || loaded == understood)
        return;
    std::error_code error;
    // A copy, not a rename, as the file stays in use. It replaces an older one that was set aside.
    std::filesystem::copy_file(path, GetAsidePath(), std::filesystem::copy_options::overwrite_existing, error);
    std::fprintf(stderr, "%s has entries of an unknown form, which are ignored. %s %s\n", path.c_str(),
                 error ? "It can't be copied:" : "A copy was kept as",
                 error ? error.message().c_str() : GetAsidePath().c_str());
}

void SavedFile::Save(const Json::Value& value, std::function<void(bool)> whenDone)
{
    // The task has its own copy of the value, but it also uses `this`, which must live until the
    // queue has run it.
    const auto write = [this, value, whenDone = std::move(whenDone)]
    {
        const bool isWritten = path.empty() || ReplaceFile(path, Json::writeString(Json::StreamWriterBuilder(), value));
        // Reports the first failure in a row: success, failure, failure, success, failure gives
        // two messages.
        if (std::exchange(wasWritten, isWritten) && !isWritten)
            std::fprintf(stderr, "%s can't be written; is the disk full?\n", path.c_str());
        if (whenDone)
            whenDone(isWritten);
    };
    // Without a path, `whenDone` runs before Save returns, on the caller's thread, with true.
    if (path.empty())
        write();
    else
        queue.Post(write);
}
}
