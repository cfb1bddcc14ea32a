#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
class SaveRecord;

// The player keeps up to three games, in slots 0 to 2, and plays one of them.
constexpr int SaveSlotCount = 3;

int GetCurrentSlot();
void LoadSlotIndex();              // the slot that was played last
void SaveSlotIndex(int slot);      // the game goes there with its next restart
AsciiString GetSlotName(int slot); // of its record in the player's cloud, too
AsciiString GetProfileFileName(int slot);

// What counts for all slots together
void LoadCommonProperties(SaveRecord& record);
void SaveCommonProperties(const SaveRecord& record);

// Keeps a save that can't be read beside the one that will take its place.
void SetSaveAside(const AsciiString& name);
}
