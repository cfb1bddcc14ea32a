/*
 * Keeps up to two patches for use in the save folder, each an archive with a checksum file that
 * makes it count, and mounts one of them over the bundle. Install stores a patch under the new
 * names; the next Mount tries it and counts the start. TrustPatch then renames it over the
 * installed one, or SetPatchAside goes back to that one. The order of the file operations matters,
 * as the program may end between any two of them.
 */
#include "game/services/InstalledContent.h"

#include "engine/core/BinaryReader.h"
#include "engine/core/BinaryWriter.h"
#include "engine/core/FileRoots.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "game/services/PatchMemory.h"

#include <zlib.h>

#include <cstdio>
#include <utility>

namespace Tavrel
{
namespace
{
constexpr const char* PatchFile = "patch.zip";
constexpr const char* ChecksumFile = "patchcrc.bin";
constexpr const char* NewFile = "patch.new.zip"; // on trial; the installed patch is kept until the new one is trusted
constexpr const char* NewChecksumFile = "patchcrc.new.bin";
constexpr const char* TrialFile = "patch.trial"; // a byte for each start with the new patch
constexpr const char* FaultyFile = "patch.faulty.zip";
constexpr size_t MaxTrialStarts = 2; // the player may have ended one of them during the title
// 4 bytes each for the size and the crc, 16 for each of the two guids: 4 + 4 + 16 + 16 = 40.
constexpr size_t ChecksumFileSize = 40;

const FileSystem::RootId Saves = HashName("save");

// Goes by way of 32 hexadecimal digits: the byte 0xa7 gives 10 and 7, so "a7". WriteGuid does the
// reverse, in the same byte order.
Guid ReadGuid(BinaryReader& reader)
{
    constexpr char Digits[] = "0123456789abcdef";
    AsciiString text;
    for (const std::byte byte : reader.ReadBytes(16))
        text.AppendChar(Digits[int(byte) >> 4]).AppendChar(Digits[int(byte) & 15]);
    return Guid::FromString(text);
}

void WriteGuid(BinaryWriter& writer, const Guid& guid)
{
    const AsciiString text = guid.ToString("");
    for (size_t i = 0; i < 16; ++i)
        writer.WriteU8(uint8_t(std::strtoul(std::string(text.View().substr(i * 2, 2)).c_str(), nullptr, 16)));
}

InstalledContent::Patch ReadChecksum(const char* file)
{
    InstalledContent::Patch patch;
    const auto bytes = FileSystem::GetInstance().Load(file, Saves);
    // The patch returned here has size 0, which MountPatch takes as no patch.
    if (!bytes || bytes->size() != ChecksumFileSize)
        return patch;
    BinaryReader reader(*bytes);
    patch.size = reader.ReadU32();
    patch.crc = reader.ReadU32();
    patch.id = ReadGuid(reader);
    patch.bundle = ReadGuid(reader);
    return patch;
}

bool SaveChecksum(const InstalledContent::Patch& patch)
{
    BinaryWriter writer;
    writer.WriteU32(patch.size);
    writer.WriteU32(patch.crc);
    WriteGuid(writer, patch.id);
    WriteGuid(writer, patch.bundle);
    return FileSystem::GetInstance().Save(NewChecksumFile, std::span<const std::byte>(writer.GetBytes()), Saves);
}

bool Fits(const InstalledContent::Patch& patch, std::span<const std::byte> archive)
{
    // The size is compared first, which spares the checksum of an archive that can't match.
    return patch.size > 0 && archive.size() == patch.size &&
           crc32(0, reinterpret_cast<const Bytef*>(archive.data()), uInt(archive.size())) == patch.crc;
}

Guid ParseGuid(const std::optional<FileBytes>& file)
{
    return file ? Guid::FromString(AsciiString(AsText(*file)).Trim()) : Guid();
}

AsciiString GetPath(const char* file) { return FileSystem::GetInstance().GetFolder(Saves) + "/" + file; }

bool Move(const char* from, const char* to) { return std::rename(GetPath(from).CString(), GetPath(to).CString()) == 0; }
}

void InstalledContent::Mount()
{
    // A patch that is still mounted would hide the bundle's own "guid", which is read next.
    Unmount();
    FileSystem& files = FileSystem::GetInstance();
    bundle = ParseGuid(files.Load("guid"));
    if (!files.Exists(NewFile, Saves)) // the program may have ended in TrustPatch
        Move(NewChecksumFile, ChecksumFile);
    isOnTrial = MountPatch(NewFile, NewChecksumFile);
    if (!isOnTrial)
    {
        MountPatch(PatchFile, ChecksumFile);
        return;
    }
    // Install leaves this file empty. The first start makes it 1 byte long and the second 2; the
    // third finds these 2 and gives the patch up.
    const std::optional<FileBytes> starts = files.Load(TrialFile, Saves);
    const size_t startCount = starts ? starts->size() : 0;
    if (startCount >= MaxTrialStarts)
        SetPatchAside();
    else
        files.Save(TrialFile, std::string(startCount + 1, '*'), Saves);
}

bool InstalledContent::MountPatch(const char* file, const char* checksumFile)
{
    FileSystem& files = FileSystem::GetInstance();
    const Patch wanted = ReadChecksum(checksumFile);
    const bool isForThisBundle = bundle.IsValid() && (!wanted.bundle.IsValid() || wanted.bundle == bundle);
    if (wanted.size == 0 || !isForThisBundle)
        return false;
    const std::optional<FileBytes> archive = files.Load(file, Saves);
    if (!archive || !Fits(wanted, *archive))
    {
        Log("{0}: this patch is damaged and isn't used", file);
        return false;
    }
    files.Mount(MakeZipRoot(GetPath(file)), "patch", 5);
    // The patch now covers the bundle's files, so this should read the archive's own "guid". If
    // another one turns up, the patch is taken off again.
    if (ParseGuid(files.Load("guid")) == wanted.id)
        patch = wanted.id;
    else
        Unmount();
    return patch.IsValid();
}

void InstalledContent::TrustPatch()
{
    if (!std::exchange(isOnTrial, false))
        return;
    FileSystem::GetInstance().Delete(TrialFile, Saves);
    // The archive goes first: if the program ends before the second move, Mount finds no new
    // archive and moves the checksum file itself.
    if (Move(NewFile, PatchFile))
        Move(NewChecksumFile, ChecksumFile);
}

void InstalledContent::Unmount()
{
    FileSystem::GetInstance().Unmount("patch");
    patch.Clear();
    isOnTrial = false;
}

bool InstalledContent::SetPatchAside()
{
    if (!isOnTrial) // a patch that has led to a menu isn't to blame
        return false;
    Log("{0}: this patch is faulty; it is kept as {1}, and the game goes on without it", NewFile, FaultyFile);
    // Must come before Unmount, which clears patch.
    RefusePatch(patch);
    Unmount();
    FileSystem::GetInstance().Delete(NewChecksumFile, Saves); // before the patch, or Mount takes it for a trusted one's
    Move(NewFile, FaultyFile);
    MountPatch(PatchFile, ChecksumFile);
    return true;
}

// Empty files count as no patch, because ReadChecksum wants exactly 40 bytes. The checksum file is
// emptied first, so that an interruption leaves no record of the archive.
void InstalledContent::DeletePatch()
{
    for (const char* file : {ChecksumFile, PatchFile})
        FileSystem::GetInstance().Save(file, std::string_view(), Saves);
}

bool InstalledContent::Install(const Patch& patch, std::span<const std::byte> archive)
{
    FileSystem& files = FileSystem::GetInstance();
    // Without its checksum file MountPatch ignores the new archive, so one that is only half
    // written isn't used.
    files.Delete(NewChecksumFile, Saves);
    if (!Fits(patch, archive) || !files.Save(NewFile, archive, Saves))
        return false;
    const std::unique_ptr<FileRoot> members = MakeZipRoot(GetPath(NewFile));
    // SaveChecksum comes last, since its file makes the patch count. The trial file is emptied
    // before that, so that the starts of an earlier patch aren't held against this one.
    const bool isInstalled = members && ParseGuid(members->Load("guid")) == patch.id &&
                             files.Save(TrialFile, std::string_view(), Saves) && SaveChecksum(patch);
    if (!isInstalled)
        files.Delete(NewFile, Saves);
    return isInstalled;
}
}
