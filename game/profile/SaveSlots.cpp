/*
 * Decides which of the three games is played, names its files, and loads and stores the small JSON
 * files that all slots share. The second half protects saves that can't be used: KeepSave puts
 * such a file aside under a new name, and if that fails it notes the file in unkept. Code that is
 * about to write asks MayReplaceSave, which tries again and answers false until the old file has
 * been kept or is gone. One mutex covers the map as well as the attempts.
 */
#include "game/profile/SaveSlots.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveRecord.h"

#include <filesystem>
#include <map>
#include <mutex>

namespace Tavrel
{
namespace
{
constexpr const char* SlotFile = "slot.json";
constexpr const char* CommonFile = "common_properties.json";

const FileSystem::RootId Saves = HashName("save");

// Stays within 0 to 2, because both functions that change it clamp the value.
int currentSlot = 0;

// Held while a file is being kept, too, so that two threads can't choose the same free name.
std::mutex unkeptMutex;
std::map<AsciiString, Keeping> unkept; // files that must not be overwritten yet

// Works with a full disk, and without the right to read the file.
bool Rename(const AsciiString& name, const AsciiString& newName)
{
    const std::filesystem::path folder(FileSystem::GetInstance().GetFolder(Saves).View());
    std::error_code error;
    // With the error code argument a failed rename is reported as false instead of being thrown.
    std::filesystem::rename(folder / name.View(), folder / newName.View(), error);
    return !error;
}

// Returns the new name, or an empty one on failure. The callers hold unkeptMutex.
AsciiString TryToKeep(const AsciiString& name, Keeping reason)
{
    const FileSystem& files = FileSystem::GetInstance();
    const bool isDamaged = reason == Keeping::Damaged;
    AsciiString keptAs;
    // The empty name makes the body run at least once. After that the number grows until the name
    // is free: a damaged slot.json becomes slot.json.bad1, or slot.json.bad2 if the first exists,
    // so earlier kept files aren't overwritten.
    for (int number = 1; keptAs.IsEmpty() || files.Exists(keptAs, Saves); ++number)
        keptAs = Format("{0}.{1}{2}", name, isDamaged ? "bad" : "newer", number);
    bool isKept = false;
    // A damaged file is moved away from its old name, whereas a newer one is copied and stays
    // where it is.
    if (isDamaged)
        isKept = Rename(name, keptAs);
    else if (const auto bytes = files.Load(name, Saves))
        isKept = files.Save(keptAs, std::span<const std::byte>(*bytes), Saves);
    const char* what = isDamaged ? "can't be read" : "is of a newer version of the game";
    if (isKept)
        Log("{0}: this saved game {1}; it is kept as {2}", name, what, keptAs);
    else
        Log("{0}: this saved game {1} and can't be kept as {2}; until it can, nothing is saved", name, what, keptAs);
    return isKept ? keptAs : AsciiString();
}

// The caller's function fills the object through the writer. The result owns the object, so a
// temporary passed on with get() lives until the call that uses it has returned.
JsonPtr WriteObject(auto bind)
{
    JsonPtr object(json_object());
    JsonSerializer json(object.get(), JsonSerializer::Mode::Write);
    bind(json);
    return object;
}
}

int GetCurrentSlot() { return currentSlot; }

int LoadSlotIndex()
{
    const JsonPtr file = LoadSaveJson(SlotFile);
    JsonSerializer(file.get(), JsonSerializer::Mode::Read).Field("slot", currentSlot);
    // The file can hold any number, for example 7, which becomes 2.
    currentSlot = std::clamp(currentSlot, 0, SaveSlotCount - 1);
    return currentSlot;
}

void SaveSlotIndex(int slot)
{
    // Must come before the write, since the lambda reads currentSlot rather than the argument.
    currentSlot = std::clamp(slot, 0, SaveSlotCount - 1);
    SaveJson(SlotFile, WriteObject([](JsonSerializer& json) { json.Field("slot", currentSlot); }).get());
}

AsciiString GetSlotName(int slot) { return Format("slot_{0}", slot); }

AsciiString GetProfileFileName(int slot)
{
    // An app clip has a single profile, whatever the slot. Otherwise slot 1 gives
    // user_profile_slot_1.json.
    return IsAppClip() ? AsciiString("user_profile_appclip.json") : Format("user_profile_{0}.json", GetSlotName(slot));
}

void LoadCommonProperties(SaveRecord& record)
{
    const JsonPtr file = LoadSaveJson(CommonFile);
    JsonSerializer(file.get(), JsonSerializer::Mode::Read).Field("first_session", record.isFirstSession);
}

void SaveCommonProperties(const SaveRecord& record)
{
    // Field also serves for reading and so needs a variable it could change; the record is const.
    bool isFirst = record.isFirstSession;
    SaveJson(CommonFile, WriteObject([&](JsonSerializer& json) { json.Field("first_session", isFirst); }).get());
}

AsciiString KeepSave(const AsciiString& name, Keeping reason)
{
    const std::scoped_lock lock(unkeptMutex);
    AsciiString keptAs = TryToKeep(name, reason);
    if (keptAs.IsEmpty())
        unkept[name] = reason;
    return keptAs;
}

bool MayReplaceSave(const AsciiString& name)
{
    const std::scoped_lock lock(unkeptMutex);
    const auto found = unkept.find(name);
    if (found == unkept.end())
        return true;
    // If the file has disappeared there is nothing left to keep, and no attempt is made.
    if (FileSystem::GetInstance().Exists(name, Saves) && TryToKeep(name, found->second).IsEmpty())
        return false;
    // Without this, each later save would put aside yet another file, by then a good one.
    unkept.erase(found);
    return true;
}
}
