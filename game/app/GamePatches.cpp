/*
 * Mounts a patch from the save folder if it is complete and fits the app's content. A small
 * checksum file tells its size, its checksum and two guids; the patch is kept only if the mounted
 * content then reports the expected guid. The save path and appDataGuid have to be set before.
 */
#include "engine/core/BinaryReader.h"
#include "engine/core/FileRoots.h"
#include "game/app/GameApp.h"

#include <zlib.h>

namespace Tavrel
{
namespace
{
constexpr const char* PatchFile = "patch.zip";
constexpr const char* ChecksumFile = "patchcrc.bin";
// Two numbers of 4 bytes and two guids of 16.
constexpr size_t ChecksumFileSize = 40;

// What the patch in the save folder must be.
struct PatchChecksum
{
    // Zero stands for a checksum file that is missing or has the wrong size; IsWhole refuses it.
    uint32_t size = 0;
    uint32_t crc = 0;
    Guid patch;
    Guid appData; // for which it was made
};

Guid ReadGuid(BinaryReader& reader)
{
    constexpr char Digits[] = "0123456789abcdef";
    AsciiString text;
    // The high half comes first: the byte 0x3f becomes "3f", and 16 bytes give 32 digits.
    for (const std::byte byte : reader.ReadBytes(16))
        text.AppendChar(Digits[int(byte) >> 4]).AppendChar(Digits[int(byte) & 15]);
    return Guid::FromString(text);
}

PatchChecksum ReadChecksum(FileSystem::RootId save)
{
    PatchChecksum checksum;
    const auto bytes = FileSystem::GetInstance().Load(ChecksumFile, save);
    if (!bytes || bytes->size() != ChecksumFileSize)
        return checksum;
    BinaryReader reader(*bytes);
    checksum.size = reader.ReadU32();
    checksum.crc = reader.ReadU32();
    checksum.patch = ReadGuid(reader);
    checksum.appData = ReadGuid(reader);
    return checksum;
}

bool IsWhole(const PatchChecksum& checksum, FileSystem::RootId save)
{
    if (checksum.size == 0 || checksum.crc == 0)
        return false;
    const auto bytes = FileSystem::GetInstance().Load(PatchFile, save);
    // The size is compared first, so a partly written patch is refused without computing its
    // checksum.
    return bytes && bytes->size() == checksum.size &&
           crc32(0, reinterpret_cast<const Bytef*>(bytes->data()), uInt(bytes->size())) == checksum.crc;
}
}

Guid GameApp::ReadDataGuid()
{
    const auto bytes = FileSystem::GetInstance().Load("guid");
    return bytes ? Guid::FromString(AsciiString(AsText(*bytes)).Trim()) : Guid();
}

// A patch that isn't whole, or was made for other content, stays where it is and changes nothing.
void GameApp::CheckAndMountPatch()
{
    UnmountPatch();
    // Limits the search to the save folder, so files of the same name elsewhere don't count.
    const FileSystem::RootId save = AsciiString("save").GetHash();
    const PatchChecksum checksum = ReadChecksum(save);
    if (!IsWhole(checksum, save) || checksum.appData != appDataGuid)
        return;
    FileSystem::GetInstance().Mount(MakeZipRoot(savePath + PatchFile), "patch", 5);
    // Reads "guid" through all mounted content, so this also shows whether the patch's files are
    // really the ones found.
    if (ReadDataGuid() == checksum.patch)
        installedPatchGuid = checksum.patch;
    else
        UnmountPatch();
}

void GameApp::UnmountPatch()
{
    FileSystem::GetInstance().Unmount("patch");
    // Cleared together with the mount, so the guid never names a patch that has been unmounted.
    installedPatchGuid.Clear();
}
}
