#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// Services of the device that screens ask for in one line.
void SetExpressConsent(); // the player has agreed to the terms, on this device
void CopyToClipboard(const AsciiString& text);
void RequestStoreReview(); // asks the player to rate the game, where there is a store
void OpenStorePage();      // of the game, likewise
void StopProgram();
}
