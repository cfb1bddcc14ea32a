/*
 * Keeps a list of mounted file roots and passes file requests to them in order of priority until
 * one has an answer. Requests copy the matching roots under a shared lock and ask them after it is
 * released, while mounting and unmounting take the lock alone. Load and Save also pass the bytes
 * through ScrambleXml, which applies the same XOR in both directions while scrambling is on. Open
 * returns the root's stream as it is, without that step.
 */
#include "engine/core/FileSystem.h"

#include "engine/core/Hash.h"
#include "engine/core/Log.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <mutex>
#include <shared_mutex>

namespace Tavrel
{
namespace
{
struct MountedRoot
{
    FileSystem::RootId id;
    int priority;
    // Shared, so a root that is unmounted lives on until the requests that copied it are done.
    std::shared_ptr<FileRoot> root;
};

// Only keeps curious people from reading a bundle. If it changes, files that are scrambled already can't be read.
constexpr auto ScrambleTable = []
{
    std::array<uint8_t, 255> table{};
    uint32_t state = 0x51ca7e11;
    for (uint8_t& entry : table)
    {
        // Unsigned arithmetic wraps at 32 bits, which is well defined. The top byte is taken
        // because the low bits of such a generator repeat after a few steps.
        state = state * 1664525 + 1013904223;
        entry = uint8_t(state >> 24);
    }
    return table;
}();

std::atomic<bool> isScramblingOn = false;
}

struct FileSystem::Data
{
    mutable std::shared_mutex mutex;
    std::vector<MountedRoot> roots; // highest priority first

    // Asks the roots in order, without holding the lock, until one returns something that is true.
    template <typename Question>
    auto Ask(RootId id, bool passHidden, const Question& question) const
    {
        std::vector<std::shared_ptr<FileRoot>> asked;
        {
            std::shared_lock lock(mutex);
            for (const MountedRoot& mounted : roots)
                if (id == AnyRoot ? !passHidden || mounted.priority != Hidden : mounted.id == id)
                    asked.push_back(mounted.root);
        }
        for (const auto& root : asked)
            if (auto answer = question(*root))
                return answer;
        // Nobody had an answer: the result is false, an empty optional or a null pointer,
        // depending on the question. The expression inside decltype isn't evaluated, so an empty
        // list does no harm.
        return decltype(question(*asked.front()))();
    }
};

FileSystem::FileSystem() : data(std::make_unique<Data>()) {}
FileSystem::~FileSystem() = default;

FileSystem& FileSystem::GetInstance()
{
    static FileSystem* const files = new FileSystem; // never destroyed: workers may read while the program ends
    return *files;
}

void FileSystem::Mount(std::unique_ptr<FileRoot> root, const AsciiString& name, int priority)
{
    if (!root)
        return;
    std::unique_lock lock(data->mutex);
    // Stops at the first lower priority, so equal ones keep the order in which they were mounted.
    // With 5, 5 and 0, a new 5 goes third and is asked after the other two.
    const auto before = std::find_if(data->roots.begin(), data->roots.end(),
                                     [&](const MountedRoot& mounted) { return mounted.priority < priority; });
    data->roots.insert(before, {HashName(name), priority, std::move(root)});
}

void FileSystem::Unmount(const AsciiString& name)
{
    std::unique_lock lock(data->mutex);
    std::erase_if(data->roots, [id = HashName(name)](const MountedRoot& mounted) { return mounted.id == id; });
}

void FileSystem::UnmountAll()
{
    std::unique_lock lock(data->mutex);
    data->roots.clear();
}

AsciiString FileSystem::GetFolder(RootId root) const
{
    const auto folder = data->Ask(root, false,
                                  [](FileRoot& asked)
                                  {
                                      AsciiString found = asked.GetFolder();
                                      return found.IsEmpty() ? std::nullopt : std::optional(std::move(found));
                                  });
    return folder.value_or(AsciiString());
}

bool FileSystem::Exists(const AsciiString& path, RootId root) const
{
    return data->Ask(root, true, [&](FileRoot& asked) { return asked.Exists(path); });
}

int64_t FileSystem::GetSize(const AsciiString& path, RootId root) const
{
    const auto size = data->Ask(root, false,
                                [&](FileRoot& asked)
                                {
                                    const int64_t found = asked.GetSize(path);
                                    // Zero is the size of an empty file and a valid answer. As a
                                    // plain number, Ask would take it for false and go on.
                                    return found < 0 ? std::nullopt : std::optional(found);
                                });
    return size.value_or(-1);
}

std::optional<FileBytes> FileSystem::Load(const AsciiString& path, RootId root) const
{
    auto bytes = data->Ask(root, true, [&](FileRoot& asked) { return asked.Load(path); });
    if (bytes)
        ScrambleXml(path, *bytes);
    return bytes;
}

std::unique_ptr<FileStream> FileSystem::Open(const AsciiString& path, FileMode mode, RootId root) const
{
    return data->Ask(root, false, [&](FileRoot& asked) { return asked.Open(path, mode); });
}

bool FileSystem::Delete(const AsciiString& path, RootId root) const
{
    return data->Ask(root, false, [&](FileRoot& asked) { return asked.Delete(path); });
}

bool FileSystem::Save(const AsciiString& path, std::span<const std::byte> bytes, RootId root) const
{
    // The caller's bytes are const, and ScrambleXml changes them in place.
    FileBytes copy(bytes.begin(), bytes.end());
    ScrambleXml(path, copy);
    const std::unique_ptr<FileStream> stream = Open(path, FileMode::Create, root);
    if (!stream)
    {
        Log("{0}: the file can't be written", path);
        return false;
    }
    stream->Write(copy);
    // A FolderStream remembers a short write, and its Close then returns false and leaves the old
    // file.
    return stream->Close();
}

bool FileSystem::Save(const AsciiString& path, std::string_view text, RootId root) const
{
    return Save(path, std::as_bytes(std::span(text)), root);
}

void FileSystem::Update(float seconds)
{
    // Held during the calls, unlike in Ask, so a root's Update must not mount or unmount anything.
    std::shared_lock lock(data->mutex);
    for (const MountedRoot& mounted : data->roots)
        mounted.root->Update(seconds);
}

std::string_view AsText(std::span<const std::byte> bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

void SetScrambling(bool isOn) { isScramblingOn = isOn; }

void ScrambleXml(const AsciiString& path, std::span<std::byte> bytes, size_t position)
{
    if (isScramblingOn && path.View().find(".xml") != std::string_view::npos)
        Scramble(bytes, position);
}

void Scramble(std::span<std::byte> bytes, size_t position)
{
    // The position is the offset of the first byte in the whole file, so pieces can be treated one
    // by one: a piece from 300 starts at entry 300 % 255 = 45.
    for (size_t i = 0; i < bytes.size(); ++i)
        bytes[i] ^= std::byte(ScrambleTable[(position + i) % ScrambleTable.size()]);
}
}
