#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Guid.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// The game's content: the bundle, and optionally a patch, which is an archive in the save folder whose files replace
// the bundle's. Both contain a file "guid" that identifies them.
class InstalledContent : public Singleton<InstalledContent>
{
public:
    // What a patch is checked against
    struct Patch
    {
        Guid id;
        Guid bundle; // the bundle that the patch is for; empty: any
        uint32_t size = 0;
        uint32_t crc = 0;
    };

    static InstalledContent& Get() { return GetInstance(); }

    // Also mounts the patch, if it is undamaged and made for this bundle. A new patch is on trial until it has led to a
    // menu that works. If two starts don't get that far, it is set aside, and the one before it is used again.
    void Mount();
    bool IsPatchOnTrial() const { return isOnTrial; }
    void TrustPatch();    // for good: it has led to a menu that works
    bool SetPatchAside(); // keeps a faulty patch for examination and never uses it again; false if none is on trial
    void DeletePatch();   // deletes the file; the patch stays mounted until the next Mount

    const Guid& GetBundle() const { return bundle; } // empty if the bundle has none
    const Guid& GetPatch() const { return patch; }   // empty if none is mounted

    // Puts a patch into the save folder for the next Mount. Returns false, and changes nothing, if the archive doesn't
    // match or can't be written. May be called on any thread.
    static bool Install(const Patch& patch, std::span<const std::byte> archive);

private:
    bool MountPatch(const char* file, const char* checksumFile);
    void Unmount();

    Guid bundle;
    Guid patch;
    bool isOnTrial = false;
};
}
