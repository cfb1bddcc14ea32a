#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
class SaveRecord;

// The player can have three games, in slots 0 to 2.
constexpr int SaveSlotCount = 3;

int GetCurrentSlot();
int LoadSlotIndex();               // the slot played last
void SaveSlotIndex(int slot);      // takes effect when the game restarts
AsciiString GetSlotName(int slot); // also the name of its record in the cloud
AsciiString GetProfileFileName(int slot);

// Properties shared by all slots
void LoadCommonProperties(SaveRecord& record);
void SaveCommonProperties(const SaveRecord& record);

// Some saves are kept under another name before they are overwritten.
enum class Keeping
{
    Damaged, // it can't be read
    Newer    // from a later version; this one would lose some of its data
};
AsciiString KeepSave(const AsciiString& name, Keeping reason); // returns the new name; empty when it didn't work yet
bool MayReplaceSave(const AsciiString& name); // false while a save there still has to be kept; any thread
}
