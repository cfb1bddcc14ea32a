/*
 * Serves the members of a zip archive as a read-only file root. MakeZipRoot opens the archive and
 * hands it to a ZipRoot, which indexes the members once, by normalised lower-case path. Lookups
 * then use that index alone, while Load and Open unpack a whole member into memory under a lock.
 */
#include "engine/core/FileRoots.h"
#include "engine/core/Log.h"
#include "engine/core/MemoryStream.h"
#include "engine/core/Path.h"

#include <zip.h>

#include <mutex>
#include <unordered_map>

namespace Tavrel
{
namespace
{
class ZipRoot final : public FileRoot
{
public:
    // Takes ownership of the opened archive; zip_discard closes it without writing anything back.
    ZipRoot(zip_t* opened, const AsciiString& name) : archive(opened, zip_discard), name(name)
    {
        const zip_int64_t count = zip_get_num_entries(opened, 0);
        for (zip_int64_t i = 0; i < count; ++i)
        {
            // An entry that can't be examined is left out. If two names give the same key,
            // try_emplace keeps the first.
            zip_stat_t entry;
            if (zip_stat_index(opened, zip_uint64_t(i), 0, &entry) == 0)
                members.try_emplace(Key(entry.name), Member{zip_uint64_t(i), entry.size});
        }
    }

    bool Exists(const AsciiString& path) override { return members.contains(Key(path)); }

    // Gives the size stated in the archive, which Read may find to be wrong, or -1 if there is no
    // such member.
    int64_t GetSize(const AsciiString& path) override
    {
        const auto member = members.find(Key(path));
        return member == members.end() ? -1 : int64_t(member->second.size);
    }

    std::optional<FileBytes> Load(const AsciiString& path) override
    {
        const auto member = members.find(Key(path));
        return member == members.end() ? std::nullopt : Read(member->second, path);
    }

    std::unique_ptr<FileStream> Open(const AsciiString& path, FileMode mode) override
    {
        // The stream works on unpacked bytes, so it needs neither the archive nor the lock
        // afterwards. Modes other than Read give null, as does a member that is absent or
        // unreadable.
        auto bytes = mode == FileMode::Read ? Load(path) : std::nullopt;
        return bytes ? std::make_unique<MemoryStream>(std::move(*bytes)) : nullptr;
    }

    bool Delete(const AsciiString&) override { return false; }

private:
    struct Member
    {
        zip_uint64_t index;
        zip_uint64_t size;
    };

    static AsciiString Key(const AsciiString& path) { return PathNormalize(path).ToLower(); }

    // The size given in an archive may be wrong, so memory is only allocated for what is really unpacked.
    std::optional<FileBytes> Read(const Member& member, const AsciiString& path)
    {
        constexpr size_t Step = 1 << 20;
        std::lock_guard lock(mutex);
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive.get(), member.index, 0),
                                                                     zip_fclose);
        FileBytes bytes;
        while (file && bytes.size() < member.size)
        {
            // Grows by at most 1 MiB, then trims to what arrived. A member stated as 4 GiB that
            // holds 10 bytes costs one step, not 4 GiB. A negative count, meaning an error, is
            // trimmed as 0.
            const size_t before = bytes.size();
            bytes.resize(before + std::min<size_t>(Step, member.size - before));
            const zip_int64_t count = zip_fread(file.get(), bytes.data() + before, bytes.size() - before);
            bytes.resize(before + size_t(std::max<zip_int64_t>(count, 0)));
            if (count <= 0)
                break;
        }
        std::byte behind; // the checksum is only checked when the end is reached
        // One more read must give exactly 0: a positive count means more data than stated, a
        // negative one an error such as a bad checksum.
        if (file && bytes.size() == member.size && zip_fread(file.get(), &behind, 1) == 0)
            return bytes;
        Log("{0}: {1} can't be read: {2}", name, path, zip_strerror(archive.get()));
        return {};
    }

    const std::unique_ptr<zip_t, void (*)(zip_t*)> archive;
    const AsciiString name;
    std::mutex mutex; // libzip reads one member at a time
    std::unordered_map<AsciiString, Member> members;
};
}

std::unique_ptr<FileRoot> MakeZipRoot(const AsciiString& archive, const AsciiString& password)
{
    int error = 0;
    zip_t* opened = zip_open(archive.CString(), ZIP_RDONLY, &error);
    if (!opened)
    {
        // Without an opened archive there is no handle to ask for the reason, so the text is made
        // from the bare error code.
        zip_error_t reason;
        zip_error_init_with_code(&reason, error);
        Log("{0}: the archive can't be opened: {1}", archive, zip_error_strerror(&reason));
        zip_error_fini(&reason);
        return nullptr;
    }
    if (!password.IsEmpty())
        zip_set_default_password(opened, password.CString());
    return std::make_unique<ZipRoot>(opened, archive);
}
}
