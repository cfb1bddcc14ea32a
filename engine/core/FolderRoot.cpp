/*
 * Serves the files below one folder on a POSIX system. Find and Join turn a caller's path into a
 * path on the disk, and Open then returns a FolderStream that either reads the file directly or
 * writes to a locked temporary file from OpenTemporary. Closing a written stream, which its
 * destructor does as well, syncs the temporary file and renames it over the target, so readers see
 * either the old contents or the new ones. Load is built on Open and shares its lookup.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/core/Path.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>

namespace Tavrel
{
namespace
{
namespace fs = std::filesystem;

constexpr int64_t LargestLoad = 1 << 30; // a damaged file system can report any size

struct CloseFile
{
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using OpenedFile = std::unique_ptr<std::FILE, CloseFile>;

// Threads and programs that save the same file at the same time each need their own temporary file. Nobody has locked
// one that a crash left behind, so it is used again.
OpenedFile OpenTemporary(const fs::path& target, fs::path& temporary)
{
    constexpr int MaxWriters = 100;
    for (int writer = 0; writer < MaxWriters; ++writer)
    {
        temporary = target;
        // For "a.xml" the names are "a.xmltmp", "a.xmltmp1" and so on up to "a.xmltmp99".
        temporary += writer == 0 ? std::string("tmp") : "tmp" + std::to_string(writer);
        // There is no O_TRUNC here: another writer may own the file, so it is emptied further
        // down, once the lock is held.
        const int file = open(temporary.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        if (file < 0)
            return nullptr;
        const bool isTaken = flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        // Its previous owner may have renamed the file to its real name since it was opened.
        struct stat opened = {};
        struct stat named = {};
        // Without this check, one writer could open "a.xmltmp" just before another renames it to
        // "a.xml" and releases the lock. The first would then lock and empty the finished "a.xml".
        // A missing name, or another inode or device under it, reveals that.
        const bool isStillThere = fstat(file, &opened) == 0 && stat(temporary.c_str(), &named) == 0 &&
                                  opened.st_ino == named.st_ino && opened.st_dev == named.st_dev;
        if (!isTaken && isStillThere && ftruncate(file, 0) == 0)
            return OpenedFile(fdopen(file, "w+b"));
        close(file);
    }
    return nullptr;
}

// A file on the disk. Until it is closed, what is written goes to a temporary file next to it.
class FolderStream final : public FileStream
{
public:
    FolderStream(OpenedFile file, fs::path target, fs::path temporary)
        : file(std::move(file)), target(std::move(target)), temporary(std::move(temporary))
    {
    }
    // Dropping a written stream without calling Close still replaces the target.
    ~FolderStream() override { Close(); }

    int64_t GetSize() const override
    {
        const off_t position = ftello(file.get());
        fseeko(file.get(), 0, SEEK_END);
        const off_t size = ftello(file.get());
        fseeko(file.get(), position, SEEK_SET);
        return size;
    }

    bool Close() override
    {
        // A second call, such as the one from the destructor, repeats the first result without
        // touching the target.
        if (!file)
            return isClosedWell;
        if (temporary.empty())
        {
            file.reset();
            return isClosedWell = true;
        }
        // The temporary name belongs to this stream only until the file is closed.
        const bool isWritten = !hasFailed && std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0;
        // The order matters: the data is synced before the target's name points to it, or a crash
        // could leave an incomplete file under that name. After a failed write the rename is
        // skipped and the old file stays.
        isClosedWell = isWritten && std::rename(temporary.c_str(), target.c_str()) == 0;
        if (isClosedWell)
            SyncFolder();
        else
        {
            Log("Error renaming file {0}: {1}", target.string(), std::strerror(errno));
            std::remove(temporary.c_str());
        }
        file.reset();
        return isClosedWell;
    }

    size_t Read(std::span<std::byte> to) override
    {
        return to.empty() ? 0 : std::fread(to.data(), 1, to.size(), file.get());
    }

    size_t Write(std::span<const std::byte> bytes) override
    {
        const bool isWritable = !temporary.empty() && !bytes.empty();
        const size_t written = !isWritable ? 0 : std::fwrite(bytes.data(), 1, bytes.size(), file.get());
        // One short write marks the whole stream: if 60 of 100 bytes get written, Close discards
        // the temporary file even when later writes succeed.
        hasFailed |= written < bytes.size();
        return written;
    }

    bool Seek(SeekOrigin origin, int64_t offset) override
    {
        const int whence = origin == SeekOrigin::Start ? SEEK_SET : origin == SeekOrigin::Current ? SEEK_CUR : SEEK_END;
        return fseeko(file.get(), origin == SeekOrigin::End ? -offset : offset, whence) == 0;
    }

    int64_t Tell() const override { return ftello(file.get()); }

private:
    // The new name has to survive a power cut, too.
    void SyncFolder() const
    {
        const int folder = open(target.parent_path().c_str(), O_RDONLY | O_DIRECTORY);
        if (folder >= 0)
        {
            fsync(folder);
            close(folder);
        }
    }

    OpenedFile file;
    fs::path target;
    fs::path temporary; // empty if the file is only read
    bool hasFailed = false;
    bool isClosedWell = false;
};

class FolderRoot final : public FileRoot
{
public:
    FolderRoot(const AsciiString& folder, bool isReadOnly) : folder(folder.View()), isReadOnly(isReadOnly) {}

    bool Exists(const AsciiString& path) override { return !Find(path).empty(); }

    int64_t GetSize(const AsciiString& path) override
    {
        std::error_code error;
        const fs::path found = Find(path);
        const auto size = found.empty() ? 0 : fs::file_size(found, error);
        return found.empty() || error ? -1 : int64_t(size);
    }

    std::optional<FileBytes> Load(const AsciiString& path) override
    {
        const std::unique_ptr<FileStream> stream = Open(path, FileMode::Read);
        if (!stream)
            return {};
        const int64_t size = stream->GetSize();
        // GetSize returns -1 if the position can't be read. A file of exactly LargestLoad bytes, 1
        // GiB, is still loaded.
        if (size < 0 || size > LargestLoad)
        {
            Log("{0}: {1} bytes are too much to load", path, size);
            return {};
        }
        FileBytes bytes(static_cast<size_t>(size));
        // A file that shrank since GetSize gives no result instead of a tail of zeros.
        if (stream->Read(bytes) != bytes.size())
            return {};
        return bytes;
    }

    std::unique_ptr<FileStream> Open(const AsciiString& path, FileMode mode) override
    {
        fs::path found = Find(path);
        if (mode == FileMode::Read)
        {
            OpenedFile file(found.empty() ? nullptr : std::fopen(found.c_str(), "rb"));
            return file ? std::make_unique<FolderStream>(std::move(file), found, fs::path()) : nullptr;
        }
        // An existing file keeps its name on the disk: if "Data/A.xml" is found as "data/a.xml",
        // that one is replaced and no second file appears.
        const fs::path target = found.empty() ? Join(path) : std::move(found);
        if (isReadOnly || target.empty())
            return nullptr;

        std::error_code error;
        fs::create_directories(target.parent_path(), error);
        fs::path temporary;
        OpenedFile file = OpenTemporary(target, temporary);
        const bool keepsContents = !HasMode(mode, FileMode::Create) && fs::exists(target, error);
        // The copy goes through the name, so the stream still stands at 0 and a Write replaces the
        // first bytes unless the caller seeks to the end. Create wins if it is combined with
        // Update.
        if (file && keepsContents && !fs::copy_file(target, temporary, fs::copy_options::overwrite_existing, error))
        {
            std::remove(temporary.c_str());
            return nullptr;
        }
        return file ? std::make_unique<FolderStream>(std::move(file), target, temporary) : nullptr;
    }

    bool Delete(const AsciiString& path) override
    {
        const fs::path found = Find(path);
        if (isReadOnly || found.empty())
            return false;
        if (std::remove(found.c_str()) == 0)
            return true;
        Log("Error deleting file {0}: {1}", found.string(), std::strerror(errno));
        return false;
    }

    AsciiString GetFolder() const override { return folder.c_str(); }

private:
    // Empty for a path that leads out of the folder.
    fs::path Join(const AsciiString& path) const
    {
        const AsciiString inside = PathNormalize(path);
        return inside.IsEmpty() || inside.StartsWith("..") ? fs::path() : folder / inside.View();
    }

    // Files of the content have lower-case names, but callers may use any case.
    fs::path Find(const AsciiString& path) const
    {
        std::error_code error;
        // The path as given comes first, then the one in lower case, so a file whose name on the
        // disk has capitals is found only by its exact spelling. Folders aren't regular files and
        // count as not found.
        for (const AsciiString& name : {path, path.ToLower()})
            if (fs::path found = Join(name); !found.empty() && fs::is_regular_file(found, error))
                return found;
        return {};
    }

    const fs::path folder;
    const bool isReadOnly;
};
}

// The folder needn't exist yet: the first Open for writing creates it.
std::unique_ptr<FileRoot> MakeFolderRoot(const AsciiString& folder, bool isReadOnly)
{
    return std::make_unique<FolderRoot>(folder, isReadOnly);
}
}
