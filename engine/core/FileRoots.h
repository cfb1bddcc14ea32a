#pragma once

#include "engine/core/FileSystem.h"

namespace Tavrel
{
// The files in a folder. Paths that lead out of it aren't found.
std::unique_ptr<FileRoot> MakeFolderRoot(const AsciiString& folder, bool isReadOnly);

// The files in a zip archive, read-only. Null if it can't be opened.
std::unique_ptr<FileRoot> MakeZipRoot(const AsciiString& archive, const AsciiString& password = {});

// Files in memory.
class MemoryRoot : public FileRoot
{
public:
    virtual void Add(const AsciiString& path, FileBytes bytes) = 0; // replaces a file with the same path
    virtual void Remove(const AsciiString& path) = 0;
};
std::unique_ptr<MemoryRoot> MakeMemoryRoot();
}
