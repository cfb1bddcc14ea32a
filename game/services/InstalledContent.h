#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Guid.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// The game's content: the bundle, and over it at most one patch, an archive in the save folder whose files replace the
// bundle's. Both are identified by the guid in their file "guid".
class InstalledContent : public Singleton<InstalledContent>
{
public:
    // What a patch is checked against
    struct Patch
    {
        Guid id;
        Guid bundle; // that it was made for; empty: any
        uint32_t size = 0;
        uint32_t crc = 0;
    };

    static InstalledContent& Get() { return GetInstance(); }

    void Mount();         // the patch, if it is undamaged and made for this bundle
    void SetPatchAside(); // renames a faulty patch, so that it isn't mounted again but can be examined
    void DeletePatch();   // from the disk; it stays mounted until the next Mount

    const Guid& GetBundle() const { return bundle; } // empty if the bundle has none
    const Guid& GetPatch() const { return patch; }   // empty if none is mounted

    // Puts a patch into the save folder for the next Mount. Returns false, and changes nothing, if the archive doesn't
    // match or can't be written. May be called on any thread.
    static bool Install(const Patch& patch, std::span<const std::byte> archive);

private:
    void Unmount();

    Guid bundle;
    Guid patch;
};
} // namespace Tavrel
