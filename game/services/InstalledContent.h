#pragma once

#include "engine/core/FileSystem.h"
#include "engine/core/Guid.h"
#include "engine/core/Singleton.h"

namespace Tavrel
{
// Which content the game plays with: that of its bundle, and over it a patch,
// an archive in the save folder whose files come before the bundle's. Contents
// and patches are known by the guid in their file "guid".
class InstalledContent : public Singleton<InstalledContent>
{
public:
    // What a patch has to be.
    struct Patch
    {
        Guid id;
        Guid bundle; // the content for which it was made; empty for any
        uint32_t size = 0;
        uint32_t crc = 0;
    };

    static InstalledContent& Get() { return GetInstance(); }

    void Mount();         // the patch, when it is whole and made for this bundle; any
                          // other changes nothing
    void SetPatchAside(); // it is faulty: it isn't mounted again, but kept for
                          // whoever looks for the fault
    void DeletePatch();   // until the next Mount the game still plays with it

    const Guid& GetBundle() const { return bundle; } // empty: nobody knows which one it is
    const Guid& GetPatch() const { return patch; }   // empty: none is mounted

    // From any thread: puts a patch into the save folder, for the next Mount.
    // False when it isn't the one that it has to be, or can't be written; then
    // everything stays as it was.
    static bool Install(const Patch& patch, std::span<const std::byte> archive);

private:
    void Unmount();

    Guid bundle;
    Guid patch;
};
} // namespace Tavrel
