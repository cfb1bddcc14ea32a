#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// The clip is a taste of the game that starts with a run. A bundle with this archive is the clip's.
inline constexpr const char* AppClipArchive = "assets_appclip.zip";
bool IsAppClip();
bool IsAutomaticTest(); // a test service has opened the program by a link

// Services of the device that screens ask for in one line.
void SetExpressConsent(); // the player has agreed to the terms, on this device
void CopyToClipboard(const AsciiString& text);
void RequestStoreReview(); // asks the player to rate the game, where there is a store
void OpenStorePage();      // of the game, likewise
void StopProgram();
}
