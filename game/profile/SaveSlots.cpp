#include "game/profile/SaveSlots.h"

#include "engine/core/Format.h"
#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "game/defs/JsonFiles.h"
#include "game/profile/PlatformShortcuts.h"
#include "game/profile/SaveRecord.h"

namespace Tavrel
{
namespace
{
constexpr const char* SlotFile = "slot.json";
constexpr const char* CommonFile = "common_properties.json";

int currentSlot = 0;

JsonPtr WriteObject(auto bind)
{
    JsonPtr object(json_object());
    JsonSerializer json(object.get(), JsonSerializer::Mode::Write);
    bind(json);
    return object;
}
}

int GetCurrentSlot() { return currentSlot; }

void LoadSlotIndex()
{
    const JsonPtr file = LoadSaveJson(SlotFile);
    JsonSerializer(file.get(), JsonSerializer::Mode::Read).Field("slot", currentSlot);
    currentSlot = std::clamp(currentSlot, 0, SaveSlotCount - 1);
}

void SaveSlotIndex(int slot)
{
    currentSlot = std::clamp(slot, 0, SaveSlotCount - 1);
    SaveJson(SlotFile, WriteObject([](JsonSerializer& json) { json.Field("slot", currentSlot); }).get());
}

AsciiString GetSlotName(int slot) { return Format("slot_{0}", slot); }

AsciiString GetProfileFileName(int slot)
{
    return IsAppClip() ? AsciiString("user_profile_appclip.json") : Format("user_profile_{0}.json", GetSlotName(slot));
}

void LoadCommonProperties(SaveRecord& record)
{
    const JsonPtr file = LoadSaveJson(CommonFile);
    JsonSerializer(file.get(), JsonSerializer::Mode::Read).Field("first_session", record.isFirstSession);
}

void SaveCommonProperties(const SaveRecord& record)
{
    bool isFirst = record.isFirstSession;
    SaveJson(CommonFile, WriteObject([&](JsonSerializer& json) { json.Field("first_session", isFirst); }).get());
}

void SetSaveAside(const AsciiString& name)
{
    FileSystem& files = FileSystem::GetInstance();
    const FileSystem::RootId saves = HashName("save");
    const auto bytes = files.Load(name, saves);
    if (!bytes)
        return;
    int number = 1;
    while (files.Exists(Format("{0}.bad{1}", name, number), saves))
        ++number;
    const AsciiString keptAs = Format("{0}.bad{1}", name, number);
    if (files.Save(keptAs, std::span<const std::byte>(*bytes), saves) && files.Delete(name, saves))
        Log("{0}: this saved game can't be read; it is kept as {1}, and a new one begins", name, keptAs);
}
}
