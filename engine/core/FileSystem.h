#pragma once

#include "engine/core/AsciiString.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Tavrel
{
using FileBytes = std::vector<std::byte>;

// How to open a file. The bits can be combined.
enum class FileMode : int
{
    Read = 0,
    ReadWrite = 1,
    Create = 2, // a new file, or an existing one without its contents
    Update = 8, // keeps the contents of an existing file
};
constexpr FileMode operator|(FileMode a, FileMode b) { return FileMode(int(a) | int(b)); }
constexpr bool HasMode(FileMode mode, FileMode bit) { return (int(mode) & int(bit)) != 0; }

enum class SeekOrigin
{
    Start,
    Current,
    End // offsets count backwards
};

// An open file. A successful Close replaces the old file in one step; until then the old one stays as it is.
class FileStream
{
public:
    virtual ~FileStream() = default;
    virtual int64_t GetSize() const = 0;
    virtual bool Close() = 0;                         // false: the old file is still there
    virtual size_t Read(std::span<std::byte> to) = 0; // returns the number of bytes read
    virtual size_t Write(std::span<const std::byte> bytes) = 0;
    virtual bool Seek(SeekOrigin origin, int64_t offset) = 0;
    virtual int64_t Tell() const = 0;
};

// A source of files: a folder, an archive or memory. Paths are relative, use slashes and aren't case-sensitive.
class FileRoot
{
public:
    virtual ~FileRoot() = default;
    virtual bool Exists(const AsciiString& path) = 0;
    virtual int64_t GetSize(const AsciiString& path) = 0; // -1 if there is no such file
    virtual std::optional<FileBytes> Load(const AsciiString& path) = 0;
    virtual std::unique_ptr<FileStream> Open(const AsciiString& path, FileMode mode) = 0;
    virtual bool Delete(const AsciiString& path) = 0;
    virtual AsciiString GetFolder() const { return {}; } // on the disk; empty for other places
    virtual void Update(float) {}
};

// All files of the program. They are searched for in each root, from the highest priority to the lowest. Thread-safe.
class FileSystem
{
public:
    using RootId = uint32_t;
    static constexpr RootId AnyRoot = 0;
    static constexpr int Hidden = -1; // a priority: only searched when a caller names the root

    static FileSystem& GetInstance();

    // A root's id is the hash of its name.
    void Mount(std::unique_ptr<FileRoot> root, const AsciiString& name, int priority);
    void Unmount(const AsciiString& name);
    void UnmountAll();
    AsciiString GetFolder(RootId root) const; // on the disk; empty for archives and memory

    bool Exists(const AsciiString& path, RootId root = AnyRoot) const;
    int64_t GetSize(const AsciiString& path, RootId root = AnyRoot) const;
    std::optional<FileBytes> Load(const AsciiString& path, RootId root = AnyRoot) const;
    std::unique_ptr<FileStream> Open(const AsciiString& path, FileMode mode, RootId root = AnyRoot) const;
    bool Delete(const AsciiString& path, RootId root) const;
    // Replaces the file in one step: after a crash there is either the old one or the new one.
    bool Save(const AsciiString& path, std::span<const std::byte> bytes, RootId root) const;
    bool Save(const AsciiString& path, std::string_view text, RootId root) const;

    void Update(float seconds);

private:
    FileSystem();
    ~FileSystem();

    struct Data;
    std::unique_ptr<Data> data;
};

std::string_view AsText(std::span<const std::byte> bytes);

// Files with ".xml" in their path may be scrambled in a bundle. The same call scrambles and restores them.
void SetScrambling(bool isOn);
void ScrambleXml(const AsciiString& path, std::span<std::byte> bytes, size_t position = 0);
void Scramble(std::span<std::byte> bytes, size_t position = 0);
}
