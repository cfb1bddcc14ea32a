/*
 * Keeps whole files in memory, in a map from path to bytes. Each access builds its key the same
 * way and holds the lock while it touches the map. Loading and opening hand out copies, so a
 * reader isn't affected when the file is replaced or deleted.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/MemoryStream.h"
#include "engine/core/Path.h"

#include <map>
#include <mutex>

namespace Tavrel
{
namespace
{
class MemoryRootFiles final : public MemoryRoot
{
public:
    void Add(const AsciiString& path, FileBytes bytes) override
    {
        std::lock_guard lock(mutex);
        files[Key(path)] = std::move(bytes);
    }
    void Remove(const AsciiString& path) override { Delete(path); }

    // An empty file has size 0 and exists; only a missing one gives -1. GetSize takes the lock,
    // which isn't recursive, so it mustn't be taken here too.
    bool Exists(const AsciiString& path) override { return GetSize(path) >= 0; }
    int64_t GetSize(const AsciiString& path) override
    {
        std::lock_guard lock(mutex);
        const auto found = files.find(Key(path));
        return found == files.end() ? -1 : int64_t(found->second.size());
    }
    std::optional<FileBytes> Load(const AsciiString& path) override
    {
        std::lock_guard lock(mutex);
        const auto found = files.find(Key(path));
        return found == files.end() ? std::nullopt : std::optional(found->second);
    }
    std::unique_ptr<FileStream> Open(const AsciiString& path, FileMode mode) override
    {
        auto bytes = mode == FileMode::Read ? Load(path) : std::nullopt;
        return bytes ? std::make_unique<MemoryStream>(std::move(*bytes)) : nullptr;
    }
    bool Delete(const AsciiString& path) override
    {
        std::lock_guard lock(mutex);
        return files.erase(Key(path)) > 0;
    }

private:
    // Add and the lookups must share this, or a file stored as "A.TXT" wouldn't be found as
    // "a.txt".
    static AsciiString Key(const AsciiString& path) { return PathNormalize(path).ToLower(); }

    std::mutex mutex;
    std::map<AsciiString, FileBytes> files;
};
}

std::unique_ptr<MemoryRoot> MakeMemoryRoot() { return std::make_unique<MemoryRootFiles>(); }
}
