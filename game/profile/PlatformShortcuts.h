#pragma once

#include "engine/core/AsciiString.h"

namespace Tavrel
{
// The clip is a small demo that starts with a run. Its bundle has this archive.
inline constexpr const char* AppClipArchive = "assets_appclip.zip";
bool IsAppClip();
bool IsAutomaticTest(); // a test service opened the program with a link

// Device services for screens
void SetExpressConsent(); // the player accepted the terms on this device
bool HasExpressConsent();
void CopyToClipboard(const AsciiString& text);
void RequestStoreReview(); // does nothing without a store
void OpenStorePage();      // the game's page, where there is a store
void StopProgram();
}
