#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
class SaveRecord;

// The player keeps up to three games, in slots 0 to 2, and plays one of them.
constexpr int SaveSlotCount = 3;

int GetCurrentSlot();
int LoadSlotIndex();               // the slot that was played last
void SaveSlotIndex(int slot);      // the game goes there with its next restart
AsciiString GetSlotName(int slot); // of its record in the player's cloud, too
AsciiString GetProfileFileName(int slot);

// What counts for all slots together
void LoadCommonProperties(SaveRecord& record);
void SaveCommonProperties(const SaveRecord& record);

// Saves that this game must not lose are kept beside the ones that will take their places.
enum class Keeping
{
    Damaged, // it can't be read, and goes out of the way
    Newer    // of a later version, which knows more than this one writes back
};
AsciiString KeepSave(const AsciiString& name, Keeping reason); // returns the name that it is kept by; empty: not yet
bool MayReplaceSave(const AsciiString& name); // false while a save that has to be kept could not be; any thread
}
